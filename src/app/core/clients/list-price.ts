import type { PriceCalcMatrix } from '#model/price-calc';
import { toCents } from './money';

type PriceRange = Pick<PriceCalcMatrix, 'priceFrom' | 'priceTo' | 'mackupPercentage'> & { round: string };

/** What is added to the whole amount. */
const endings: Record<string, number> = { '0.00': 0, '0.50': 50, '0.99': 99, '1.00': 100 };

/** The price of a part by the first range that holds its cost; outside all ranges the cost itself. */
export function listPrice(matrix: readonly PriceRange[] | null | undefined, cost: number): number {
  const range = matrix?.find(({ priceFrom, priceTo }) => cost >= priceFrom && (priceTo === -1 || cost <= priceTo));
  if (!range) return cost;
  const cents = toCents(cost * (1 + range.mackupPercentage / 100));
  const ending = endings[range.round];
  return (ending === undefined ? cents : cents - (cents % 100) + ending) / 100;
}
