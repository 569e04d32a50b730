import type { Concern, ConcernSourceType } from '#model/concern';
import { AppSection } from '#model/worker';
import {
  type Fields,
  grouped,
  long,
  number,
  oneOf,
  optionalText,
  reference,
  referenceTo,
  text,
  value,
} from '../frame/fields.ts';
import type { Stored } from '../frame/hidden.ts';
import { table } from '../frame/store.ts';
import { inspectionTable } from './inspection.ts';
import { vehicleTable } from './vehicle.ts';

export type StoredConcern = Stored<
  Concern,
  {
    /** What it was made of: a check, with its words where they alone tell, or a trouble code. */
    finding?: string;
    /** The inspection or reading that found it first, also once that is gone. */
    foundBy?: number;
    /** Somebody has changed it since. */
    isEdited?: boolean;
  }
>;
export const concernTable = table<StoredConcern>('concern', ['vehicleId', 'repairId', 'inspectionId', 'diagnosticId'], {
  parent: ['vehicleId', vehicleTable],
  hidden: { finding: true, foundBy: true, isEdited: true },
  bin: { kind: 'concern', fields: ['issueDescription'], section: AppSection.QUOTAS_AND_REPAIRS },
});

const sources: ConcernSourceType[] = ['C', 'I', 'N', 'O', 'R', 'S'];
export const concernFields: Fields<Omit<Concern, 'id' | 'vehicleId' | 'repairId' | 'sourceTypeDesc'>> = {
  sourceType: oneOf(sources, 'S'),
  status: { ...text, empty: 'P' },
  groupCode: optionalText,
  importance: value,
  issueDescription: long(text),
  issueImage1: long(optionalText),
  issueImage2: long(optionalText),
  dueDate: number,
  dueMileage: grouped(number),
  dueMileageDate: number,
  intervalMileage: grouped(number),
  intervalMonth: number,
  maintenanceId: reference,
  inspectionId: referenceTo(inspectionTable),
  diagnosticId: reference,
};
