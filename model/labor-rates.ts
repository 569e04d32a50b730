import type { ShopRate } from './price-calc.ts';

export type LaborRates = Pick<ShopRate, 'rateStandard' | 'rateDiagnostic' | 'rateOvertime'>;

/** What an hour costs a group of customers: where it has no rate of its own, the shop's. */
export const ratesOf = (group: LaborRates | null | undefined, shop: LaborRates): LaborRates => ({
  rateStandard: group?.rateStandard ?? shop.rateStandard,
  rateDiagnostic: group?.rateDiagnostic ?? shop.rateDiagnostic,
  rateOvertime: group?.rateOvertime ?? shop.rateOvertime,
});
