import { computed, inject } from '@angular/core';
import { OwnerService } from '#core/clients/owner.service';
import { VehicleService } from '#core/clients/vehicle.service';
import { injectRead } from '#core/read';
import { personName, vehicleName } from '#model/names';
import type { Owner } from '#model/owner';
import type { Vehicle } from '#model/vehicle';

/** The car that a screen is about, and whose it is. */
export function injectCar(vehicleId: number) {
  const [vehicles, owners] = [inject(VehicleService), inject(OwnerService)];
  const read = injectRead<Vehicle | undefined, number>({
    params: () => vehicleId,
    load: (id) => vehicles.getVehicleById(id),
    initial: undefined,
  });
  const owner = injectRead<Owner | undefined, number | null | undefined>({
    params: () => read.value()?.ownerId || undefined,
    load: (id) => owners.getOwnerById(id),
    initial: undefined,
  }).value;
  return {
    read,
    vehicle: read.value,
    name: computed(() => vehicleName(read.value())),
    owner,
    customer: computed(() => personName(owner())),
  };
}
