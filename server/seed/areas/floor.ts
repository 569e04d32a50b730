import type { RepairItem } from '#model/repair';
import { readRecord } from '../../frame/fields.ts';
import type { Store } from '../../frame/store.ts';
import { OpenHours } from '../../rules/open-hours.ts';
import { limitsOf, placeOf, Workflow } from '../../rules/workflow.ts';
import { partOrderFields, partOrderTable } from '../../tables/part-order.ts';
import { repairItemTable, repairTable, type StoredRepair } from '../../tables/repair.ts';
import { stepTable } from '../../tables/workflow.ts';
import { Dice } from '../dice.ts';
import type { Seed } from '../seed.ts';

const MINUTE = 60_000;
const suppliers = ['NAPA', 'AutoZone', "O'Reilly", 'Advance Auto Parts'];

/** An ordinary day: most cars are on time, one in eight takes too long, and a few have been forgotten. */
function timeSteps(store: Store, repair: StoredRepair, hours: OpenHours, dice: Dice): void {
  const limits = new Workflow(store).configsOf(repair.shopId).map((config) => limitsOf(config, hours));
  const place = placeOf(repair.status);
  const { expected, warning, alert } = limits[place];
  const chance = dice.between(1, 100);
  const [from, to] = chance > 20 ? [1, expected] : chance > 8 ? [warning + 1, alert] : [alert + 1, 2 * alert];
  const started = repair.timeStarted!;
  const earliest = (step: number) => started + step * MINUTE;
  const moments = [Math.max(hours.before(Date.now(), dice.between(from, to)), earliest(place))];
  // What was done before took its usual time; the car waited for it from the day on which it came.
  for (let step = place - 1; step > 0; step--) {
    const minutes = Math.ceil((limits[step].expected * dice.between(40, 95)) / 100);
    moments.unshift(Math.max(hours.before(moments[0], minutes), earliest(step)));
  }
  if (place) moments.unshift(started);
  const steps = store.open(stepTable);
  for (const [index, { id }] of steps
    .find({ repairId: repair.id })
    .slice(0, place + 1)
    .entries()) {
    steps.merge({ id, timeStart: moments[index], timeDone: moments[index + 1] ?? null });
  }
}

/** Whoever waits for parts waits for one at least; the others came in time. */
function orderParts(store: Store, repair: StoredRepair, parts: RepairItem[], dice: Dice, number: () => number): void {
  const [, , , delivery] = store.open(stepTable).find({ repairId: repair.id });
  const ordered = delivery.timeStart!;
  for (const [place, part] of parts.entries()) {
    const isThere = repair.status !== 'O' || (place > 0 && dice.chance(40));
    const expected = ordered + dice.between(2, 8) * 30 * MINUTE;
    const priceUnit = Math.round((part.workPrice ?? 0) * 60) / 100;
    const order = store.open(partOrderTable).insert({
      ...readRecord(partOrderFields, {
        poNumber: String(number()),
        transactionDate: ordered,
        partNumber: part.partNumber,
        manufacturer: part.manufacturer,
        description: part.workDescription,
        supplier: dice.pick(suppliers),
        supplierChannel: 'ONLINE',
        qty: part.qty,
        qtyUom: part.qtyUom,
        priceList: part.workPrice,
        priceUnit,
        priceCost: priceUnit,
        type: 'I',
        status: isThere ? 'received' : 'shipped',
        timeExpected: expected,
        timeDone: isThere ? Math.min(Date.now(), expected - dice.between(0, 40) * MINUTE) : null,
      }),
      shopId: repair.shopId,
    });
    store.open(repairItemTable).merge({ id: part.id, orderId: order.id, status: isThere ? 'CM' : 'PR' });
  }
}

const seedFloor: Seed = (store, shopId) => {
  let number = 2200;
  const hours = OpenHours.of(store, shopId);
  const isInShop = "shopId = ? AND status NOT IN ('Q', 'F') AND vehicleId IN (SELECT id FROM vehicle)";
  for (const repair of store.open(repairTable).query(isInShop, [shopId])) {
    const dice = new Dice('floor', repair.invoice!);
    timeSteps(store, repair, hours, dice);
    const parts = store.open(repairItemTable).find({ repairId: repair.id, type: 'P' });
    if ('OTP'.includes(repair.status)) orderParts(store, repair, parts, dice, () => ++number);
  }
};
export default seedFloor;
