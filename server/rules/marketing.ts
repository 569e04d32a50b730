import { addMonths } from 'date-fns/addMonths';
import { addYears } from 'date-fns/addYears';
import { addDays } from 'date-fns/addDays';
import { addWeeks } from 'date-fns/addWeeks';
import { format } from 'date-fns/format';
import type { CampaignType, EmailTemplate, RecurPeriod, RecurType } from '#model/marketing';
import { dayOf } from './report-periods.ts';
import { startOfDay } from './time-zones.ts';

/** The loyalty program finds it by its subject. */
export const BIRTHDAY = { title: 'KVX_BIRTHDAY', subject: 'Happy Birthday!', template: 'KVX Birthday' };

interface Supplied {
  title: string;
  template: string;
  campaignType: CampaignType;
  recurType: RecurType;
  recurPeriod: RecurPeriod;
  /** The day on which it first goes out, by the shop's today. */
  first?: (today: string) => string;
}

/** Of these there are texts in all languages; a shop's own campaign says its subject. */
export const isSupplied = (title: string) => title === BIRTHDAY.title || !!suppliedType(title);
export const suppliedType = (title: string) =>
  suppliedCampaigns.find((campaign) => campaign.title === title)?.campaignType;

/** At noon a date is the same for every summer time. */
const noonOf = (day: string) => new Date(`${day}T12:00`);
const dateOf = (date: Date) => format(date, 'yyyy-MM-dd');
const nextMonth = (today: string) => dateOf(addMonths(noonOf(today), 1)).slice(0, 8);

const atOnce = { recurType: 'ONCE', recurPeriod: 'INSTANT' } as const;

/** The e-mails that every shop gets with its account; it turns on those that it wants. */
export const suppliedCampaigns: Supplied[] = [
  { title: 'KVX_WELCOME', template: 'KVX Welcome', campaignType: 'WELCOME_EMAIL', ...atOnce },
  { title: 'KVX_REMINDERS', template: 'KVX Reminder', campaignType: 'REMINDERS_EMAIL', ...atOnce },
  { title: 'KVX_AFTER_REPAIR', template: 'KVX After repair', campaignType: 'AFTER_REPAIR_EMAIL', ...atOnce },
  {
    title: 'KVX_PROMOTION',
    template: 'KVX Promotion',
    campaignType: 'PROMOTION_EMAIL',
    recurType: 'RECUR',
    recurPeriod: 'MONTH',
    first: (today) => `${nextMonth(today)}15`,
  },
  { title: 'KVX_APP_UPDATES', template: 'KVX App updates', campaignType: 'APP_UPDATES_EMAIL', ...atOnce },
  {
    title: 'KVX_NEWSLETTERS',
    template: 'KVX Newsletter',
    campaignType: 'NEWSLETTERS_EMAIL',
    recurType: 'RECUR',
    recurPeriod: 'MONTH',
    first: (today) => `${nextMonth(today)}01`,
  },
  {
    title: 'KVX_HOLIDAYS',
    template: 'KVX Holidays',
    campaignType: 'HOLIDAYS_EMAIL',
    recurType: 'RECUR',
    recurPeriod: 'YEAR',
    first: (today) => `${Number(today.slice(0, 4)) + (today.slice(5) < '12-20' ? 0 : 1)}-12-20`,
  },
];

const steps: Partial<Record<RecurPeriod, (date: Date, count: number) => Date>> = {
  DAY: addDays,
  WEEK: addWeeks,
  MONTH: addMonths,
  YEAR: addYears,
};

/** When an e-mail that is repeated since `first` goes out next; nothing when it only went once. */
export function nextTime(
  first: number,
  { recurType, recurPeriod }: { recurType: RecurType; recurPeriod: RecurPeriod },
  now: number,
  timeZone: string | undefined,
): number | null {
  // It was also sent by hand before.
  if (first > now) return first;
  const step = steps[recurPeriod];
  if (recurType === 'ONCE' || !step) return null;
  const day = dayOf(first, timeZone);
  const hour = first - startOfDay(timeZone, day);
  let next = first;
  for (let count = 1; next <= now; count++) next = startOfDay(timeZone, dateOf(step(noonOf(day), count))) + hour;
  return next;
}

/** MM-DD of a customer's birthday, which stands there as a date or in milliseconds. */
function birthdayOf(birthday: unknown): string | undefined {
  const date = new Date(Number(birthday));
  const text = Number.isNaN(date.getTime()) ? String(birthday) : date.toISOString();
  return /^\d{4}-(\d\d-\d\d)/.exec(text)?.[1];
}

