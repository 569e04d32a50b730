import { setImmediate as pause } from 'node:timers/promises';
import type { ErrorLogRun } from '#model/error-log';
import type { Owner } from '#model/owner';
import type { ImportMode, ImportProgress, ImportResult } from '#model/report';
import { Failure } from '../frame/failure.ts';
import type { Store } from '../frame/store.ts';
import { importTable } from '../tables/error-log.ts';
import { type CsvLine, readCsv } from './csv-lines.ts';
import { noteErrors, type RunError } from './error-logs.ts';
import { type ImportFault, ImportingShop, importKinds, LineFault } from './import-kinds.ts';

const nameOf = (column: string) => column.toLowerCase().replace(/\W/g, '');
/** What people add to a column's name: "Phone number", "ZIP code". */
const plainName = (heading: string) => heading.replace(/(number|no|address|name|code)$/, '');
const PHONE = /^(customer|home|cell|mobile|main|primary)?(tele)?(phone|cell|mobile)(number|no)?\d?$/;
/** What other programs write above a column. */
const otherHeadings: Record<string, RegExp> = {
  firstname: /^first$/,
  lastname: /^(last|surname|familyname)$/,
  phone: PHONE,
  customerphone: PHONE,
  street: /^(home|mailing)?address1?$/,
  state: /^(st|province)$/,
  zip: /^post(al)?(code)?$/,
  licenseplate: /^(plate|license|tag)(number|no)?$/,
  odometer: /^mileage$/,
  quantity: /^qty$/,
  price: /^unitprice$/,
  partnumber: /^partno$/,
  manufacturer: /^brand$/,
};
const runOf = (mode: ImportMode): ErrorLogRun => `IMPORT_${mode}`;

type FileFault =
  | 'IMP-14' // of another kind
  | 'IMP-15' // empty
  | 'IMP-16' // interrupted
  | 'IMP-17'; // has a column that nothing here takes

/** About lines, a column, or the whole file. */
const errorOf = (errorCode: ImportFault | FileFault, relatedColumn = '', relatedTable = 'FILE'): RunError => ({
  errorCode,
  relatedTable,
  relatedColumn,
  relatedRecord: '',
});

/** How often a reason is told; a file may be wrong as a whole. */
const MOST_OF_A_KIND = 50;

/** Lines in a row that were left out for the same reason are told as one, and so is what comes after the most. */
function errorsOf(lines: CsvLine[], faults: Map<CsvLine, ImportFault>): RunError[] {
  const runs: { code: ImportFault; first: number; last: number; count: number }[] = [];
  let former: ImportFault | undefined;
  for (const line of lines) {
    const code = faults.get(line);
    const same = code ? runs.filter((run) => run.code === code) : [];
    if (code && (code === former || same.length === MOST_OF_A_KIND)) {
      const run = same.at(-1)!;
      run.last = line.number;
      run.count++;
    } else if (code) runs.push({ code, first: line.number, last: line.number, count: 1 });
    former = code;
  }
  return runs.map(({ code, first, last, count }) => {
    const place = first === last ? `${first}` : `${first}–${last}`;
    return errorOf(code, count > last - first ? place : `${place} (${count})`, 'LINE');
  });
}

/** Its lines by the names of the columns that are known, and the headings of what was left. */
function readFile(mode: ImportMode, file: Buffer): { lines: CsvLine[]; found: number; unknown: string[] } {
  const { columns, headings, lines } = readCsv(file);
  const names = importKinds[mode].columns.map(nameOf);
  // The best one first: customers may have a number under "Home phone" or under "Cell phone".
  const sources = names.map((name) => [
    ...columns.filter((column) => column === name),
    ...columns.filter(
      (column) => !names.includes(column) && (plainName(column) === name || otherHeadings[name]?.test(column)),
    ),
  ]);
  const left = new Set<string>();
  for (const { values } of lines) {
    if (!values) continue;
    // Other programs fill in "(   )   -" where there is no number.
    const isFilled = (column: string) => /[\p{L}\p{N}]/u.test(values[column]);
    const taken = sources.map((among) => among.find(isFilled));
    for (const column of columns) if (isFilled(column) && !taken.includes(column)) left.add(column);
    names.forEach((name, place) => {
      if (taken[place]) values[name] = values[taken[place]];
    });
  }
  const unknown = headings.filter((heading, place) => heading && left.has(columns[place]));
  return { lines, found: sources.filter((among) => among.length).length, unknown };
}

/** Imports run by themselves. What a file brings is written at once: it is there as a whole, or not at all. */
export class Imports {
  private readonly store: Store;
  private readonly imports;
  /** By the id of its record; a later import or a stop takes it away. */
  private readonly running = new Set<number>();

