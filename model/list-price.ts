import type { PriceCalcMatrix } from './price-calc.ts';
import { roundCents, toCents } from './money.ts';

type PriceRange = Pick<PriceCalcMatrix, 'priceFrom' | 'priceTo' | 'mackupPercentage'> & { round: string };

/** What is added to the whole amount. */
const endings: Record<string, number> = { '0.00': 0, '0.50': 50, '0.99': 99, '1.00': 100 };

/** The price of a part by the first range that holds its cost; outside all ranges the cost itself. */
export function listPrice(matrix: readonly PriceRange[] | null | undefined, cost: number): number {
  // Ranges end at whole cents: a cost of 100.004 belongs to the one that ends at 100.00.
  const whole = roundCents(cost);
  const range = matrix?.find(({ priceFrom, priceTo }) => whole >= priceFrom && (priceTo === -1 || whole <= priceTo));
  if (!range) return cost;
  const cents = toCents(cost * (1 + range.mackupPercentage / 100));
  const ending = endings[range.round];
  return (ending === undefined ? cents : cents - (cents % 100) + ending) / 100;
}
