import { once } from 'node:events';
import { Worker } from 'node:worker_threads';
import type { PdfTable } from '../pdf.ts';
import { Turns } from '../../frame/turns.ts';
import type { House } from './document.ts';

export interface TableFile {
  title: string;
  about: string[];
  house: Pick<House, 'shop' | 'logo'>;
  /** The word before the number of a page. */
  page: string;
  tables: PdfTable[];
  fontSize: number;
}

const turns = new Turns();
/** By what stands in them: who presses twice waits for the same file. */
const files = new Map<string, Promise<Buffer>>();

/** A year's figures take seconds to be laid out: another thread does it, and nobody waits. Two would fill the memory. */
export function tablePdf(file: TableFile): Promise<Buffer> {
  const content = JSON.stringify(file);
  const known = files.get(content);
  if (known) return known;
  const made = turns.take('', () => layOut(content)).finally(() => files.delete(content));
  files.set(content, made);
  return made;
}

async function layOut(content: string): Promise<Buffer> {
  const worker = new Worker(new URL('./table-pdf.worker.ts', import.meta.url), { workerData: content });
  const [pdf] = (await once(worker, 'message')) as [Uint8Array];
  return Buffer.from(pdf);
}
