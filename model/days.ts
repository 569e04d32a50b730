import { numberLocales } from './country.ts';

/** 2027-01-14 */
export type Day = string;

/** Their official form is another one, which computers know alone. */
const dayFirst = ['MT', 'SE', 'ZA'];
const orders = new Map<string, boolean>(dayFirst.map((country) => [country, true]));

/** Whether people there write the 14th of January as 14-01, not as 01-14. */
export function isDayFirst(country: string | null | undefined): boolean {
  if (!country) return false;
  const known = orders.get(country);
  if (known !== undefined) return known;
  const parts = new Intl.DateTimeFormat(numberLocales(country)).formatToParts();
  const names = parts.map(({ type }) => type);
  const isFirst = names.indexOf('day') < names.indexOf('month');
  orders.set(country, isFirst);
  return isFirst;
}

const two = (part: number | string) => String(part).padStart(2, '0');

/** All that screens show of a moment: its day, or its day and time, as the fields write them in which they are typed. */
const dayForms = { day: 'MM-dd-yyyy', moment: 'MM-dd-yyyy hh:mm\u00a0a' };
export type DayForm = keyof typeof dayForms;

/** In the order of that country. */
export const patternIn = (country: string | null | undefined, form: DayForm): string =>
  isDayFirst(country) ? dayForms[form].replace('MM-dd', 'dd-MM') : dayForms[form];

/** By the device's clock, or by that of the date. */
export function dayText(
  time: Date | number | string,
  country: string | null | undefined,
  form: DayForm = 'day',
): string {
  const date = time instanceof Date ? time : new Date(time);
  const hours = date.getHours();
  const parts: Record<string, string> = {
    MM: two(date.getMonth() + 1),
    dd: two(date.getDate()),
    yyyy: String(date.getFullYear()),
    hh: two(hours % 12 || 12),
    mm: two(date.getMinutes()),
    a: hours < 12 ? 'AM' : 'PM',
  };
  return patternIn(country, form).replace(/[a-z]+/gi, (part) => parts[part]);
}

/** There is no February 30th, whatever a date makes of it. */
function dayOf(year: number, month: string, date: string): Day | null {
  const day = `${year}-${two(month)}-${two(date)}`;
  const time = new Date(`${day}T00:00Z`);
  return year > 1900 && time.getTime() && time.toISOString().startsWith(day) ? day : null;
}

const DATE = /^(\d{1,2})([-./])(\d{1,2})(?:\2(\d{4}|\d\d)?)?$/;
const YEAR_FIRST = /^(\d{4})([-./])(\d{1,2})\2(\d{1,2})$/;

/**
 * The day that somebody has typed, null unless all of it can be read in the order of that country. One without a year
 * is the next of that name after today, or the last one before it.
 */
export function readDay(
  typed: string,
  country: string | null | undefined,
  today: Day,
  nearest: 'next' | 'last' = 'last',
): Day | null {
  const [, whole, , ...rest] = YEAR_FIRST.exec(typed.trim()) ?? [];
  if (whole) return dayOf(Number(whole), rest[0], rest[1]);
  const [, first, , second, year] = DATE.exec(typed.trim()) ?? [];
  if (!first) return null;
  const [month, date] = isDayFirst(country) ? [second, first] : [first, second];
  const present = Number(today.slice(0, 4));
  if (year) return dayOf(year.length > 2 ? Number(year) : nearCentury(Number(year), present), month, date);
  const day = dayOf(present, month, date);
  if (!day || (nearest === 'next' ? day >= today : day <= today)) return day;
  return dayOf(nearest === 'next' ? present + 1 : present - 1, month, date);
}

const nearCentury = (year: number, present: number) => (2000 + year > present + 50 ? 1900 : 2000) + year;

const TIME = /^(\d{1,2})(?::(\d{1,2})|[.h]?(\d\d))?\s*(?:([ap])\.?(?:\s?m\.?)?|h(?:rs?\.?)?|uhr)?$/i;

/**
 * The time that somebody has typed, such as 8, 17.30 and 7:30am, as 07:30; null when it is none. Without am or pm it is
 * in the afternoon where only that is likely.
 */
export function readTime(typed: string, isLikely: (time: string) => boolean = () => true): string | null {
  const [, hour, minute, digits = minute ?? '0', half] = TIME.exec(typed.trim()) ?? [];
  const [hours, minutes] = [Number(hour), Number(digits)];
  const at = (hour: number) => `${two(hour)}:${two(minutes)}`;
  if (!hour || minutes > 59) return null;
  if (half) return hours > 12 ? null : at((hours % 12) + (half.toLowerCase() === 'p' ? 12 : 0));
  if (hours > 23) return at(hours) === '24:00' ? '24:00' : null;
  return hours > 0 && hours < 12 && !isLikely(at(hours)) && isLikely(at(hours + 12)) ? at(hours + 12) : at(hours);
}