  constructor(store: Store) {
    this.store = store;
    this.imports = store.open(importTable);
    for (const { id, shopId, mode } of this.imports.find({ status: 'IN_PROCESS' })) {
      this.imports.merge({ id, status: 'FINISHED_ERROR', bar: 100 });
      noteErrors(store, shopId, runOf(mode), [errorOf('IMP-16')]);
    }
  }

  status(shopId: number, mode: ImportMode): ImportProgress {
    const title = importKinds[mode].title;
    const { status, bar, result, errors } = this.imports.first({ shopId, mode }) ?? { status: 'NOT_FOUND', bar: 0 };
    return { status, bar, title, result, errors };
  }

  stop(shopId: number, mode: ImportMode): ImportProgress | undefined {
    const job = this.imports.first({ shopId, mode });
    if (!job || !this.running.delete(job.id)) return undefined;
    this.imports.merge({ id: job.id, status: 'FINISHED_ERROR', bar: 100, errors: ['STOPPED'] });
    return this.status(shopId, mode);
  }

  /** `invite` hears of the new customers. */
  start(shopId: number, mode: ImportMode, file: Buffer, invite?: (owners: Owner[]) => void): void {
    const former = this.imports.first({ shopId, mode });
    if (former) {
      this.running.delete(former.id);
      this.imports.remove(former.id);
    }
    const fresh = { status: 'IN_PROCESS', bar: 0, title: importKinds[mode].title, result: null, errors: null } as const;
    const { id } = this.imports.insert({ ...fresh, shopId, mode });
    this.running.add(id);
    this.store.afterwards(() => void this.run(id, shopId, mode, file, invite));
  }

  private async run(
    id: number,
    shopId: number,
    mode: ImportMode,
    file: Buffer,
    invite?: (owners: Owner[]) => void,
  ): Promise<void> {
    await pause();
    try {
      const { lines, found, unknown } = readFile(mode, file);
      this.imports.merge({ id, bar: 50 });
      await pause();
      if (!this.running.delete(id)) return;
      if (!lines.length || found < 2)
        return this.fail(id, shopId, mode, found < 2 && file.length ? 'IMP-14' : 'IMP-15');
      this.store.transaction(() => this.take(id, shopId, mode, lines, unknown, invite));
    } catch (error) {
      console.error(error);
      this.fail(id, shopId, mode, 'IMP-16');
    }
  }

  private fail(id: number, shopId: number, mode: ImportMode, code: Parameters<typeof errorOf>[0]): void {
    this.store.transaction(() => {
      noteErrors(this.store, shopId, runOf(mode), [errorOf(code)]);
      this.imports.merge({ id, status: 'FINISHED_ERROR', bar: 100 });
    });
  }

  private take(
    id: number,
    shopId: number,
    mode: ImportMode,
    lines: CsvLine[],
    unknown: string[],
    invite?: (owners: Owner[]) => void,
  ): void {
    const { group, take } = importKinds[mode];
    const shop = new ImportingShop(this.store, shopId);
    const groups = new Map<string | number, CsvLine[]>();
    for (const line of lines) {
      const key = (group && line.values?.[group]) || line.number;
      groups.set(key, [...(groups.get(key) ?? []), line]);
    }
    const faults = new Map<CsvLine, ImportFault>();
    for (const together of groups.values()) {
      try {
        take(
          shop,
          together.map(({ values }) => {
            if (!values) throw new LineFault('IMP-01');
            return values;
          }),
        );
      } catch (error) {
        // What no field takes is no different from what can't be read.
        if (!(error instanceof LineFault || error instanceof Failure)) throw error;
        const code = error instanceof LineFault ? error.code : 'IMP-01';
        const wrong = error instanceof LineFault ? error.place : 0;
        together.forEach((line, place) => faults.set(line, place === wrong || code === 'IMP-02' ? code : 'IMP-12'));
      }
    }
    const left = unknown.map((heading) => errorOf('IMP-17', heading));
    noteErrors(this.store, shopId, runOf(mode), [...left, ...errorsOf(lines, faults)]);
    const failedParsingLines = faults.size;
    const parsedLines = lines.length - failedParsingLines;
    const result: ImportResult = { totalLines: lines.length, failedParsingLines, parsedLines };
    // Where nothing came in, nothing succeeded.
    const status = parsedLines ? 'FINISHED_OK' : 'FINISHED_ERROR';
    this.imports.merge({ id, status, bar: 100, result: JSON.stringify(result) });
    invite?.(shop.newOwners);
  }
}
