import { afterAll, expect, it } from 'vitest';
import { Store } from '../frame/store.ts';
import { importNoteTables } from '../tables/import-note.ts';
import { repairTable, type StoredRepair } from '../tables/repair.ts';
import { lastInvoice } from './invoice-numbers.ts';

const store = new Store(':memory:');
afterAll(() => store.close());

const in2026 = Date.UTC(2026, 5, 1);
it.each<[last: number, of: string, own: number[], old: number[], open?: number[]]>([
  [1000, 'a new shop', [], []],
  [4312, 'the former program', [1001, 1002], [4311, 4312]],
  [5000, 'the shop, once it has passed them', [5000], [4312]],
  [812, 'a program that began anew each year', [], [812, 260001, 260002, 20260017], [20260018]],
  [4313, 'work that was open on moving day', [], [4312], [4313]],
  [261234, 'a plain number of another year', [], [261234]],
  [4312, 'what is no number of a shop', [], [4312, 916_555_010]],
])('goes on from %i, the last of %s', (last, _, own, old, open = []) => {
  const shopId = store.next('shop', 1);
  const time = last === 261234 ? Date.UTC(2024, 5, 1) : in2026;
  const add = (invoice: number, isImported: true | null) =>
    store.open(repairTable).insert({ shopId, invoice, isImported, timeStarted: time } as StoredRepair);
  for (const invoice of own) add(invoice, null);
  for (const invoice of old) add(invoice, true);
  for (const invoice of open) {
    store.open(importNoteTables.REPAIR_ITEM).insert({ recordId: add(invoice, null).id, line: '' });
  }
  expect(lastInvoice(store, shopId)).toBe(last);
});
