import type { Repair } from './repair.ts';
import type { SpecificationSystem } from './vehicle-specification.ts';

/** The sets of body pictures. */
export const vehicleBodySchemes = [
  'convertible',
  'coupe',
  'hatchback',
  'minivan',
  'sedan',
  'suv',
  'van',
  'wagon',
  'regular-cab',
  'double-cab',
  'other',
] as const;
export type VehicleBodyScheme = (typeof vehicleBodySchemes)[number];

/** In a lookup answer: no owner is known. */
export const UNKNOWN_OWNER_ID = -1000;

/** In place of a vehicle, a repair has one of these when it is a template or takes parts out of the stock. */
export const TEMPLATE_VEHICLE_ID = 2;
export const STOCK_VEHICLE_ID = -99;

/** In a lookup answer: the `vin` of a vehicle that was not found. */
export const VIN_NOT_FOUND = 'FAILED';

export interface Vehicle {
  id: number;
  ownerId: number | null;
  vin: string;
  licensePlate: string;
  licenseState: string;
  modelYear: number | null;
  modelMake: string;
  modelName: string;
  modelTrim: string;
  /** Body style. */
  submodel: string;
  engineCode: string | null;
  engineConfiguration: string | null;
  engineCylinders: string | number | null;
  engineSize: string | number | null;
  horsePower: string | number | null;
  driveType: string;
  transmissionType: string;
  transmissionSpeeds: string | number | null;
  numberDoors: string | number | null;
  /** A country code. */
  madeIn: string;
  /** Miles, as every distance the server keeps. */
  odometer: number | null;
  odometerDate?: string | null;
  /** Miles a year. */
  averageMileage: number | null;
  maintenanceGroup: string | number | null;
  submodelImage?: VehicleBodyScheme | '' | null;
  /** Null or absent where the answer does not carry them. */
  repairs?: Repair[] | null;
  /** Only in the list of an owner's vehicles. */
  hasRepairs?: boolean;
}

/** The configuration chosen for one vehicle and one specification system. */
export interface VehicleConfig {
  id: number | null;
  vehicleId: number;
  system: SpecificationSystem;
  configuration: string;
}

/** All texts as typed; the size in litres. */
export interface EngineInput {
  configuration?: string;
  cylinders?: string;
  size?: string;
}

/** What the year, make, model and trim inputs edit and the reference lists are asked with. */
export interface VehicleInputModel {
  modelYear: number | string | null;
  modelMake: string;
  modelName: string;
  modelTrim: string;
  /** The engine in one text, such as 'V6 3.5L'. */
  engine?: string;
  engineObject?: EngineInput;
}

/** One known configuration of a year, make, model and trim. */
export interface RefVehicle extends Pick<
  Vehicle,
  | 'modelTrim'
  | 'submodel'
  | 'numberDoors'
  | 'driveType'
  | 'engineCode'
  | 'engineConfiguration'
  | 'engineCylinders'
  | 'engineSize'
  | 'transmissionSpeeds'
  | 'transmissionType'
> {
  id: number;
  /** Its fuel. */
  engineType: string;
}
