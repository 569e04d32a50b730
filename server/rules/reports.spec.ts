import { expect, it } from 'vitest';
import { openTestShop } from '../testing.ts';
import { IS_ORDINARY, repairTable } from '../tables/repair.ts';
import { Reports } from './reports.ts';

it('begins a statement with what was open before its days', async () => {
  const { store, worker, close } = await openTestShop();
  const repairs = store.open(repairTable);
  const [{ id: _id, ...repair }] = repairs.query(`status = 'F' AND shopId = ? AND ${IS_ORDINARY}`, [worker.shopId]);
  const ownerId = 99_999;
  const [december, january, february] = ['2025-12-14', '2026-01-10', '2026-02-03'].map((day) => Date.parse(day));
  for (const [invoice, timeEnded, totalAmount, amountPaid] of [
    [1, december, 500, 0],
    [2, december, 80, 80],
    [3, december, 60, 20],
    [4, january, 100, 0],
    [5, january, 30, 30],
    [6, february, 70, 0],
  ]) {
    repairs.insert({ ...repair, ownerId, invoice, timeEnded, totalAmount, amountPaid });
  }
  const span = { from: Date.parse('2026-01-01'), to: Date.parse('2026-01-31'), timeZone: undefined };
  const invoices = new Reports(store, worker.shopId).statement(span, ownerId);
  expect(invoices.map(({ invoice, balance }) => `${invoice}: ${balance}`)).toEqual([
    '1: 500',
    '3: 40',
    '4: 100',
    '5: 0',
  ]);
  await close();
});
