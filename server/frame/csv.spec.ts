import { text } from 'node:stream/consumers';
import { expect, it } from 'vitest';
import { type Columns, streamCsv } from './csv.ts';

it.each([
  ['US', 'Name,Price\r\n"Oil; 1 L",18.9\r\n"Filter, oil",2'],
  ['BR', 'Name;Price\r\n"Oil; 1 L";18,9\r\n"Filter, oil";2'],
])('writes a table as spreadsheets in %s read it', async (addressCountry, file) => {
  const parts = [
    { name: 'Oil; 1 L', price: 18.9 },
    { name: 'Filter, oil', price: 2 },
  ];
  const columns: Columns<(typeof parts)[number]> = [
    ['Name', ({ name }) => name],
    ['Price', ({ price }) => price],
  ];
  const call = { reply: { type: () => undefined } } as unknown as Parameters<typeof streamCsv>[0];
  expect(await text(streamCsv(call, { addressCountry }, (heading) => heading, columns, [parts]))).toBe(`\ufeff${file}`);
});
