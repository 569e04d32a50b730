import { isTaxPercent } from '#model/amounts';
import { isMoneyWord } from '#model/currencies';
import { readNumber } from '#model/numbers';
import { LARGEST_NUMBER } from './content.ts';
import { invalid, tooLong } from './failure.ts';
import type { HasId, Table } from './store.ts';
import { phoneOf } from './texts.ts';

/** How a field is read out of a request. */
export interface Field<V> {
  /** What stands for nothing, and for a field left out of a new record. */
  empty: V;
  read: (value: unknown, name: string) => V;
  /** Can't be emptied. */
  needed?: boolean;
  /** Names a record there, which must be the shop's own. */
  refersTo?: Table<HasId>;
  /** In characters or entries, where there is more than a name, a number, a code or a short list. */
  longest?: number;
}

/** Whatever is made of something as long as this keeps nobody waiting. */
export const SHORT = 1000;
const LONG = 50_000;

/** The fields that a client may write; all others of a request are ignored. */
export type Fields<T> = { readonly [K in keyof T]-?: Field<T[K]> };

function toText(value: unknown, name: string): string {
  if (typeof value === 'object') throw invalid(`${name} must be a text.`);
  return String(value);
}

/** Numbers also come as typed. As in percents, a single comma begins the decimals. */
function toNumber(value: unknown, name: string): number {
  const number = typeof value === 'number' ? value : readNumber(toText(value, name), 'percent');
  if (number === null || !(Math.abs(number) <= LARGEST_NUMBER)) throw invalid(`${name} must be a number.`);
  return number;
}

export const text: Field<string> = { empty: '', read: toText };
/** One that is searched by: a blank before it would hide it. */
export const trimmedText: Field<string> = { empty: '', read: (value, name) => toText(value, name).trim() };
export const phoneNumber: Field<string> = { empty: '', read: (value) => phoneOf(value) };
export const optionalText: Field<string | null> = { empty: null, read: toText };
export const number: Field<number | null> = { empty: null, read: toNumber };
export const amount: Field<number> = { empty: 0, read: toNumber };
/** For what people write, and for addresses of pages. */
export const long = <V>(field: Field<V>): Field<V> => ({ ...field, longest: LONG });
/** For money and distances: elsewhere a single comma always begins the decimals. */
export const grouped = <V>(field: Field<V>): Field<V> => ({
  ...field,
  read: (value, name) =>
    field.read((typeof value === 'string' && readNumber(value, 'money', '.', isMoneyWord)) || value, name),
});
export const taxPercent = <V extends number | null>(field: Field<V>): Field<V> => ({
  ...field,
  read: (value, name) => {
    const percent = field.read(value, name);
    if (percent !== null && !isTaxPercent(percent)) throw invalid(`${name} must be between 0 and 100.`);
    return percent;
  },
});
/** The id of something that isn't kept here; the client also writes none as 0. */
export const reference: Field<number | null> = { empty: null, read: (value, name) => toNumber(value, name) || null };
/** The id of another record of the shop. */
export const referenceTo = (refersTo: Table<HasId>): Field<number | null> => ({ ...reference, refersTo });
export const value: Field<string | number | null> = {
  empty: null,
  read: (value, name) => (typeof value === 'number' ? value : toText(value, name)),
};
export const texts: Field<string[]> = {
  empty: [],
  read: (value, name) => {
    if (!Array.isArray(value)) throw invalid(`${name} must be a list.`);
    return value.map((entry) => toText(entry, name));
  },
};

export function oneOf<const C extends string, E extends C | '' | null = C>(
  codes: readonly C[],
  empty: E,
): Field<C | E> {
  const read = (value: unknown, name: string) => {
    const code = codes.find((code) => code === value);
    if (code === undefined) throw invalid(`${name} has no such value.`);
    return code;
  };
  return { empty, read, needed: !!empty };
}

/** To be called before anything looks into what was sent. What is stored already can come back as it is. */
export function checkLengths<T extends object>(fields: Fields<T>, body: object, stored: Partial<T> = {}): void {
  for (const name of Object.keys(fields) as (keyof T)[]) {
    const value = (body as Partial<T>)[name];
    if (value !== stored[name] && isLonger(value, fields[name].longest ?? SHORT)) throw tooLong();
  }
}

export function isLonger(value: unknown, longest = SHORT): boolean {
  if (typeof value === 'string') return value.length > longest;
  if (Array.isArray(value) && value.length > longest) return true;
  return !!value && typeof value === 'object' && Object.values(value).some((part) => isLonger(part, longest));
}

/** What the body says; fields left out of it are left out here too. */
export function readFields<T extends object>(fields: Fields<T>, body: object): Partial<T> {
  const changes: Partial<T> = {};
  for (const name of Object.keys(fields) as (keyof T & string)[]) {
    const value = (body as Partial<Record<keyof T, unknown>>)[name];
    const { empty, read, needed } = fields[name];
    const isEmpty = value === null || value === '';
    if (value !== undefined && !(isEmpty && needed)) changes[name] = isEmpty ? empty : read(value, name);
  }
  return changes;
}

/** A whole new record out of what the body says. */
export function readRecord<T extends object>(fields: Fields<T>, body: object): T {
  const names = Object.keys(fields) as (keyof T)[];
  return { ...Object.fromEntries(names.map((name) => [name, fields[name].empty])), ...readFields(fields, body) } as T;
}
