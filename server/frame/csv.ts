import type { Translate } from './labels.ts';
import type { Call } from './resource.ts';

/** The label key of each heading, and what stands under it. */
export type Columns<Row> = [heading: string, value: (row: Row) => string | number | null | undefined][];

/** Spreadsheets would work out a text that begins like a formula. */
function cell(value: string | number | null | undefined): string {
  if (typeof value === 'number') return String(value);
  const text = (value ?? '').replace(/^[=+\-@\t\r]/, "'$&");
  return /[",\r\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}

/** A table as a file for spreadsheets. */
export function sendCsv<Row>(
  { reply }: Pick<Call, 'reply'>,
  text: Translate,
  columns: Columns<Row>,
  rows: Row[],
): Buffer {
  const lines = [
    columns.map(([heading]) => text(heading)),
    ...rows.map((row) => columns.map(([, value]) => value(row))),
  ];
  reply.type('text/csv; charset=utf-8');
  return Buffer.from(lines.map((line) => line.map(cell).join(',')).join('\r\n'));
}
