import type { Owner } from './owner.ts';
import type { Vehicle } from './vehicle.ts';

/** Letters that are typed as others where a keyboard lacks them, and the signs that stand for an apostrophe. */
const plain: Record<string, string> = {
  ...{ ß: 'ss', æ: 'ae', œ: 'oe', ø: 'o', ł: 'l', đ: 'd', ð: 'd', þ: 'th', ı: 'i' },
  ...{ '’': "'", '‘': "'", ʼ: "'", '´': "'", '`': "'" },
};
const SPECIAL = new RegExp(`[${Object.keys(plain).join('')}]`, 'g');

/** How names are compared: neither capitals nor accents count, which many leave out as they type. */
export function fold(text: unknown): string {
  return String(text ?? '')
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .toLowerCase()
    .replace(SPECIAL, (letter) => plain[letter]);
}

/** How numbers of parts and license plates are compared: by their letters and digits. */
export function plateKey(plate: unknown): string {
  return String(plate ?? '')
    .replace(/[^\p{L}\p{N}]/gu, '')
    .toUpperCase();
}

/** "2015 Honda Civic", or as much of it as is known. */
export function vehicleName(vehicle?: Partial<Pick<Vehicle, 'modelYear' | 'modelMake' | 'modelName'>> | null): string {
  return [vehicle?.modelYear, vehicle?.modelMake, vehicle?.modelName].filter(Boolean).join(' ');
}

/** "Maria Alvarez", or the company of a customer that names nobody. */
export function personName(person?: Partial<Pick<Owner, 'nameFirst' | 'nameLast' | 'companyName'>> | null): string {
  return [person?.nameFirst, person?.nameLast].filter(Boolean).join(' ') || (person?.companyName ?? '');
}

/** Colleagues go by their first names, unless two have the same. */
export function nameAmong(
  worker: Pick<Owner, 'nameFirst' | 'nameLast'> | undefined,
  colleagues: readonly Pick<Owner, 'nameFirst'>[],
): string {
  const alike = colleagues.filter(({ nameFirst }) => nameFirst === worker?.nameFirst);
  return (alike.length < 2 && worker?.nameFirst) || personName(worker);
}

/** Of a customer, whose company comes first: "Groß Bakery, Jürgen Groß". */
export function customerName(customer?: Partial<Pick<Owner, 'nameFirst' | 'nameLast' | 'companyName'>> | null): string {
  const { nameFirst, nameLast, companyName } = customer ?? {};
  return [companyName, personName({ nameFirst, nameLast })].filter(Boolean).join(', ');
}
