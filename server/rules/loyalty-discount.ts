import { hasCents, type Mint } from '#model/currencies';
import { isLabor, isLoyalty } from '#model/line-kinds';
import { toCents } from '#model/money';
import { isOpenOrder } from '#model/repair-status';
import { readRecord } from '../frame/fields.ts';
import type { Store } from '../frame/store.ts';
import { loyaltyConfigTable, loyaltyPointsTable, type StoredPoints } from '../tables/loyalty.ts';
import { ownerTable } from '../tables/owner.ts';
import { itemFields, repairItemTable, repairTable, type StoredItem, type StoredRepair } from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';
import { customerOf } from './owners.ts';
import { isRelied } from './relied.ts';
import { openOrdersOf } from './removal.ts';
import { wordingIn } from './shop-texts.ts';
import { computeTotals } from './totals.ts';

type PointsRules = NonNullable<StoredRepair['pointsRules']>;

const linesOf = (store: Store, { id }: StoredRepair): StoredItem[] =>
  store.open(repairItemTable).find({ repairId: id });
/** Who refuses the discount keeps the points. */
const pointsOn = (lines: StoredItem[]) =>
  lines.filter((line) => isLoyalty(line) && line.status !== 'RJ').reduce((sum, { points = 0 }) => sum + points, 0);

/** Whose points it takes. */
const giverOf = (store: Store, repair: StoredRepair) =>
  repair.pointsFrom ? store.open(ownerTable).get(repair.pointsFrom) : customerOf(store, repair);

/** What a customer has, less what other open orders have on them. */
function freePoints(store: Store, { id, shopId }: StoredRepair, customerId: number): number {
  const own = store.open(loyaltyPointsTable).find({ shopId, customerId });
  const total = own.reduce((sum, { points }) => sum + points, 0);
  if (total <= 0) return 0;
  const others = openOrdersOf(store, customerId).filter(
    (order) => order.id !== id && giverOf(store, order)?.id === customerId,
  );
  return others.reduce((left, order) => left - pointsOn(linesOf(store, order)), total);
}

const untaxed = { taxPrcLabor: 0, taxPrcParts: 0, taxBeforeDiscount: false };

/** In whole cents: the shop's share of the labor at most, and never more than other discounts leave of it. */
function centsFor(points: number, lines: StoredItem[], { costPoints, maxDiscount }: PointsRules, shop: Mint): number {
  if (!costPoints || costPoints < 0 || points <= 0) return 0;
  const { priceLabor, discountLabor } = computeTotals(lines, untaxed, shop);
  const share = Math.floor((toCents(priceLabor) * (maxDiscount ?? 0)) / 100);
  const left = toCents(priceLabor) - toCents(discountLabor);
  const cents = Math.max(0, Math.min(Math.floor(Number(((points / costPoints) * 100).toPrecision(13))), share, left));
  return hasCents(shop) ? cents : cents - (cents % 100);
}

/**
 * Those of the day on which its customer approved labor or paid: whatever the shop changes in its program later is for
 * other orders.
 */
function rulesOf(store: Store, repair: StoredRepair): PointsRules {
  const [line] = linesOf(store, repair).filter(isLoyalty);
  const isPaid = !!repair.firstEnded || !!Number(repair.amountPaid);
  if (isRelied(store, repair, isLabor)) {
    if (repair.pointsRules) return repair.pointsRules;
    // In former times only the discount told what they were.
    if (isPaid && line?.points && line.workPrice) return { costPoints: line.points / line.workPrice, maxDiscount: 100 };
  }
  const config = store.open(loyaltyConfigTable).first({ shopId: repair.shopId });
  const isOn = config?.redeemerActive === 'A' || !!line;
  return { costPoints: (isOn && config?.costPoints) || null, maxDiscount: config?.maxDiscount ?? null };
}

/**
 * To be called before the totals of an order are added up. A finished one stays as its customer knows it. Taken up again,
 * or once something was paid on it, it takes no more points than it had then. Nor does any once the shop takes no more.
 */
