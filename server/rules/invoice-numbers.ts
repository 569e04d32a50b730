import type { Store } from '../frame/store.ts';
import { importNoteTables } from '../tables/import-note.ts';
import { repairTable } from '../tables/repair.ts';

/** Beyond it a number was mistyped, or taken from elsewhere. */
export const HIGHEST_INVOICE = 100_000_000;
const IS_OLD = 'isImported = 1';
/** Shops without any begin behind it. */
const BEFORE_FIRST = 1000;

/** Where the numbers of that day's year begin, such as 2026-0001 and 26/0001; nothing for a plain number. */
function beginningOfYear(invoice: number, time: number): number | undefined {
  const digits = String(invoice);
  const year = String(new Date(time).getFullYear());
  const start = [year, year.slice(2)].find((beginning) => digits.startsWith(beginning));
  return digits.length >= 6 && start ? Number(start) * 10 ** (digits.length - start.length) : undefined;
}

/** That the next one follows: the shop's own, or the last plain one of the program that it had before. */
export function lastInvoice(store: Store, shopId: number): number {
  store.open(repairTable);
  const notes = store.open(importNoteTables.REPAIR_ITEM);
  const lastOf = (condition: string, isFormers: (id: number) => boolean): number => {
    for (let below = HIGHEST_INVOICE; ;) {
      const last = store
        .prepare(
          `SELECT id, invoice, timeStarted FROM repair WHERE shopId = ? AND ${condition} AND invoice < ?
           ORDER BY invoice DESC LIMIT 1`,
        )
        .get(shopId, below) as { id: number; invoice: number; timeStarted: number } | undefined;
      if (!last) return 0;
      const beginning = isFormers(last.id) ? beginningOfYear(last.invoice, last.timeStarted) : undefined;
      if (!beginning) return last.invoice;
      // There may be very many old invoices, but only a few of the shop's own orders came from there.
      below = condition === IS_OLD ? beginning : last.invoice;
    }
  };
  const former = lastOf(IS_OLD, () => true);
  const own = lastOf('isImported IS NULL', (recordId) => !!notes.first({ recordId }));
  return Math.max(former, own) || BEFORE_FIRST;
}
