import type { ShopWorkDay } from '#model/shop';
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
/** Who closes at 0:00 closes at the end of the day. */
const spanOf = ({ openTime, closeTime }: ShopWorkDay) =>
  openTime && closeTime ? [minutesOf(openTime) * MINUTE, (minutesOf(closeTime) || 24 * 60) * MINUTE] : [0, 0];

/** The hours in which a shop works. One that has told none works at any. */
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
    return new OpenHours(store.open(timetableTable).get(shopId)?.workHours ?? [], timeZoneAt(store, shopId));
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
    let day = dayOf(time, this.timeZone);
    let now = time - this.startOf(day);
    day = later(day, { days: 7 * weeks });
    for (;;) {
      const [open, close] = this.week[new Date(day).getUTCDay()];
      const from = Math.max(now, open);
      if (from < close && left <= close - from) return this.startOf(day) + from + left;
      left -= Math.max(0, close - from);
      day = later(day, { days: 1 });
      now = 0;
    }
  }

  /** When work began that has taken so many minutes until then. */
  before(time: number, minutes: number): number {
    if (!this.length) return time - minutes * MINUTE;
    let left = minutes * MINUTE;
    let day = dayOf(time, this.timeZone);
    let now = time - this.startOf(day);
    for (;;) {
      const [open, close] = this.week[new Date(day).getUTCDay()];
      const to = Math.min(now, close);
      if (to > open && left <= to - open) return this.startOf(day) + to - left;
      left -= Math.max(0, to - open);
      day = later(day, { days: -1 });
      now = Infinity;
    }
  }
}
