import { parentPort, workerData } from 'node:worker_threads';
import { makePdf, type PdfSheet } from '../pdf.ts';

parentPort!.postMessage(await makePdf(JSON.parse(workerData as string) as PdfSheet));
