import { parse } from 'csv-parse/sync';
import { plainText } from '../frame/csv.ts';

export interface CsvLine {
  /** Where it begins in the file, from 1. */
  number: number;
  /** By the folded name of the column; nothing when the line can't be read. */
  values: Record<string, string> | undefined;
}

/** A text in quotes may go over several lines. One that goes on for longer was never closed. */
const LONGEST = 30;
/** No table of a shop has longer lines, or more columns. */
const MOST_CHARACTERS = 100_000;
const MOST_COLUMNS = 200;

const nameOf = (heading: string) => heading.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');

/** Files of older spreadsheets are no UTF-8. */
function textOf(file: Buffer): string {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(file);
  } catch {
    return new TextDecoder('windows-1252').decode(file);
  }
}

/**
 * The lines of a table with headings, parted by commas, semicolons or tabs. A broken line spoils no other. They are read
 * as they are taken: a file may have very many.
 */
export function readCsv(file: Buffer): { headings: string[]; columns: string[]; lines: Iterable<CsvLine> } {
  const rows = textOf(file).split(/\r\n|\n|\r/);
  const first = rows.findIndex((row) => row.trim());
  const heading = rows[first] ?? '';
  const delimiter = [',', ';', '\t'].sort((one, other) => heading.split(other).length - heading.split(one).length)[0];
  const read = (text: string): string[] | undefined => {
    if (text.length > MOST_CHARACTERS) return undefined;
    try {
      return parse(text, { delimiter, relax_column_count: true, relax_quotes: true, trim: true })[0];
    } catch {
      return undefined;
    }
  };
  const headings = (read(heading) ?? []).slice(0, MOST_COLUMNS);
  const columns = headings.map(nameOf);
  function* lines(): Generator<CsvLine> {
    for (let place = first + 1; place < rows.length; place++) {
      if (!rows[place].replaceAll(delimiter, '').trim()) continue;
      let end = place + 1;
      while (end < Math.min(rows.length, place + LONGEST) && isOpen(rows.slice(place, end))) end++;
      const isWhole = !isOpen(rows.slice(place, end));
      const cells = isWhole ? read(rows.slice(place, end).join('\n')) : undefined;
      const values = cells && Object.fromEntries(columns.map((name, column) => [name, plainText(cells[column] ?? '')]));
      yield { number: place + 1, values };
      if (isWhole) place = end - 1;
    }
  }
  return { headings, columns, lines: lines() };
}

const isOpen = (rows: string[]) => rows.join('').split('"').length % 2 === 0;
