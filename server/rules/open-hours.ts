import { dayCodes, type ShopWorkDay } from '#model/shop';
import type { Store } from '../frame/store.ts';
import { timetableTable } from '../tables/shop.ts';
import { dayOf, later } from './report-periods.ts';
import { timeZoneAt } from './shop-day.ts';
import { startOfDay } from './time-zones.ts';

const MINUTE = 60_000;
/** A step may be given any time; nobody plans beyond a hundred years. */
const MOST_WEEKS = 5200;

/** Midnights: a board asks for the same few hundreds of times. */
const starts = new Map<string, number>();
const MOST_STARTS = 1000;

const minutesOf = (time: string) => Number(time.slice(0, 2)) * 60 + Number(time.slice(3));
/** Who closes at 0:00 closes at the end of the day, and some close after midnight. */
function spanOf({ openTime, closeTime }: ShopWorkDay): number[] {
  if (!openTime || !closeTime) return [0, 0];
  const [open, close] = [minutesOf(openTime), minutesOf(closeTime) || 24 * 60];
  return [open * MINUTE, (close < open ? close + 24 * 60 : close) * MINUTE];
}

/** Those of a shop that has told none: nobody works on its cars at night. */
const usual = dayCodes.map((dayCode, day): ShopWorkDay => {
  const [openTime, closeTime] = day === 0 || day === 6 ? [null, null] : ['08:00', '18:00'];
  return { dayCode, openTime, closeTime };
});

/** The hours in which a shop works; without any, all of them count. */
export class OpenHours {
  /** In minutes. */
  readonly longestDay: number;
  private readonly week: number[][];
  private readonly length: number;
  private readonly timeZone: string | undefined;

  constructor(workHours: ShopWorkDay[], timeZone?: string) {
    this.week = workHours.map(spanOf);
    const lengths = this.week.map(([open, close]) => Math.max(0, close - open));
    this.length = lengths.reduce((sum, length) => sum + length, 0);
    this.longestDay = Math.max(...lengths, 0) / MINUTE || 24 * 60;
    this.timeZone = timeZone;
  }

  static of(store: Store, shopId: number): OpenHours {
    const told = store.open(timetableTable).get(shopId)?.workHours ?? [];
    const isTold = told.some((day) => spanOf(day)[1]);
    return new OpenHours(isTold ? told : usual, timeZoneAt(store, shopId));
  }

  private startOf(day: string): number {
    const key = `${this.timeZone} ${day}`;
    const start = starts.get(key) ?? startOfDay(this.timeZone, day);
    if (starts.size > MOST_STARTS) starts.clear();
    starts.set(key, start);
    return start;
  }

  /** When so many minutes of work have passed; without any, the next moment in which somebody works. */
  after(time: number, minutes: number): number {
    if (!this.length) return time + minutes * MINUTE;
    const work = minutes * MINUTE;
    const weeks = Math.min(MOST_WEEKS, Math.max(0, Math.ceil(work / this.length) - 1));
    let left = Math.min(this.length, work - weeks * this.length);
    const today = dayOf(time, this.timeZone);
    // The day before may still go on.
    const yesterday = later(today, { days: -1 });
    const begun = [yesterday, today].map((day) => time - this.startOf(day));
    let day = later(yesterday, { days: 7 * weeks });
    for (;;) {
      const [open, close] = this.week[new Date(day).getUTCDay()];
      const from = Math.max(begun.shift() ?? 0, open);
      if (from < close && left <= close - from) return this.startOf(day) + from + left;
      left -= Math.max(0, close - from);
      day = later(day, { days: 1 });
    }
  }

  /** How many minutes of work lie between two moments. */
  between(from: number, to: number): number {
    if (!this.length) return (to - from) / MINUTE;
    const [begun, last] = [from, to].map((time) => dayOf(time, this.timeZone));
    let work = 0;
    // The day before may still go on.
    for (let day = later(begun, { days: -1 }); day <= last;) {
      const week = later(day, { days: 7 });
      const isWhole = day > begun && week < last;
      const [open, close] = this.week[new Date(day).getUTCDay()].map((time) => this.startOf(day) + time);
      work += isWhole ? this.length : Math.max(0, Math.min(close, to) - Math.max(open, from));
      day = isWhole ? week : later(day, { days: 1 });
    }
    return work / MINUTE;
  }

  /** When work began that has taken so many minutes until then. */
  before(time: number, minutes: number): number {
    if (!this.length) return time - minutes * MINUTE;
    let left = minutes * MINUTE;
    let day = dayOf(time, this.timeZone);
    for (;;) {
      const [open, close] = this.week[new Date(day).getUTCDay()];
      const to = Math.min(time - this.startOf(day), close);
      if (to > open && left <= to - open) return this.startOf(day) + to - left;
      left -= Math.max(0, to - open);
      day = later(day, { days: -1 });
    }
  }
}
