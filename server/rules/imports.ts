import { setTimeout as wait } from 'node:timers/promises';
import type { ErrorLogRun } from '#model/error-log';
import type { Owner } from '#model/owner';
import type { ImportMode, ImportProgress, ImportResult } from '#model/report';
import { inBackground, inPortions } from '../frame/background.ts';
import { Failure } from '../frame/failure.ts';
import { fold } from '../frame/texts.ts';
import type { Store } from '../frame/store.ts';
import { importTable } from '../tables/error-log.ts';
import { type CsvLine, readCsv } from './csv-lines.ts';
import { noteErrors, type RunError } from './error-logs.ts';
import { type ImportFault, LineFault, Spelling } from './import-cells.ts';
import { matchColumns, type Values } from './import-columns.ts';
import { importKinds } from './import-kinds.ts';
import { ImportingShop, MOST_ALIKE } from './import-shop.ts';

const runOf = (mode: ImportMode): ErrorLogRun => `IMPORT_${mode}`;

type FileFault =
  | 'IMP-14' // of another kind
  | 'IMP-15' // empty
  | 'IMP-16' // interrupted
  | 'IMP-17' // has a column that nothing here takes
  | 'IMP-23'; // stopped

/** About lines, a column, or the whole file. */
const errorOf = (errorCode: ImportFault | FileFault, relatedColumn = '', relatedTable = 'FILE'): RunError => ({
  errorCode,
  relatedTable,
  relatedColumn,
  relatedRecord: '',
});

/** What is told of a line, and whom or what that is about. */
interface Told {
  code: ImportFault;
  about: string;
}
interface Line extends CsvLine {
  told?: Told[];
  /** It was left out. */
  isLeft?: boolean;
  /** What was there already follows it. */
  isCompleting?: boolean;
}

/** How often a reason has an entry of its own; a file may be wrong as a whole. */
const MOST_OF_A_KIND = 50;
/** After that, so many places stand in one entry, and more where there would be too many entries. */
const TOGETHER = 40;
const MOST_ENTRIES = 200;

/** Such as "Total: 120;;;1,250.00" and "Total customers: 120". */
function addsUp(cells: string[] = []): boolean {
  const [first = '', ...others] = cells.filter(Boolean);
  const isSum = /^((grand|sub)[ -]?)?(totals?|summen?|gesamt|suma)( general| geral)?([^\p{L}]*| [^:]+: *\d*)$/u.test(
    fold(first),
  );
  return isSum && others.every((cell) => !/\p{L}{4}/u.test(cell));
}

const PAGE = /^(page|pagina|pag(?=\.|.* de )|seite)\W*\d+(\W*(of|de|von|sur)?\W*\d+)?$/;
/** Such as "Page 1 of 2", maybe with the day and hour of printing. PAG 46 is an oil. */
function endsPage(cells: string[] = []): boolean {
  const filled = cells.filter(Boolean);
  // Nearly all of very many lines have more.
  if (filled.length > 3) return false;
  const others = filled.filter((cell) => !PAGE.test(fold(cell)));
  return others.length < filled.length && others.every((cell) => !/\p{L}{4}/u.test(cell));
}

interface Place extends Told {
  first: number;
  last: number;
}
const NOTHING: ReadonlyMap<string, Place> = new Map();

/** Names each line that something is told of; those in a row with the same reason are one place. */
class LineErrors {
  /** Of all that were added: those that brought nothing. */
  left = 0;
  /** Those among them that were there already, with the same data. */
  known = 0;
  private readonly places = new Map<ImportFault, Place[]>();
  private former = NOTHING;

  /** In their order in the file. */
  add(lines: Iterable<Line>): this {
    for (const line of lines) {
      if (line.isLeft) this.left++;
      if (line.isLeft && line.told?.every(({ code }) => code === 'IMP-02')) this.known++;
      this.former = line.told ? this.note(line.number, line.told) : NOTHING;
    }
    return this;
  }

  private note(number: number, told: Told[]): ReadonlyMap<string, Place> {
    const open = new Map<string, Place>();
    for (const { code, about } of told) {
      const key = `${code} ${about}`;
      let place = this.former.get(key);
      if (place) place.last = number;
      else {
        place = { code, about, first: number, last: number };
        const same = this.places.get(code);
        if (same) same.push(place);
        else this.places.set(code, [place]);
      }
      open.set(key, place);
    }
    return open;
  }

