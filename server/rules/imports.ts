import { setImmediate as pause } from 'node:timers/promises';
import type { ErrorLogRun } from '#model/error-log';
import type { Owner } from '#model/owner';
import type { ImportMode, ImportProgress, ImportResult } from '#model/report';
import { inBackground, inPortions } from '../frame/background.ts';
import { Failure } from '../frame/failure.ts';
import type { Store } from '../frame/store.ts';
import { importTable } from '../tables/error-log.ts';
import { type CsvLine, readCsv } from './csv-lines.ts';
import { noteErrors, type RunError } from './error-logs.ts';
import { type DateOrder, type ImportFault, ImportingShop, importKinds, LineFault, onlyOrder } from './import-kinds.ts';

type Values = NonNullable<CsvLine['values']>;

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

/** Why a line was left out, and whom that is about. */
interface Fault {
  code: ImportFault;
  about: string;
}

/** How often a reason is told; a file may be wrong as a whole. */
const MOST_OF_A_KIND = 50;

/** Lines in a row that were left out for the same reason are told as one, and so is what comes after the most. */
function errorsOf(lines: Iterable<CsvLine>, faults: Map<CsvLine, Fault>): RunError[] {
  const runs: (Fault & { first: number; last: number; count: number })[] = [];
  const told = new Map<ImportFault, typeof runs>();
  let former: Fault | undefined;
  for (const line of lines) {
    const fault = faults.get(line);
    const same = (fault && told.get(fault.code)) ?? [];
    const isSame = fault?.code === former?.code && fault?.about === former?.about;
    if (fault && (isSame || same.length === MOST_OF_A_KIND)) {
      const run = same.at(-1)!;
      run.last = line.number;
      run.count++;
      if (!isSame) run.about = '';
    } else if (fault) {
      const run = { ...fault, first: line.number, last: line.number, count: 1 };
      runs.push(run);
      told.set(fault.code, [...same, run]);
    }
    former = fault;
  }
  return runs.map(({ code, about, first, last, count }) => {
    const place = first === last ? `${first}` : `${first}–${last}`;
    return errorOf(
      code,
      [count > last - first ? place : `${place} (${count})`, about].filter(Boolean).join(', '),
      'LINE',
    );
  });
}

/** How the columns of a file become those that are known. */
function matchColumns(mode: ImportMode, columns: string[]) {
  const names = importKinds[mode].columns.map(nameOf);
  // The best one first: customers may have a number under "Home phone" or under "Cell phone".
  const sources = names.map((name) => [
    ...columns.filter((column) => column === name),
    ...columns.filter(
      (column) => !names.includes(column) && (plainName(column) === name || otherHeadings[name]?.test(column)),
    ),
  ]);
  const left = new Set<string>();
  return {
    found: sources.filter((among) => among.length).length,
    /** Columns with something in them that nothing here takes. */
    left,
    valuesOf: (values: Values): Values => {
      // Other programs fill in "(   )   -" where there is no number.
      const isFilled = (column: string) => /[\p{L}\p{N}]/u.test(values[column]);
      const taken = sources.map((among) => among.find(isFilled));
      for (const column of columns) if (isFilled(column) && !taken.includes(column)) left.add(column);
      return Object.fromEntries(names.map((name, place) => [name, values[taken[place] ?? name]]));
    },
  };
}

/** More are no table of a shop, and would fill the memory. */
const MOST_LINES = 1_000_000;
/** Lines of an invoice. */
const MOST_TOGETHER = 1000;

interface Job {
  id: number;
  shopId: number;
  mode: ImportMode;
  /** Hears of the new customers. */
  invite?: (owners: Owner[]) => void;
}

/** What came in stays, and is left out when the file comes again: so an import may end anywhere. */
export class Imports {
  private readonly store: Store;
  private readonly imports;
  /** By the id of its record; a later import or a stop takes it away. */
  private readonly running = new Set<number>();

  constructor(store: Store) {
    this.store = store;
    this.imports = store.open(importTable);
    for (const job of this.imports.find({ status: 'IN_PROCESS' })) this.fail(job, 'IMP-16');
  }

  status(shopId: number, mode: ImportMode): ImportProgress {
    const title = importKinds[mode].title;
    const job = this.imports.first({ shopId, mode });
    if (!job) return { status: 'NOT_FOUND', bar: 0, title };
    const { id, status, bar, result, errors } = job;
    // Its end could not be written.
    if (status === 'IN_PROCESS' && !this.running.has(id)) return { status: 'FINISHED_ERROR', bar: 100, title };
    return { status, bar, title, result, errors };
  }

