import { Readable } from 'node:stream';
import { setImmediate as pause } from 'node:timers/promises';
import type { Translate } from './labels.ts';
import type { Call } from './resource.ts';

/** The label key of each heading, and what stands under it. */
export type Columns<Row> = [heading: string, value: (row: Row) => string | number | null | undefined][];

/** Without it spreadsheets take umlauts for something else. */
const BYTE_ORDER_MARK = '\ufeff';

/** Spreadsheets would work out a text that begins like one. */
const FORMULA = /^[=+\-@\t\r]/;

function cell(value: string | number | null | undefined): string {
  if (typeof value === 'number') return String(value);
  const text = (value ?? '').replace(FORMULA, "'$&");
  return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}

/** What stood in the cell before. */
export const plainText = (cell: string) => (FORMULA.test(cell.slice(1)) ? cell.replace(/^'/, '') : cell);

const headingOf = <Row>(columns: Columns<Row>, text: Translate) =>
  BYTE_ORDER_MARK + columns.map(([heading]) => cell(text(heading))).join(',');
const linesOf = <Row>(columns: Columns<Row>, rows: Row[]): string =>
  rows.map((row) => columns.map(([, value]) => cell(value(row))).join(',')).join('\r\n');

/** A table as a file for spreadsheets, a page at a time: nobody else waits for a long one. */
export function streamCsv<Row>(
  { reply }: Pick<Call, 'reply'>,
  text: Translate,
  columns: Columns<Row>,
  pages: Iterable<Row[]> | AsyncIterable<Row[]>,
): Readable {
  reply.type('text/csv; charset=utf-8');
  return Readable.from(
    (async function* () {
      yield headingOf(columns, text);
      for await (const rows of pages) {
        if (rows.length) yield `\r\n${linesOf(columns, rows)}`;
        await pause();
      }
    })(),
  );
}
