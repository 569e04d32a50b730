import { computed, inject, type Signal } from '@angular/core';
import { OwnerService } from '#core/clients/owner.service';
import { VehicleService } from '#core/clients/vehicle.service';
import { injectRead } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import type { TechDocVehicle } from '#core/storage/records';
import { personName, vehicleName } from '#model/names';
import { type Owner, PLACEHOLDER_OWNER_ID } from '#model/owner';
import type { Vehicle } from '#model/vehicle';

interface Subject {
  /** A customer's car; none as long as it isn't loaded, and for a model that was looked up. */
  record: Signal<Vehicle | null>;
  vehicle: Signal<Partial<Vehicle> | null>;
  owner: Signal<Owner | null>;
  lookedUp: TechDocVehicle | null;
  subtitle: Signal<string[]>;
}

/** Which car a screen of technical data is about: one of the shop, or the model that was looked up last. */
export function injectSubject(vehicleId: number | null): Subject {
  const vehicles = inject(VehicleService);
  const owners = inject(OwnerService);
  const lookedUp = vehicleId ? null : inject(LocalStorageService).getDataDocsVehicle();
  const record = injectRead<Vehicle | null, number | undefined>({
    params: () => vehicleId ?? undefined,
    load: (id) => vehicles.getVehicleById(id),
    initial: null,
  }).value;
  const owner = injectRead<Owner | null, number | undefined>({
    params: () => record()?.ownerId ?? undefined,
    load: (id) => owners.getOwnerById(id),
    initial: null,
  }).value;
  const vehicle = computed(() => record() ?? (lookedUp as Partial<Vehicle> | null));
  const subtitle = computed(() => [
    vehicleName(vehicle()),
    owner()?.id === PLACEHOLDER_OWNER_ID ? '' : personName(owner()),
  ]);
  return { record, vehicle, owner, lookedUp, subtitle };
}
