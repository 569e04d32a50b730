import { kindOfStatus, repairOrderStatuses, type RepairStatus } from '#model/repair-status';
import type { ProcessRepair } from '#model/shop';
import { optionalSteps, type WorkflowStepState, workflowSteps } from '#model/workflow';

const MINUTE = 60_000;

/** A step as a row shows it; what the server has said nothing about has only a name. */
export type ShownStep = Partial<WorkflowStepState> & Pick<WorkflowStepState, 'step' | 'inactive'>;

/** All seven, in their order. */
export function allSteps(known: WorkflowStepState[] | undefined): ShownStep[] {
  return workflowSteps.map(
    (step) => known?.find((state) => state.step === step) ?? { step, inactive: optionalSteps.includes(step) },
  );
}

/** The place of a status on the track; a quote has none. */
export function placeOf(status: RepairStatus | undefined): number {
  return workflowSteps.findIndex((step) => status && step === kindOfStatus(status).step);
}

/** Gives each step its name: the first status that a car has there. */
export const namingStatuses = workflowSteps.map((step) =>
  repairOrderStatuses.find((status) => kindOfStatus(status).step === step),
);

export type Lateness = 'alert' | 'warning' | null;

export function latenessOf(step: ShownStep | undefined, now: number): Lateness {
  if (!step?.timeExpected || step.timeDone) return null;
  if (step.timeAlert && now > step.timeAlert) return 'alert';
  return step.timeWarning && now > step.timeWarning ? 'warning' : null;
}

/** How long the step has been going on, such as "2h 5m"; empty for less than a minute. */
export function elapsedText(step: ShownStep | undefined, now: number): string {
  if (!step?.timeStart || step.timeDone) return '';
  const minutes = Math.max(0, Math.floor((now - step.timeStart) / MINUTE));
  const [hours, rest] = [Math.floor(minutes / 60), minutes % 60];
  return [hours && `${hours}h`, rest && `${rest}m`].filter(Boolean).join(' ');
}

export interface Track {
  steps: ShownStep[];
  /** Where the car stands; -1 for a quote. */
  place: number;
  current: ShownStep | undefined;
  lateness: Lateness;
  elapsed: string;
}

export function trackOf({ status, workflowList }: ProcessRepair, now: number): Track {
  const steps = allSteps(workflowList);
  const place = placeOf(status);
  const current = steps[place] as ShownStep | undefined;
  return { steps, place, current, lateness: latenessOf(current, now), elapsed: elapsedText(current, now) };
}
