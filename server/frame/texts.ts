// How texts are compared, whichever way people write them.

export { fold } from '#model/names';

/** License plates: letters and digits. */
export function plateKey(plate: unknown): string {
  return String(plate ?? '')
    .replace(/[^\p{L}\p{N}]/gu, '')
    .toUpperCase();
}

/** Phone numbers. */
export function digitsOf(phone: unknown): string {
  return String(phone ?? '').replace(/\D/g, '');
}

/** What clients escape once more than needed; a plain text may hold a % of its own. */
export function unescaped(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
