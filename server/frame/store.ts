import { chmodSync, closeSync, existsSync, openSync } from 'node:fs';
import { DatabaseSync, type SQLInputValue, type SQLOutputValue, type StatementSync } from 'node:sqlite';
import type { AppSection } from '#model/worker';
import { atWork } from './at-work.ts';
import { all, type Condition, folded } from './conditions.ts';
import { HIDDEN } from './hidden.ts';
import { Room } from './room.ts';
import { fold, lastWord, plateKey } from './texts.ts';

export interface HasId {
  id: number;
}

/** A kind of record. */
export interface Table<T extends HasId> {
  name: string;
  /** Fields that it is often looked up by. */
  keys: string[];
  /** Fields of long lists: what they are narrowed down to and in which order, without a look into the records. */
  lists: string[][];
  /** Texts that the shop's records are searched by from their beginning, and in whose order they are listed. */
  texts: string[][];
  /** The key by which searches for such texts go on, as from a car to its owner, without a look into the records. */
  next?: string;
  /** Expressions whose texts are searched for anything inside them. */
  insides: string[];
  /** Conditions that only few records of a long list meet: these are kept apart, in the order of their first list. */
  few: string[];
  /** The field that names the record above it, through which a record without a shop of its own belongs to one. */
  parent?: { field: string; table: Table<HasId> };
  /** Whose rights a record falls under; without it, those of the record above it count. */
  rights?(record: T): RecordRights;
  /** It is part of lists that clients keep until one of its records changes. */
  kept?: boolean;
  /** How a deleted record is kept; others only go with one above them. */
  bin?: Bin;
  /** What no client gets. */
  hidden: Readonly<Record<string, true>>;
  /** Only carries the record's type. */
  record?: T;
}

/** The section that the record belongs to, and the worker whose it is. */
export type RecordRights = [section: AppSection, workerId?: number | null];

type Name<T> = keyof T & string;

interface Bin<F = string> {
  /** What it is called in the list of deleted records. */
  kind: string;
  /** By which people tell such records apart, best first. */
  fields: F[];
  /** Whose rights it falls under. */
  section: AppSection;
}

/** A kind of record that somebody can delete. */
export type Deletable<T extends HasId> = Table<T> & { bin: Bin };

/** All kinds of record, by the names of their tables. */
export const tables = new Map<string, Table<HasId>>();

export function table<T extends HasId>(
  name: string,
  keys: Name<T>[],
  options: TableOptions<T> & Required<Pick<TableOptions<T>, 'bin'>>,
): Deletable<T>;
export function table<T extends HasId>(
  name: string,
  ...rest: typeof HIDDEN extends keyof T
    ? [keys: Name<T>[], options: TableOptions<T>]
    : [keys?: Name<T>[], options?: TableOptions<T>]
): Table<T>;
export function table<T extends HasId>(
  name: string,
  keys: Name<T>[] = [],
  { parent, lists = [], texts = [], next, insides = [], few = [], rights, kept, bin, hidden }: Options<T> = {},
): Table<T> {
  const definition = {
    name,
    keys,
    lists,
    texts,
    next,
    insides,
    few,
    rights,
    kept,
    bin,
    hidden: { ...hidden, followed: true as const },
    parent: parent && { field: parent[0], table: parent[1] },
  };
  tables.set(name, definition);
  return definition;
}

interface Options<T> {
  parent?: [field: Name<T>, table: Table<HasId>];
  lists?: Name<T>[][];
  texts?: Name<T>[][];
  next?: Name<T>;
  insides?: string[];
  few?: string[];
  rights?(record: T): RecordRights;
  kept?: true;
  bin?: Bin<Name<T>>;
  hidden?: object;
}
type TableOptions<T> = Options<T> &
  (typeof HIDDEN extends keyof T ? { hidden: NonNullable<T[typeof HIDDEN]> } : object);

/** A record as the database has it. */
export const recordOf = <T extends HasId>({ hidden }: Table<T>, data: SQLOutputValue): T =>
  Object.assign(JSON.parse(data as string) as T, { [HIDDEN]: hidden });

/** Lower ids have a fixed meaning. */
export const FIRST_ID = 100;

export interface Following {
  /** Of fields that have followed a change elsewhere: whose it was, and what it has left here. */
  followed?: Record<string, readonly [workerId: number | undefined, value: unknown]>;
}

