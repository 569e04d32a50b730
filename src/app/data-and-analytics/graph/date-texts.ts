import { addDays } from 'date-fns/addDays';
import { differenceInCalendarDays } from 'date-fns/differenceInCalendarDays';
import { format } from 'date-fns/format';
import { min } from 'date-fns/min';
import { parseISO } from 'date-fns/parseISO';

/** A chart's dates: yyyy-MM-dd for a day, yyyy-MM for a month. */
export function dateTexts(language: string | null) {
  const write = (options: Intl.DateTimeFormatOptions) => {
    const texts = new Intl.DateTimeFormat([language?.toLowerCase() || 'en', 'en'], { ...options, timeZone: 'UTC' });
    return (date: string, last = date) => texts.formatRange(new Date(date), new Date(last));
  };
  const month = { short: write({ month: 'short' }), long: write({ month: 'long', year: 'numeric' }) };
  const day = { short: write({ month: 'short', day: 'numeric' }), long: write({ dateStyle: 'long' }) };
  const kindOf = (date: string) => (date.length > 7 ? day : month);
  return {
    short: (date: string) => kindOf(date).short(date),
    long: (date: string, last?: string) => kindOf(date).long(date, last),
  };
}

/** A column may stand for a week, the last one for less. */
export function lastDayOf(column: string, columns: string[], end: number): string {
  const isWeekly = columns.length > 1 && differenceInCalendarDays(columns[1], columns[0]) === 7;
  return isWeekly ? format(min([addDays(parseISO(column), 6), end]), 'yyyy-MM-dd') : column;
}
