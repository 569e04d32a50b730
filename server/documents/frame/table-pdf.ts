import { once } from 'node:events';
import { Worker } from 'node:worker_threads';
import type { PdfTable } from '../pdf.ts';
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

/** A year's figures take seconds to be laid out: another thread does it, and nobody waits. */
export async function tablePdf(file: TableFile): Promise<Buffer> {
  const worker = new Worker(new URL('./table-pdf.worker.ts', import.meta.url), { workerData: file });
  const [pdf] = (await once(worker, 'message')) as [Uint8Array];
  return Buffer.from(pdf);
}
