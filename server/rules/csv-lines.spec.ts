import { expect, it } from 'vitest';
import { readCsv } from './csv-lines.ts';

it('reads what spreadsheets write, and loses no line to a broken one', () => {
  const text = [
    '\ufeffFirst name;Phone',
    'Jörg;"0170 ""5"""',
    ';;',
    '"Two',
    'lines";1',
    '"never closed;2',
    'Anna;3',
    ...Array.from({ length: 30 }, () => 'Bo;4'),
  ].join('\r\n');
  const read = (text: Buffer) => [...readCsv(text).lines];
  const lines = read(Buffer.from(text));
  expect(lines.slice(0, 4)).toEqual([
    { number: 2, values: { firstname: 'Jörg', phone: '0170 "5"' } },
    { number: 4, values: { firstname: 'Two\nlines', phone: '1' } },
    { number: 6, values: undefined },
    { number: 7, values: { firstname: 'Anna', phone: '3' } },
  ]);
  expect(lines.length).toBe(34);
  expect(read(Buffer.from('Name,City\nJörg,Köln', 'latin1'))[0].values).toEqual({ name: 'Jörg', city: 'Köln' });
});
