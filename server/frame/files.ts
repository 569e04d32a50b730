import { randomText } from './access.ts';
import type { Store } from './store.ts';

export interface StoredFile {
  type: string;
  data: Buffer;
}

/** Files that workers upload. A replaced file gets a new name, so that browsers may keep each for good. */
export class Files {
  private readonly store: Store;

  constructor(store: Store) {
    this.store = store;
    store.database.exec(`CREATE TABLE IF NOT EXISTS "file"
       (path TEXT PRIMARY KEY, shopId INTEGER NOT NULL, type TEXT NOT NULL, data BLOB NOT NULL)`);
  }

  /** Answers the file's name; nobody can guess it. */
  add(shopId: number, folder: string, ending: string, { type, data }: StoredFile): string {
    const name = `${randomText(24)}.${ending}`;
    this.store
      .prepare('INSERT INTO "file" (path, shopId, type, data) VALUES (?, ?, ?, ?)')
      .run(folder + name, shopId, type, data);
    return name;
  }

  read(folder: string, name: string): StoredFile | undefined {
    const row = this.store.prepare('SELECT type, data FROM "file" WHERE path = ?').get(folder + name);
    return row && { type: row.type as string, data: Buffer.from(row.data as Uint8Array) };
  }

  /** The name may have come from a client: another shop's file stays. */
  remove(shopId: number, folder: string, name: string): void {
    this.store.prepare('DELETE FROM "file" WHERE path = ? AND shopId = ?').run(folder + name, shopId);
  }
}
