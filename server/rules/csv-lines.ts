import { plainText } from '../frame/csv.ts';

export interface CsvLine {
  /** Where it begins in the file, from 1. */
  number: number;
  /** One for each heading; nothing when the line can't be read. */
  cells: string[] | undefined;
}

/** A text in quotes may go over several lines. One that goes on for longer was never closed. */
const LONGEST = 30;
/** No table of a shop has longer lines or texts, or more columns. */
const MOST_CHARACTERS = 100_000;
const LONGEST_TEXT = 5000;
const MOST_COLUMNS = 200;
/** Above the headings there may be a title, a date and the shop's address. */
const MOST_ABOVE = 20;

const UTF_8 = /(?:[\xc2-\xdf][\x80-\xbf]|[\xe0-\xef][\x80-\xbf]{2}|[\xf0-\xf4][\x80-\xbf]{3})+/g;
const BEYOND_ASCII = /[\x80-\xff]+/g;
const EITHER = new RegExp(`(${UTF_8.source})|[\\x80-\\xff]`, 'g');

/** Older programs write one byte a letter, and some two. */
function textOf(file: Buffer): string {
  const [first, second] = file;
  if ((first === 0xff && second === 0xfe) || (first && second === 0)) return new TextDecoder('utf-16le').decode(file);
  if ((first === 0xfe && second === 0xff) || (first === 0 && second)) return new TextDecoder('utf-16be').decode(file);
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(file);
  } catch {
    const bytes = file.toString('latin1');
    const others = bytes.replace(UTF_8, '');
    const oneByte = new TextDecoder('windows-1252');
    const isOneByte = bytes.length - others.length < others.length - others.replace(BEYOND_ASCII, '').length;
    if (isOneByte) return oneByte.decode(file);
    // What came from elsewhere must not spoil the rest.
    const utf8 = new TextDecoder();
    return bytes.replace(EITHER, (part, whole?: string) =>
      (whole ? utf8 : oneByte).decode(Buffer.from(part, 'latin1')),
    );
  }
}

/** The rows of the text, parted by `readTo` as far as they are needed: there may be very many. */
function rowsOf(text: string): { rows: string[]; readTo: (count: number) => void } {
  const rows: string[] = [];
  const ends = /\r\n|\n|\r/g;
  let start: number | undefined = 0;
  const readTo = (count: number) => {
    while (start !== undefined && rows.length < count) {
      const end = ends.exec(text);
      rows.push(text.slice(start, end?.index));
      start = end ? ends.lastIndex : undefined;
    }
  };
  return { rows, readTo };
}

/**
 * The cells of the line that begins there, and where the next one begins. A quote opens a text only at the beginning of
 * a cell, and closes it only at its end: others stand for inches. Nothing where a text is never closed.
 */
function readLine(rows: string[], place: number, delimiter: string): { cells: string[]; next: number } | undefined {
  let row = rows[place];
  // Where each one has its partner, the line ends where its row does.
  const last = row.split('"').length % 2 ? place + 1 : Math.min(rows.length, place + LONGEST);
  let next = place + 1;
  let at = 0;
  const skipBlanks = () => {
    while (row[at] === ' ') at++;
  };
  const isAtEnd = () => at >= row.length || row[at] === delimiter;
  let isClosed = true;
  /** Behind the opening quote. */
  const readQuoted = (): string | undefined => {
    let text = '';
    for (;;) {
      const quote = row.indexOf('"', at);
      if (quote < 0) {
        if (next === last) return undefined;
        text += `${row.slice(at)}\n`;
        row = rows[next++];
        at = 0;
        continue;
      }
      text += row.slice(at, quote);
      at = quote + 1;
      if (row[at] === '"') {
        text += '"';
        at++;
        continue;
      }
      const behind = at;
      skipBlanks();
      if (isAtEnd()) return text.trim();
      at = behind;
      text += '"';
    }
  };
  const cells: string[] = [];
  for (;;) {
    skipBlanks();
    const start = at;
    let text: string | undefined;
    if (isClosed && row[at] === '"' && row[at + 1] !== delimiter) {
      at++;
      text = readQuoted();
      isClosed = text !== undefined;
      if (!isClosed && last > place + 1) return undefined;
    }
    if (text === undefined) {
      const end = row.indexOf(delimiter, start);
      at = end < 0 ? row.length : end;
      text = row.slice(start, at).trim();
    }
    cells.push(text);
    if (at >= row.length) {
      // Otherwise one was closed by another's quote.
      const isWhole = next === place + 1 || rows.slice(place, next).join('').split('"').length % 2;
      return isWhole ? { cells, next } : undefined;
    }
    at++;
  }
}

interface Heading {
  place: number;
  delimiter: string;
  cells: string[];
  known: number;
}

/** The first row with the most columns that are known, parted by whatever finds them. */
function findHeading(rows: string[], countKnown: (headings: string[]) => number): Heading {
  const first = rows.findIndex((row) => row.trim());
  const candidates: Heading[] = [];
  for (let place = Math.max(first, 0); place < Math.min(rows.length, first + MOST_ABOVE); place++) {
    if (!rows[place].trim() || rows[place].length > MOST_CHARACTERS) continue;
    for (const delimiter of [',', ';', '\t', '|']) {
      const cells = (readLine(rows, place, delimiter)?.cells ?? []).slice(0, MOST_COLUMNS);
      candidates.push({ place, delimiter, cells, known: countKnown(cells) });
    }
  }
  const none: Heading = { place: Math.max(first, 0), delimiter: ',', cells: [], known: 0 };
  return candidates.reduce((best, one) => {
    const isWider = one.place === best.place && one.known === best.known && one.cells.length > best.cells.length;
    return one.known > best.known || isWider ? one : best;
  }, candidates[0] ?? none);
}

/**
 * The lines of a table with headings, parted by commas, semicolons, tabs or bars. A broken line spoils no other. They are read
 * as they are taken: a file may have very many.
 */
export function readCsv(
  file: Buffer,
  countKnown: (headings: string[]) => number,
): { headings: string[]; lines: Iterable<CsvLine> } {
  const { rows, readTo } = rowsOf(textOf(file).replaceAll('\0', ''));
  let first = 0;
  for (readTo(1); first < rows.length && !rows[first].trim(); readTo(first + 1)) first++;
  readTo(first + MOST_ABOVE + LONGEST);
  const { place: headingPlace, delimiter, cells: headings } = findHeading(rows, countKnown);
  function* lines(): Generator<CsvLine> {
    for (let place = headingPlace + 1; ;) {
      readTo(place + LONGEST);
      if (place >= rows.length) return;
      const number = place + 1;
      const row = rows[place];
      if (!row.replaceAll(delimiter, '').trim()) {
        place++;
        continue;
      }
      const line = row.length > MOST_CHARACTERS ? undefined : readLine(rows, place, delimiter);
      const beyond = headings.length < MOST_COLUMNS ? line?.cells.slice(headings.length) : [];
      // A comma that belongs to a text has moved the others under the wrong headings.
      const isMoved = beyond?.some((cell) => cell);
      const isReadable = !isMoved && line?.cells.every((cell) => cell.length <= LONGEST_TEXT);
      yield {
        number,
        cells: isReadable ? headings.map((_, column) => plainText(line!.cells[column] ?? '')) : undefined,
      };
      place = line?.next ?? place + 1;
    }
  }
  return { headings, lines: lines() };
}
