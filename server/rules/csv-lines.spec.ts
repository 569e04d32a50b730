/*
 * Feeds `readCsv` small files and compares what it yields with the expected cells. Every test goes
 * through `cellsOf`, which starts a fresh read and drains its lines, so no state passes between
 * them. The files differ in quoting, shifted columns, encoding and what stands above the headings.
 */
import { expect, it } from 'vitest';
import { readCsv } from './csv-lines.ts';

const known = ['First name', 'Phone', 'Part'];
const read = (file: string | Buffer) =>
  readCsv(Buffer.from(file), (cells) => cells.filter((cell) => known.includes(cell)).length);
/**
 * Blank lines are dropped but still counted in the numbers; a line that can't be read stays, with
 * undefined for its cells.
 */
async function cellsOf(file: string | Buffer): Promise<[number, string | undefined][]> {
  const { lines } = await read(file);
  return [...lines].flatMap((line) => (line ? [[line.number, line.cells?.join('|')]] : []));
}

it('reads what spreadsheets write, and loses no line to a broken one', async () => {
  const lines = await cellsOf(
    [
      ...['\ufeffFirst name;Phone', 'Jörg;"0170 ""5"""', ';;', '"Two', 'lines";1', '"never closed;2', 'Anna;3'],
      ...['"Bo";4', ...Array.from({ length: 30 }, () => 'Bo;4')],
    ].join('\r\n'),
  );
  expect(lines.slice(0, 5)).toEqual([
    [2, 'Jörg|0170 "5"'],
    [4, 'Two\nlines|1'],
    [6, undefined],
    [7, 'Anna|3'],
    [8, 'Bo|4'],
  ]);
  // Four lines up to Anna, then 31 of Bo.
  expect(lines.length).toBe(35);
});

it('reads no line whose cells stand under the wrong headings', async () => {
  const ending = ['Joe,Pads,1,,', 'Joe,Pads, front,1', 'Joe', 'Bo,Pads,2,,', 'Bo,Pads, rear,,'];
  expect(await cellsOf(['First name,Part,Phone', ...ending].join('\n'))).toEqual([
    ...[
      [2, 'Joe|Pads|1'],
      [3, undefined],
      [4, 'Joe||'],
      [5, 'Bo|Pads|2'],
      [6, undefined],
    ],
  ]);
  // The only line, and two that end with an empty cell.
  for (const moved of [['WB22,Blade,22 inch,'], ['WB22,Blade, 22 inch,', 'WB24,Blade, 24 inch,']]) {
    // A single line can't show that an empty extra cell is usual, so it is rejected even without a
    // blank.
    const lines = await cellsOf(['Part,First name,Phone', ...moved].join('\n'));
    expect(lines.map(([, cells]) => cells)).toEqual(moved.map(() => undefined));
  }
  const parts = ['WB22,Blade, 22 inch,', 'WB24,"Blade, 24 inch",'];
  const headings = 'Part,First name,Phone';
  // The comma within quotes moves nothing, and the repeated headings are skipped.
  expect(await cellsOf([headings, ...parts, headings].join('\n'))).toEqual([
    [2, undefined],
    [3, 'WB24|Blade, 24 inch|'],
  ]);
});

it('takes quotes for inches where they stand for nothing else', async () => {
  // A quote closes a text only before a delimiter or the row's end, and a doubled one stands for
  // itself.
  const rows = ['Blade 22",5', 'Blade 24",6', '22" to 24",7', '",8', '"Joe" hose,9', '"3/8"" hose",1', '"3" hose",2'];
  expect(await cellsOf(['Part,Phone', ...rows].join('\n'))).toEqual([
    ...[
      [2, 'Blade 22"|5'],
      [3, 'Blade 24"|6'],
      [4, '22" to 24"|7'],
      [5, '"|8'],
      [6, '"Joe" hose|9'],
    ],
    ...[
      [7, '3/8" hose|1'],
      [8, '3" hose|2'],
    ],
  ]);
});

// In the mixed file, UTF-8 bytes outnumber the single stray one, so only that byte is read as
// Windows-1252.
it.each<[string, Buffer | string, string[]]>([
  ['Latin-1', Buffer.from('First name,City\nJörg,Köln', 'latin1'), ['Jörg|Köln']],
  ['UTF-16', Buffer.from('\ufeffFirst name\tCity\nJörg\tKöln', 'utf16le'), ['Jörg|Köln']],
  ['UTF-16 without its mark', Buffer.from('First name\tCity\nJörg\tKöln', 'utf16le'), ['Jörg|Köln']],
  [
    'one letter of another program',
    Buffer.concat([Buffer.from('First name,City\nJörg,Köln\nJ'), Buffer.from('ü', 'latin1'), Buffer.from('rg,Lübeck')]),
    ['Jörg|Köln', 'Jürg|Lübeck'],
  ],
  ['a title', 'Joe, Smith & Sons\n\nCustomers 2024\nFirst name;Phone\nJörg;1', ['Jörg|1']],
  ['what tells the delimiter', 'sep=;\nFirst name;Phone\nJörg;1', ['Jörg|1']],
  ['bars between its cells', 'First name|Phone\nJörg, Dr.|1', ['Jörg, Dr.|1']],
])('understands a file with %s', async (_, file, expected) => {
  expect((await cellsOf(file)).map(([, cells]) => cells)).toEqual(expected);
});
