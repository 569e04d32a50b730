import { type RepairItem, repairOrderStatuses, type RepairStatus } from '#model/repair';
import { isFinished } from '#model/repair-status';
import { workerTable } from '../frame/access.ts';
import { readRecord } from '../frame/fields.ts';
import type { Store } from '../frame/store.ts';
import { computeTotals } from '../rules/totals.ts';
import { WorkedHours } from '../rules/worked-hours.ts';
import { itemFields, repairFields, repairItemTable, repairTable } from '../tables/repair.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { Dice } from './dice.ts';

const HOUR = 3_600_000;
const TEN_YEARS = 3652 * 24 * HOUR;
const OPEN = 60;

/** For measuring: what a busy shop has done in ten years, and what stands in it today. */
export function seedManyRepairs(store: Store, shopId: number, count = 200_000): void {
  const dice = new Dice('many repairs');
  const cars = store.open(vehicleTable).find({ shopId });
  const workers = store.open(workerTable).find({ shopId });
  const totals = computeTotals([], { taxPrcLabor: 0, taxPrcParts: 0, taxBeforeDiscount: false });
  const hours = new WorkedHours(store);
  const now = Date.now();
  const line: Partial<RepairItem> = { type: 'L', workDescription: 'Replace front brake pads', workHours: 1.5 };
  store.transaction(() => {
    for (let place = 0; place < count; place++) {
      const isOpen = place >= count - OPEN;
      const status: RepairStatus = isOpen ? dice.pick(['Q', ...repairOrderStatuses]) : 'F';
      const timeStarted = now - Math.round(((count - place) / count) * TEN_YEARS);
      const { id } = store.open(repairTable).insert({
        ...readRecord(repairFields, { status, workerId: dice.pick(workers).id, invoice: 100_000 + place }),
        ...totals,
        totalAmount: 480,
        amountPaid: dice.chance(97) ? 480 : 0,
        shopId,
        vehicleId: dice.pick(cars).id,
        timeStarted,
        timeEnded: isFinished({ status }) ? timeStarted + 5 * HOUR : null,
      });
      const item = store.open(repairItemTable).insert({ ...readRecord(itemFields, line), repairId: id, lineNo: 1 });
      hours.takeIn([item]);
    }
  });
}