  stop(shopId: number, mode: ImportMode): ImportProgress | undefined {
    const job = this.imports.first({ shopId, mode });
    if (!job || !this.running.delete(job.id)) return undefined;
    this.imports.merge({ id: job.id, status: 'FINISHED_ERROR', bar: 100, errors: ['STOPPED'] });
    return this.status(shopId, mode);
  }

  start(shopId: number, mode: ImportMode, file: Buffer, invite?: Job['invite']): void {
    const former = this.imports.first({ shopId, mode });
    if (former) {
      this.running.delete(former.id);
      this.imports.remove(former.id);
    }
    const fresh = { status: 'IN_PROCESS', bar: 0, title: importKinds[mode].title, result: null, errors: null } as const;
    const { id } = this.imports.insert({ ...fresh, shopId, mode });
    const job: Job = { id, shopId, mode, invite };
    this.store.afterwards(() => {
      this.running.add(id);
      inBackground(
        () => this.run(job, file),
        () => this.isWanted(job) && this.fail(job, 'IMP-16'),
      );
    });
  }

  private isWanted({ id }: Job): boolean {
    return this.running.has(id) && this.store.database.isOpen;
  }

  private async run(job: Job, file: Buffer): Promise<void> {
    await pause();
    const { mode } = job;
    const { headings, columns, lines: read } = readCsv(file);
    const { found, left, valuesOf } = matchColumns(mode, columns);
    const { group } = importKinds[mode];
    const lines: CsvLine[] = [];
    const orders = new Set<DateOrder | undefined>();
    const groups = new Map<string | number, CsvLine[]>();
    await inPortions(read, (portion) => {
      for (const { number, values } of portion) {
        const line = { number, values: values && valuesOf(values) };
        orders.add(onlyOrder(line.values?.started)).add(onlyOrder(line.values?.finished));
        const key = (group && line.values?.[group]) || number;
        const together = groups.get(key);
        if (together) together.push(line);
        else groups.set(key, [line]);
        lines.push(line);
      }
      return this.isWanted(job) && lines.length <= MOST_LINES;
    });
    if (!this.isWanted(job)) return;
    if (!lines.length || found < 2 || lines.length > MOST_LINES)
      return this.fail(job, lines.length || (found < 2 && file.length) ? 'IMP-14' : 'IMP-15');

    orders.delete(undefined);
    const shop = new ImportingShop(this.store, job.shopId, orders.size === 1 ? [...orders][0] : undefined);
    const faults = await this.take(job, shop, groups, lines.length);
    if (!this.isWanted(job)) return;
    const unknown = headings.filter((heading, place) => heading && left.has(columns[place]));
    const failedParsingLines = faults.size;
    const parsedLines = lines.length - failedParsingLines;
    const result: ImportResult = { totalLines: lines.length, failedParsingLines, parsedLines };
    // Where nothing came in, nothing succeeded.
    const status = parsedLines ? 'FINISHED_OK' : 'FINISHED_ERROR';
    this.end(job, { status, result: JSON.stringify(result) }, [
      ...unknown.map((heading) => errorOf('IMP-17', heading)),
      ...errorsOf(lines, faults),
    ]);
  }

  private async take(
    job: Job,
    shop: ImportingShop,
    groups: Map<unknown, CsvLine[]>,
    count: number,
  ): Promise<Map<CsvLine, Fault>> {
    const { take } = importKinds[job.mode];
    const faults = new Map<CsvLine, Fault>();
    let done = 0;
    const takeOne = (together: CsvLine[]) => {
      done += together.length;
      try {
        if (together.length > MOST_TOGETHER) throw new LineFault('IMP-01');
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
        const { code, about, place: wrong } = error instanceof LineFault ? error : new LineFault('IMP-01');
        together.forEach((line, place) =>
          faults.set(line, place === wrong || code === 'IMP-02' ? { code, about } : { code: 'IMP-12', about: '' }),
        );
      }
    };
    await inPortions(groups.values(), (portion) => {
      if (!this.isWanted(job)) return false;
      this.store.transaction(() => {
        for (const together of portion) takeOne(together);
        job.invite?.(shop.newOwners.splice(0));
        this.imports.merge({ id: job.id, bar: 50 + Math.floor((49 * done) / count) });
      });
      return true;
    });
    return faults;
  }

  private fail(job: Pick<Job, 'id' | 'shopId' | 'mode'>, code: FileFault): void {
    this.end(job, { status: 'FINISHED_ERROR' }, [errorOf(code)]);
  }

  private end(
    { id, shopId, mode }: Pick<Job, 'id' | 'shopId' | 'mode'>,
    end: Pick<ImportProgress, 'status' | 'result'>,
    errors: RunError[],
  ): void {
    this.running.delete(id);
    this.store.transaction(() => {
      noteErrors(this.store, shopId, runOf(mode), errors);
      this.imports.merge({ id, ...end, bar: 100 });
    });
  }
}
