import type { RepairItem } from './repair.ts';

/** Kinds of on-board diagnostics; GRAPH is live data. */
export const diagnosticTypes = ['SNAPSHOT', 'FREEZE', 'DTC', 'SMOG_CHECK', 'GRAPH'] as const;
export type DiagnosticType = (typeof diagnosticTypes)[number];

/** G is fine, R is not. */
export const diagnosticStatuses = ['G', 'R'] as const;
export type DiagnosticStatus = (typeof diagnosticStatuses)[number];

/** What stands as the description of a reading to which nobody has written a note. */
export const NO_NOTE = 'User description';

/** A value that a car can be asked for. */
export interface ObdCommand {
  /** Two hexadecimal digits. */
  pid: string;
  description: string;
  min: number;
  max: number;
}

export interface DiagnosticPid extends ObdCommand {
  /** Null when the car didn't tell it. */
  value: number | null;
  units: string;
  /** Whether it is as it should be. */
  status: boolean;
}

/** C was cleared in the car, R was cleared and came back. */
export const cleanedFlags = ['C', 'R'] as const;
export type DtcCleanedFlag = (typeof cleanedFlags)[number];

/** What a reading keeps of a trouble code. */
export interface StoredCode {
  code: string;
  cleanedFlag?: DtcCleanedFlag | null;
}

/** With its texts, first those for the car at hand, then the general ones. */
export interface DtcCode extends StoredCode {
  definition: string;
  specDescription: string;
  specSymptom: string[];
  specCause: string[];
  specRepair: string[];
  description: string;
  symptom: string[];
  cause: string[];
  repair: string[];
}

export interface SmogMonitor {
  name: string;
  available: boolean;
  complete: boolean;
}

/** What a car says of its own emission tests. */
export interface SmogCheckResult {
  /** The check engine light is on. */
  mil: boolean;
  engine: string;
  available: number;
  passed: number;
  notPassed: number;
  notAvailable: number;
  availableMonitors: SmogMonitor[];
}

/** One reading of the chosen live values. */
export interface LiveDataSample {
  /** From 1. */
  id: number;
  timeStart: number;
  diagnosticPids: DiagnosticPid[];
}

/** What was read from a car's computer. It is kept with a line of the repair, and goes with it. */
export interface DiagnosticRecord {
  id: number;
  type: DiagnosticType;
  status: DiagnosticStatus;
  vehicleId: number;
  repairId: number;
  repairItemId: number;
  repairItem: RepairItem;
  itemDescription: string;
  timeStart: number;
  /** The worker's note. */
  description: string;
  odometer: number | null;
  /** For a smog check the car's answer as it came, under the pid SMOG. */
  diagnosticPids: DiagnosticPid[];
  current: DtcCode[];
  pending: DtcCode[];
  permanent: DtcCode[];
  smog: SmogCheckResult | null;
  graphs: LiveDataSample[];
}

/** In the list of a car's readings; without live values and the texts of codes. */
export interface DiagnosticHistoryEntry extends Omit<
  DiagnosticRecord,
  'graphs' | 'repairItem' | 'itemDescription' | 'current' | 'pending' | 'permanent'
> {
  current: StoredCode[];
  pending: StoredCode[];
  permanent: StoredCode[];
  /** The number of the reading's repair order. */
  invoice: number | null;
  /** The repair is finished: what was read then stays. */
  finished: boolean;
  /** How many live values were recorded. */
  paramCount: number;
}

export interface DiagnosticHistoryFilter {
  type: DiagnosticType | 'ALL';
  status: DiagnosticStatus | 'ALL';
  /** NF is not finished, F finished. */
  repairStatus: 'ALL' | 'NF' | 'F';
}
