import { listPrice } from './list-price.ts';
import { sellsAt } from './order-cost.ts';
import type { PartOrder } from './part-order.ts';
import { type PriceCalcWithMatrix, usualCalc } from './price-calc.ts';

type Shelved = Pick<
  PartOrder,
  'usualPrice' | 'formerPrice' | 'priceList' | 'priceCost' | 'pricecalcId' | 'supplierCode'
>;

/** What the shop's own rule makes of the cost of a part, whoever it was bought for. */
export function ruledPrice(order: Shelved, rules: readonly PriceCalcWithMatrix[]): number {
  const calcs = rules.map(({ priceCalc }) => priceCalc).filter(({ relatedTo }) => relatedTo !== 'C');
  const calc = calcs.find(({ id }) => id === order.pricecalcId) ?? usualCalc(calcs, order.supplierCode);
  return listPrice(rules.find(({ priceCalc }) => priceCalc === calc)?.algorithm, order.priceCost ?? 0);
}

/**
 * What a customer pays for a part from the shelf: a rule of his own counts, but not more than a price that was typed.
 * Nobody types the cost: what came before the shop had a rule follows the present one, and so does what an import
 * brought without a price.
 */
export function shelfPrice(
  order: Shelved,
  rules: readonly PriceCalcWithMatrix[],
  customersId: number | null | undefined,
): number | null {
  const price = sellsAt(order);
  const own = rules.find(({ priceCalc }) => priceCalc.relatedTo === 'C' && priceCalc.id === customersId);
  const usual = ruledPrice(order, rules);
  const isAtCost = !!order.priceCost && (price ?? order.priceCost) === order.priceCost;
  const isRuled = isAtCost || price === order.formerPrice || price === usual;
  if (own && order.priceCost && isRuled) return listPrice(own.algorithm, order.priceCost);
  return isAtCost ? usual : price;
}
