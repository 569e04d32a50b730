import type { RepairStatus } from '#model/repair';
import type { WorkflowStepConfig, WorkflowStepState } from '#model/workflow';
import { workerTable } from '../frame/access.ts';
import { amount, type Fields, number, oneOf, referenceTo } from '../frame/fields.ts';
import type { OfShop } from '../frame/resource.ts';
import { type HasId, table } from '../frame/store.ts';
import { repairTable } from './repair.ts';

export type StepConfig = OfShop<WorkflowStepConfig>;
export const stepConfigTable = table<StepConfig>('workflow_config', ['shopId']);

/** What is known of a step; worker and duration only where they differ from the shop's plan. */
export type KeptStep = HasId &
  Pick<WorkflowStepState, 'step' | 'workerId' | 'timeStart' | 'timeDone' | 'durationExpected'> & {
    repairId: number;
    /** The worker whom a person has given it, also where the one of all its lines is shown instead. */
    chosenId?: number | null;
    /** Of the step in which the car stands: what goes back if somebody has only pressed the wrong one. */
    before?: Before | null;
  };
interface Before {
  at: number;
  status: RepairStatus;
  /** In their order. */
  steps: Pick<WorkflowStepState, 'timeStart' | 'timeDone'>[];
  /** How steps and lines were left: whoever has worked since has not mistyped. */
  left: string;
}
export const stepTable = table<KeptStep>('workflow_step', ['repairId'], { parent: ['repairId', repairTable] });

export const stepConfigFields: Fields<
  Pick<WorkflowStepConfig, 'timeExpected' | 'timeWarning' | 'timeAlert' | 'defaultWorker' | 'active'>
> = {
  timeExpected: number,
  timeWarning: number,
  timeAlert: number,
  defaultWorker: { ...amount, refersTo: workerTable },
  active: oneOf(['Y', 'N'], 'Y'),
};
type DurationField = 'durationSpend' | 'durationExpected';
export const stepFields: Fields<Pick<WorkflowStepState, 'workerId' | 'timeStart' | 'timeDone' | DurationField>> = {
  workerId: referenceTo(workerTable),
  timeStart: number,
  timeDone: number,
  durationSpend: number,
  durationExpected: number,
};
