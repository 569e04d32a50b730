import type { Country } from './country.ts';

/** Each '#' takes a digit. What follows the last digit is not written, digits without a place are dropped. */
export function applyPhoneMask(mask: string, digits: string): string {
  let text = '';
  let next = 0;
  for (const place of mask) {
    if (next === digits.length) break;
    text += place === '#' ? digits[next++] : place;
  }
  return text;
}

/** Some layouts begin with the plus sign and the calling code. */
export function nationalMask(mask: string, phoneCode: string): string {
  return mask.includes('+') ? mask.slice(phoneCode.length + 1).trimStart() : mask;
}

/**
 * The country of a number with its calling code in front. Outside North America some lack up to a third of the digits,
 * as landlines do; a short number may also be one without the code.
 */
export function countryOfPhone(digits: string, countries: readonly Country[]): Country | undefined {
  const among = countries.filter(({ phoneCode }) => phoneCode && digits.startsWith(phoneCode));
  const missing = ({ phoneCode, phoneLength }: Country) => phoneCode.length + Number(phoneLength) - digits.length;
  const isLandline = (country: Country) =>
    country.phoneCode !== '1' && missing(country) > 0 && missing(country) <= Number(country.phoneLength) / 3;
  const whole = among.find((country) => missing(country) === 0);
  return whole ?? (digits.length > 10 ? among.find(isLandline) : undefined);
}

/** How a national number of so many digits is written. */
export function phoneLayout({ phoneCode, phoneMask = '', phoneLength, landlineMask }: Country, count: number): string {
  return landlineMask && count < Number(phoneLength) ? landlineMask : nationalMask(phoneMask, phoneCode);
}

/** A whole number as people write it in its country. */
export function nationalPhone(digits: string, country: Country): string {
  const national = digits.slice(country.phoneCode.length);
  return applyPhoneMask(phoneLayout(country, national.length), national) || national;
}
