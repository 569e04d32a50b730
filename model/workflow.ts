import type { RepairItem } from './repair.ts';

/** One step for each repair-order status, in the same order. */
export const workflowSteps = [
  'WAIT_START',
  'CHECK',
  'WAIT_APPROVAL',
  'PART_DELIVERY',
  'WAIT_TECHNICIAN',
  'LABOR',
  'FINISHED',
] as const;
export type WorkflowStep = (typeof workflowSteps)[number];
/** Every repair passes through the others. */
export const optionalSteps: readonly WorkflowStep[] = ['CHECK', 'PART_DELIVERY', 'WAIT_TECHNICIAN'];

export type WorkflowStepStatus = 'NOT_YET' | 'PROCESS' | 'DONE_IN_TIME' | 'DONE_OVERDUE';

/** One step of one repair. Moments in milliseconds, durations in minutes. */
export interface WorkflowStepState {
  id: number;
  step: WorkflowStep;
  status: WorkflowStepStatus;
  workerId: number | null;
  timeStart: number | null;
  timeDone: number | null;
  timeExpected: number | null;
  timeWarning: number | null;
  timeAlert: number | null;
  durationSpend: number | null;
  durationExpected: number | null;
  items?: RepairItem[];
  /** The shop has switched the step off. */
  inactive: boolean;
}

/** The shop's setting of one step; its times count in the unit `timeType`. */
export interface WorkflowStepConfig {
  id: number;
  stepName: WorkflowStep;
  timeType: string;
  timeExpected: number | null;
  timeWarning: number | null;
  timeAlert: number | null;
  /** A worker's id, or 1 the repair's worker, 0 nobody, -1 the worker of the step before. */
  defaultWorker: number | string | null;
  active: 'Y' | 'N';
}
