import { dueText } from '#core/clients/maintenance-texts';
import type { Concern } from '#model/concern';
import { dayText } from '#model/days';

/**
 * Concerns that are shown, dragged and answered as one. With a title they are maintenance that falls due together;
 * any other concern is a group of its own.
 */
export interface ConcernGroup {
  title?: string;
  concerns: Concern[];
}

/** Whether maintenance falls due together with that which opened a group. Miles go before months, months before a day. */
function isDueWith(first: Concern, { intervalMileage, intervalMonth, dueDate }: Concern): boolean {
  if (intervalMileage && intervalMileage === first.intervalMileage) return true;
  if (intervalMileage) return false;
  if (intervalMonth) return intervalMonth === first.intervalMonth;
  return !!dueDate && dueDate === first.dueDate;
}

const hasInterval = ({ intervalMileage, intervalMonth, dueDate }: Concern) =>
  !!(intervalMileage || intervalMonth || dueDate);

type Translate = (key: string) => string;

/** By what decides when it is due, if anything does. */
function titleOf(first: Concern, unit: string | null, translate: Translate, country: string | null): string {
  const { intervalMileage, intervalMonth, dueDate } = first;
  const maintenance = translate('LBL.ESTIMATE.MAINTENANCE');
  const interval = intervalMileage ? { intervalMileage } : intervalMonth && { intervalMonth };
  if (interval) return `${maintenance} ${dueText({ ...interval, frequency: 4 }, unit, translate)}`;
  return dueDate ? `${maintenance} ${translate('LBL.LINES.DUE')} ${dayText(dueDate, country)}` : maintenance;
}

/** Maintenance in the order in which it was met, then whatever of it has no interval, then all other concerns. */
export function groupConcerns(
  concerns: readonly Concern[],
  unit: string | null,
  translate: Translate,
  country: string | null = null,
): ConcernGroup[] {
  const due: Concern[][] = [];
  const rest: Concern[] = [];
  for (const concern of concerns.filter(({ sourceType }) => sourceType === 'R')) {
    const group = hasInterval(concern) ? due.find(([first]) => isDueWith(first, concern)) : rest;
    if (group) group.push(concern);
    else due.push([concern]);
  }
  return [
    ...[...due, rest]
      .filter((group) => group.length)
      .map((group) => ({ title: titleOf(group[0], unit, translate, country), concerns: group })),
    ...concerns.filter(({ sourceType }) => sourceType !== 'R').map((concern) => ({ concerns: [concern] })),
  ];
}
