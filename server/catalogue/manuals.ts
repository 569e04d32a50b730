import type { ServiceManual } from '#model/techdoc';
import type { CarConfiguration } from '../cars/cars.ts';
import { drawingAt } from './drawings.ts';
import { exampleNote } from './example.ts';
import { jobFor } from './jobs.ts';
import { figuresOf } from './pictures.ts';

/** How a job is done on the car, and with which parts: the same ones as on the estimate. */
export function manualFor(id: string, car: CarConfiguration, language?: string): ServiceManual | undefined {
  const job = jobFor(id, car);
  if (!job) return undefined;
  let figure = 0;
  const steps = job.steps.map((text, place) => ({
    number: place + 1,
    text,
    documentLinkCodes: Object.fromEntries(figuresOf(text).map((code) => [String(++figure), code])),
  }));
  const figures = new Set(steps.flatMap(({ documentLinkCodes }) => Object.values(documentLinkCodes)));
  const parts = job.parts.map(({ part, qty }) => ({
    picture: drawingAt(part.picture),
    text: `${qty} × ${part.name}, ${part.manufacturer} ${part.number}, $${part.list.toFixed(2)}`,
  }));
  const pictures = new Map(parts.map(({ picture, text }) => [picture, text]));
  return {
    displayName: job.name,
    procedures: [
      {
        documents: [
          ...Array.from(figures, (code) => ({ id: code, code, caption: '' })),
          ...Array.from(pictures, ([code, caption]) => ({ id: code, code, caption })),
        ],
        data: {
          intro: job.caution ?? '',
          steps,
          outro: [...parts.map(({ text }) => text), exampleNote(language)].join('\n'),
        },
      },
    ],
  };
}
