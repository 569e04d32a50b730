import type { ReportPeriod } from '#model/report';
import type { Shop } from '#model/shop';
import { startOfDay, zonesOf } from './time-zones.ts';

/** Both ends belong to it. */
export interface Span {
  from: number;
  to: number;
  /** Whose days these are. */
  timeZone: string | undefined;
}

type Place = Pick<Shop, 'timezone' | 'addressCountry'>;

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;
/** So many columns fit a chart; days that are more become weeks, and these become months. */
const [MOST_DAYS, MOST_WEEKS] = [31, 16];

/** To make one takes longer than to write a thousand days with it. */
const calendars = new Map<string | undefined, Intl.DateTimeFormat>();

export function dayOf(time: number, timeZone: string | undefined): string {
  const calendar = calendars.get(timeZone) ?? new Intl.DateTimeFormat('en-CA', { timeZone });
  calendars.set(timeZone, calendar);
  return calendar.format(time);
}

/** Its first day and its last. */
export function daysOf({ from, to, timeZone }: Span): string {
  const [first, last] = [from, to].map((time) => dayOf(time, timeZone));
  return first === last ? first : `${first} – ${last}`;
}

const startsDay = (time: number, timeZone: string | undefined) => startOfDay(timeZone, dayOf(time, timeZone)) === time;

/** Days are written yyyy-MM-dd. */
export function later(day: string, { days = 0, months = 0 }): string {
  const [year, month, date] = day.split('-').map(Number);
  return new Date(Date.UTC(year, month - 1 + months, date + days)).toISOString().slice(0, 10);
}

/** A period begins at midnight where it was chosen: whoever is elsewhere than the shop has other days. */
function timeZoneOf({ startTimeEpoch: start, endTimeEpoch: end }: ReportPeriod, shop: Place): string | undefined {
  const own = shop.timezone || undefined;
  // No clock is set to other minutes.
  if (start % (15 * MINUTE) || startsDay(start, own)) return own;
  // Its clocks may change within the period.
  const near = zonesOf(shop.addressCountry).find(
    (zone) => startsDay(start, zone) && (startsDay(end, zone) || startsDay(end + 1, zone)),
  );
  if (near) return near;
  const behind = Math.round((start % DAY) / MINUTE);
  const minutes = behind > 12 * 60 ? behind - 24 * 60 : behind;
  const two = (number: number) => String(Math.trunc(Math.abs(number))).padStart(2, '0');
  return `${minutes > 0 ? '-' : '+'}${two(minutes / 60)}:${two(minutes % 60)}`;
}

/** An end at midnight stands for the whole day that begins then. */
export function spanOf(period: ReportPeriod, shop: Place): Span {
  const { startTimeEpoch, endTimeEpoch } = period;
  const timeZone = timeZoneOf(period, shop);
  const to = startsDay(endTimeEpoch, timeZone)
    ? startOfDay(timeZone, later(dayOf(endTimeEpoch, timeZone), { days: 1 })) - 1
    : endTimeEpoch;
  return { from: startTimeEpoch, to, timeZone };
}

/** The columns of a chart: days, weeks or months, as many as can be read. A month is written yyyy-MM. */
export function slicesOf({ from, to, timeZone }: Span): (Span & { name: string })[] {
  const days = (to - from) / DAY;
  const isByMonth = days > MOST_WEEKS * 7;
  const step = isByMonth ? { months: 1 } : { days: days > MOST_DAYS + 1 ? 7 : 1 };
  const slices: (Span & { name: string })[] = [];
  let day = dayOf(from, timeZone);
  for (let start = from; start <= to;) {
    const name = isByMonth ? day.slice(0, 7) : day;
    day = later(isByMonth ? `${name}-01` : day, step);
    const next = startOfDay(timeZone, day);
    slices.push({ name, from: start, to: Math.min(next - 1, to), timeZone });
    start = next;
  }
  return slices;
}
