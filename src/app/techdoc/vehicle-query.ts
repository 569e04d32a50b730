import type { Params } from '@angular/router';

/** What of a vehicle stands in an address: lists and records don't. */
export function vehicleFields(vehicle: object): Params {
  return Object.fromEntries(Object.entries(vehicle).filter(([, value]) => typeof value !== 'object'));
}

/** As requests want the vehicle of an address, which holds texts alone. */
export function vehicleOf({ engineObject: _engineObject, ...vehicle }: Params): Params {
  return { ...vehicle, modelYear: Number(vehicle.modelYear) };
}

/** "2017 Chevrolet Malibu LT" */
export function vehicleTitle({ modelYear, modelMake, modelName, modelTrim }: Params): string {
  return [modelYear, modelMake, modelName, modelTrim].filter(Boolean).join(' ');
}
