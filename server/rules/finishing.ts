import type { Store } from '../frame/store.ts';
import { bookedInvoiceTable } from '../tables/accounting.ts';
import { linesOf, repairItemTable, repairTable, type StoredRepair } from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { followDamages, keepDamages } from './inspections.ts';
import { giveBackPoints, spendPoints } from './loyalty-discount.ts';
import { readingOf } from './vehicles.ts';
import { WorkedHours } from './worked-hours.ts';

/** What happens by itself when a repair is finished, and when a finished one is taken up again. */
export class Finishing {
  private readonly store: Store;
  private readonly hours: WorkedHours;
  private readonly repairs;
  private readonly lines;

  constructor(store: Store) {
    this.store = store;
    this.hours = new WorkedHours(store);
    this.repairs = store.open(repairTable);
    this.lines = store.open(repairItemTable);
  }

  /** `taxBeforeDiscount`: the rule by which it is taxed from now on. */
  finish(repair: StoredRepair, { now, taxBeforeDiscount }: { now: number; taxBeforeDiscount: boolean }): void {
    const { id } = repair;
    const odometer = repair.odometer || readingOf(this.store.open(vehicleTable).get(repair.vehicleId));
    // No repair ends before it began, also where the clock was set back meanwhile.
    const timeEnded = repair.firstEnded ?? Math.max(now, this.repairs.get(id)!.timeStarted ?? 0);
    this.repairs.follow({ id, timeEnded, taxBeforeDiscount, odometer });
    for (const line of linesOf(this.store, id)) {
      if (line.status !== 'RJ') this.hours.follow(this.lines.follow({ id: line.id, status: 'CM' }), line);
    }
    this.hours.count(linesOf(this.store, id));
    keepDamages(this.store, repair);
    spendPoints(this.store, repair);
  }

  takeUpAgain(repair: StoredRepair): void {
    const { id, shopId } = repair;
    // The customer has the invoice already: a corrected one keeps its date, tax rule and currency.
    const currency = repair.currency ?? this.store.open(shopTable).get(shopId)!.metricCurrency;
    this.repairs.merge({ id, timeEnded: null, firstEnded: repair.timeEnded, currency });
    const booked = this.store.open(bookedInvoiceTable);
    for (const invoice of booked.find({ repairId: id })) booked.merge({ id: invoice.id, isOutdated: true });
    followDamages(this.store, repair);
    giveBackPoints(this.store, repair);
  }
}
