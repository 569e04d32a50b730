import type { Repair, RepairStatus } from './repair.ts';

/**
 * 1 A-service, 2 B-service, 3 once, 4 at every multiple of the interval, 5 more frequently, 6 when the warning light
 * indicates, 7 Inspection I, 8 Inspection II, 9 Second Inspection.
 */
export type MaintenanceFrequency = 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9;

/** One factory maintenance operation of a vehicle. */
export interface MaintenanceItem {
  id: number;
  /** Miles; 0 or null when only the months count. */
  intervalMileage: number | null;
  intervalMonth: number | null;
  /** Of an operation without intervals. */
  dueDate: number | null;
  frequency: MaintenanceFrequency;
  /** With `item` the operation as read: "Replace" "Engine oil". */
  action: string;
  /** Holds INSPCT, RPLC or CHANGE; anything else is another action. */
  actionId: string;
  item: string;
  /** Hours; empty counts as one. */
  laborUnits: string | number | null;
  /** Parts needed; none means no part line. */
  partUnits: number | null;
  partUom: string | null;
  /** Texts with markup. */
  itemDescription?: string | null;
  symptoms?: string | null;
  bestPractices?: string | null;
  /** The configuration the operation applies to. */
  engineCode?: string | null;
  transmissionCode?: string | null;
  driveType?: string | null;
}

/** Ticked values by vehicle attribute. */
export type VehicleAttributeFilter = Record<string, (string | number)[]>;

/** Asks for the maintenance of a vehicle, or of a reference vehicle when there is no vehicle id. */
export interface MaintenanceRequest {
  vehicleId: number | null;
  refVehicleId: number | null;
  language: string;
  searchTerm: string | null;
  vehicleFilter: VehicleAttributeFilter | null;
}

/** A repair in which maintenance of the vehicle was recorded. */
export interface MaintenanceRepair extends Repair {
  maintenanceMileage: string;
  /** True when it exists for nothing else. */
  maintenanceCorrection: boolean;
}

/** Records maintenance that was done outside a repair order. */
export interface NewMaintenanceRepair {
  vehicleId: number;
  /** ISO 8601 in UTC. */
  timeStarted: string;
  maintenanceMileage: string | number;
}

export interface MaintenanceRepairUpdate {
  id: number;
  vehicleId: number;
  shopId: number;
  workerId: number | null;
  description: string;
  timeStarted: number | string | null;
  timeEnded: number | string | null;
  status: RepairStatus;
  odometer: number | null;
  maintenanceMileage: string;
}
