import type { Vehicle } from '#model/vehicle';

export type { UnknownVehicle, VehicleSearchData } from '#core/storage/records';

/** Goes with the customer's creation to the customer's own screen. */
export interface NewCustomer {
  /** Found by a look-up, or only its plate or VIN was typed; not yet in the shop. */
  vehicle?: Partial<Vehicle>;
}
