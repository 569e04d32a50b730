import { subDays } from 'date-fns/subDays';
import type { PaymentMethod, RepairItem } from '#model/repair';
import { PLACEHOLDER_OWNER_ID } from '#model/owner';
import { workerTable } from '../../frame/access.ts';
import { carOf } from '../../cars/cars.ts';
import { readRecord } from '../../frame/fields.ts';
import { computeTotals } from '../../rules/totals.ts';
import { itemFields, repairFields, repairItemTable, repairTable } from '../../tables/repair.ts';
import { shopTable } from '../../tables/shop.ts';
import { vehicleTable } from '../../tables/vehicle.ts';
import { Dice } from '../dice.ts';
import { jobsOn, linesFor, usualCar } from '../repairs.ts';
import type { Seed } from '../seed.ts';

const DAYS = 400;
const MINUTE = 60_000;

/** A few more cars on each working day, so that the reports have something to tell. */
const seedPastYear: Seed = (store, shopId) => {
  const { rateStandard, taxParts } = store.open(shopTable).get(shopId)!;
  const cars = store
    .open(vehicleTable)
    .find({ shopId })
    .filter(({ ownerId }) => ownerId !== PLACEHOLDER_OWNER_ID)
    .map((car) => {
      const kind = carOf(car) ?? usualCar;
      return { car, kind, jobs: jobsOn(kind) };
    });
  const technicians = store.open(workerTable).find({ shopId, role: 'TECHNICIAN' });
  const visits = Array.from({ length: DAYS }, (_, place) => DAYS - place).flatMap((daysAgo) => {
    const day = subDays(new Date(), daysAgo);
    const count = day.getDay() === 0 ? 0 : new Dice('past day', daysAgo).between(0, 3);
    return Array.from({ length: count }, (_, place) => ({ day, dice: new Dice('past visit', daysAgo, place) }));
  });
  // The shop's own numbers go on after the last one.
  let invoice = store.open(repairTable).first({ shopId, invoice: 1001 })!.invoice! - visits.length;
  for (const { day, dice } of visits) {
    const started = new Date(day).setHours(dice.between(8, 11), dice.between(0, 11) * 5, 0, 0);
    const { car, kind, jobs } = dice.pick(cars);
    const job = dice.pick(jobs);
    const workerId = dice.pick(technicians).id;
    const lines = linesFor(job, kind, rateStandard ?? 0).map((line) => {
      const work = line.type === 'L' ? { workerId, timeDone: line.workHours } : {};
      return readRecord(itemFields, { ...line, ...work, status: 'CM' } satisfies Partial<RepairItem>);
    });
    const taxes = { taxPrcLabor: 0, taxPrcParts: taxParts ?? 0 };
    const totals = computeTotals(lines, { ...taxes, taxBeforeDiscount: false });
    const repair = store.open(repairTable).insert({
      ...readRecord(repairFields, {
        ...taxes,
        status: 'F',
        workerId,
        invoice: invoice++,
        description: job.request,
        notes: job.notes,
        paymentMethod: dice.pick<PaymentMethod>(['CCARD', 'CCARD', 'DCARD', 'CASH', 'CHECK']),
        amountPaid: dice.chance(96) ? totals.totalAmount : 0,
      }),
      ...totals,
      shopId,
      vehicleId: car.id,
      timeStarted: started,
      timeEnded: started + dice.between(90, 480) * MINUTE,
      taxBeforeDiscount: false,
    });
    for (const [place, line] of lines.entries()) {
      store.open(repairItemTable).insert({ ...line, repairId: repair.id, lineNo: place + 1 });
    }
  }
};
export default seedPastYear;
