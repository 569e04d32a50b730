import { existsSync, readFileSync } from 'node:fs';

/** Where the drawings are served. */
export const DRAWINGS = '/catalogue/';

/** The path of a drawing; it stands for a typical part, never for just this one. */
export const pictureOf = (name: string): string => `${DRAWINGS}${name}.svg`;

/** The drawing that a path shows. */
export const drawingAt = (path: string): string => path.slice(DRAWINGS.length).replace('.svg', '');

export function readDrawing(name: string): string | undefined {
  const path = `${import.meta.dirname}/drawings/${name}.svg`;
  return /^[a-z0-9-]+$/.test(name) && existsSync(path) ? readFileSync(path, 'utf8') : undefined;
}
