import { DatabaseSync, type SQLInputValue, type StatementSync } from 'node:sqlite';

export interface HasId {
  id: number;
}

/** A kind of record. Keys are the fields that it is often looked up by. */
export interface Table<T extends HasId> {
  name: string;
  keys: (keyof T & string)[];
  /** Lower ids are left to records with a fixed meaning. */
  firstId: number;
  /** Only carries the record's type. */
  record?: T;
}

export function table<T extends HasId>(name: string, keys: (keyof T & string)[] = [], firstId = 100): Table<T> {
  return { name, keys, firstId };
}

type Where<T> = { [K in keyof T]?: T[K] | null };

/** Records are JSON documents; their keys are indexed columns that the database reads out of them. */
export class Collection<T extends HasId> {
  private readonly store: Store;
  private readonly table: Table<T>;

  constructor(store: Store, definition: Table<T>) {
    this.store = store;
    this.table = definition;
    const { name, keys } = definition;
    store.database.exec(`CREATE TABLE IF NOT EXISTS "${name}" (id INTEGER PRIMARY KEY, data TEXT NOT NULL)`);
    const columns = store.database.prepare(`SELECT name FROM pragma_table_xinfo('${name}')`).all();
    for (const key of keys.filter((key) => !columns.some((column) => column.name === key))) {
      store.database.exec(
        `ALTER TABLE "${name}" ADD COLUMN "${key}" GENERATED ALWAYS AS (data ->> '$.${key}') VIRTUAL;
         CREATE INDEX "${name}.${key}" ON "${name}" ("${key}")`,
      );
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
      const column = this.table.keys.includes(field as keyof T & string) ? `"${field}"` : `data ->> '$.${field}'`;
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
    const rows = this.store.prepare(`SELECT id, data FROM "${this.table.name}" WHERE ${rest}${order}`).all(...values);
    return rows.map((row) => ({ ...(JSON.parse(row.data as string) as T), id: row.id as number }));
  }

  /** Gets the next free id unless the record brings one. */
  insert(record: Omit<T, 'id'> & { id?: number | null }): T {
    const id = record.id ?? this.nextId();
    this.store
      .prepare(`INSERT INTO "${this.table.name}" (id, data) VALUES (?, ?)`)
      .run(id, JSON.stringify({ ...record, id }));
    return this.get(id)!;
  }

  /** Fields left out keep their value. */
  merge(patch: Partial<T> & HasId): T {
    const former = this.get(patch.id);
    if (!former) throw new Error(`${this.table.name} ${patch.id} is missing`);
    const given = Object.entries(patch).filter(([, value]) => value !== undefined);
    this.store
      .prepare(`UPDATE "${this.table.name}" SET data = ? WHERE id = ?`)
      .run(JSON.stringify({ ...former, ...Object.fromEntries(given) }), patch.id);
    return this.get(patch.id)!;
  }

  remove(id: number): void {
    this.store.prepare(`DELETE FROM "${this.table.name}" WHERE id = ?`).run(id);
  }

  /** Ids are never given twice: links and other devices may still know a deleted record's. */
  private nextId(): number {
    const { name, firstId } = this.table;
    const row = this.store
      .prepare(
        `INSERT INTO "sequence" (name, last) VALUES (?, ?)
         ON CONFLICT (name) DO UPDATE SET last = last + 1 RETURNING last`,
      )
      .get(name, firstId)!;
    return row.last as number;
  }
}

function toSql(value: unknown): SQLInputValue {
  if (typeof value === 'boolean') return value ? 1 : 0;
  return typeof value === 'number' ? value : String(value);
}

/** Text as people search and sort it, in queries too: neither capitals nor accents count. */
export function fold(text: unknown): string {
  return String(text ?? '')
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .toLowerCase();
}

export class Store {
  readonly database: DatabaseSync;
  private readonly collections = new Map<string, unknown>();
  private readonly statements = new Map<string, StatementSync>();
  private depth = 0;

  constructor(file: string) {
    this.database = new DatabaseSync(file);
    this.database.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL');
    this.database.function('fold', { deterministic: true }, fold);
    this.database.exec('CREATE TABLE IF NOT EXISTS "sequence" (name TEXT PRIMARY KEY, last INTEGER NOT NULL)');
  }

  open<T extends HasId>(definition: Table<T>): Collection<T> {
    let collection = this.collections.get(definition.name) as Collection<T> | undefined;
    if (!collection) {
      collection = new Collection(this, definition);
      this.collections.set(definition.name, collection);
    }
    return collection;
  }

  prepare(sql: string): StatementSync {
    let statement = this.statements.get(sql);
    if (!statement) {
      statement = this.database.prepare(sql);
      this.statements.set(sql, statement);
    }
    return statement;
  }

  /** All of the work or nothing of it. The work must not wait for anything. */
  transaction<R>(work: () => R): R {
    if (this.depth > 0) return work();
    this.database.exec('BEGIN IMMEDIATE');
    this.depth++;
    try {
      const result = work();
      this.database.exec('COMMIT');
      return result;
    } catch (error) {
      this.database.exec('ROLLBACK');
      throw error;
    } finally {
      this.depth--;
    }
  }

  close(): void {
    this.database.close();
  }
}
