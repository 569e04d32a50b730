import { signal } from '@angular/core';
import type { Params } from '@angular/router';
import { endOfDay } from 'date-fns/endOfDay';
import { endOfISOWeek } from 'date-fns/endOfISOWeek';
import { endOfMonth } from 'date-fns/endOfMonth';
import { endOfYear } from 'date-fns/endOfYear';
import { format } from 'date-fns/format';
import { isValid } from 'date-fns/isValid';
import { startOfDay } from 'date-fns/startOfDay';
import { startOfISOWeek } from 'date-fns/startOfISOWeek';
import { startOfMonth } from 'date-fns/startOfMonth';
import { startOfYear } from 'date-fns/startOfYear';
import { subDays } from 'date-fns/subDays';
import { subMonths } from 'date-fns/subMonths';
import { subYears } from 'date-fns/subYears';
import type { ReportPeriod as Bounds } from '#model/report';
import { DAY_FORMAT, readDay } from '#shared/controls/day-field.component';

/** From its first instant to its last one; those of the custom period are days written MM-dd-yyyy. */
export interface ReportPeriod {
  readonly label: string;
  readonly startDate: Date | string;
  readonly endDate: Date | string;
}

/** The same day of the month three months ago; where that month is too short, days of the next one. */
const threeMonthsBack = (today: Date) => new Date(today.getFullYear(), today.getMonth() - 3, today.getDate());

const presets: [label: string, first: (today: Date) => Date, last: (today: Date) => Date][] = [
  ['CURR_DAY', (today) => today, (today) => today],
  ['PREV_DAY', (today) => subDays(today, 1), (today) => subDays(today, 1)],
  ['LAST_WEEK', (today) => startOfISOWeek(subDays(today, 7)), (today) => endOfISOWeek(subDays(today, 7))],
  ['LAST_MONTH', (today) => startOfMonth(subMonths(today, 1)), (today) => endOfMonth(subMonths(today, 1))],
  ['CURR_MONTH', startOfMonth, endOfMonth],
  ['LAST_QUARTER', (today) => startOfMonth(subMonths(today, 3)), (today) => endOfMonth(subMonths(today, 1))],
  ['CURRENT_QUARTER', threeMonthsBack, (today) => today],
  ['LAST_YEAR', (today) => startOfYear(subYears(today, 1)), (today) => endOfYear(subYears(today, 1))],
  ['CURRENT_YEAR', startOfYear, (today) => today],
  ['LAST_3_YEARS', (today) => startOfYear(subYears(today, 3)), (today) => endOfYear(subYears(today, 1))],
];

/** The days that were picked last, on whichever screen; until then the last seven. */
export class CustomPeriod implements ReportPeriod {
  readonly label = 'CUSTOM_PERIOD';
  private readonly start = signal('');
  private readonly end = signal('');

  get startDate(): string {
    return this.start() || format(subDays(new Date(), 6), DAY_FORMAT);
  }
  set startDate(day: string) {
    this.start.set(day);
  }

  get endDate(): string {
    return this.end() || format(new Date(), DAY_FORMAT);
  }
  set endDate(day: string) {
    this.end.set(day);
  }
}

export const customPeriod = new CustomPeriod();

/** They follow the day. */
export const REPORT_PERIODS: readonly ReportPeriod[] = [
  ...presets.map(([label, first, last]) => ({
    label,
    get startDate() {
      return startOfDay(first(new Date()));
    },
    get endDate() {
      return endOfDay(last(new Date()));
    },
  })),
  customPeriod,
];

/** As it is sent. A custom period ends as its last day begins, unless it is to be whole. */
export function boundsOf({ startDate, endDate }: ReportPeriod, isWhole = false): Bounds {
  const [start, end] = [startDate, endDate].map((date) => (typeof date === 'string' ? readDay(date) : date));
  return { startTimeEpoch: start.getTime(), endTimeEpoch: (isWhole ? endOfDay(end) : end).getTime() };
}

/** For the address of a report. */
export function placeOf(period?: ReportPeriod): Params {
  const days = period === customPeriod && { from: customPeriod.startDate, to: customPeriod.endDate };
  return { period: period?.label, ...days };
}

/** From there again, where anything may stand. */
export function periodOf({ period, from, to }: Params): ReportPeriod | undefined {
  if (period === customPeriod.label && [from, to].every((day) => isValid(readDay(String(day))))) {
    [customPeriod.startDate, customPeriod.endDate] = [from, to];
  }
  return REPORT_PERIODS.find(({ label }) => label === period);
}
