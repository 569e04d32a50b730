import { hash } from 'node:crypto';
import type { ImportMode } from '#model/report';
import type { Store } from '../frame/store.ts';
import { type ImportNote, importNoteTables } from '../tables/import-note.ts';

type More = Pick<ImportNote, 'customerNumber' | 'invoice'>;

/** Stands for something longer. */
export const briefly = (value: unknown): string => hash('sha1', JSON.stringify(value), 'base64url').slice(0, 16);

const filled = (values: object) => Object.fromEntries(Object.entries(values).filter(([, value]) => value));

/** What an import has written, by which a corrected file finds it and tells it from what people have changed. */
export class ImportNotes {
  /** Stands for the line at work. */
  line = '';
  private others: string[] = [];
  private readonly shopId: number;
  private readonly notes;
  private readonly customers;

  constructor(store: Store, shopId: number, mode: ImportMode) {
    this.shopId = shopId;
    this.notes = store.open(importNoteTables[mode]);
    this.customers = store.open(importNoteTables.OWNER);
  }

  /** The same cells are the same line, whatever their headings say, and wherever they stand. */
  begin(lines: (string[] | undefined)[]): void {
    const standsFor = (cells: string[] = []) => briefly([this.shopId, ...cells.filter(Boolean).sort()]);
    [this.line, ...this.others] = lines.map(standsFor);
  }

  /** On what this line has made before. `met`: by lines above it, which may have the same words. */
  ofLine(met: ReadonlySet<number>): ImportNote | undefined {
    return this.notes.find({ line: this.line }).find(({ recordId }) => !met.has(recordId));
  }

  /** On what the lines have made that belong to it. */
  ofOthers(): ImportNote[] {
    return this.others.flatMap((line) => this.notes.find({ line }));
  }

  on(recordId: number): ImportNote | undefined {
    return this.notes.first({ recordId });
  }

  /** Customers' numbers in the former program. */
  withNumber(number: string): number[] {
    return this.customers.find({ customerNumber: this.numberKey(number) }).map(({ recordId }) => recordId);
  }

  private readonly numberKey = (number: string) => `${this.shopId} ${number.toUpperCase()}`;

  private more({ customerNumber, ...others }: More): More {
    return customerNumber ? { ...others, customerNumber: this.numberKey(customerNumber) } : others;
  }

  add(recordId: number, wrote?: object, more: More = {}): void {
    this.notes.insert({ ...this.more(more), recordId, line: this.line, ...(wrote && { wrote: filled(wrote) }) });
  }

  /** After a file has changed what stands there. `isWhole`: its line takes the place of the one that has made it. */
  renew(note: ImportNote, changes: object, isWhole: boolean, more: More = {}): void {
    const others = this.more(more);
    const isNumberSame = !others.customerNumber || others.customerNumber === note.customerNumber;
    const line = isWhole ? this.line : note.line;
    const changed = Object.keys(changes);
    if (note.line === line && !changed.length && !more.invoice && isNumberSame) return;
    const wrote = filled({ ...note.wrote, ...changes });
    const former = isWhole ? [] : (note.added ?? []).filter((field) => !changed.includes(field));
    const added = isWhole || note.line === this.line ? former : [...former, ...changed];
    this.notes.merge({ ...others, id: note.id, line, wrote, added });
  }
}

interface Followed<T> {
  changes: Partial<T>;
  /** What people have changed, and the file has otherwise. */
  kept: (keyof T & string)[];
  /** The line says all that is known by imports. */
  isWhole: boolean;
}

/**
 * What a corrected file changes on a record that an import has made: whatever nobody has changed since. `isSameLine`: it
 * also takes back what the headings had put at a wrong place. Another file may just have fewer columns.
 */
export function follow<T extends object>(
  known: Partial<T>,
  { wrote = {}, added = [] }: Pick<ImportNote, 'wrote' | 'added'>,
  line: Partial<T>,
  isSameLine: boolean,
): Followed<T> {
  const isWhole = Object.keys(wrote).every((field) => line[field as keyof T]);
  const followed: Followed<T> = { changes: {}, kept: [], isWhole };
  for (const field of Object.keys(line) as (keyof T & string)[]) {
    const [is, was, next] = [known[field], wrote[field], line[field]].map((value) => value || '');
    // Whoever has changed it since knew what the file says.
    if (next === is || next === was || !(next || (isSameLine && !added.includes(field)))) continue;
    if (is === was) followed.changes[field] = line[field];
    else if (next) followed.kept.push(field);
  }
  return followed;
}
