import { inPortions } from '../frame/background.ts';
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
/** Rows without anything, above all others. */
const MOST_EMPTY = 1000;

/** So many bytes of a file are read at once. */
const PIECE = 64 * 1024;

const UTF_8 = /(?:[\xc2-\xdf][\x80-\xbf]|[\xe0-\xef][\x80-\xbf]{2}|[\xf0-\xf4][\x80-\xbf]{3})+/g;
const BEYOND_ASCII = /[\x80-\xff]+/g;
const EITHER = new RegExp(`(${UTF_8.source})|[\\x80-\\xff]`, 'g');

/** None ends within a letter. */
function* piecesOf(file: Buffer): Generator<Buffer> {
  for (let start = 0, end = 0; start < file.length; start = end) {
    end = start + PIECE;
    for (let more = 0; more < 3 && file[end] >> 6 === 0b10; more++) end++;
    yield file.subarray(start, end);
  }
}

async function eachPiece(file: Buffer, read: (piece: Buffer) => void): Promise<void> {
  await inPortions(piecesOf(file), (pieces) => {
    for (const piece of pieces) read(piece);
    return true;
  });
}

async function decoded(file: Buffer, decode: (piece: Buffer) => string): Promise<string> {
  let text = '';
  await eachPiece(file, (piece) => (text += decode(piece).replaceAll('\0', '')));
  return text;
}

/** Older programs write one byte a letter, and some two. */
async function textOf(file: Buffer): Promise<string> {
  const [first, second] = file;
  const isLittle = (first === 0xff && second === 0xfe) || (first && second === 0);
  if (isLittle || (first === 0xfe && second === 0xff) || (first === 0 && second)) {
    const twoBytes = new TextDecoder(isLittle ? 'utf-16le' : 'utf-16be');
    return decoded(file, (piece) => twoBytes.decode(piece, { stream: true }));
  }
  const utf8 = new TextDecoder('utf-8', { fatal: true });
  try {
    return await decoded(file, (piece) => utf8.decode(piece));
  } catch {
    return textOfOlder(file);
  }
}

async function textOfOlder(file: Buffer): Promise<string> {
  let [inUtf8, others] = [0, 0];
  await eachPiece(file, (piece) => {
    const bytes = piece.toString('latin1');
    const rest = bytes.replace(UTF_8, '');
    inUtf8 += bytes.length - rest.length;
    others += rest.length - rest.replace(BEYOND_ASCII, '').length;
  });
  const oneByte = new TextDecoder('windows-1252');
  if (inUtf8 < others) return decoded(file, (piece) => oneByte.decode(piece));
  // What came from elsewhere must not spoil the rest.
  const letters = oneByte.decode(Uint8Array.from({ length: 256 }, (_, byte) => byte));
  const utf8 = new TextDecoder();
  return decoded(file, (piece) =>
    piece
      .toString('latin1')
      .replace(EITHER, (part, whole?: string) =>
        whole ? utf8.decode(Buffer.from(whole, 'latin1')) : letters[part.charCodeAt(0)],
      ),
  );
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
function findHeading(rows: string[], first: number, countKnown: (headings: string[]) => number): Heading {
  const candidates: Heading[] = [];
  for (let place = first; place < Math.min(rows.length, first + MOST_ABOVE); place++) {
    if (!rows[place].trim() || rows[place].length > MOST_CHARACTERS) continue;
    for (const delimiter of [',', ';', '\t', '|']) {
      const cells = (readLine(rows, place, delimiter)?.cells ?? []).slice(0, MOST_COLUMNS);
      candidates.push({ place, delimiter, cells, known: countKnown(cells) });
    }
  }
  const none: Heading = { place: first, delimiter: ',', cells: [], known: 0 };
  return candidates.reduce((best, one) => {
    const isWider = one.place === best.place && one.known === best.known && one.cells.length > best.cells.length;
    return one.known > best.known || isWider ? one : best;
  }, candidates[0] ?? none);
}

/** A text without its quotes goes on behind its own comma with a blank, and the next cell doesn't. */
const hasBlank = (row: string, delimiter: string) => row.replace(/"[^"]*"/g, '').includes(`${delimiter} `);

/**
 * Tells whether a comma that belongs to a text has moved the others under the wrong headings. Some programs write empty
 * cells behind those of the headings: several lines have to have them, since one may be moved itself.
 */
function movedIn(rows: string[], headingPlace: number, { delimiter, cells: headings }: Heading) {
  const isBlankUsual = hasBlank(rows[headingPlace], delimiter);
  const isOther = (row: string, beyond: string[]) =>
    beyond.some(Boolean) || (beyond.length > 0 && !isBlankUsual && hasBlank(row, delimiter));
  const counts = rows.slice(headingPlace + 1, headingPlace + 1 + LONGEST).flatMap((row, place) => {
    const { cells } = readLine(rows, headingPlace + 1 + place, delimiter) ?? { cells: [] };
    const beyond = cells.slice(headings.length);
    return cells.length < headings.length || isOther(row, beyond) ? [] : [beyond.length];
  });
  const usual = counts.length > 1 ? Math.min(...counts) : 0;
  return (row: string, beyond: string[]) => beyond.length > usual || isOther(row, beyond);
}

/**
 * The lines of a table with headings, parted by commas, semicolons, tabs or bars. A broken line spoils no other. They are read
 * as they are taken, with nothing for an empty one: a file may have very many.
 */
export async function readCsv(
  file: Buffer,
  countKnown: (headings: string[]) => number,
): Promise<{ headings: string[]; lines: Iterable<CsvLine | undefined> }> {
  const { rows, readTo } = rowsOf(await textOf(file));
  let first = 0;
  for (readTo(1); first < Math.min(rows.length, MOST_EMPTY) && !rows[first].trim(); readTo(first + 1)) first++;
  readTo(first + MOST_ABOVE + LONGEST);
  const heading = findHeading(rows, first, countKnown);
  const { place: headingPlace, delimiter, cells: headings } = heading;
  const headingRow = rows[headingPlace];
  // Some programs write the headings anew on each page.
  const isFilled = (row: string) => row !== headingRow && !!row.replaceAll(delimiter, '').trim();
  const isMoved = movedIn(rows, headingPlace, heading);
  function* lines(): Generator<CsvLine | undefined> {
    let done = 0;
    for (let place = headingPlace + 1; ;) {
      if (place > MOST_EMPTY) {
        rows.splice(0, place);
        done += place;
        place = 0;
      }
      readTo(place + LONGEST);
      if (place >= rows.length) return;
      const row = rows[place];
      if (!isFilled(row)) {
        place++;
        yield undefined;
        continue;
      }
      const number = done + place + 1;
      const line = row.length > MOST_CHARACTERS ? undefined : readLine(rows, place, delimiter);
      const beyond = headings.length < MOST_COLUMNS ? (line?.cells.slice(headings.length) ?? []) : [];
      const isReadable = !isMoved(row, beyond) && line?.cells.every((cell) => cell.length <= LONGEST_TEXT);
      yield {
        number,
        cells: isReadable ? headings.map((_, column) => plainText(line!.cells[column] ?? '')) : undefined,
      };
      place = line?.next ?? place + 1;
    }
  }
  return { headings, lines: lines() };
}
