type Width = 'short' | 'long';

/** To make one takes longer than to write a hundred names with it. */
const formats = new Map<string, Intl.DateTimeFormat>();

/** Dates keep their pattern in every language; only the names in them are the user's, as the page has it. */
function nameOf(time: number, options: Intl.DateTimeFormatOptions): string {
  const language = document.documentElement.lang || 'en';
  const key = language + JSON.stringify(options);
  const format = formats.get(key) ?? new Intl.DateTimeFormat(language, { ...options, timeZone: 'UTC' });
  formats.set(key, format);
  return format.format(time);
}

/** Of the month in which the time lies, in UTC. */
export const monthName = (time: number, month: Width) => nameOf(time, { month });
export const weekdayName = (time: number, weekday: Width) => nameOf(time, { weekday });

/** Thu, January 14, of 2027-01-14 */
export function longDayText(day: string): string {
  const time = Date.parse(day);
  return `${weekdayName(time, 'short')}, ${monthName(time, 'long')} ${+day.slice(8)}`;
}

/** The same with its year, unless that is the present one. */
export function wholeDayText(day: string): string {
  const year = day.slice(0, 4);
  return longDayText(day) + (+year === new Date().getFullYear() ? '' : `, ${year}`);
}
