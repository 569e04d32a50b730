import { readNumber } from '#model/numbers';
import type { PartOrder } from '#model/part-order';
import type { RepairItem } from '#model/repair';
import type { WorkflowStepState } from '#model/workflow';

/** A step's fields while they are being corrected; durations as they were typed. */
export interface StepFields {
  timeStart: number | null;
  timeDone: number | null;
  durationSpend: string;
  durationExpected: string;
  workerId: number | null;
}
export type StepDraft = Partial<StepFields>;

export const fieldsOf = (step: WorkflowStepState): StepFields => ({
  timeStart: step.timeStart,
  timeDone: step.timeDone,
  durationSpend: String(step.durationSpend ?? ''),
  durationExpected: String(step.durationExpected ?? ''),
  workerId: step.workerId,
});

const minuteOf = (time: number) => Math.floor(time / 60_000);

/** Only what was changed is sent: the times show no seconds, but have them. */
export function changesOf(step: WorkflowStepState, draft: StepDraft = {}): Partial<WorkflowStepState> {
  const former = fieldsOf(step);
  const { timeStart = former.timeStart, timeDone } = draft;
  const isAtOnce = !!timeStart && !!timeDone && minuteOf(timeStart) === minuteOf(timeDone);
  const typed = isAtOnce ? { ...draft, timeDone: Math.max(timeStart, timeDone) } : draft;
  const changed = Object.entries(typed).filter(([field, value]) => value !== former[field as keyof StepFields]);
  return Object.fromEntries(
    changed.map(([field, value]) => [
      field,
      field.startsWith('duration') ? readNumber(value as string, 'minutes') : value,
    ]),
  );
}

export const isNoDuration = (text: string) => !!text.trim() && (readNumber(text, 'minutes') ?? -1) < 0;

/** Why a step can't be saved as it was typed. */
export function problemOf(step: WorkflowStepState, draft?: StepDraft): string | undefined {
  const { timeStart, timeDone, durationSpend, durationExpected } = { ...fieldsOf(step), ...draft };
  if ([durationSpend, durationExpected].some(isNoDuration)) return 'LBL.CONF_PRICE.NOT_A_NUMBER';
  if ((step.timeStart && !timeStart) || (step.timeDone && !timeDone)) return 'LBL.RACES.TIME_MISSING';
  const isBefore = timeStart && timeDone && minuteOf(timeDone) < minuteOf(timeStart);
  return isBefore ? 'LBL.RACES.TIME_LESS' : undefined;
}

/** What was typed into a step's line: the hours of labor, or when the order of a part came or is to come. */
export interface LineDraft {
  hours?: string;
  /** Whom the field named when they were typed. */
  typedFor?: number | null;
  workerId?: number;
  isReceived?: boolean;
  order?: Partial<Pick<PartOrder, 'timeExpected' | 'timeDone'>>;
  /** The order as its user saw it when the typing began. */
  below?: PartOrder;
}

/** Less than none is none that anybody has worked. */
export const isNoNumber = (hours = '') => !!hours.trim() && !((readNumber(hours, 'hours') ?? -1) >= 0);

/** Why a line can't be saved as it was typed. */
export function lineProblemOf({ hours, order = {} }: LineDraft = {}): string | undefined {
  if (isNoNumber(hours)) return 'LBL.LINES.NO_HOURS';
  return Object.values(order).some((time) => !time) ? 'LBL.RACES.TIME_MISSING' : undefined;
}

/** Hours that can't be read stay to be mended. */
export function lineChangesOf(item: RepairItem, { hours, workerId }: LineDraft = {}): Partial<RepairItem> {
  const changes: Partial<RepairItem> = {};
  if (workerId && workerId !== item.workerId) changes.workerId = workerId;
  if (hours !== undefined && !isNoNumber(hours)) {
    const timeDone = readNumber(hours, 'hours');
    if (timeDone !== (item.timeDone ?? null)) changes.timeDone = timeDone;
  }
  return changes;
}

/** Each worker of these lines once. */
export function workersOf(items: RepairItem[]): number[] {
  return [...new Set(items.flatMap(({ workerId }) => workerId || []))];
}