/** `today` is a date of the shop. Who was born on a 29 February has it on the 28th of other years. */
export function isBirthday(birthday: unknown, today: string): boolean {
  const [year, day] = [Number(today.slice(0, 4)), today.slice(5)];
  const isLeapYear = new Date(Date.UTC(year, 1, 29)).getUTCMonth() === 1;
  const born = birthdayOf(birthday);
  return born === day || (born === '02-29' && day === '02-28' && !isLeapYear);
}

// How letters look

type Shape = 'PICTURE' | 'COLUMNS' | 'BANNER' | 'LETTER' | 'VOUCHER' | 'LIST';
export interface Look {
  id: string;
  name: string;
  colour: string;
  shape: Shape;
}

const BLUE = '#0b57a4';
const looks: Omit<Look, 'id'>[] = [
  { name: 'KVX Welcome', colour: BLUE, shape: 'PICTURE' },
  { name: 'KVX Reminder', colour: BLUE, shape: 'PICTURE' },
  { name: 'KVX After repair', colour: BLUE, shape: 'PICTURE' },
  { name: 'KVX Promotion', colour: BLUE, shape: 'PICTURE' },
  { name: 'KVX App updates', colour: BLUE, shape: 'PICTURE' },
  { name: 'KVX Newsletter', colour: BLUE, shape: 'PICTURE' },
  { name: 'KVX Holidays', colour: BLUE, shape: 'PICTURE' },
  { name: 'KVX Birthday', colour: BLUE, shape: 'PICTURE' },
  { name: 'Two columns', colour: BLUE, shape: 'COLUMNS' },
  { name: 'Green banner', colour: '#1d7a46', shape: 'BANNER' },
  { name: 'Plain letter', colour: BLUE, shape: 'LETTER' },
  { name: 'Voucher', colour: '#9a5b00', shape: 'VOUCHER' },
  { name: 'Dark list', colour: '#17212b', shape: 'LIST' },
  { name: 'Red banner', colour: '#b3261e', shape: 'BANNER' },
  { name: 'Green letter', colour: '#1d7a46', shape: 'LETTER' },
];
/** Ids are never 0, which stands for none. */
export const emailLooks: Look[] = looks.map((look, place) => ({ ...look, id: String(place + 1) }));

export const lookOf = (id: EmailTemplate['id'] | null) => emailLooks.find((look) => look.id === id);
export const lookNamed = (name: string) => emailLooks.find((look) => look.name === name)!;

const bar = (x: number, y: number, width: number, height = 3, colour = '#c3ccd7') =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" fill="${colour}"/>`;
const lines = (x: number, width: number, ...tops: number[]) => tops.map((y) => bar(x, y, width)).join('');
const GREY = '#dce3eb';

const shapes: Record<Shape, (colour: string) => string> = {
  PICTURE: (colour) =>
    bar(0, 0, 100, 26, colour) +
    bar(10, 36, 80, 34, GREY) +
    lines(10, 80, 80, 87) +
    bar(10, 94, 52) +
    bar(30, 106, 40, 9, colour),
  COLUMNS: (colour) =>
    bar(37, 8, 27, 12, colour) +
    bar(22, 29, 57, 5, '#17212b') +
    lines(8, 85, 44, 51) +
    bar(8, 58, 60) +
    bar(8, 72, 39, 36, GREY) +
    bar(53, 72, 39, 36, GREY),
  BANNER: (colour) =>
    bar(0, 0, 100, 58, colour) +
    bar(18, 20, 64, 5, '#fff') +
    bar(28, 33, 44, 5, '#fff') +
    lines(10, 80, 70, 78) +
    bar(10, 86, 50) +
    bar(10, 101, 34, 10, colour),
  LETTER: (colour) =>
    bar(10, 12, 34, 6, colour) +
    lines(10, 80, 30, 38, 46, 54) +
    bar(10, 62, 54) +
    lines(10, 80, 76, 84) +
    bar(10, 107, 34, 4, '#17212b'),
  VOUCHER: (colour) =>
    bar(10, 10, 80, 44, '#ffecc9') +
    bar(24, 25, 52, 5, colour) +
    bar(30, 37, 40, 5, colour) +
    lines(10, 80, 66, 74) +
    bar(10, 82, 46) +
    bar(30, 100, 40, 10, colour),
  LIST: (colour) =>
    bar(0, 0, 100, 20, colour) +
    [30, 60, 90].map((y) => bar(9, y, 25, 23, GREY) + bar(42, y + 5, 49) + bar(42, y + 13, 30)).join(''),
};

/** A small picture of letters that look so. */
export const pictureOf = ({ colour, shape }: Look) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-8 -8 116 136" width="464" height="544">
<path fill="#fff" stroke="${GREY}" d="M0 0h100v120H0z"/>${shapes[shape](colour)}</svg>`;
