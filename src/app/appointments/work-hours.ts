import { type DayCode, dayCodes, type ShopTimetable, type ShopWorkDay } from '#model/shop';
import { clockText, dayOf, MINUTE, minutesOf, startOf, type Day, type Weekday, weekdayOf } from './clock';

interface OpeningHours extends Pick<ShopWorkDay, 'openTime' | 'closeTime'> {
  /** So many minutes after midnight the shop closes that has opened the day before. */
  nightEnd: number;
}

/** When the shop is open, and the whole hours from which to which its calendar goes. */
export interface WorkHoursMap extends Partial<Record<Weekday, OpeningHours>> {
  openTimeMin: number;
  closeTimeMax: number;
}

const weekdays: Record<DayCode, Weekday> = {
  SU: 'Sun',
  MO: 'Mon',
  TU: 'Tue',
  WE: 'Wed',
  TH: 'Thu',
  FR: 'Fri',
  SA: 'Sat',
};

/** The length of a row. */
export const HALF_HOUR = 30;

function minutes(time: string): number {
  const [hour, minute] = time.split(':').map(Number);
  return hour * 60 + minute;
}
const MIDNIGHT = 24 * 60;
/** Who closes at 0:00 closes at the end of the day. */
const closing = (time: string) => minutes(time) || MIDNIGHT;
const isOverNight = ({ openTime, closeTime }: Pick<ShopWorkDay, 'openTime' | 'closeTime'>) =>
  !!openTime && !!closeTime && closing(closeTime) < minutes(openTime);
const wholeHour = (minute: number) => Math.floor(minute / 60);

export function workHoursOf({ workHours }: Pick<ShopTimetable, 'workHours'>): WorkHoursMap {
  const map: WorkHoursMap = { openTimeMin: 9, closeTimeMax: 18 };
  for (const { dayCode, openTime, closeTime } of workHours) {
    const before = workHours.find((day) => dayCodes.indexOf(day.dayCode) === (dayCodes.indexOf(dayCode) + 6) % 7);
    const nightEnd = before && isOverNight(before) ? minutes(before.closeTime!) : 0;
    const end = closeTime && (isOverNight({ openTime, closeTime }) ? MIDNIGHT : closing(closeTime));
    if (openTime) map.openTimeMin = Math.min(map.openTimeMin, wholeHour(minutes(openTime)));
    if (nightEnd) map.openTimeMin = 0;
    if (end) map.closeTimeMax = Math.max(map.closeTimeMax, wholeHour(end));
    map[weekdays[dayCode]] = { openTime, closeTime, nightEnd };
  }
  return map;
}

/** Whether the half hour that begins so many minutes after midnight can be booked. A day without an entry is open. */
export function isOpen(workHours: WorkHoursMap, day: Day, row: number): boolean {
  const hours = workHours[weekdayOf(startOf(day))];
  if (!hours || row < hours.nightEnd - 1) return true;
  if (!hours.openTime || !hours.closeTime) return false;
  return row >= minutes(hours.openTime) && (isOverNight(hours) || row < closing(hours.closeTime) - 1);
}

/** The starts of the rows, in minutes after midnight. */
export function rowsOf({ openTimeMin, closeTimeMax }: Pick<WorkHoursMap, 'openTimeMin' | 'closeTimeMax'>): number[] {
  return Array.from({ length: (closeTimeMax - openTimeMin) * 2 }, (_, place) => openTimeMin * 60 + place * HALF_HOUR);
}

/** Half an hour, or a quarter where the day has no more than one half hour left. */
export function defaultEnd(workHours: WorkHoursMap, timeStart: number): number {
  const day = dayOf(timeStart);
  const later = rowsOf(workHours).filter((row) => row > minutesOf(timeStart) && isOpen(workHours, day, row));
  const hours = workHours[weekdayOf(timeStart)];
  const isLast = later.length < 2 && !(hours && isOverNight(hours));
  return timeStart + (isLast ? HALF_HOUR / 2 : HALF_HOUR) * MINUTE;
}

/** Moved to another day, a booking also ends there. One that goes on past midnight may only begin later. */
export function movedEnd(timeEnd: number, formerDay: Day, timeStart: number): number {
  const days = startOf(dayOf(timeStart)) - startOf(formerDay);
  return days > 0 && timeStart < timeEnd ? timeEnd : timeEnd + days;
}

/** Why an appointment can't have these times: a label key, with a clock time for each of its gaps. */
export interface TimeConflict {
  time: number;
  label: string;
  limitLabel: string;
  /** None on a closed day, of which the label says all. */
  limit: string;
}

/** Only whole hours count: who closes at 18:00 may still finish at 18:45. */
export function outsideHours(workHours: WorkHoursMap, timeStart: number, timeEnd: number): TimeConflict | undefined {
  const hours = workHours[weekdayOf(timeStart)];
  if (!hours) return undefined;
  const isAtNight = minutesOf(timeStart) < hours.nightEnd;
  if (!isAtNight && (!hours.openTime || !hours.closeTime)) {
    return { time: timeStart, label: '', limitLabel: 'LBL.APPOINTMENT.CLOSED_DAY', limit: '' };
  }
  const open = isAtNight ? 0 : minutes(hours.openTime!);
  const close = isAtNight ? hours.nightEnd : closing(hours.closeTime!);
  if (wholeHour(minutesOf(timeStart)) < wholeHour(open)) {
    const [label, limitLabel] = ['LBL.APPOINTMENT.START_TIME', 'LBL.APPOINTMENT.LESS_THEN_OPEN'];
    return { time: timeStart, label, limitLabel, limit: clockText(open) };
  }
  const isBeforeMidnight = close < open && dayOf(timeEnd) === dayOf(timeStart);
  if (!isBeforeMidnight && wholeHour(minutesOf(timeEnd)) > wholeHour(close)) {
    const [label, limitLabel] = ['LBL.APPOINTMENT.END_TIME', 'LBL.APPOINTMENT.MORE_THEN_CLOSE'];
    return { time: timeEnd, label, limitLabel, limit: clockText(close) };
  }
  return undefined;
}
