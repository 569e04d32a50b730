const KILOMETRES_A_MILE = 1.609344;
const format = new Intl.NumberFormat('en-US');

/** A mileage, as a number or as typed. */
function numberOf(value: unknown): number {
  if (typeof value === 'number') return Math.abs(value) || 0;
  const text = String(value ?? '').trim();
  // Points that part groups of three are separators, as in '12.345'; any other point begins the decimals.
  const [, grouped] = /^([1-9]\d{0,2}(?:\.\d{3})+)(?:,\d*)?$/.exec(text) ?? [];
  return Number.parseFloat((grouped?.replaceAll('.', '') ?? text).replace(/[^\d.]/g, '')) || 0;
}

/**
 * Distances are kept in miles: gives one in the shop's unit, or with `toMiles` one in the shop's unit as miles. Those
 * have a tenth, or another number of kilometres would come back.
 */
export function formatDistance(value: unknown, unit: string | null, toMiles = false): string {
  const number = numberOf(value);
  if (unit !== 'km') return format.format(Math.trunc(number));
  return format.format(
    toMiles ? Math.round((number / KILOMETRES_A_MILE) * 10) / 10 : Math.round(number * KILOMETRES_A_MILE),
  );
}
