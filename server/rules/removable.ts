/*
 * Finds the repairs that would be removed along with a record, by the same walk that removal uses,
 * and sums them up per currency: finished ones by total, quotes by what was paid on them.
 */
import type { FinishedAlong } from '#model/owner';
import { isFinished, isQuote } from '#model/repair-status';
import type { Shop } from '#model/shop';
import { money } from '../frame/formats.ts';
import type { HasId, Store, Table } from '../frame/store.ts';
import { type Row, rowsOf } from '../tables/bin.ts';
import { repairTable, type StoredRepair } from '../tables/repair.ts';
import { withParts } from './removal.ts';
import { WorkedHours } from './worked-hours.ts';

/** What the reports would lack without that record. */
export function finishedAlong<T extends HasId>(store: Store, table: Table<T>, record: T, shop: Shop): FinishedAlong {
  // The walk stops at repairs, so their own lines and messages aren't looked up. A repair reached
  // through both its car and its customer comes once, and a record that is itself a repair counts,
  // too.
  const repairs = rowsOf(
    withParts(store, table, record, repairTable).map(([{ name }, part]): Row => [name, part]),
    repairTable,
  );
  const finished = repairs.filter(
    ({ status, maintenanceCorrection }) => isFinished({ status }) && !maintenanceCorrection,
  );
  const quotes = repairs.filter(({ status, amountPaid }) => isQuote({ status }) && Number(amountPaid));
  return {
    count: finished.length,
    amount: sumOf(finished, ({ totalAmount }) => totalAmount, shop),
    paid: sumOf(quotes, ({ amountPaid }) => Number(amountPaid), shop),
    unpaid: new WorkedHours(store).unpaidOn(repairs),
  };
}

/** In each currency that was used. Empty when there are none. */
function sumOf(repairs: StoredRepair[], amountOf: (repair: StoredRepair) => number, shop: Shop): string {
  const cents = new Map<Shop['metricCurrency'], number>();
  for (const repair of repairs) {
    const metricCurrency = repair.currency ?? shop.metricCurrency;
    // Adding whole cents keeps fractions from drifting: 0.1 and 0.2 become 10 + 20 = 30, shown as
    // 0.3.
    cents.set(metricCurrency, (cents.get(metricCurrency) ?? 0) + Math.round((amountOf(repair) ?? 0) * 100));
  }
  return [...cents].map(([metricCurrency, sum]) => money(sum / 100, { metricCurrency })).join(' + ');
}
