import { expect, it } from 'vitest';
import type { Owner } from '#model/owner';
import { ownerTable } from '../tables/owner.ts';
import { itemFields, repairFields } from '../tables/repair.ts';
import { openTestShop } from '../testing.ts';
import { readFields } from './fields.ts';

it.each([
  ['1,250', 1250],
  ['1,234,567', 1234567],
  ['1,234.50', 1234.5],
  ['12,5', 12.5],
  ['0,125', 0.125],
])('reads %s as %d in money and distances', (typed, number) => {
  const { odometer, amountPaid } = readFields(repairFields, { odometer: typed, amountPaid: typed });
  const { workPrice } = readFields(itemFields, { workPrice: typed });
  expect([odometer, amountPaid, workPrice]).toEqual([number, number, number]);
});

it('takes a single comma for the decimal mark in hours, quantities and percents', () => {
  const typed = { workHours: '1,250', qty: '1,250', workTax: '1,250' };
  expect(readFields(itemFields, typed)).toEqual({ workHours: 1.25, qty: 1.25, workTax: 1.25 });
});

it('takes a name back that was stored before names had a longest length', async () => {
  const { store, send, close } = await openTestShop();
  const { id } = (await send<Owner>('POST', '/owner', { nameLast: 'Long' })).body;
  const nameLast = 'x'.repeat(2000);
  store.open(ownerTable).merge({ id, nameLast });
  const change = async (changes: Partial<Owner>) => (await send('PUT', '/owner', { id, ...changes })).status;
  expect([await change({ nameLast, nameFirst: 'Ann' }), await change({ nameLast: `${nameLast}!` })]).toEqual([
    200, 400,
  ]);
  await close();
});
