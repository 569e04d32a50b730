import { listPrice } from '#model/list-price';
import { sellsAt } from '#model/order-cost';
import { isCanceled, isThere } from '#model/part-order';
import { type PriceCalcMatrix, type PriceCalcWithMatrix, usualCalc } from '#model/price-calc';
import { isFinished } from '#model/repair-status';
import { ruledPrice, shelfPrice } from '#model/shelf-price';
import type { Store } from '../frame/store.ts';
import { connectionTable } from '../tables/owner.ts';
import { partOrderTable, type StoredOrder } from '../tables/part-order.ts';
import { matrixTable, priceCalcTable } from '../tables/price-calc.ts';
import { linesOf, repairItemTable, type StoredRepair } from '../tables/repair.ts';
import { customerOf } from './owners.ts';

type Priced = Pick<StoredOrder, 'shopId' | 'supplierCode' | 'priceCost'>;

/** What a part is sold at by the shop's rules. `customersId`: the rule of a customer with prices of his own. */
export function sellPrice(
  store: Store,
  { shopId, supplierCode, priceCost }: Priced,
  customersId?: number | null,
): Pick<StoredOrder, 'pricecalcId' | 'priceList'> {
  const calc = usualCalc(store.open(priceCalcTable).find({ shopId }), supplierCode, customersId);
  const ranges = calc ? store.open(matrixTable).find({ pricecalcId: calc.id }) : [];
  return { pricecalcId: calc?.id ?? null, priceList: listPrice(ranges, priceCost ?? 0) };
}

/** Of the rule that an order names, or of the usual one once that is deleted. */
export function rangesFor(
  store: Store,
  order: Pick<StoredOrder, 'shopId' | 'supplierCode' | 'pricecalcId'>,
): PriceCalcMatrix[] {
  const calcs = store.open(priceCalcTable).find({ shopId: order.shopId });
  const calc = calcs.find(({ id }) => id === order.pricecalcId) ?? usualCalc(calcs, order.supplierCode);
  return calc ? store.open(matrixTable).find({ pricecalcId: calc.id }) : [];
}

/** One customer's rule says nothing about what others pay. */
export const isOfCustomer = (store: Store, { pricecalcId }: Pick<StoredOrder, 'pricecalcId'>): boolean =>
  !!pricecalcId && store.open(priceCalcTable).get(pricecalcId)?.relatedTo === 'C';

/** The rule of the customer whose repair it is; mostly the shop's own one. */
export function customersCalc(store: Store, repair: StoredRepair | undefined): number | null | undefined {
  const customer = repair && customerOf(store, repair);
  return customer && store.open(connectionTable).first({ ownerId: customer.id })?.pricecalcId;
}

const rulesOf = (store: Store, shopId: number): PriceCalcWithMatrix[] =>
  store
    .open(priceCalcTable)
    .find({ shopId })
    .map((priceCalc) => ({ priceCalc, algorithm: store.open(matrixTable).find({ pricecalcId: priceCalc.id }) }));

/** Of a part that a repair takes from the shelf. */
export const shelfPriceFor = (store: Store, order: StoredOrder, repair: StoredRepair | undefined): number | null =>
  shelfPrice(order, rulesOf(store, order.shopId), customersCalc(store, repair));

/**
 * To be called once a customer has another rule, or an order another customer. What nobody has approved from the shelf
 * follows, unless somebody has typed its price: gives the repairs where something has.
 */
export function followRule(
  store: Store,
  repairs: StoredRepair[],
  calcs: (number | null | undefined)[],
): StoredRepair[] {
  const lines = store.open(repairItemTable);
  return repairs.filter(({ id, shopId, status }) => {
    const rules = rulesOf(store, shopId);
    const suggested = isFinished({ status }) ? [] : linesOf(store, id).filter((line) => line.status === 'SG');
    const changed = suggested.flatMap(({ id, orderId, workPrice }) => {
      const order = orderId ? store.open(partOrderTable).get(orderId) : undefined;
      if (!order || !isThere(order)) return [];
      const [former, price] = calcs.map((calc) => shelfPrice(order, rules, calc));
      return workPrice === former && price !== former ? { id, workPrice: price } : [];
    });
    for (const line of changed) lines.follow(line);
    return changed.length > 0;
  });
}

/** To be called before a rule changes: what it has priced so far is still no price that somebody has typed. */
export function noteRuledPrices(store: Store, shopId: number): void {
  const rules = rulesOf(store, shopId);
  const orders = store.open(partOrderTable);
  for (const order of orders.find({ shopId })) {
    const price = sellsAt(order);
    const isNews = price !== order.formerPrice && !isCanceled(order) && !!order.priceCost;
    if (isNews && price === ruledPrice(order, rules)) orders.merge({ id: order.id, formerPrice: price });
  }
}
