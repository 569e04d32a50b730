/** A chart's dates: yyyy-MM-dd for a day, yyyy-MM for a month. */
export function dateTexts(language: string | null) {
  const write = (options: Intl.DateTimeFormatOptions) => {
    const format = new Intl.DateTimeFormat([language?.toLowerCase() || 'en', 'en'], { ...options, timeZone: 'UTC' });
    return (date: string) => format.format(new Date(date));
  };
  const month = { short: write({ month: 'short' }), long: write({ month: 'long', year: 'numeric' }) };
  const day = { short: write({ month: 'short', day: 'numeric' }), long: write({ dateStyle: 'long' }) };
  const kindOf = (date: string) => (date.length > 7 ? day : month);
  return { short: (date: string) => kindOf(date).short(date), long: (date: string) => kindOf(date).long(date) };
}