/** How many rows, and after how many. */
export type Page = [limit: number, offset: number];
const EVERYTHING: Page = [-1, 0];

type Where<T> = { [K in keyof T]?: T[K] | null };

/** Records are JSON documents; their keys are indexed columns that the database reads out of them. */
export class Collection<T extends HasId> {
  private readonly store: Store;
  private readonly table: Table<T>;
  private readonly name: string;
  private readonly columns: Set<string>;
  private readonly isKept: boolean;

  constructor(store: Store, table: Table<T>) {
    const { name, keys, lists, texts, next = 'id', insides, few, kept = false } = table;
    this.store = store;
    this.table = table;
    this.name = name;
    this.isKept = kept;
    this.columns = new Set([...keys, ...lists.flat()]);
    const { database } = store;
    database.exec(`CREATE TABLE IF NOT EXISTS "${name}" (id INTEGER PRIMARY KEY, data TEXT NOT NULL)`);
    const known = database.prepare(`SELECT name FROM pragma_table_xinfo('${name}')`).all();
    for (const column of this.columns) {
      if (known.some((other) => other.name === column)) continue;
      database.exec(
        `ALTER TABLE "${name}" ADD COLUMN "${column}" GENERATED ALWAYS AS (data ->> '$.${column}') VIRTUAL`,
      );
    }
    for (const fields of [...keys.map((key) => [key]), ...lists]) {
      const list = fields.map((field) => `"${field}"`).join(', ');
      database.exec(`CREATE INDEX IF NOT EXISTS "${name}.${fields.join('.')}" ON "${name}" (${list})`);
    }
    for (const fields of texts) {
      const list = ['shopId', ...fields.map(folded), next].join(', ');
      database.exec(`CREATE INDEX IF NOT EXISTS "${name}~${fields.join('.')}.${next}" ON "${name}" (${list})`);
    }
    const shop = this.columns.has('shopId') ? 'shopId, ' : '';
    for (const text of insides) {
      database.exec(`CREATE INDEX IF NOT EXISTS "${name}~${text}" ON "${name}" (${shop}${text})`);
    }
    for (const condition of few) {
      const list = lists[0].map((field) => `"${field}"`).join(', ');
      database.exec(`CREATE INDEX IF NOT EXISTS "${name}?${condition}" ON "${name}" (${list}) WHERE ${condition}`);
    }
  }

  get(id: number | string): T | undefined {
    return this.query('id = ?', [Number(id)])[0];
  }

  /** Records whose fields equal the given values; null also finds a missing field. */
  find(where: Where<T>): T[] {
    const conditions: string[] = [];
    const values: SQLInputValue[] = [];
    for (const [field, value] of Object.entries(where)) {
      const column = this.columns.has(field) ? `"${field}"` : `data ->> '$.${field}'`;
      conditions.push(value === null ? `${column} IS NULL` : `${column} = ?`);
      if (value !== null) values.push(toSql(value));
    }
    return this.query(conditions.join(' AND ') || 'TRUE', values);
  }

  first(where: Where<T>): T | undefined {
    return this.find(where)[0];
  }

  /** `rest` is everything behind WHERE; outside values only ever go in as parameters. */
  query(rest: string, values: SQLInputValue[] = []): T[] {
    const order = /\border by\b/i.test(rest) ? '' : ' ORDER BY id';
    const rows = this.store.prepare(`SELECT id, data FROM "${this.name}" WHERE ${rest}${order}`).all(...values);
    return rows.map((row) => Object.assign(recordOf(this.table, row.data), { id: row.id as number }));
  }

  /** Records that fit whatever conditions are filled in. `order` is written in the code, never outside it. */
  search(conditions: Condition[], order = 'id', [limit, offset]: Page = EVERYTHING): T[] {
    const { sql, values } = all(conditions);
    return this.query(`TRUE${sql} ORDER BY ${order} LIMIT ? OFFSET ?`, [...values, limit, offset]);
  }

  /** The value of an expression over that record. */
  valueOf(id: number, expression: string): SQLOutputValue {
    return this.store.prepare(`SELECT ${expression} AS value FROM "${this.name}" WHERE id = ?`).get(id)!.value;
  }

