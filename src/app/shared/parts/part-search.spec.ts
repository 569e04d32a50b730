import type { PartParams } from '#core/storage/records';
import { isForRepair, lineKeyword, searchAgainForOrder, searchForOrder } from './part-search';

it.each([
  ['- Oil filter (EA)', 'Oil filter '],
  ['Brake pads', 'Brake pads'],
  ['  -- Hose (2 m) ((FT)) clamp ', 'Hose (2 m)  clamp'],
])('searches the line %j as %j', (workDescription, keyword) => {
  expect(lineKeyword({ workDescription })).toBe(keyword);
});

it.each([
  ['BX-1042', 'Part Number: BX-1042'],
  ['UNKNOWN', ''],
  ['X-UNKNOWN-1', ''],
  [null, ''],
])('searches for an order of the part %j with %j', (partNumber, keyword) => {
  expect(searchForOrder({ id: 7, partNumber }).searchByDescription).toBe(keyword);
});

it('keeps the search of an order without the part that was chosen', () => {
  const search: PartParams = { ...searchForOrder({ id: 7, partNumber: 'BX-1' }), source: 'NAPA', vehicle: null };
  expect(searchAgainForOrder({ ...search, selectPart: { partNumber: 'BX-1' }, repairId: 3 })).toEqual(search);
  expect(isForRepair(search)).toBe(false);
});
