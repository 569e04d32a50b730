import { Readable } from 'node:stream';
import { setImmediate as pause } from 'node:timers/promises';
import type { FastifyReply } from 'fastify';
import { settings } from '../settings.ts';
import { randomText } from './access.ts';
import { Failure, invalid, notFound } from './failure.ts';
import type { Store } from './store.ts';

export interface StoredFile {
  type: string;
  data: Buffer;
}
/** One that is read piece by piece, such as a video. */
export interface LongFile {
  type: string;
  size: number;
  /** From one byte up to another, without that one. */
  read: (from?: number, to?: number) => Readable;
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

/** In bytes: nobody who fetches a video holds more of it at once. */
const PIECE = 256 * 1024;
const MB = 1024 * 1024;

const shopIsFull = () =>
  new Failure(400, 'MEDIA.ERROR', 'SHOP_FULL', 'The files of this shop have taken all the room that it has here.');

/**
 * Files that workers upload. A replaced file gets a new name, so that browsers may keep each for good. Its first piece
 * stands with its name, the others beside it.
 */
export class Files {
  private readonly store: Store;

  constructor(store: Store) {
    this.store = store;
    store.database.exec(`
      CREATE TABLE IF NOT EXISTS "file"
        (path TEXT PRIMARY KEY, shopId INTEGER NOT NULL, type TEXT NOT NULL, data BLOB NOT NULL);
      CREATE TABLE IF NOT EXISTS "file_piece"
        (path TEXT, place INTEGER, shopId INTEGER NOT NULL, data BLOB NOT NULL, PRIMARY KEY (path, place));
      CREATE INDEX IF NOT EXISTS "file.size" ON "file" (shopId, length(data));
      CREATE INDEX IF NOT EXISTS "file_piece.size" ON "file_piece" (shopId, length(data))`);
  }

  /** Answers the file's name; nobody can guess it. */
  add(shopId: number, folder: string, data: Buffer, formats = pictureFormats): string {
    const format = formats.find(({ start }) => start.test(data.toString('latin1', 0, 16)));
    if (!format) throw invalid(`Only ${formats.map(({ ending }) => ending).join(', ')} can be stored here.`);
    this.store.room.checkForFile(data.length);
    if (this.sizeOf(shopId) + data.length > settings.shopFiles * MB) throw shopIsFull();
    const { ending, type } = format;
    const name = `${randomText(24)}.${ending}`;
    this.store
      .prepare('INSERT INTO "file" (path, shopId, type, data) VALUES (?, ?, ?, ?)')
      .run(folder + name, shopId, type, data.subarray(0, PIECE));
    this.addPieces(folder + name, shopId, data);
    return name;
  }

  private addPieces(path: string, shopId: number, data: Buffer): void {
    const add = this.store.prepare('INSERT INTO "file_piece" (path, place, shopId, data) VALUES (?, ?, ?, ?)');
    for (let place = 1; place * PIECE < data.length; place++) {
      add.run(path, place, shopId, data.subarray(place * PIECE, (place + 1) * PIECE));
    }
  }

  /** In the same folder, under a name of its own, which it answers. */
  copy(shopId: number, folder: string, name: string): string {
    const copy = randomText(24) + name.slice(name.lastIndexOf('.'));
    for (const [table, fields] of [
      ['file', 'shopId, type, data'],
      ['file_piece', 'place, shopId, data'],
    ])
      this.store
        .prepare(
          `INSERT INTO "${table}" (path, ${fields}) SELECT ?, ${fields} FROM "${table}" WHERE path = ? AND shopId = ?`,
        )
        .run(folder + copy, folder + name, shopId);
    return copy;
  }

  /** They were kept whole before, however long. Those for which the disk has no room stay so. */
  async divideLongOnes(): Promise<void> {
    const { store } = this;
    for (const { path } of store.prepare('SELECT path FROM "file" WHERE length(data) > ?').all(PIECE)) {
      await pause();
      if (!store.database.isOpen) return;
      store.transaction(() => {
        const file = store.prepare('SELECT shopId, data FROM "file" WHERE path = ?').get(path);
        // Somebody has deleted it since.
        if (!file) return;
        const whole = Buffer.from(file.data as Uint8Array);
        this.addPieces(String(path), Number(file.shopId), whole);
        store.prepare('UPDATE "file" SET data = ? WHERE path = ?').run(whole.subarray(0, PIECE), path);
      });
    }
  }

  /** In bytes. */
  private sizeOf(shopId: number): number {
    const sum = (table: string) => `(SELECT coalesce(sum(length(data)), 0) FROM "${table}" WHERE shopId = ?)`;
    const sizes = this.store.prepare(`SELECT ${sum('file')} + ${sum('file_piece')} AS size`);
    return Number(sizes.get(shopId, shopId)!.size);
  }

  open(folder: string, name: string): LongFile | undefined {
    const path = folder + name;
    const first = this.store.prepare('SELECT type, length(data) AS size FROM "file" WHERE path = ?').get(path);
    if (!first) return undefined;
    const others = this.store.prepare('SELECT sum(length(data)) AS size FROM "file_piece" WHERE path = ?').get(path);
    const size = Number(first.size) + Number(others!.size);
    const read = (from = 0, to = size) => Readable.from(this.inTurns(path, from, to), { objectMode: false });
    return { type: first.type as string, size, read };
  }

  /** After each of them others have their turn. */
  private async *inTurns(path: string, from: number, to: number): AsyncGenerator<Buffer> {
    for (const piece of this.piecesOf(path, from, to)) {
      yield piece;
      await pause();
    }
  }

  private *piecesOf(path: string, from: number, to: number): Generator<Buffer> {
    for (let next = from; next < to;) {
      const place = Math.floor(next / PIECE);
      const piece = this.store.prepare('SELECT data FROM "file_piece" WHERE path = ? AND place = ?').get(path, place);
      const { data } = piece ?? this.store.prepare('SELECT data FROM "file" WHERE path = ?').get(path) ?? {};
      const start = piece ? place * PIECE : 0;
      const part = Buffer.from((data ?? []) as Uint8Array).subarray(next - start, to - start);
      // It was deleted while somebody fetched it.
      if (!part.length) throw notFound();
      yield part;
      next += part.length;
    }
  }

  read(folder: string, name: string): StoredFile | undefined {
    const file = this.open(folder, name);
    return file && { type: file.type, data: Buffer.concat([...this.piecesOf(folder + name, 0, file.size)]) };
  }

  /** Where no address leads to it, or back. */
  move(shopId: number, from: string, to: string): void {
    for (const table of ['file', 'file_piece'])
      this.store.prepare(`UPDATE "${table}" SET path = ? WHERE path = ? AND shopId = ?`).run(to, from, shopId);
  }

  /** The name may have come from a client: another shop's file stays. */
  remove(shopId: number, folder: string, name: string): void {
    for (const table of ['file', 'file_piece'])
      this.store.prepare(`DELETE FROM "${table}" WHERE path = ? AND shopId = ?`).run(folder + name, shopId);
  }
}

/** Stored files never change; those that come with the server may, after an update. */
const FOR_GOOD = 'public, max-age=31536000, immutable';

/** Other origins may draw the pictures on a canvas, as the device apps do. */
export function sendFile(
  reply: FastifyReply,
  { type, data }: { type: string; data: Buffer | Readable },
  cacheControl = FOR_GOOD,
): FastifyReply {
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
