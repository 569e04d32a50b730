/*
 * Checks PDFs by reading them back: it makes small files, inflates their streams and searches the
 * drawing commands for text positions and glyph numbers. The last test skips the file and asks
 * `withFonts` directly for the order of words.
 */
import { inflateSync } from 'node:zlib';
import { expect, it } from 'vitest';
import { withFonts } from './frame/fonts.ts';
import { makePdf, pdfFacts, type PdfSheet } from './pdf.ts';

/**
 * Holds just what these tests need of a house, hence the cast. The country picks Letter paper, on
 * which the limit of 752 below rests.
 */
const house = {
  shop: { companyName: 'Shop', phones: [], addressCountry: 'US' },
} as unknown as PdfSheet['house'];

function* pagesOf(pdf: Buffer): Generator<string> {
  // Latin-1 maps each byte to one character and back, so the compressed data survives the search
  // as a string.
  for (const [, data] of pdf.toString('latin1').matchAll(/FlateDecode[^]*?stream\n([^]*?)\nendstream/g)) {
    yield inflateSync(Buffer.from(data, 'latin1')).toString('latin1');
  }
}

/** Where the texts of a page begin, from its left edge. */
const placesIn = (pdf: Buffer) =>
  [...pagesOf(pdf)].flatMap((page) => [...page.matchAll(/1 0 0 1 ([\d.]+) [\d.]+ Tm/g)].map(([, x]) => Number(x)));

/** The glyphs by their numbers in the fonts. The first of each font is a box, for what it lacks. */
const glyphsIn = (pdf: Buffer) =>
  [...pagesOf(pdf)].flatMap((page) =>
    [...page.matchAll(/<([\da-f]+)>(?=[^\]\n]*\] TJ)/g)].flatMap(([, text]) => text.match(/.{4}/g)!),
  );

it('keeps every column on the page, however long a name is', async () => {
  const amounts = Array.from({ length: 10 }, () => ({ title: 'Amount', isFigure: true }));
  const columns = [{ title: 'Customer', isWide: true }, { title: 'Vehicle', isWide: true }, ...amounts];
  const row = ['Wolfeschlegelsteinhausenbergerdorff', 'Volkswagen Transporter', ...amounts.map(() => '12,345.67')];
  const content = [{ columns, rows: [row] }];
  const places = placesIn(await makePdf({ title: 'Sales', isWide: true, house, page: 'Page', content }));
  // Without this, finding no places would pass: the maximum of nothing is -Infinity.
  expect(places.length).toBeGreaterThan(20);
  // Letter paper on its side is 792 points wide, less the right margin of 40.
  expect(Math.max(...places)).toBeLessThan(752);
});

it.each([
  ['Persian', 'علی‌رضا حسینی'],
  ['Hebrew', 'דוד כהן'],
  ['Thai', 'สมชาย ใจดี'],
  ['Chinese', '王小明 劉德華'],
  ['Japanese', '髙橋 さくら'],
  ['Korean', '김민준'],
  ['Hindi', 'राजेश शर्मा'],
  ['Armenian', 'Արմեն Սարգսյան'],
  ['Akan', 'Kɔfi Mɛnsa'],
  ['German', 'Jürgen Groß'],
])('has the letters of %s names', async (_language, name) => {
  const glyphs = glyphsIn(await makePdf({ title: name, house, page: 'Page', content: [pdfFacts([name, name])] }));
  // The name is printed three times, as title and twice in the facts. Seven characters must give
  // more than 11 glyphs; the 10 allows for joined letters.
  expect(glyphs.length).toBeGreaterThan(3 * name.length - 10);
  expect(glyphs).not.toContain('0000');
});

it.each([
  ['محمد رضایی', 'رضایی محمد'],
  ['Garage شركة (النور) ١٢, Austin', 'Garage 12 (النور) شركة, Austin'],
  ['محمد (علي) Smith (علي)', '(علي) محمد Smith (علي)'],
  ['Main St 12', 'Main St 12'],
])('sets the words of %s in the order in which they are read', (name, fromLeft) => {
  const { text } = withFonts({ text: name as unknown }, new Set());
  const words = Array.isArray(text) ? text.map((run: { text: string }) => run.text).join('') : String(text);
  expect(words.replaceAll('\u00a0', ' ')).toBe(fromLeft);
});
