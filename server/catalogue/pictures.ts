import sharp from 'sharp';
import { readDrawing } from './drawings.ts';
import { pointById } from './places.ts';

/** What a step looks like, by its words; the first two that fit stand beside it. */
const figures: [words: RegExp, drawing: string][] = [
  [/wheels? off\b/i, 'remove-wheel'],
  [/\blift the car\b/i, 'jack-points'],
  [/\bcrosswise\b/i, 'crosswise'],
  [/\bbleed/i, 'bleed-brake'],
  [/\bpiston\b/i, 'press-piston'],
  [/\b(measure|thickness)\b/i, 'measure-lining'],
  [/\bscan tool\b|\bcodes\b/i, 'scan-tool'],
  [/\b(disconnect|take off) the battery\b|\bnegative\b/i, 'battery-first'],
  [/\bunplug/i, 'pull-connector'],
  [/\bbead\b|\bsealer\b/i, 'sealant-bead'],
  [/\bmarks\b/i, 'align-marks'],
  [/\bbelt\b/i, 'belt-routing'],
  [/\bdrain\b/i, 'drain'],
  [/\b(fill|top up)\b/i, 'fill'],
  [/\btighten\b/i, 'tighten'],
  [/\b(take out|loosen|undo)\b.*\b(bolts?|screws?|nuts?)\b/i, 'loosen'],
  [/\bclean\b/i, 'clean'],
];

/** The drawings that go with a step of a job. */
export const figuresOf = (step: string): string[] =>
  figures
    .filter(([words]) => words.test(step))
    .slice(0, 2)
    .map(([, drawing]) => `step-${drawing}`);

const marker = ({ x, y }: { x: number; y: number }) =>
  `<circle cx="${x}" cy="${y}" r="24" fill="#0b57a4" fill-opacity=".35" stroke="#0b57a4" stroke-width="6"/>`;

/** Pixels: small drawings too fill a tablet's screen, and are sharp there. */
const WIDTH = 1600;

/** A drawing, or a component marked in one, as a PNG file. */
export async function pictureFile(id: string): Promise<Buffer | undefined> {
  const point = pointById(id);
  const drawing = readDrawing(point?.drawing ?? id);
  if (!drawing) return undefined;
  const marked = point ? drawing.replace(/<\/svg>\s*$/, `${marker(point)}</svg>`) : drawing;
  const width = Number(/viewBox="\S+ \S+ (\S+)/.exec(drawing)![1]);
  const density = 72 * Math.max(2, WIDTH / width);
  return sharp(Buffer.from(marked), { density }).flatten({ background: '#fff' }).png({ palette: true }).toBuffer();
}
