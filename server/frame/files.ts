import type { FastifyReply } from 'fastify';
import { randomText } from './access.ts';
import { invalid } from './failure.ts';
import type { Store } from './store.ts';

export interface StoredFile {
  type: string;
  data: Buffer;
}

/** A kind of file, known by how its content begins: names and types of clients prove nothing. */
export interface Format {
  ending: string;
  type: string;
  start: RegExp;
}
export const pictureFormats: Format[] = [
  { ending: 'png', type: 'image/png', start: /^\x89PNG\r\n\x1a\n/ },
  { ending: 'jpg', type: 'image/jpeg', start: /^\xff\xd8\xff/ },
  { ending: 'webp', type: 'image/webp', start: /^RIFF.{4}WEBP/s },
];

/** Files that workers upload. A replaced file gets a new name, so that browsers may keep each for good. */
export class Files {
  private readonly store: Store;

  constructor(store: Store) {
    this.store = store;
    store.database.exec(`CREATE TABLE IF NOT EXISTS "file"
       (path TEXT PRIMARY KEY, shopId INTEGER NOT NULL, type TEXT NOT NULL, data BLOB NOT NULL)`);
  }

  /** Answers the file's name; nobody can guess it. */
  add(shopId: number, folder: string, data: Buffer, formats = pictureFormats): string {
    const format = formats.find(({ start }) => start.test(data.toString('latin1', 0, 16)));
    if (!format) throw invalid(`Only ${formats.map(({ ending }) => ending).join(', ')} can be stored here.`);
    const { ending, type } = format;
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

  /** Where no address leads to it, or back. */
  move(shopId: number, from: string, to: string): void {
    this.store.prepare('UPDATE "file" SET path = ? WHERE path = ? AND shopId = ?').run(to, from, shopId);
  }

  /** The name may have come from a client: another shop's file stays. */
  remove(shopId: number, folder: string, name: string): void {
    this.store.prepare('DELETE FROM "file" WHERE path = ? AND shopId = ?').run(folder + name, shopId);
  }
}

/** Stored files never change; those that come with the server may, after an update. */
const FOR_GOOD = 'public, max-age=31536000, immutable';

/** Other origins may draw the pictures on a canvas, as the device apps do. */
export function sendFile(reply: FastifyReply, { type, data }: StoredFile, cacheControl = FOR_GOOD): FastifyReply {
  return reply
    .headers({
      'cache-control': cacheControl,
      'x-content-type-options': 'nosniff',
      'access-control-allow-origin': '*',
      'cross-origin-resource-policy': 'cross-origin',
    })
    .type(type)
    .send(data);
}
