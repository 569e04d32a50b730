import { listPrice } from '#core/clients/list-price';
import type { ExtendedRecord, PartAvailability, PartSearchRecord, PartSpec } from '#model/part';
import type { PriceCalcMatrix, PriceCalcScope, PriceCalcWithMatrix } from '#model/price-calc';
import type { PartSupplier } from '#model/supplier';
import { type Account, locationsOf, partsOf, type Pricing, rangesFor, withAvailability } from './offers';

const account = (supplierId: string, locationId: string | null, smsPartnercompany: string | null = null) =>
  ({
    data: { id: 1, supplierId, locationId, preference: locationId && `Store ${locationId}` },
    extra: { supplier: { id: supplierId, nameShort: supplierId, smsPartnercompany } as PartSupplier },
  }) as Account;
const record = (data: Partial<PartSpec>) => ({ data, extra: {} }) as ExtendedRecord<PartSearchRecord>;
const twice: Pricing = (_supplier, cost) => cost * 2;

describe('the price of an offer', () => {
  const range = (priceFrom: number, priceTo: number, mackupPercentage: number) =>
    ({ priceFrom, priceTo, mackupPercentage, round: 'none' }) as PriceCalcMatrix;
  const calculation = (id: number, relatedTo: PriceCalcScope, supplierId: string, algorithm: PriceCalcMatrix[]) =>
    ({ priceCalc: { id, relatedTo, supplierId }, algorithm }) as PriceCalcWithMatrix;
  const calculations = [
    calculation(1, 'D', '', [range(0.01, 19.99, 100), range(20, 499.99, 70), range(500, -1, 35)]),
    calculation(2, 'S', 'NAPA', [range(0.01, -1, 60)]),
    calculation(3, 'C', '', [range(0.01, -1, 25)]),
  ];

  it.each([
    ['in the cheapest range', 'EBAY', null, 3.6, 7.2],
    ['in the dearest range', 'EBAY', null, 612.4, 826.74],
    ["by the supplier's own rule", 'NAPA', null, 30.6, 48.96],
    ["by the supplier's rule at one of its stores", 'NAPA-12', null, 30.6, 48.96],
    ["by the customer's own rule, also at that supplier", 'NAPA', 3, 30.6, 38.25],
    ["by the shop's rule when the customer's is gone", 'EBAY', 9, 30.6, 52.02],
  ])('follows %s', (_case, supplierId, pricecalcId, cost, price) => {
    expect(listPrice(rangesFor(supplierId, { calculations, pricecalcId }), cost)).toBe(price);
  });
});

it('gives a part the offers of the accounts that it names, each store of NAPA for itself', () => {
  const accounts = [account('NAPA', '12'), account('NAPA', '123'), account('ROCK', null, 'online')];
  const parts = partsOf(
    [
      record({ allCount: 2 } as object),
      record({ partNumber: 'A', supplier: ['NAPA123'], unitCost: 0, coreUnitCost: 12.5, availability: 'yes', rank: 1 }),
      record({ partNumber: 'B', supplier: ['id:ROCK;PN:B-1;MR:acme;epid:99'], linkImage: ['http://x/b.png'] }),
    ],
    accounts,
    twice,
    4,
  );
  expect(parts.map(({ partNumber, shopSuppliers }) => [partNumber, shopSuppliers.length])).toEqual([
    ['A', 1],
    ['B', 1],
  ]);
  const [[atNapa], [online]] = parts.map(({ shopSuppliers }) => shopSuppliers);
  expect(atNapa).toMatchObject({ locationId: 'NAPA123', priceCost: 12.5, priceList: 25, isAvailability: false });
  expect(atNapa).toMatchObject({ loaded: true, qtyMin: 4 });
  expect(online).toMatchObject({ supplierPartNumber: 'B-1', supplierManufacturerId: 'acme', epid: '99', loaded: null });
  expect(parts[1].imageLinks).toEqual(['https://x/b.png']);

  const tabs = (source: string) => locationsOf(parts, accounts, source).map(({ id, count }) => [id, count]);
  expect(tabs('NAPA')).toEqual([
    ['NAPA12', 0],
    ['NAPA123', 1],
    ['ROCK', 1],
  ]);
  expect(tabs('ONLINE|ROCK')).toEqual([['ROCK', 1]]);
});

it.each<[Partial<PartAvailability>, object]>([
  [
    { availability: 'Yes', qty: 3, unitCost: 10, shipping: '12', viewURL: 'https://x/;a' },
    { isAvailability: true, qtyCurrent: 3, priceCost: 10, priceList: 20, shipping: 12, linkPage: 'https://x/a' },
  ],
  [
    { availability: 'AVAILABLE', shipping: 'X', shippingInfo: 'By boat' },
    { isAvailability: false, shipping: '?' },
  ],
  [{}, { isAvailability: false, qtyCurrent: 0, priceCost: 0, priceList: 0, shipping: null, loaded: true }],
])('reads the answer %j of a supplier', (answer, expected) => {
  const [part] = partsOf([record({ supplier: ['id:ROCK;PN:1;MR:a'] })], [account('ROCK', null)], twice);
  expect(withAvailability(part.shopSuppliers[0], answer, twice)).toMatchObject(expected);
});
