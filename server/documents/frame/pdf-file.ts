import { Worker } from 'node:worker_threads';
import type { FastifyReply } from 'fastify';
import { tooLong } from '../../frame/failure.ts';
import { Lanes, Turns } from '../../frame/turns.ts';
import type { PdfSheet } from '../pdf.ts';
import { fileName } from './sheet.ts';

/** In milliseconds: a year's figures take a few seconds, a page none. Nobody else waits long for somebody's endless words. */
const LONGEST = { wide: 60_000, narrow: 15_000 };

const turns = new Turns();
const lanes = new Lanes();
/** By what stands in them: who presses twice waits for the same file. */
const files = new Map<string, Promise<Buffer>>();

/**
 * Texts and tables may take seconds to be laid out: another thread does it, and nobody waits. Two wide files would fill
 * the memory; what a customer is given doesn't wait for one. Whoever asks for many waits for them alone.
 */
export function pdfFile(sheet: PdfSheet): Promise<Buffer> {
  const content = JSON.stringify(sheet);
  const known = files.get(content);
  if (known) return known;
  const make = () =>
    sheet.isWide
      ? turns.take('wide', () => layOut(content, LONGEST.wide))
      : lanes.take(() => layOut(content, LONGEST.narrow));
  const made = turns.take(`shop ${sheet.house.shop.id}`, make).finally(() => files.delete(content));
  files.set(content, made);
  return made;
}

function layOut(content: string, longest: number): Promise<Buffer> {
  const worker = new Worker(new URL('./pdf-file.worker.ts', import.meta.url), { workerData: content });
  return new Promise<Buffer>((resolve, reject) => {
    worker.once('message', (pdf: Uint8Array) => resolve(Buffer.from(pdf)));
    worker.once('error', reject);
    setTimeout(() => reject(tooLong()), longest).unref();
  }).finally(() => worker.terminate());
}

/** `whose`: also in the file's name, where a shop has many such files. */
export async function sendPdf(
  reply: FastifyReply,
  sheet: PdfSheet,
  { isFile, whose }: { isFile: boolean; whose?: string },
): Promise<FastifyReply> {
  const name = fileName(`${[sheet.title, whose].filter(Boolean).join(' ')}.pdf`);
  const pdf = await pdfFile(sheet);
  return reply
    .headers({
      'cache-control': 'no-store',
      'content-disposition': `${isFile ? 'attachment' : 'inline'}; ${name}`,
    })
    .type('application/pdf')
    .send(pdf);
}
