import type { PageEnd } from './page.ts';

/** What somebody has deleted, and can be brought back. */
export interface DeletedRecord extends PageEnd {
  id: number;
  /** The kind of record. */
  tableName: string;
  deleteDate: number;
  /** JSON text: the values of its fields by their names. */
  description: string;
}

export interface RecoveryRecordType {
  value: string;
  count: number;
}

/** In days from today; a negative number means before that, "0" all time. */
export const recoveryPeriods = ['1', '2', '7', '-7', '30', '0'] as const;

export interface RecoveryFilter {
  deleteTimeFrom: string;
  deleteTimeTo: string;
  tableName: string;
  description: string;
}
