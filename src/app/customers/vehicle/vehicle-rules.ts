import { UNKNOWN_OWNER_ID, type Vehicle, VIN_NOT_FOUND } from '#model/vehicle';
import type { VehicleBySpec } from '#model/vehicle-specification';
import { isYear } from '#shared/vehicle-input/model-year';

const nameFields = ['modelYear', 'modelMake', 'modelName', 'modelTrim'] as const satisfies (keyof Vehicle)[];
const textFields = [
  'vin',
  'licensePlate',
  'licenseState',
  'modelMake',
  'modelName',
  'modelTrim',
  'submodel',
  'madeIn',
  'engineSize',
  'engineCylinders',
  'engineConfiguration',
  'engineCode',
  'horsePower',
  'transmissionType',
  'transmissionSpeeds',
  'numberDoors',
  'driveType',
  'maintenanceGroup',
] as const satisfies (keyof Vehicle)[];
/** Numbers to the server, which keeps no empty text for them. */
const optionalFields = [
  'engineSize',
  'engineCylinders',
  'horsePower',
  'transmissionSpeeds',
  'numberDoors',
  'maintenanceGroup',
] as const satisfies (typeof textFields)[number][];
const mileageFields = ['odometer', 'averageMileage'] as const satisfies (keyof Vehicle)[];
const fields = [...textFields, 'modelYear', ...mileageFields] as const;

/** What the vehicle's form edits: every field as typed, distances in miles. */
export type VehicleFormValue = Record<(typeof fields)[number], string>;

export const DEFAULT_ODOMETER_VALUE = 10;
export const DEFAULT_AVERAGE_MILEAGE = 10_000;

export function vehicleOf(vehicle: VehicleBySpec): VehicleFormValue {
  return Object.fromEntries(fields.map((field) => [field, String(vehicle[field] ?? '')])) as VehicleFormValue;
}

export const emptyVehicle: VehicleFormValue = { ...vehicleOf({}), odometer: String(DEFAULT_ODOMETER_VALUE) };

/** The typed fields as the record holds them. */
export function vehicleChanges(form: Partial<VehicleFormValue>): Partial<Vehicle> {
  const changes: Partial<Record<keyof Vehicle, string | number | null>> = {};
  for (const field of textFields) if (form[field] !== undefined) changes[field] = form[field].trim();
  for (const field of optionalFields) if (changes[field] === '') changes[field] = null;
  for (const field of mileageFields) {
    if (form[field] !== undefined) changes[field] = Number(form[field]) || null;
  }
  if (form.modelYear !== undefined) changes.modelYear = Number(form.modelYear) || null;
  if (form.odometer !== undefined) changes.odometer ??= DEFAULT_ODOMETER_VALUE;
  if (form.averageMileage !== undefined) changes.averageMileage ??= DEFAULT_AVERAGE_MILEAGE;
  return changes as Partial<Vehicle>;
}

export function newVehicle(form: VehicleFormValue, ownerId: number): Partial<Vehicle> {
  const vehicle = vehicleChanges(form);
  // A car fresh from the maker may stand at 0.
  if (form.odometer.trim() === '0') vehicle.odometer = 0;
  return { ...vehicle, ownerId, submodelImage: 'other', repairs: [] };
}

/** Year, make, model and trim name a vehicle; without them it is not added. */
export function isNamed(form: VehicleFormValue): boolean {
  return nameFields.every((field) => form[field].trim()) && isYear(form.modelYear);
}

/**
 * The fields of a name that isn't whole. A vehicle that the shop has may lack a part of its name, but never loses one. Of
 * another model all that tells of it waits for that name: half of one car and half of another would be no car.
 */
export function halfName(changes: Partial<VehicleFormValue>): Partial<VehicleFormValue> | undefined {
  const changed = nameFields.filter((field) => changes[field] !== undefined);
  const isHalf = changed.some(
    (field) => !changes[field]!.trim() || (field === 'modelYear' && !isYear(changes[field]!)),
  );
  if (!isHalf) return undefined;
  const isOtherModel = changes.modelMake !== undefined || changes.modelName !== undefined;
  const isHeld = (field: string) => !mileageFields.includes(field as never) && !field.startsWith('license');
  const held = isOtherModel ? Object.keys(changes).filter(isHeld) : changed;
  return Object.fromEntries(held.map((field) => [field, changes[field as keyof VehicleFormValue]]));
}

export function hasSameName(one: VehicleFormValue, other: VehicleFormValue): boolean {
  return nameFields.every((field) => one[field] === other[field]);
}

/** None of the fields known on both sides says something else. */
export function fits(
  form: VehicleFormValue,
  vehicle: VehicleBySpec,
  among: readonly (keyof VehicleFormValue)[] = fields,
): boolean {
  const other = vehicleOf(vehicle);
  return among.every((field) => {
    const [known, found] = [form[field], other[field]].map((text) => text.trim().toLowerCase());
    return !known || !found || known === found || Number(known) === Number(found);
  });
}

export function isSameModel(form: VehicleFormValue, vehicle: Partial<Vehicle>): boolean {
  return fits(form, vehicle, ['modelYear', 'modelMake', 'modelName']);
}

/** The vehicle lacks everything that the other one would add. */
export function knowsNothingOf(form: VehicleFormValue, vehicle: VehicleBySpec): boolean {
  const other = vehicleOf(vehicle);
  return fields.every((field) => !form[field] || !other[field]);
}

/** What a VIN tells counts more than what was known by a wrong one. */
export function corrected(form: VehicleFormValue, vehicle: Partial<Vehicle>): VehicleFormValue {
  return { ...form, ...knownOf(vehicle) };
}

const knownOf = (vehicle: Partial<Vehicle>) =>
  Object.fromEntries(Object.entries(vehicleOf(vehicle)).filter(([, value]) => value));

/** Nothing in it says which vehicle is meant. */
export function isUntouched(form: VehicleFormValue): boolean {
  return [...nameFields, 'vin' as const, 'licensePlate' as const].every((field) => !form[field].trim());
}

/** What a look-up found, over what was typed. Of another model only the plate and the mileage stay. */
export function withFound(form: VehicleFormValue, vehicle: Partial<Vehicle>): VehicleFormValue {
  const { vin, licensePlate, licenseState, odometer, averageMileage } = form;
  const typed = isSameModel(form, vehicle)
    ? form
    : { ...emptyVehicle, vin, licensePlate, licenseState, odometer, averageMileage };
  return { ...typed, ...knownOf(vehicle) };
}

/** Only what the vehicle lacks is taken. */
export function completed(form: VehicleFormValue, vehicle: Partial<Vehicle>): VehicleFormValue {
  const known = Object.entries(form).filter(([, value]) => value);
  return { ...vehicleOf(vehicle), ...Object.fromEntries(known) };
}

export function isFound(vehicles: Vehicle[]): boolean {
  return vehicles.length > 0 && vehicles[0].vin !== VIN_NOT_FOUND;
}

/** The owner of a vehicle that a look-up found, if it has one. */
export function ownerIdOf({ ownerId }: Vehicle): number | undefined {
  return ownerId && ownerId !== UNKNOWN_OWNER_ID ? ownerId : undefined;
}
