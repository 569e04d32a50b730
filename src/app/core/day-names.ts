/** To make one takes longer than to write a hundred names with it. */
const formats = new Map<string, Intl.DateTimeFormat>();

/** The names are the user's, as the page has it; with a country, days stand as people write them there. */
function nameOf(time: number, options: Intl.DateTimeFormatOptions, country?: string | null): string {
  const language = [document.documentElement.lang || 'en', country].filter(Boolean).join('-');
  const key = language + JSON.stringify(options);
  const format = formats.get(key) ?? new Intl.DateTimeFormat(language, { ...options, timeZone: 'UTC' });
  formats.set(key, format);
  return format.format(time);
}

export const weekdayName = (time: number, weekday: 'short' | 'long') => nameOf(time, { weekday });

const longDay = { weekday: 'short', month: 'long', day: 'numeric' } as const;

/** Thu, January 14, of 2027-01-14 */
export const longDayText = (day: string, country: string | null) => nameOf(Date.parse(day), longDay, country);

/** The same with its year, unless that is the present one. */
export function wholeDayText(day: string, country: string | null): string {
  const isThisYear = +day.slice(0, 4) === new Date().getFullYear();
  return isThisYear ? longDayText(day, country) : nameOf(Date.parse(day), { ...longDay, year: 'numeric' }, country);
}
