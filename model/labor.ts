import type { VehicleAttributeFilter } from './maintenance.ts';

/** Asks for the hours of one catalog operation on a vehicle; an empty part of the key is '<EMPTY>'. */
export interface LaborTimeRequest {
  keyCaty: string;
  keySubcaty: string;
  keyTitle: string;
  keyAction: string;
  keyExtension: string;
  vehicleMake: string;
  vehicleModel: string;
  vehicleYear: string | number;
  refVehicleId: number | null;
}

export interface LaborTime {
  hours: number;
}

/**
 * How likely a job is done within a time, in percent. The places are a time axis without a unit, with the average time
 * at half of all jobs.
 */
export const laborCurve = [1, 2, 3, 5, 8, 13, 20, 30, 40, 50, 60, 68, 75, 80, 85, 90, 95, 98, 99, 100] as const;

/** Names one operation of the catalog: category, sub-category, title, action and extension. */
export type EstimateCatalogKey = [
  category: string,
  subcategory: string,
  title: string,
  action: string,
  extension: string,
];

/** The id of an action or extension that an operation doesn't have. */
export const EMPTY_KEY = '<EMPTY>';

/** A node of the labor catalog, whose levels are those of its keys. */
export interface CatalogNode {
  id: string;
  name: string;
  children: CatalogNode[];
  parentId?: string;
  /** 'SUBCATY' or 'TITLE'. */
  type?: string;
  /** 'OPTIONAL' marks an extension that isn't always needed. */
  parentType?: string;
  /** On titles and extensions. */
  keys?: EstimateCatalogKey;
  /** Texts with markup: those of a title, or the description of an extension. */
  description?: TitleTexts | string | null;
  symptoms?: string | null;
  bestPractices?: string | null;
}

export interface TitleTexts {
  Description?: string | null;
  Symptoms?: string | null;
  BestPractices?: string | null;
}

/** Asks for the labor times or the parts of one operation. */
export interface CatalogKeyRequest {
  keyCaty: string;
  keySubcaty: string;
  keyTitle: string;
  keyAction: string;
  keyExtension: string;
  vehicleId?: number | null;
  refVehicleId?: number | null;
  vehicleFilter: VehicleAttributeFilter | null;
}

/** For which configuration a time or a part holds; all are empty where it is the same for every one. */
export const laborVehicleFields = [
  'vehicleDoors',
  'vehicleDrive',
  'vehicleEngine',
  'vehicleEngineCylinder',
  'vehicleEngineSize',
  'vehicleEngineType',
  'vehicleSpeeds',
  'vehicleTransmission',
] as const;
export type LaborVehicle = Partial<Record<(typeof laborVehicleFields)[number], string | number | null>>;

export interface EstimateLabor extends LaborVehicle {
  id: number | string;
  hours: number;
  /** As an order's first job, where the shop adds the time to prepare to it. */
  hoursFirst?: number;
  /** The maker's own hours. */
  hoursOem?: number | null;
  /** The ids of its path, joined by "-". */
  estimateCatalog: string;
}

export interface EstimatePart extends LaborVehicle {
  partName: string;
  qty: number | null;
  qtyUom?: string | null;
}

/** A car whose times can stand in for another one's. */
export interface SimilarVehicle {
  /** That of a reference vehicle. */
  id: number;
  year: number | null;
  make: string;
  model: string;
  modelTrim: string;
  operations: number | string;
  maintenances: number | string;
}
