import { type Country, numberLocales } from '#model/country';
import { hasCents } from '#model/currencies';
import { realPhone } from '#model/owner';
import { countryOfPhone, isLandline } from '#model/phone';
import { writtenPhone } from '#model/phone-numbers';
import type { Shop } from '#model/shop';
import type { Vehicle } from '#model/vehicle';
import { LARGEST_NUMBER } from './content.ts';
import countries from './countries.json' with { type: 'json' };
import { digitsOf } from './texts.ts';

const KILOMETRES_A_MILE = 1.609344;

/** Papers write numbers as the shop's country does. Without one they have the form of the screens. */
type Place = Partial<Pick<Shop, 'addressCountry' | 'metricCurrency'>>;

/** To make one takes longer than to write a hundred numbers with it. */
const formats = new Map<string, Intl.NumberFormat>();

/** With so many decimals. */
function write(amount: number, { addressCountry }: Place, least: number, most = least, style?: 'percent'): string {
  const key = [addressCountry, least, most, style].join();
  const options = {
    minimumFractionDigits: least,
    maximumFractionDigits: most,
    numberingSystem: 'latn',
    style,
  } as const;
  const format = formats.get(key) ?? new Intl.NumberFormat(numberLocales(addressCountry), options);
  formats.set(key, format);
  // Not every font has the narrow blank.
  return format.format(amount).replaceAll('\u202f', '\u00a0');
}

function signed(amount: number, write: (amount: number) => string): string {
  const text = write(Math.abs(amount));
  return amount < 0 && /[1-9]/.test(text) ? `−${text}` : text;
}

const centsIn = (place: Place) => (hasCents(place) ? 2 : 0);

/** An amount in a column. */
export const figure = (amount: number, place: Place = {}) =>
  signed(amount, (size) => write(size, place, centsIn(place)));
/** Prices of one unit and hours may be finer than a cent. */
export const unitPrice = (amount: number | null, place: Place = {}) =>
  signed(amount ?? 0, (size) => write(size, place, centsIn(place), 4));
export const fineFigure = (amount: number | null, place: Place = {}) =>
  signed(amount ?? 0, (size) => write(size, place, 2, 4));
export const count = (amount: number | null, place: Place = {}) =>
  signed(amount ?? 0, (size) => write(size, place, 0, 3));
export const percentage = (percent: number, place: Place = {}) => write(percent / 100, place, 0, 3, 'percent');

/** An amount by itself, with the shop's currency. */
export function money(amount: number, place: Pick<Shop, 'metricCurrency'> & Place): string {
  const { metricCurrency } = place;
  const sign = !metricCurrency || metricCurrency === 'USD' ? '$' : `${metricCurrency}\u00a0`;
  return signed(amount, (size) => sign + write(size, place, centsIn(place)));
}

/** Where the shop is: one from before it was asked is in the USA. */
export const homeOf = ({ addressCountry }: Pick<Shop, 'addressCountry'>): Country =>
  countries.find(({ code }) => code === addressCountry) ?? countries[0];

/** As the country writes it; only numbers from elsewhere need their calling code. */
export const phone = (number: string | null | undefined, shop: Pick<Shop, 'addressCountry'>): string =>
  writtenPhone(digitsOf(realPhone(number)), homeOf(shop));

/** For a link that rings it, from abroad, too. */
export function callable(number: string | null | undefined, shop: Pick<Shop, 'addressCountry'>): string {
  const digits = digitsOf(realPhone(number));
  const hasCode = digits.length !== 10 || !!countryOfPhone(digits, countries) || isLandline(digits, homeOf(shop));
  return hasCode ? digits && `+${digits}` : digits;
}

/** With its state, which says nothing alone. */
export const plateOf = ({ licensePlate, licenseState }: Pick<Vehicle, 'licensePlate' | 'licenseState'>) =>
  licensePlate ? [licensePlate, licenseState].filter(Boolean).join(' ') : '';

export const distance = (miles: number, { metric, ...place }: Pick<Shop, 'metric'> & Place): string =>
  metric === 'USA'
    ? `${write(Math.trunc(miles), place, 0)} mi`
    : `${write(Math.round(miles * KILOMETRES_A_MILE), place, 0)} km`;

/** Whether the shop also reads temperatures and pressures as Americans do. British cars have only miles. */
export const isAmerican = ({ metric, addressCountry }: Pick<Shop, 'metric' | 'addressCountry'>): boolean =>
  metric === 'USA' && addressCountry !== 'GB';

/** To a tenth, or another number of kilometres would come back. */
export const milesOf = (kilometres: number) => Math.round((kilometres / KILOMETRES_A_MILE) * 10) / 10;

interface Address {
  addressStreet: string;
  addressCity: string;
  addressState: string;
  addressZip: string;
}
/** Where the postal code stands before the town, as on the continent of Europe. */
const codeFirst = new Set(
  'AD AL AR AT BA BE BG CH CL CY CZ DE DK ES FI FR GR HR HU IS IT LI LU MC ME MK MX NL NO PL PT RO RS SE SI SK SM TR UY VA XK'.split(
    ' ',
  ),
);

/** The street, and the town with its state, as they are written in the shop's country. */
export function addressLines(
  { addressStreet, addressCity, addressState, addressZip }: Address,
  { addressCountry }: Pick<Shop, 'addressCountry'>,
): string[] {
  const isCodeFirst = codeFirst.has(addressCountry);
  const town = [isCodeFirst && addressZip, addressCity].filter(Boolean).join(' ');
  const state = [addressState, !isCodeFirst && addressZip].filter(Boolean).join(' ');
  return [addressStreet, [town, state].filter(Boolean).join(', ')].filter(Boolean);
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

/** The language most spoken in a country. */
export const languageIn = (country: string) => new Intl.Locale(`und-${country}`).maximize().language;

export function datesOf(shop: Pick<Shop, 'timezone' | 'addressCountry'>, language: string, offset?: string): Dates {
  const code = /^[A-Z]{2}$/i.test(language) ? language.toLowerCase() : 'en';
  const country = /^[A-Z]{2}$/i.test(shop.addressCountry) ? `-${shop.addressCountry}` : '';
  const timeZone = timeZoneOf(shop, offset);
  const format = (options: Intl.DateTimeFormatOptions) => {
    // Some countries have other years and digits, which neither the amounts nor the screens have.
    const usual = { calendar: 'gregory', numberingSystem: 'latn', timeZone };
    const dates = new Intl.DateTimeFormat([code + country, 'en-US'], { ...options, ...usual });
    // A quote may hold for ever.
    return (time: number) => dates.format(Math.min(time, LARGEST_NUMBER));
  };
  return {
    long: format({ dateStyle: 'long' }),
    short: format({ dateStyle: 'medium' }),
    moment: format({ dateStyle: 'long', timeStyle: 'short' }),
  };
}
