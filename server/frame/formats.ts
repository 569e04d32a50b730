import type { Country } from '#model/country';
import { realPhone } from '#model/owner';
import { countryOfPhone } from '#model/phone';
import { writtenPhone } from '#model/phone-numbers';
import type { Shop } from '#model/shop';
import type { Vehicle } from '#model/vehicle';
import { LARGEST_NUMBER } from './content.ts';
import countries from './countries.json' with { type: 'json' };
import { languageTag } from './labels.ts';
import { digitsOf } from './texts.ts';

const KILOMETRES_A_MILE = 1.609344;

// Figures are written as on the screens, whatever the language.
const twoDecimals = new Intl.NumberFormat('en-US', { minimumFractionDigits: 2, maximumFractionDigits: 2 });
const exact = new Intl.NumberFormat('en-US', { minimumFractionDigits: 2, maximumFractionDigits: 4 });
const plain = new Intl.NumberFormat('en-US', { maximumFractionDigits: 3 });

function signed(amount: number, write: (amount: number) => string): string {
  const text = write(Math.abs(amount));
  return amount < 0 && /[1-9]/.test(text) ? `−${text}` : text;
}

/** An amount in a column. */
export const figure = (amount: number) => signed(amount, (size) => twoDecimals.format(size));
/** A unit price or hours, which may be finer than a cent. */
export const fineFigure = (amount: number | null) => signed(amount ?? 0, (size) => exact.format(size));
export const count = (amount: number | null) => signed(amount ?? 0, (size) => plain.format(size));

/** An amount by itself, with the shop's currency. */
export function money(amount: number, { metricCurrency }: Pick<Shop, 'metricCurrency'>): string {
  const sign = !metricCurrency || metricCurrency === 'USD' ? '$' : `${metricCurrency}\u00a0`;
  return signed(amount, (size) => sign + twoDecimals.format(size));
}

/** Where the shop is: one from before it was asked is in the USA. */
export const homeOf = ({ addressCountry }: Pick<Shop, 'addressCountry'>): Country =>
  countries.find(({ code }) => code === addressCountry) ?? countries[0];

/** As the country writes it; only numbers from elsewhere need their calling code. */
export const phone = (number: string | null | undefined, shop: Pick<Shop, 'addressCountry'>): string =>
  writtenPhone(digitsOf(realPhone(number)), homeOf(shop));

/** For a link that rings it, from abroad, too. */
export function callable(number: string | null | undefined): string {
  const digits = digitsOf(realPhone(number));
  return digits.length === 10 && !countryOfPhone(digits, countries) ? digits : digits && `+${digits}`;
}

/** With its state, which says nothing alone. */
export const plateOf = ({ licensePlate, licenseState }: Pick<Vehicle, 'licensePlate' | 'licenseState'>) =>
  licensePlate ? [licensePlate, licenseState].filter(Boolean).join(' ') : '';

export function distance(miles: number, { metric }: Pick<Shop, 'metric'>): string {
  return metric === 'USA'
    ? `${plain.format(Math.trunc(miles))} mi`
    : `${plain.format(Math.round(miles * KILOMETRES_A_MILE))} km`;
}

export const milesOf = (kilometres: number) => Math.round(kilometres / KILOMETRES_A_MILE);

interface Address {
  addressStreet: string;
  addressCity: string;
  addressState: string;
  addressZip: string;
}
/** The street, and the town with its state. */
export function addressLines({ addressStreet, addressCity, addressState, addressZip }: Address): string[] {
  const state = [addressState, addressZip].filter(Boolean).join(' ');
  return [addressStreet, [addressCity, state].filter(Boolean).join(', ')].filter(Boolean);
}

/** As the shop's clock shows it, or the clock of whoever asks: its minutes behind UTC come with the address. */
function timeZoneOf({ timezone }: Pick<Shop, 'timezone'>, offset: string | undefined): string {
  if (timezone) return timezone;
  const minutes = Math.trunc(Number(offset)) || 0;
  if (Math.abs(minutes) > 14 * 60) return 'UTC';
  const two = (number: number) => String(Math.trunc(Math.abs(number))).padStart(2, '0');
  return `${minutes > 0 ? '-' : '+'}${two(minutes / 60)}:${two(minutes % 60)}`;
}

export interface Dates {
  /** December 18, 2026 */
  long: (time: number) => string;
  /** Dec 18, 2026 */
  short: (time: number) => string;
  /** December 18, 2026 at 8:40 AM */
  moment: (time: number) => string;
}

export function datesOf(shop: Pick<Shop, 'timezone' | 'addressCountry'>, language: string, offset?: string): Dates {
  const country = /^[A-Z]{2}$/i.test(shop.addressCountry) ? `-${shop.addressCountry}` : '';
  const timeZone = timeZoneOf(shop, offset);
  const format = (options: Intl.DateTimeFormatOptions) => {
    const dates = new Intl.DateTimeFormat([languageTag(language) + country, 'en-US'], { ...options, timeZone });
    // A quote may hold for ever.
    return (time: number) => dates.format(Math.min(time, LARGEST_NUMBER));
  };
  return {
    long: format({ dateStyle: 'long' }),
    short: format({ dateStyle: 'medium' }),
    moment: format({ dateStyle: 'long', timeStyle: 'short' }),
  };
}
