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

/** Outside North America some numbers lack up to a third of the digits. */
export function isLandline(digits: string, { phoneCode, phoneLength }: Country): boolean {
  const missing = phoneCode.length + Number(phoneLength) - digits.length;
  return phoneCode !== '1' && digits.startsWith(phoneCode) && missing > 0 && missing <= Number(phoneLength) / 3;
}

/** The country of a number with its calling code in front; a short number may also be one without the code. */
export function countryOfPhone(digits: string, countries: readonly Country[]): Country | undefined {
  const among = countries.filter(({ phoneCode }) => phoneCode && digits.startsWith(phoneCode));
  const whole = among.find(({ phoneCode, phoneLength }) => phoneCode.length + Number(phoneLength) === digits.length);
  return whole ?? (digits.length > 10 ? among.find((country) => isLandline(digits, country)) : undefined);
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

/** Where a zero is dialled at home, and written, before what the layouts show. */
const trunkZero = new Set(
  (
    'AE AL AT AU BA BE BG CH CU DE EC EG FI FR GB HR ID IE IL IN JP KR LT MA MC MD ME MK NG NL NZ PH PY RO RS SA SE ' +
    'SI SK TH TR UA UY VE VN XK ZA'
  ).split(' '),
);

export const trunkOf = (home: string | null): string => (trunkZero.has(home ?? '') ? '0' : '');

/** What is dialled there before a number abroad, where that isn't 00. */
const abroad: Readonly<Record<string, string>> = {
  ...{ AU: '0011', HK: '001', JP: '010', KR: '001', RU: '810', SG: '001', TH: '001', TW: '002' },
};

/** A typed number without its extension, and with a plus sign in place of what is dialled at home to call abroad. */
export function dialled(typed: string, home?: Pick<Country, 'code' | 'phoneCode'>): string {
  const extension = typed.search(/ext|x|#/i);
  const text = extension < 0 ? typed : typed.slice(0, extension).trimEnd();
  if (text.includes('+')) return text;
  const digits = text.replace('(0)', '').replace(/\D/g, '');
  const own = home?.phoneCode === '1' ? '011' : (abroad[home?.code ?? ''] ?? '00');
  // It is still being typed.
  if (digits !== own && own.startsWith(digits)) return text;
  // Tables and people of other countries have 00 everywhere, and no number at home begins so.
  const prefix = [own, '00'].find((start) => digits.startsWith(start));
  return prefix ? `+${digits.slice(prefix.length)}` : text;
}
