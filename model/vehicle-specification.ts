import type { Vehicle } from './vehicle.ts';

/** EG engine, TN transmission and drive, EX body, IN doors, BR brakes, WH wheels, TR tires; the others are only shown. */
export const specificationSystems = [
  'EG',
  'TN',
  'EX',
  'IN',
  'BR',
  'WH',
  'TR',
  'FT',
  'ST',
  'SU',
  'SF',
  'WR',
  'TL',
  'CL',
  'WI',
  'MI',
] as const;
export type SpecificationSystem = (typeof specificationSystems)[number];

/** One field of a configuration. The first one heads the configuration and has the others as children. */
export interface VehicleSpecification {
  system: SpecificationSystem;
  configuration: string;
  fieldName: string;
  fieldValue: string;
  /** Unit of measure. */
  fieldUom: string | null;
  /** 'F' marks a field about fluids. */
  crossGroup: string | null;
  children: VehicleSpecification[] | null;
}

/** A system's configurations, each by its head field. */
export type SpecificationGroup = VehicleSpecification[];

export interface SpecificationVehicle {
  vehicleId?: number | null;
  vehicleYear?: number | string | null;
  vehicleMake?: string | null;
  vehicleModel?: string | null;
  vehicleTrim?: string | null;
}

export interface SpecificationFilter extends SpecificationVehicle {
  system: SpecificationSystem[];
  /** Nothing for all fields. */
  crossGroup?: string;
}

/** Asks for the vehicle fields that a configuration implies. */
export interface VehicleBySpecRequest extends Omit<SpecificationVehicle, 'vehicleId'> {
  system: SpecificationSystem;
  configuration: string;
}

/** Null where the configuration says nothing. */
export type VehicleBySpec = { [field in keyof Vehicle]?: Vehicle[field] | null };

export interface FluidGroup {
  system: SpecificationSystem;
  confs: { title: string; conditions: VehicleSpecification[] }[];
}
