import { setImmediate as pause } from 'node:timers/promises';
import type { SQLInputValue } from 'node:sqlite';
import type { PageEnd } from '#model/page';
import type { Condition } from './conditions.ts';
import { invalid } from './failure.ts';
import type { Call } from './resource.ts';
import type { Collection, HasId, Page } from './store.ts';

/** More rows than anybody reads, and few enough to keep nobody else waiting. */
const LONGEST_LIST = 1000;

const PAGE = 500;

/** The order of a list: expressions, each with DESC or without. The last one is the id, which tells all rows apart. */
export type Order = readonly string[];

/** A page of records, in the order given. Whatever is asked, it isn't longer than the server can bear. */
export function pageOf<T extends HasId, Row extends object = T>(
  call: Call,
  records: Collection<T>,
  {
    where,
    order,
    toRow,
    longest,
  }: {
    where: Condition[];
    order: Order;
    toRow?: (record: T) => Row;
    /** For a list of small records that screens need whole. */
    longest?: number;
  },
): (Row & PageEnd)[] {
  const page = readPage(call, { longest });
  const found = records.search([...where, ...following(call, order)], order.join(', '), page);
  const rows: (Row & PageEnd)[] = toRow ? found.map(toRow) : (found as unknown as Row[]);
  if (found.length === page[0])
    rows[page[0] - 1].place = records.valueOf(found[page[0] - 1].id, placeIn(order)) as string;
  return rows;
}

/** All records of a list, as many at a time as nobody has to wait for. */
export function* everyPage<T extends HasId>(records: Collection<T>, where: Condition[], order: Order): Generator<T[]> {
  for (let after = ''; ;) {
    const page = records.search([...where, ...following({ query: { after } }, order)], order.join(', '), [PAGE, 0]);
    yield page;
    if (page.length < PAGE) return;
    after = records.valueOf(page[PAGE - 1].id, placeIn(order)) as string;
  }
}

/** So many rows, without those that come later. */
export async function firstOf<Row>(pages: Iterable<Row[]> | AsyncIterable<Row[]>, count: number): Promise<Row[]> {
  const rows: Row[] = [];
  for await (const page of pages) {
    rows.push(...page);
    if (rows.length >= count) break;
    await pause();
  }
  return rows.slice(0, count);
}

/** How many rows, and after how many where the client only counts its pages. */
export function readPage(call: Call, { usual, longest = LONGEST_LIST }: { usual?: number; longest?: number }): Page {
  const size = Math.min(call.count('pageSize') || call.count('limit') || usual || longest, longest);
  if (call.query.after) return [size, 0];
  return [size, call.query.page ? call.count('page') * size : call.count('offset')];
}

/** Where a row stands in that order, as an expression that `following` goes on from. */
export const placeIn = (order: Order) => `json_array(${order.map(termOf).join(', ')})`;

const termOf = (part: string) => part.replace(/ DESC$/, '');

/** The condition that leaves out what the client has seen. */
export function following({ query: { after } }: Pick<Call, 'query'>, order: Order): Condition[] {
  if (!after) return [];
  const place = readPlace(after);
  if (place.length !== order.length) throw noSuchPlace();
  const values: SQLInputValue[] = [];
  // No value sorts before all others.
  const sql = order.reduceRight((rest, part, index) => {
    const [term, value] = [termOf(part), place[index]];
    const isDescending = term !== part;
    if (value === null) return isDescending ? `(${term} IS NULL AND ${rest})` : `(${term} IS NOT NULL OR ${rest})`;
    values.unshift(value, value);
    return isDescending
      ? `(${term} < ? OR ${term} IS NULL OR (${term} = ? AND ${rest}))`
      : `(${term} > ? OR (${term} = ? AND ${rest}))`;
  }, 'FALSE');
  // Conditions that begin with an empty text count as not filled in.
  return [[`? AND ${sql}`, 1, ...values]];
}

export const noSuchPlace = () => invalid('The list has no such place.');

export function readPlace(after: string): (string | number | null)[] {
  let place: unknown;
  try {
    place = JSON.parse(after);
  } catch {
    throw noSuchPlace();
  }
  const isPlain = (value: unknown) => value === null || ['string', 'number'].includes(typeof value);
  if (!Array.isArray(place) || !place.every(isPlain)) throw noSuchPlace();
  return place;
}