  entries(): RunError[] {
    const textOf = ({ first, last, about }: Place) =>
      (first === last ? `${first}` : `${first}–${last}`) + (about && `, ${about}`);
    const entries = [...this.places].flatMap(([code, of]) => {
      const alone = of.slice(0, MOST_OF_A_KIND).map((place) => ({ code, first: place.first, text: textOf(place) }));
      const rest = of.slice(MOST_OF_A_KIND);
      const size = Math.max(TOGETHER, Math.ceil(rest.length / MOST_ENTRIES));
      const more = Array.from({ length: Math.ceil(rest.length / size) }, (_, part) => {
        const together = rest.slice(part * size, (part + 1) * size);
        return { code, first: together[0].first, text: together.map(textOf).join('; ') };
      });
      return [...alone, ...more];
    });
    return entries.sort((one, other) => one.first - other.first).map(({ code, text }) => errorOf(code, text, 'LINE'));
  }
}

/** More are no table of a shop, and would fill the memory. */
const MOST_LINES = 1_000_000;
/** Lines of an invoice. */
const MOST_TOGETHER = 1000;

/** So many invoices tell how the others are meant. */
const SAMPLE = 200;

interface Job {
  id: number;
  shopId: number;
  mode: ImportMode;
  /** Hears of the new customers. */
  invite?: (owners: Owner[]) => void;
}

/** How far an import has come. */
interface Run {
  lines: Line[];
  done: number;
}

/** How long an answer waits for something new, in milliseconds, and how often it looks. */
const LONGEST_WAIT = 1000;
const LOOK = 100;

/**
 * What came in stays, and follows the file when that comes again corrected: so an import may end anywhere, and a wrong one
 * is mended by another.
 */
export class Imports {
  private readonly store: Store;
  private readonly imports;
  /** By the id of its record; a later import or a stop takes it away. */
  private readonly running = new Map<number, Run>();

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

  /** Whoever follows an import asks so many times and no more: each answer has something new, or took its time. */
  async follow(shopId: number, mode: ImportMode): Promise<ImportProgress> {
    const former = this.status(shopId, mode);
    let progress = former;
    for (let time = 0; time < LONGEST_WAIT; time += LOOK) {
      if (progress.status !== 'IN_PROCESS' || progress.bar !== former.bar) break;
      await wait(LOOK);
      if (!this.store.database.isOpen) break;
      progress = this.status(shopId, mode);
    }
    return progress;
  }

