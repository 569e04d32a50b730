import { listPrice } from '#model/list-price';
import { type PriceCalcMatrix, usualCalc } from '#model/price-calc';
import type { Store } from '../frame/store.ts';
import type { StoredOrder } from '../tables/part-order.ts';
import { matrixTable, priceCalcTable } from '../tables/price-calc.ts';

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
