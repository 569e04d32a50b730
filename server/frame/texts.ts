// How texts are compared, whichever way people write them.

import type { Country } from '#model/country';
import { fold } from '#model/names';
import { wholePhone } from '#model/phone-numbers';

export { fold, plateKey } from '#model/names';

/** By which people are looked for who have two surnames, and "de la Cruz" as Cruz. */
export const lastWord = (name: unknown): string => fold(name).trim().split(' ').at(-1)!;

/** Of phone numbers. */
export function digitsOf(phone: unknown): string {
  return String(phone ?? '').replace(/\D/g, '');
}

/** A phone as records hold it. Clients put the calling code in front; one with a zero there was typed for home. */
export function phoneOf(phone: unknown, home?: Country): string {
  const digits = digitsOf(phone);
  return wholePhone(digits.startsWith('0') ? digits : `+${digits}`, home);
}

/** What clients escape once more than needed; a plain text may hold a % of its own. */
export function unescaped(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
