import { listPrice } from '#core/clients/list-price';
import type { PriceCalcMatrix } from '#model/price-calc';
import { unreadable } from '#shared/controls/unreadable';
import { fieldsOf, figures, newOrder, type OrderForm } from './order-form';
import { afterEdit, amountsOf, type SellPrice } from './order-prices';

const ranges = [
  { priceFrom: 0, priceTo: 50, mackupPercentage: 40, round: '0.99' },
  { priceFrom: 50.01, priceTo: -1, mackupPercentage: 10, round: 'none' },
] as PriceCalcMatrix[];

/** One edit after the other, as they are typed. */
const after = (edits: Partial<OrderForm>[], sellPrice: SellPrice = (cost) => listPrice(ranges, cost)) =>
  edits.reduce<OrderForm>((form, edit) => afterEdit(form, { ...form, ...edit }, sellPrice), newOrder);

it.each<[string, Partial<OrderForm>[], { qty: string; amount: number; total: number; cost: number; sell: number }]>([
  ['nothing yet', [], { qty: '1', amount: 0, total: 0, cost: 0, sell: 0 }],
  [
    'pieces with all charges',
    [{ priceUnit: '10' }, { qty: '3' }, { priceShipping: '5' }, { priceTax: '2.10' }],
    { qty: '3', amount: 30, total: 37.1, cost: 12.37, sell: 17.99 },
  ],
  [
    'amounts with commas',
    [{ priceUnit: '1,250.50' }, { qty: '2' }, { priceFee: '0,50' }],
    { qty: '2', amount: 2501, total: 2501.5, cost: 1250.75, sell: 1375.83 },
  ],
  [
    'no quantity',
    [{ priceUnit: '10' }, { priceShipping: '5' }, { qty: '0' }],
    { qty: '0', amount: 0, total: 5, cost: 0, sell: 21.99 },
  ],
  [
    'a quantity that is about to be typed anew',
    [{ priceUnit: '10' }, { qty: '' }],
    { qty: '', amount: 0, total: 0, cost: 0, sell: 14.99 },
  ],
  [
    'five quarts of oil, and their shipping',
    [{ qtyUom: 'QT' }, { qty: '5' }, { priceUnit: '6' }, { priceShipping: '2.5' }],
    { qty: '5', amount: 30, total: 32.5, cost: 6.5, sell: 9.99 },
  ],
  [
    'two cases of twelve quarts, the unit chosen last',
    [{ type: 'C' }, { containerPrice: '50' }, { containerSize: '12' }, { qtyContainer: '2' }, { qtyUom: 'QT' }],
    { qty: '24', amount: 100, total: 100, cost: 4.17, sell: 5.99 },
  ],
  [
    'a case without its size',
    [{ type: 'C' }, { qtyUom: 'QT' }, { containerPrice: '48' }, { containerSize: '12' }, { containerSize: '' }],
    { qty: '12', amount: 48, total: 48, cost: 4, sell: 5.99 },
  ],
  [
    'two boxes of twelve filters',
    [{ type: 'C' }, { containerPrice: '60' }, { containerSize: '12' }, { qtyContainer: '2' }],
    { qty: '24', amount: 120, total: 120, cost: 5, sell: 7.99 },
  ],
  [
    'a box that lacks two, as somebody has typed',
    [{ type: 'C' }, { containerSize: '12' }, { qty: '10' }, { containerPrice: '60' }, { qtyUom: 'SET' }],
    { qty: '10', amount: 50, total: 50, cost: 5, sell: 7.99 },
  ],
  [
    'a typed sell price and another unit',
    [
      { type: 'C' },
      { qtyUom: 'QT' },
      { containerPrice: '48' },
      { containerSize: '12' },
      { priceList: '9' },
      { qtyUom: 'L' },
    ],
    { qty: '12', amount: 48, total: 48, cost: 4, sell: 9 },
  ],
  [
    'a typed sell price and another charge',
    [{ priceUnit: '10' }, { priceList: '20' }, { priceCore: '4' }],
    { qty: '1', amount: 10, total: 10, cost: 10, sell: 14.99 },
  ],
])('counts %s', (_, edits, { qty, sell, ...amounts }) => {
  const form = after(edits);
  expect([form.qty, fieldsOf(form).priceList, amountsOf(form)]).toEqual([qty, sell, amounts]);
});

it('tells a sell price that was typed from one that follows, and leaves alone what is agreed', () => {
  const edits: Partial<OrderForm>[] = [{ priceList: '20' }, { priceUnit: '10' }, { qty: '3' }];
  const priceOf = ({ priceList, isPriceTyped }: OrderForm) => [priceList, isPriceTyped];
  expect([after(edits), after(edits, () => null)].map(priceOf)).toEqual([
    ['14.99', false],
    ['20', true],
  ]);
});

it('notes when the part came, and forgets it with another status', () => {
  const received = afterEdit(newOrder, { ...newOrder, status: 'received' }, () => 0, 77);
  expect(received.timeDone).toBe(77);
  expect(afterEdit(received, { ...received, status: 'shipped' }, () => 0).timeDone).toBeNull();
});

it('keeps back what is no number or moment', () => {
  const typed = { qty: 'two', priceUnit: '', priceFee: '1,5', poNumber: 'A', timeExpected: NaN, timeDone: null };
  expect(unreadable<OrderForm>(typed, figures)?.fields).toEqual({ qty: 'two', timeExpected: NaN });
});