export function usePoints(store: Store, repair: StoredRepair): void {
  const { id, shopId, status, firstEnded } = repair;
  if (!isOpenOrder({ status }) || repair.maintenanceCorrection) return;
  const pointsRules = rulesOf(store, repair);
  const lines = linesOf(store, repair);
  const isPaid = !!Number(repair.amountPaid);
  const pointsBefore = firstEnded || isPaid ? (repair.pointsBefore ?? pointsOn(lines)) : null;
  store.open(repairTable).merge({ id, pointsBefore, ...(lines.some(isLabor) && { pointsRules }) });
  const isOn = store.open(loyaltyConfigTable).first({ shopId })?.redeemerActive === 'A';
  writeDiscount(store, repair, pointsRules, isOn ? (pointsBefore ?? Infinity) : pointsOn(lines));
}

function writeDiscount(store: Store, repair: StoredRepair, rules: PointsRules, most: number): void {
  const items = store.open(repairItemTable);
  const lines = linesOf(store, repair);
  const [line, ...copies] = lines.filter(isLoyalty);
  for (const { id } of copies) items.remove(id);
  const customer = giverOf(store, repair);
  // Whoever refuses it keeps the points. What a former owner had paid with theirs stays, though they are gone.
  if (line?.status === 'RJ' || (repair.pointsFrom && !customer)) return;
  const others = lines.filter((other) => !isLoyalty(other));
  const shop = store.open(shopTable).get(repair.shopId)!;
  const cents = customer ? centsFor(Math.min(most, freePoints(store, repair, customer.id)), others, rules, shop) : 0;
  // In hundredths, of which as many buy the same discount again.
  const points = Math.ceil(Number((cents * rules.costPoints!).toPrecision(13))) / 100;
  const price = { workPrice: cents / 100, points };
  if (line && !cents) items.remove(line.id);
  else if (line && line.workPrice !== price.workPrice) items.follow({ id: line.id, ...price });
  else if (!line && cents) {
    const workDescription = wordingIn(store, customer!.shopId, customer!.language).text('LBL.DOCUMENT.LOYALTY');
    const content = { type: 'DISCOUNT_L', qtyUom: 'LT', status: 'AP', workDescription };
    const lineNo = Math.max(0, ...lines.map((other) => other.lineNo ?? 0)) + 1;
    items.insert({ ...readRecord(itemFields, content), ...price, repairId: repair.id, lineNo });
  }
}

/**
 * To be called before an order is finished. What its customer has agreed to stays, unless the points are gone by now or
 * the car is somebody else's.
 */
export function checkPoints(store: Store, repair: StoredRepair): void {
  const points = pointsOn(linesOf(store, repair));
  const customer = giverOf(store, repair);
  if (!points || (customer && points <= freePoints(store, repair, customer.id))) return;
  writeDiscount(store, repair, rulesOf(store, repair), points);
}

/** To be called when an order is finished. */
export function spendPoints(store: Store, repair: StoredRepair): void {
  const { id: repairId, shopId } = repair;
  const [points, customer] = [pointsOn(linesOf(store, repair)), giverOf(store, repair)];
  if (!points || !customer) return;
  const spent = { points: -points, reason: 'REDEEM', recordTime: store.now } as const;
  store.open(loyaltyPointsTable).insert({ ...spent, shopId, customerId: customer.id, repairId });
}

/** To be called when a finished order is taken up again. */
export function giveBackPoints(store: Store, repair: StoredRepair): void {
  store.open(repairTable).follow({ id: repair.id, pointsBefore: pointsOn(linesOf(store, repair)) });
  store.open(loyaltyPointsTable).removeAll({ repairId: repair.id });
}

/** To be called when a deleted order comes back: it takes what its customer has not used since, and nobody owes any. */
export function spendAgain(store: Store, spent: StoredPoints[]): void {
  const table = store.open(loyaltyPointsTable);
  for (const { id, shopId, customerId, points } of spent) {
    const left = table.find({ shopId, customerId }).reduce((sum, other) => sum + other.points, 0);
    if (points < 0 && left < 0) table.merge({ id, points: Math.min(0, points - left) });
  }
}
