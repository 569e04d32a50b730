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
const runOf = (mode: ImportMode): ErrorLogRun => `IMPORT_${mode}`;

type FileFault =
  | 'IMP-14' // of another kind
  | 'IMP-15' // empty
  | 'IMP-16' // interrupted
  | 'IMP-17'; // has a column that nothing here takes

/** About a line, a column, or the whole file. */
const errorOf = (errorCode: ImportFault | FileFault, place: string | number = ''): RunError => ({
  errorCode,
  relatedTable: typeof place === 'number' ? 'LINE' : 'FILE',
  relatedColumn: String(place),
  relatedRecord: '',
});

/** Its lines by the names of the columns that are known, and the headings of those that aren't. */
function readFile(mode: ImportMode, file: Buffer): { lines: CsvLine[]; found: number; unknown: string[] } {
  const { columns, headings, lines } = readCsv(file);
  const names = importKinds[mode].columns.map(nameOf);
  const places = names.map((name) => {
    const place = columns.indexOf(name);
    return place < 0 ? columns.findIndex((column) => !names.includes(column) && plainName(column) === name) : place;
  });
  const isFilled = (column: string) => lines.some(({ values }) => values?.[column]);
  const unknown = headings.filter((heading, place) => heading && !places.includes(place) && isFilled(columns[place]));
  for (const { values } of lines) {
    names.forEach((name, place) => {
      if (values && places[place] >= 0) values[name] = values[columns[places[place]]];
    });
  }
  return { lines, found: places.filter((place) => place >= 0).length, unknown };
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
    const errors: RunError[] = [];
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
        together.forEach(({ number }, place) =>
          errors.push(errorOf(place === wrong || code === 'IMP-02' ? code : 'IMP-12', number)),
        );
      }
    }
    errors.sort((one, other) => Number(one.relatedColumn) - Number(other.relatedColumn));
    const left = unknown.map((heading) => errorOf('IMP-17', heading));
    noteErrors(this.store, shopId, runOf(mode), [...left, ...errors]);
    const failedParsingLines = errors.length;
    const parsedLines = lines.length - failedParsingLines;
    const result: ImportResult = { totalLines: lines.length, failedParsingLines, parsedLines };
    // Where nothing came in, nothing succeeded.
    const status = parsedLines ? 'FINISHED_OK' : 'FINISHED_ERROR';
    this.imports.merge({ id, status, bar: 100, result: JSON.stringify(result) });
    invite?.(shop.newOwners);
  }
}