  /** Whoever follows it is told, with how far it came. */
  stop(shopId: number, mode: ImportMode): ImportProgress | undefined {
    const job = this.imports.first({ shopId, mode });
    const run = job && this.running.get(job.id);
    if (!run) return undefined;
    const { lines, done } = run;
    const place = lines.length ? `${done} / ${lines.length}` : '';
    const errors = new LineErrors().add(lines);
    this.end(job, { status: 'FINISHED_ERROR', result: resultOf(lines, done, errors), errors: ['STOPPED'] }, [
      errorOf('IMP-23', place),
      ...errors.entries(),
    ]);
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
      this.running.set(id, { lines: [], done: 0 });
      inBackground(
        () => this.run(job, file),
        () => this.isWanted(job) && this.fail(job, 'IMP-16'),
      );
    });
  }

  private isWanted({ id }: Pick<Job, 'id'>): boolean {
    return this.running.has(id) && this.store.database.isOpen;
  }

  private async run(job: Job, file: Buffer): Promise<void> {
    const kind = importKinds[job.mode];
    const template = [...kind.columns, ...(kind.others ?? [])];
    const { headings, lines: read } = await readCsv(file, (cells) => matchColumns(template, cells).found);
    const columns = matchColumns(template, headings);
    if (!this.isWanted(job)) return;
    const spelling = new Spelling();
    const lines: Line[] = [];
    const groups: Line[][] = [];
    const byKey = new Map<string, { first: Values; group: Line[] }[]>();
    this.running.get(job.id)!.lines = lines;
    await inPortions(read, (portion) => {
      for (const csvLine of portion) {
        if (!csvLine || endsPage(csvLine.cells)) continue;
        const { cells } = csvLine;
        const line: Line = { ...csvLine };
        lines.push(line);
        const values = cells && columns.valuesOf(cells);
        if (values) spelling.notice(values);
        const key = kind.group && values?.[kind.group];
        const alike = (key && byKey.get(key)) || [];
        const same = alike.findLast(({ first }) => kind.isTogether!(first, values!));
        if (same) {
          same.group.push(line);
          continue;
        }
        const group = [line];
        groups.push(group);
        // The next line is about one of the last ones.
        if (key) byKey.set(key, [...alike.slice(1 - MOST_ALIKE), { first: values!, group }]);
      }
      return this.isWanted(job) && lines.length <= MOST_LINES;
    });
    if (!this.isWanted(job)) return;
    const isOther = columns.found < 2 || (!!kind.needed && !kind.needed.some(columns.has));
    const unknown = [...columns.left].map((heading) => errorOf('IMP-17', heading));
    const told = Object.entries(kind.tells);
    const missingColumns = told.filter(([, among]) => !among.some(columns.has)).map(([label]) => label);
    const understood = columns.left.size ? { unknownColumns: [...columns.left], missingColumns } : {};
    if (!lines.length || isOther || lines.length > MOST_LINES) {
      const code = lines.length || (isOther && file.length) ? 'IMP-14' : 'IMP-15';
      if (columns.found < 2) return this.fail(job, code);
      // One of these may be what it lacks.
      const result = isOther ? resultOf(lines, lines.length, { left: lines.length, known: 0 }, understood) : null;
      return this.end(job, { status: 'FINISHED_ERROR', result }, [errorOf(code), ...unknown]);
    }

    // Some end with sums.
    for (let place = lines.length - 1; addsUp(lines[place]?.cells); place--) {
      lines[place].told = [{ code: 'IMP-28', about: '' }];
      lines[place].isLeft = true;
    }
    await this.take(job, new ImportingShop(this.store, { id: job.shopId, mode: job.mode, spelling }), groups, columns);
    const errors = new LineErrors();
    await inPortions(lines, (portion) => this.isWanted(job) && !!errors.add(portion));
    if (!this.isWanted(job)) return;
    // Where nothing came in, nothing succeeded.
    const status = errors.known || errors.left < lines.length ? 'FINISHED_OK' : 'FINISHED_ERROR';
    this.end(job, { status, result: resultOf(lines, lines.length, errors, understood) }, [
      ...unknown,
      ...errors.entries(),
    ]);
  }

  private async take(
    job: Job,
    shop: ImportingShop,
    groups: Line[][],
    { valuesOf, headingOf }: ReturnType<typeof matchColumns>,
  ): Promise<void> {
    const { take, learn } = importKinds[job.mode];
    const run = this.running.get(job.id)!;
    learn?.(
      shop,
      groups
        .slice(0, SAMPLE)
        .map((group) => group.slice(0, SAMPLE / 10).flatMap(({ cells }) => (cells ? [valuesOf(cells)] : []))),
    );
    const tell = (line: Line, { code, about, columns }: LineFault) => {
      const headings = columns.map((name) => (line.cells ? headingOf(line.cells, name) : name));
      line.told = [...(line.told ?? []), { code, about: about || headings.join(', ') }];
    };
    const takeOne = (together: Line[]) => {
      run.done += together.length;
      if (together[0].isLeft) return;
      shop.begin(together.map(({ cells }) => cells));
      try {
        if (together.length > MOST_TOGETHER) throw new LineFault('IMP-01');
        take(
          shop,
          together.map(({ cells }) => {
            if (!cells) throw new LineFault('IMP-01');
            return valuesOf(cells);
          }),
        );
        for (const note of shop.notes) {
          tell(together[note.place], note);
          together[note.place].isLeft ||= note.code === 'IMP-29';
        }
        for (const line of together) line.isCompleting = shop.isCompleted;
      } catch (error) {
        // What no field takes is no different from what can't be read.
        if (!(error instanceof LineFault || error instanceof Failure)) throw error;
        const fault = error instanceof LineFault ? error : new LineFault('IMP-01');
        for (const [place, line] of together.entries()) {
          const isOwn = place === fault.place || ['IMP-02', 'IMP-20', 'IMP-29'].includes(fault.code);
          tell(line, isOwn ? fault : new LineFault('IMP-12'));
          line.isLeft = true;
        }
      }
    };
    await inPortions(groups, (portion) => {
      if (!this.isWanted(job)) return false;
      this.store.transaction(() => {
        for (const together of portion) takeOne(together);
        job.invite?.(shop.newOwners.splice(0));
        this.imports.merge({ id: job.id, bar: 50 + Math.floor((49 * run.done) / run.lines.length) });
      });
      return true;
    });
  }

  private fail(job: Pick<Job, 'id' | 'shopId' | 'mode'>, code: FileFault): void {
    this.end(job, { status: 'FINISHED_ERROR' }, [errorOf(code)]);
  }

  private end(
    { id, shopId, mode }: Pick<Job, 'id' | 'shopId' | 'mode'>,
    end: Pick<ImportProgress, 'status' | 'result' | 'errors'>,
    errors: RunError[],
  ): void {
    this.running.delete(id);
    this.store.transaction(() => {
      noteErrors(this.store, shopId, runOf(mode), errors);
      this.imports.merge({ id, ...end, bar: 100 });
    });
  }
}

/** Of the lines that it came to. */
function resultOf(
  lines: Line[],
  done: number,
  { left, known }: Pick<LineErrors, 'left' | 'known'>,
  columns: Pick<ImportResult, 'unknownColumns' | 'missingColumns'> = {},
): string {
  const result: ImportResult = {
    totalLines: lines.length,
    failedParsingLines: left - known,
    parsedLines: done - left,
    knownLines: known,
    completedLines: lines.filter(({ isCompleting }) => isCompleting).length,
    ...columns,
  };
  return JSON.stringify(result);
}
