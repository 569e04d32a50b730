import { inflateSync } from 'node:zlib';
import { expect, it } from 'vitest';
import type { House } from './frame/document.ts';
import { makePdf, pdfTable } from './pdf.ts';

/** Where the texts of a page begin, from its left edge. */
function placesIn(pdf: Buffer): number[] {
  const streams = pdf.toString('latin1').matchAll(/FlateDecode[^]*?stream\n([^]*?)\nendstream/g);
  const pages = [...streams].map(([, data]) => inflateSync(Buffer.from(data, 'latin1')).toString('latin1'));
  return pages.flatMap((page) => [...page.matchAll(/1 0 0 1 ([\d.]+) [\d.]+ Tm/g)].map(([, x]) => Number(x)));
}

it('keeps every column on the page, however long a name is', async () => {
  const shop = { companyName: 'Shop', phones: [], addressCountry: 'US' };
  const amounts = Array.from({ length: 10 }, () => ({ title: 'Amount', isFigure: true }));
  const columns = [{ title: 'Customer', isWide: true }, { title: 'Vehicle', isWide: true }, ...amounts];
  const row = ['Wolfeschlegelsteinhausenbergerdorff', 'Volkswagen Transporter', ...amounts.map(() => '12,345.67')];
  const content = [pdfTable({ columns, rows: [row] })];
  const house = { shop, text: () => 'Page' } as unknown as House;
  const places = placesIn(await makePdf({ title: 'Sales', isWide: true, house, content }));
  expect(places.length).toBeGreaterThan(20);
  expect(Math.max(...places)).toBeLessThan(752);
});
