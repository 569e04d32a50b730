import { statfsSync } from 'node:fs';
import { dirname } from 'node:path';
import { atWork } from './at-work.ts';
import { cannotSave } from './failure.ts';

const MB = 1024 * 1024;
/** In bytes: what nobody sees growing, photos and videos, leaves so much to the daily work. */
const FOR_WORK = 100 * MB;
/** In bytes: with so much the server starts, and people sign in and read. */
const FOR_READING = 20 * MB;

/** What is left of the disk that the database stands on. */
export class Room {
  private readonly folder: string | undefined;

  constructor(file: string) {
    this.folder = file === ':memory:' ? undefined : dirname(file);
  }

  /** To be called before a file is stored. */
  checkForFile(size: number): void {
    if (this.left() - size < FOR_WORK) throw cannotSave();
  }

  /** To be called before anything is written. */
  check(): void {
    if (atWork.getStore()?.isChange && this.left() < FOR_READING) throw cannotSave();
  }

  private left(): number {
    if (!this.folder) return Infinity;
    const { bavail, bsize } = statfsSync(this.folder);
    return bavail * bsize;
  }
}
