import type { PartSupplier } from '#model/supplier';
import { webPages } from './part-texts';

it('tells the pages of a part by the first letters of its suppliers', () => {
  const suppliers = [
    { id: 'NAPA', nameFull: 'NAPA Auto Parts' },
    { id: 'ADVN_DIR', nameFull: 'Advance' },
  ] as PartSupplier[];
  const links = ['ADVN:https://advance.example/?at=NAPA:1', 'EBAY:https://store.example', 'NAPA: https://napa.example'];
  expect(webPages(links, suppliers)).toEqual([
    { url: 'https://advance.example/?at=NAPA:1', name: 'Advance' },
    { url: 'https://napa.example', name: 'NAPA Auto Parts' },
  ]);
  expect(webPages(null, suppliers)).toEqual([]);
});