  /** Gets the next free id unless the record brings one. */
  insert(record: Omit<T, 'id'> & { id?: number | null }): T {
    this.note();
    const id = record.id ?? this.nextId();
    this.store
      .prepare(`INSERT INTO "${this.name}" (id, data) VALUES (?, ?)`)
      .run(id, JSON.stringify({ ...record, id }));
    return this.get(id)!;
  }

  /** Fields left out keep their value. */
  merge(patch: Partial<T> & HasId): T {
    const former = this.get(patch.id);
    if (!former) throw new Error(`${this.name} ${patch.id} is missing`);
    this.note();
    const given = Object.entries(patch).filter(([, value]) => value !== undefined);
    this.store
      .prepare(`UPDATE "${this.name}" SET data = ? WHERE id = ?`)
      .run(JSON.stringify({ ...former, ...Object.fromEntries(given) }), patch.id);
    return this.get(patch.id)!;
  }

  /** Like `merge`, for what follows from a change elsewhere: whoever made that isn't told of somebody else. */
  follow(patch: Partial<T> & HasId): T {
    const { followed } = this.get(patch.id) as HasId & Following;
    const own = Object.entries(patch).map(([name, value]) => [name, [this.store.caller, value]] as const);
    const following: Following = { followed: { ...followed, ...Object.fromEntries(own) } };
    return this.merge({ ...patch, ...following });
  }

  remove(id: number): void {
    this.note();
    this.store.prepare(`DELETE FROM "${this.name}" WHERE id = ?`).run(id);
  }

  removeAll(where: Where<T>): void {
    for (const { id } of this.find(where)) this.remove(id);
  }

  private note(): void {
    if (this.isKept) this.store.revision++;
  }

  /** Ids are never given twice: links and other devices may still know a deleted record's. */
  private nextId(): number {
    return this.store.next(this.name, FIRST_ID);
  }
}

function toSql(value: unknown): SQLInputValue {
  if (typeof value === 'boolean') return value ? 1 : 0;
  return typeof value === 'number' ? value : String(value);
}

/** Goes up whenever `fold` or `plateKey` gives something else: what is indexed by them is made anew then. */
const SPELLING = 2;

/** The numbers of records go on from the milliseconds since then: even an import makes no more of a kind. */
const BEGINNING = Date.UTC(2026, 0);

/** More of the lists that clients keep than ever change while a server runs. */
const MOST_CHANGES = 1_000_000;

/** How long another program, such as a backup, may hold the database, in milliseconds. */
const PATIENCE = 5000;

export class Store {
  readonly database: DatabaseSync;
  readonly room: Room;
  private readonly collections = new Map<string, unknown>();
  private readonly statements = new Map<string, StatementSync>();
  /**
   * Grows with every change of a list that clients keep, also over restarts and when yesterday's copy of the file takes
   * its place: they listen to higher ones only.
   */
  revision: number;
  /** What `clock` showed when this process began. */
  private readonly clockStart: number;
  /** Collections opened since the transaction began: their tables go with it. */
  private fresh: string[] = [];
  /** What is to be told once the transaction stands. */
  private news: (() => void)[] | undefined;
  private told = 0;

  constructor(file: string) {
    if (file !== ':memory:') keepPrivate(file);
    this.room = new Room(file);
    this.database = new DatabaseSync(file, { timeout: PATIENCE });
    // What was acknowledged survives a power cut.
    this.database.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL');
    // Queries compare texts just as the code does.
    for (const convert of [fold, plateKey, lastWord])
      this.database.function(convert.name, { deterministic: true }, convert);
    this.database.exec('CREATE TABLE IF NOT EXISTS "sequence" (name TEXT PRIMARY KEY, last INTEGER NOT NULL)');
    // It may be yesterday's copy: what waits elsewhere for a record made since must not find another one there.
    this.database
      .prepare('UPDATE "sequence" SET last = max(last, ?) WHERE name IN (SELECT name FROM sqlite_master)')
      .run(Date.now() - BEGINNING);
    const clock = this.database
      .prepare(`INSERT INTO "sequence" VALUES ('clock', ?) ON CONFLICT (name) DO UPDATE SET last = last RETURNING last`)
      .get(Date.now())!;
    this.clockStart = (clock.last as number) - performance.now();
    const revision = this.database
      .prepare(
        `INSERT INTO "sequence" VALUES ('revision', ?)
         ON CONFLICT (name) DO UPDATE SET last = max(last + ${MOST_CHANGES}, excluded.last) RETURNING last`,
      )
      .get(Date.now())!;
    this.revision = revision.last as number;
    const spelling = this.database.prepare('SELECT last FROM "sequence" WHERE name = ?').get('spelling');
    if (spelling?.last !== SPELLING) {
      this.database.exec(`REINDEX; INSERT OR REPLACE INTO "sequence" VALUES ('spelling', ${SPELLING})`);
    }
  }

