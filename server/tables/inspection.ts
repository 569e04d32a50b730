import {
  type BodyDamage,
  inspectionCheckFields,
  inspectionOtherFields,
  type VehicleInspection,
} from '#model/inspection';
import { AppSection } from '#model/worker';
import type { Stored } from '../frame/hidden.ts';
import { table } from '../frame/store.ts';
import type { KeptPhoto } from './media.ts';
import { vehicleTable } from './vehicle.ts';

export type StoredInspection = Stored<
  VehicleInspection,
  {
    /** The body as it was when its repair was finished. */
    damages?: KeptDamage[] | null;
  }
>;
/** One from before has the photos of the car. `keptAt`: when its repair was first finished. */
export type KeptDamage = BodyDamage & { photos?: KeptPhoto[]; keptAt?: number };

/** Inspections of vehicles. Those of no vehicle are templates, among them the prices of on-board diagnostics. */
export const inspectionTable = table<StoredInspection>('vehicle_inspection', ['shopId', 'vehicleId', 'repairItemId'], {
  hidden: { damages: true },
  bin: { kind: 'inspection', fields: ['title', 'price'], section: AppSection.QUOTAS_AND_REPAIRS },
});
export const damageTable = table<BodyDamage>('body_damage', ['vehicleId'], {
  parent: ['vehicleId', vehicleTable],
  bin: { kind: 'damage', fields: ['description', 'timeCreated'], section: AppSection.CUSTOMERS_AND_VEHICLES },
});

/** A template without any finding. */
export const unchecked = Object.fromEntries(
  [...inspectionCheckFields, ...inspectionOtherFields].map((field) => [field, null]),
) as Pick<VehicleInspection, (typeof inspectionCheckFields)[number] | (typeof inspectionOtherFields)[number]>;
