import type { PartSupplier, ShopSupplier } from '#model/supplier';
import { codeFor, isComplete, needsVin, offeredInstead, roadFor, supplierOf } from './purchase-road';
import { newOrder } from './order-form';
import { repairLine } from './repair-line';
import { fromOffer, transactionOf } from './taken-part';

const suppliers = [
  ['TOP', 'ROOT', 'Direct accounts'],
  ['NAPA', 'TOP', 'NAPA Auto Parts', 'NAPA'],
  ['ADVN_DIR', 'TOP', 'Advance Auto Parts'],
  ['AZON', 'PARTSTECH', 'AutoZone'],
  ['EBAY', 'ONLINE', 'eBay'],
  ['VALLEY_NEXP', 'NEXPART', 'Valley Parts Depot'],
  ['JOES', 'TOP', "Joe's Parts"],
].map(([id, parentId, nameFull, nameShort = nameFull]) => ({ id, parentId, nameFull, nameShort }) as PartSupplier);

const offer = { provider: 'PARTSTECH', partId: '77', partNumber: 'KT-1', manufacturerId: 'corvane' };

it.each([
  ['NAPA-12', '', 'SYSTEM', false],
  ['ADVN_DIR', '', 'SYSTEM', true],
  ['AZON', '', 'SYSTEM', true],
  ['EBAY', '', 'STORE', false],
  ['VALLEY_NEXP-3', 'basket 9', 'CATALOG', false],
  ['JOES', '', 'SEARCH', false],
  ['', '', 'SEARCH', false],
  ['GONE', transactionOf({ selectPart: offer }), 'SYSTEM', false],
  ['GONE', '{"repairId":7}', 'SEARCH', false],
])('buys from %s (%s) by the road %s', (supplierCode, extTransaction, road, asksForVin) => {
  const supplier = supplierOf(supplierCode, suppliers);
  expect(roadFor({ supplierCode, extTransaction }, supplier, null)).toBe(road);
  expect([needsVin(supplier, false), needsVin(supplier, true)]).toEqual([asksForVin, false]);
});

it.each([
  ['NAPA-12', 'KT-2', null],
  ['ADVN_DIR', 'KT-2', null],
  ['AZON', 'KT-2', 'KT-1'],
  ['GONE', 'KT-2', 'KT-1'],
  ['AZON', 'kt 1', null],
])('gets from %s, in place of %s, the offered part %s', (supplierCode, partNumber, expected) => {
  const order = { partNumber, extTransaction: transactionOf({ selectPart: offer }) };
  expect(offeredInstead(order, supplierOf(supplierCode, suppliers))).toBe(expected);
});

it('buys where the order says', () => {
  const stored = { supplier: 'NAPA Arden - 2210 Arden Way', supplierCode: 'NAPA-12' };
  const names = ['napa arden - 2210 arden way', 'napa', 'autozone', 'Direct accounts', 'Uncle Bob', ''];
  expect(names.map((name) => codeFor(name, stored, suppliers))).toEqual(['NAPA-12', 'NAPA', 'AZON', '', '', '']);
});

it.each([
  [{}, true],
  [{ supplier: ' ' }, false],
  [{ partNumber: 'UNKNOWN-4' }, false],
  [{ manufacturer: '' }, false],
  [{ qty: '0' }, false],
  [{ priceUnit: '0' }, false],
])('lets nobody buy half an order: %o', (fields, expected) => {
  const order = { ...newOrder, supplier: 'NAPA', partNumber: 'KT-1', manufacturer: 'Corvane', priceUnit: '5' };
  expect(isComplete({ ...order, ...fields })).toBe(expected);
});

it('takes over what was offered, and gives the line its order', () => {
  const napaShopSuppl = { id: 12, preference: 'Arden', locationId: '301' } as ShopSupplier;
  const selectPart = {
    ...{ partNumber: 'KT-1', manufacturerId: 'corvane', manufacturerNameFull: 'Corvane', description: 'Pads' },
    ...{ supplierId: 'NAPA', priceCost: 24, qtyMin: 2, trackNum: '', vehiclePartNapa: '2017 Malibu', napaShopSuppl },
  };
  const stores = [{ locationId: 301, address: '2210 Arden Way', city: 'Sacramento', name: null, phone: null }];
  const taken = fromOffer(selectPart, stores);
  expect(taken).toMatchObject({
    supplier: 'Arden - 2210 Arden Way, Sacramento',
    supplierCode: 'NAPA-12',
    supplierNumber: 'KT-1 for 2017 Malibu',
    manufacturer: 'Corvane',
    priceUnit: '24',
    qty: '2',
  });
  expect(taken).not.toHaveProperty('trackingNumber');
  expect(fromOffer({ ...selectPart, type: 'C', qtyUom: 'QT', containerSize: 6 }, stores)).toMatchObject({
    type: 'C',
    containerPrice: '24',
    containerSize: '6',
    qtyContainer: '2',
  });

  const item = { type: 'P', status: 'AP', workHours: 1, workTax: 8, workerId: 4 } as const;
  const line = {
    ...{ workDescription: 'Pads', workPrice: 48.9, orderId: 57, qty: 2 },
    ...{ partNumber: 'KT-1', manufacturer: 'corvane' },
  };
  const lineOf = (more: object) =>
    repairLine({ repairId: 9, item: { ...item, ...more }, selectPart }, { id: 57, priceList: 48.9, qty: 2 });
  expect(lineOf({})).toMatchObject({ repairId: 9, ...item, ...line });
  const corrected = {
    id: 57,
    priceList: 48.9,
    qty: 12,
    type: 'C',
    partNumber: 'KT-2',
    manufacturer: 'Corvane',
  } as const;
  expect(repairLine({ repairId: 9, item: { ...item, qty: 4 }, selectPart }, corrected)).toMatchObject({
    ...{ partNumber: 'KT-2', manufacturer: 'Corvane' },
    qty: 4,
  });
  // What others have changed on a line that is there already stays.
  expect(lineOf({ id: 5 })).toEqual({ id: 5, ...line });
});
