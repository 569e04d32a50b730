import { isOrdinary } from '#model/line-kinds';
import { isBought, mayBeBought } from '#model/part-order';
import { isAgreed, type RepairItem } from '#model/repair';
import type { Api } from '../frame/resource.ts';
import type { Store } from '../frame/store.ts';
import { appointmentTable } from '../tables/appointment.ts';
import { chatTable } from '../tables/chat.ts';
import { partOrderTable } from '../tables/part-order.ts';
import { checkoutTable } from '../tables/payment.ts';
import {
  IS_ORDINARY,
  IS_QUOTE,
  linesOf,
  partialPaymentTable,
  repairTable,
  type StoredRepair,
} from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { hoursTable } from '../tables/worked-hours.ts';
import { removeRepair } from './removal.ts';
import { OpenHours } from './open-hours.ts';
import { dayOf } from './report-periods.ts';
import { ShopConfigs } from './shop-configs.ts';
import { startOfDay } from './time-zones.ts';

/** At once: the shop works meanwhile, and the rest goes the next time. */
const MOST = 100;
const HAS_CAR = 'vehicleId IN (SELECT id FROM vehicle)';
/** Where a day ends last: until a shop has told its time zone, its papers show the day of whoever prints them. */
const LAST_ZONE = 'Etc/GMT+12';

/**
 * Quotes hold through their last day; then they are where everything is that was deleted. What somebody has opened or
 * changed since stays for as long again, and at least for a day's work: nobody finds Friday's gone on Monday. What was
 * there before anybody noted that stays, too.
 */
export function removeOldQuotes({ store, secrets }: Pick<Api, 'store' | 'secrets'>): void {
  const configs = new ShopConfigs({ store, secrets });
  const repairs = store.open(repairTable);
  for (const { id: shopId, timezone } of store.open(shopTable).find({})) {
    const lifetime = configs.quoteLifetime(shopId);
    if (!(lifetime > 0)) continue;
    const zone = timezone || LAST_ZONE;
    const today = startOfDay(zone, dayOf(Date.now(), zone));
    const until = today - lifetime;
    const hours = OpenHours.of(store, shopId);
    const used = Math.min(until, hours.before(Date.now(), hours.longestDay));
    /** It may have been written when quotes lived longer. */
    const isOver = (quote: StoredRepair) => {
      const own = configs.quoteLifetime(shopId, quote.timeStarted);
      const since = today - own;
      const isOld = own > 0 && quote.timeStarted! < since && (quote.lastUsed ?? 0) < since;
      return isOld && !isAwaited(store, quote, since);
    };
    const old = `shopId = ? AND timeStarted < ? AND ${IS_QUOTE} AND ${IS_ORDINARY} AND ${HAS_CAR}
                 AND data ->> '$.lastUsed' < ? AND data ->> '$.outlived' IS NULL ORDER BY timeStarted`;
    store.transaction(() => {
      const left = repairs.query(old, [shopId, until, used]).filter(isOver);
      for (const { id } of left.slice(0, MOST)) {
        repairs.merge({ id, outlived: true });
        removeRepair(store, id, { isFoundKept: true });
      }
    });
  }
}

/** Something was bought, worked or agreed to for it. */
function isBegun(store: Store, { id: repairId, timeStarted }: StoredRepair): boolean {
  const lines = linesOf(store, repairId);
  // What was taken from the shelf goes back there.
  const isBoughtFor = ({ orderId }: RepairItem) => {
    const order = orderId ? store.open(partOrderTable).get(orderId) : undefined;
    return !!order && (isBought(order) || mayBeBought(order)) && order.transactionDate >= timeStarted!;
  };
  const hasHours = (line: RepairItem) => !!store.open(hoursTable).first({ itemId: line.id });
  return lines.some((line) => (isOrdinary(line) && isAgreed(line)) || isBoughtFor(line) || hasHours(line));
}

/** Work has begun, or its customer has paid, written or been written to, or has an appointment. */
function isAwaited(store: Store, quote: StoredRepair, since: number): boolean {
  const { id: repairId, vehicleId, amountPaid } = quote;
  if (isBegun(store, quote)) return true;
  const payment = store.open(partialPaymentTable).first({ repairId }) ?? store.open(checkoutTable).first({ repairId });
  if (Number(amountPaid) || payment) return true;
  const isRecent = (time: number | null) => !!time && time >= since;
  const chats = store.open(chatTable).find({ repairId });
  // An answer may be a "Yes", also once somebody has read it.
  const isAnswered = chats.some(({ direction }) => direction === 'TO_MECH');
  if (isAnswered || chats.some(({ timeSend }) => isRecent(timeSend))) return true;
  const { ownerId } = store.open(vehicleTable).get(vehicleId)!;
  return (
    !!ownerId &&
    store
      .open(appointmentTable)
      .find({ ownerId })
      .some(({ timeEnd }) => isRecent(timeEnd))
  );
}
