import type { PartParams } from '#core/storage/records';
import { lineKeyword } from '#model/line-kinds';
import { isForRepair, searchAgainForOrder, searchAgainForRepair, searchForOrder } from './part-search';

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

it('searches on for a further line once the first one has its part', () => {
  const line = { id: 5, status: 'AP', type: 'P', qty: 4, concernId: 2 } as const;
  const search: PartParams = { isFromRepair: true, repairId: 3, item: line, selectPart: { partNumber: 'BX-1' } };
  expect(searchAgainForRepair(search)).toEqual({
    ...{ isFromRepair: true, repairId: 3, repairItem: null, orderId: null },
    ...{ selectPart: null, spec: null, isByHand: false },
    item: { status: 'SG', type: 'P', concernId: 2 },
  });
});
