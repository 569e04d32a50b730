const KILOMETRES_A_MILE = 1.609344;

/** Whole part of a mileage, as a number or as typed. */
function wholeNumber(value: unknown): number {
  if (typeof value === 'number') return Math.trunc(Math.abs(value)) || 0;
  const text = String(value ?? '').trim();
  // Points that part groups of three are separators, as in '12.345'; any other point begins the decimals.
  const whole = /^[1-9]\d{0,2}(\.\d{3})+$/.test(text) ? text : text.split('.')[0];
  return Number(whole.replace(/[^0-9]/g, ''));
}

/** Distances are kept in miles: gives one in the shop's unit, or with `toMiles` one in the shop's unit as miles. */
export function formatDistance(value: unknown, unit: string | null, toMiles = false): string {
  const number = wholeNumber(value);
  const converted = toMiles ? number / KILOMETRES_A_MILE : number * KILOMETRES_A_MILE;
  return String(unit === 'km' ? Math.round(converted) : number).replace(/\B(?=(\d{3})+$)/g, ',');
}
