import { type Vehicle, vehicleBodySchemes, type VehicleConfig } from '#model/vehicle';
import { specificationSystems } from '#model/vehicle-specification';
import { AppSection } from '#model/worker';
import { type Condition, folded, startsWith } from '../frame/conditions.ts';
import { type Field, type Fields, grouped, long, number, oneOf, optionalText, text, value } from '../frame/fields.ts';
import type { Stored } from '../frame/hidden.ts';
import type { OfShop } from '../frame/resource.ts';
import { type HasId, table } from '../frame/store.ts';
import { fold } from '../frame/texts.ts';

/** For queries, to be compared with a `plateKey`. */
export const PLATE = "plateKey(data ->> '$.licensePlate')";
export const vehicleTable = table<OfShop<Vehicle>>('vehicle', ['shopId', 'ownerId', 'vin'], {
  texts: [
    ['modelMake', 'modelName', 'modelYear'],
    ['modelName', 'modelMake', 'modelYear'],
    ['modelYear', 'modelMake', 'modelName'],
  ],
  next: 'ownerId',
  insides: [PLATE, 'vin'],
  bin: {
    kind: 'vehicle',
    fields: ['licensePlate', 'vin', 'modelYear', 'modelMake', 'modelName', 'odometer'],
    section: AppSection.CUSTOMERS_AND_VEHICLES,
  },
});
type Model = Partial<Record<'vehicleModelYear' | 'vehicleModelMake' | 'vehicleModelName', unknown>>;

/** Fewer letters and digits of a plate or VIN fit many cars. */
const TELLING = 3;

/**
 * Cars of a year, make and model. With the plus, those of the `number` that is also asked for are looked for first, not all
 * of a make.
 */
export function isModel(filter: Model, number: string): Condition[] {
  const plus = number.length < TELLING ? '' : '+';
  const startOf = (field: string, typed: unknown) => startsWith(plus + folded(field), fold(typed).trim());
  return [
    startOf('modelYear', filter.vehicleModelYear),
    startOf('modelMake', filter.vehicleModelMake),
    startOf('modelName', filter.vehicleModelName),
  ];
}

type StoredConfig = Stored<
  HasId & Omit<VehicleConfig, 'id'>,
  {
    /** What nobody had known of the vehicle before. */
    told?: Record<string, unknown>;
  }
>;
export const vehicleConfigTable = table<StoredConfig>('vehicle_config', ['vehicleId'], {
  parent: ['vehicleId', vehicleTable],
  hidden: { told: true },
});

interface RegisteredPlate extends HasId {
  plate: string;
  state: string;
  vin: string;
}
/** Stands in for the state's register, which also knows cars that never were at the shop. */
export const plateTable = table<RegisteredPlate>('registered_plate', ['plate']);

const capitals: Field<string> = { ...text, read: (value, name) => text.read(value, name).trim().toUpperCase() };
export const vehicleFields: Fields<Omit<Vehicle, 'id' | 'ownerId' | 'odometerDate' | 'repairs' | 'hasRepairs'>> = {
  vin: { ...capitals, read: (value, name) => capitals.read(value, name).replace(/\s/g, '') },
  licensePlate: capitals,
  licenseState: capitals,
  modelYear: number,
  modelMake: text,
  modelName: text,
  modelTrim: text,
  submodel: text,
  engineCode: optionalText,
  engineConfiguration: optionalText,
  engineCylinders: value,
  engineSize: value,
  horsePower: value,
  driveType: text,
  transmissionType: text,
  transmissionSpeeds: value,
  numberDoors: value,
  madeIn: text,
  odometer: grouped(number),
  averageMileage: grouped(number),
  maintenanceGroup: value,
  submodelImage: oneOf(vehicleBodySchemes, null),
};
export const vehicleConfigFields: Fields<Pick<VehicleConfig, 'system' | 'configuration'>> = {
  system: oneOf(specificationSystems, 'EG'),
  configuration: long(text),
};
