import type { RepairItem } from './repair.ts';

/**
 * C custom maintenance, I issue from the customer, N from an inspection, O from on-board diagnostics,
 * R vendor maintenance, S issue from the shop.
 */
export type ConcernSourceType = 'C' | 'I' | 'N' | 'O' | 'R' | 'S';

/** A request for repair, or a maintenance that falls due. It belongs to the vehicle. */
export interface Concern {
  id: number;
  vehicleId: number;
  /** The repair on which it was raised. */
  repairId: number | null;
  sourceType: ConcernSourceType;
  status: string;
  groupCode: string | null;
  /** Above 0 the concern is crucial. */
  importance: number | string | null;
  issueDescription: string;
  issueImage1: string | null;
  issueImage2: string | null;
  dueDate: number | null;
  dueMileage: number | null;
  dueMileageDate: number | null;
  /** Miles. */
  intervalMileage?: number | null;
  intervalMonth?: number | null;
  maintenanceId: number | null;
  inspectionId?: number | null;
  diagnosticId?: number | null;
  /** `sourceType` in words, added by the client. */
  sourceTypeDesc?: string;
}

/** Adds a group of vendor maintenance to a repair: its header line and what it is made of. */
export interface RepairItemWithConcerns extends Omit<RepairItem, 'id' | 'laborId' | 'maintenanceId'> {
  concerns: Concern[];
}
