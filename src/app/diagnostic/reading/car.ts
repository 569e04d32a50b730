import { computed, inject, type Signal } from '@angular/core';
import { OwnerService } from '#core/clients/owner.service';
import { VehicleService } from '#core/clients/vehicle.service';
import { injectRead } from '#core/read';
import { personName, vehicleName } from '#model/names';
import type { Owner } from '#model/owner';
import type { Repair } from '#model/repair';
import type { Vehicle } from '#model/vehicle';

/** The car that a screen is about, and whose it is, or was at that repair. */
export function injectCar(vehicleId: number, repair?: Signal<Repair | undefined>) {
  const [vehicles, owners] = [inject(VehicleService), inject(OwnerService)];
  const read = injectRead<Vehicle | undefined, number>({
    params: () => vehicleId,
    load: (id) => vehicles.getVehicleById(id),
    initial: undefined,
  });
  const present = injectRead<Owner | undefined, number | null | undefined>({
    params: () => read.value()?.ownerId || undefined,
    load: (id) => owners.getOwnerById(id),
    initial: undefined,
  }).value;
  const owner = computed(() => repair?.()?.owner ?? present());
  return {
    read,
    vehicle: read.value,
    name: computed(() => vehicleName(read.value())),
    owner,
    customer: computed(() => personName(owner())),
  };
}
