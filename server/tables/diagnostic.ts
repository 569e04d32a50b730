import {
  cleanedFlags,
  type DiagnosticPid,
  type DiagnosticRecord,
  diagnosticTypes,
  type LiveDataSample,
  NO_NOTE,
  type StoredCode,
} from '#model/diagnostic';
import { invalid } from '../frame/failure.ts';
import { amount, type Field, type Fields, grouped, long, number, oneOf, readRecord, text } from '../frame/fields.ts';
import { type HasId, table } from '../frame/store.ts';
import { repairItemTable } from './repair.ts';

type Kept = 'id' | 'type' | 'status' | 'vehicleId' | 'repairItemId' | 'timeStart' | 'description' | 'odometer';

/** What was read from a car's own computer, with the repair line that it was read for. */
export interface StoredReading extends Pick<DiagnosticRecord, Kept | 'diagnosticPids'> {
  current: StoredCode[];
  pending: StoredCode[];
  permanent: StoredCode[];
  /** How many live values were recorded. */
  paramCount: number;
}
export const readingTable = table<StoredReading>('diagnostic', ['vehicleId', 'repairItemId'], {
  parent: ['repairItemId', repairItemTable],
});

/** Live values, under the id of their reading: lists of readings do without them. */
interface Samples extends HasId {
  repairItemId: number;
  graphs: LiveDataSample[];
}
export const sampleTable = table<Samples>('diagnostic_samples', ['repairItemId'], {
  parent: ['repairItemId', repairItemTable],
});

function listOf<T extends object>(fields: Fields<T>): Field<T[]> {
  return {
    empty: [],
    read: (value, name) => {
      const isList = Array.isArray(value) && value.every((entry) => typeof entry === 'object' && entry !== null);
      if (!isList) throw invalid(`${name} must be a list of records.`);
      return value.map((entry: object) => readRecord(fields, entry));
    },
  };
}

const values = listOf<DiagnosticPid>({
  pid: text,
  description: text,
  value: number,
  units: text,
  min: amount,
  max: amount,
  status: { empty: false, read: (value) => value === true },
});
const codes = listOf<StoredCode>({ code: text, cleanedFlag: oneOf(cleanedFlags, null) });

export interface SentReading extends Omit<
  StoredReading,
  'id' | 'status' | 'vehicleId' | 'repairItemId' | 'paramCount'
> {
  graphs: LiveDataSample[];
}

/** Whether all is well is told by what was read. */
export const readingFields: Fields<SentReading> = {
  type: oneOf(diagnosticTypes, 'SNAPSHOT'),
  timeStart: amount,
  description: long({ ...text, empty: NO_NOTE }),
  odometer: grouped(number),
  diagnosticPids: values,
  current: codes,
  pending: codes,
  permanent: codes,
  graphs: long(listOf<LiveDataSample>({ id: amount, timeStart: amount, diagnosticPids: values })),
};