  /**
   * For the age of records, in milliseconds: it began with the date of the first start, and counts the time that the
   * server runs. A wrong date, and its correction, make nothing old.
   */
  get clock(): number {
    return Math.floor(this.clockStart + performance.now());
  }

  /**
   * When the user did what is at work, however long it waited on a device: whatever notes when something was done takes
   * this moment. Of all else it is the present one.
   */
  get now(): number {
    return atWork.getStore()?.moment ?? Date.now();
  }

  /** The worker whose request is at work. */
  get caller(): number | undefined {
    return atWork.getStore()?.caller;
  }

  /** To be called now and then: it goes on from there after a restart. */
  keepClock(): void {
    this.prepare(`UPDATE "sequence" SET last = ? WHERE name = 'clock'`).run(this.clock);
  }

  open<T extends HasId>(definition: Table<T>): Collection<T> {
    let collection = this.collections.get(definition.name) as Collection<T> | undefined;
    if (!collection) {
      collection = new Collection(this, definition);
      this.collections.set(definition.name, collection);
      if (this.database.isTransaction) this.fresh.push(definition.name);
    }
    return collection;
  }

  /** A record as long as it belongs to that shop, by itself or through the record above it. */
  ofShop<T extends HasId>(shopId: number, definition: Table<T>, id: unknown): T | undefined {
    const record = typeof id === 'number' || typeof id === 'string' ? this.open(definition).get(id) : undefined;
    const { parent } = definition;
    const fields = record as Record<string, unknown> | undefined;
    const isOwn = parent ? !!this.ofShop(shopId, parent.table, fields?.[parent.field]) : fields?.shopId === shopId;
    return isOwn ? record : undefined;
  }

  prepare(sql: string): StatementSync {
    // Only writing needs the lock.
    if (this.news && !this.database.isTransaction && !/^\s*SELECT\b/i.test(sql)) {
      this.room.check();
      this.database.exec('BEGIN IMMEDIATE');
    }
    let statement = this.statements.get(sql);
    if (!statement) {
      statement = this.database.prepare(sql);
      this.statements.set(sql, statement);
    }
    return statement;
  }

  /** A number that was never given under this name, and isn't below `lowest`. */
  next(name: string, lowest: number): number {
    const row = this.prepare(
      `INSERT INTO "sequence" (name, last) VALUES (?, ?)
       ON CONFLICT (name) DO UPDATE SET last = max(last + 1, excluded.last) RETURNING last`,
    ).get(name, lowest)!;
    return row.last as number;
  }

  /**
   * All of the work or nothing of it. Every request is one already, up to its first `await`; only what comes after that
   * needs its own. The work must not wait for anything.
   */
  transaction<R>(work: () => R): R {
    if (this.news) return work();
    const news: (() => void)[] = [];
    this.news = news;
    this.fresh = [];
    let result: R;
    try {
      result = work();
      if (this.database.isTransaction) this.database.exec('COMMIT');
    } catch (error) {
      if (this.database.isTransaction) this.database.exec('ROLLBACK');
      for (const name of this.fresh) this.collections.delete(name);
      throw error;
    } finally {
      this.news = undefined;
    }
    for (const tell of news) tell();
    return result;
  }

  /** Grows with whatever is written or told. */
  get changes(): number {
    return this.told + Number(this.prepare('SELECT total_changes() AS written').get()!.written);
  }

  /** Others hear of a change once it is written, and of none that is taken back. */
  afterwards(tell: () => void): void {
    this.told++;
    if (this.news) this.news.push(tell);
    else tell();
  }

  close(): void {
    this.database.close();
  }
}

/** Customers, passcodes and sign-ins are for the owner of the file alone; what SQLite puts beside it is like it. */
function keepPrivate(file: string): void {
  closeSync(openSync(file, 'a', 0o600));
  for (const path of [file, `${file}-wal`, `${file}-shm`]) if (existsSync(path)) chmodSync(path, 0o600);
}
