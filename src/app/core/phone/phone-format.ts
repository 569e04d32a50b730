import type { Country } from '#model/country';
import { applyPhoneMask, countryOfPhone, isLandline, nationalPhone, trunkOf } from '#model/phone';
import { knownCountries } from './known-countries';

const NATIONAL = '(###) ###-####';

/** Layouts by number of digits, for numbers whose country is not known. */
export const phoneMasks: Partial<Record<number, string>> = {
  10: NATIONAL,
  11: '# (###) ###-####',
  12: '### (##) ###-####',
};

export function phoneDigits(text: string): string {
  return text.replace(/[^0-9]/g, '');
}

/** Just a length of the country's numbers: one without the calling code. */
export const isNational = (count: number, { phoneLength, landlineMask }: Country): boolean =>
  count === Number(phoneLength) || (!!landlineMask && count === Number(phoneLength) - 1);

/** A phone as records hold it. */
export function withCallingCode(phone: string, country?: Country): string {
  const digits = phoneDigits(phone);
  const lacksCode = !!country && !phone.trim().startsWith('+') && isNational(digits.length, country);
  return lacksCode ? country.phoneCode + digits : digits;
}

/** The same for what was typed in place of a number of another country: it may be one of that country, too. */
export function withEitherCode(phone: string, former: string, country?: Country): string {
  const digits = phoneDigits(phone);
  const isAlike =
    digits.length === former.length && digits.startsWith(countryOfPhone(former, knownCountries)?.phoneCode ?? former);
  return isAlike ? digits : withCallingCode(phone, country);
}

/** Too short to be called. North American numbers all have ten digits; elsewhere some lack up to a third. */
export function isPartialPhone(phone: string, countries: Country[]): boolean {
  const { phoneCode = '', phoneLength = 11 } = countries
    .filter((country) => phone.startsWith(country.phoneCode))
    .reduce<Partial<Country>>((best, country) => (best.phoneCode! >= country.phoneCode ? best : country), {});
  const missing = phoneCode.length + Number(phoneLength) - phone.length;
  return missing > (phoneCode === '1' ? 0 : Number(phoneLength) / 3);
}

/** A stored number as lists show it; `lastTen` leaves the calling code out. */
export function formatPhone<T extends string | null | undefined>(value: T, lastTen = false): T | string {
  if (!value) return value;
  // Stands in for the number of a customer without a phone.
  if (value.includes('T-')) return '*Phone Number is blank but highly desired ';
  const digits = phoneDigits(value);
  const mask = phoneMasks[digits.length];
  const country = countryOfPhone(digits, knownCountries);
  if (country && country.phoneCode !== '1') {
    const { phoneCode } = country;
    // The usual layouts would take digits away, or take them for the calling code.
    if (lastTen) return nationalPhone(digits, country);
    if (mask?.indexOf(' ') !== phoneCode.length) return `+${phoneCode} ${nationalPhone(digits, country)}`;
  }
  if (lastTen) return applyPhoneMask(NATIONAL, digits.slice(-10));
  return mask ? (digits.length > 10 ? '+' : '') + applyPhoneMask(mask, digits) : digits;
}

/** As people in that country dial a stored number: only those from elsewhere need their calling code. */
export function phoneText<T extends string | null | undefined>(value: T, home: string | null): T | string {
  const digits = phoneDigits(value ?? '');
  const own = knownCountries.find(({ code }) => code === home);
  // With its calling code it may be as long as a North American number without one.
  if (own && isLandline(digits, own) && !value?.includes('T-')) return trunkOf(home) + nationalPhone(digits, own);
  const homeCode = own?.phoneCode ?? '1';
  const code = countryOfPhone(digits, knownCountries)?.phoneCode ?? (/^1?\d{10}$/.test(digits) ? '1' : undefined);
  if (code !== homeCode || !value || value.includes('T-')) return formatPhone(value);
  return trunkOf(home) + formatPhone(value, true);
}
