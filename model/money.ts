import { hasCents, type Mint } from './currencies.ts';
import type { Repair } from './repair.ts';

/** Whole cents, half a cent up. The product is taken to 13 digits first: 1.005 * 100 is 100.49999999999999. */
export function toCents(amount: number): number {
  return Math.round(Number((amount * 100).toPrecision(13)));
}

/** The amount in whole cents, as it is paid. */
export const roundCents = (amount: number): number => toCents(amount) / 100;

/** The money in which a repair is paid: its own, or else its shop's. */
export const mintOf = ({ currency }: Pick<Repair, 'currency'>, shop: Mint): Mint => ({
  ...shop,
  metricCurrency: currency || shop.metricCurrency,
});

/** What a repair's customer still owes, or has paid too much. */
export function balanceOf(repair: Pick<Repair, 'totalAmount' | 'amountPaid' | 'currency'>, shop: Mint): number {
  const balance = (toCents(repair.totalAmount) - toCents(Number(repair.amountPaid) || 0)) / 100;
  const isPayable = Math.abs(balance) >= 1 || hasCents(mintOf(repair, shop));
  return isPayable ? balance : 0;
}
