import type { ShopRate } from './price-calc.ts';
import type { RepairItem } from './repair.ts';

export type LaborRates = Pick<ShopRate, 'rateStandard' | 'rateDiagnostic' | 'rateOvertime'>;

/** What an hour costs a group of customers: where it has no rate of its own, the shop's. */
export const ratesOf = (group: LaborRates | null | undefined, shop: LaborRates): LaborRates => ({
  rateStandard: group?.rateStandard ?? shop.rateStandard,
  rateDiagnostic: group?.rateDiagnostic ?? shop.rateDiagnostic,
  rateOvertime: group?.rateOvertime ?? shop.rateOvertime,
});

const ratesOfType: Partial<Record<RepairItem['type'], (keyof LaborRates)[]>> = {
  L: ['rateStandard', 'rateOvertime'],
  LD: ['rateDiagnostic', 'rateOvertime'],
};

/** What an hour of a new line costs. */
export const hourAt = (type: RepairItem['type'], rates: LaborRates, isWeekend = false): number =>
  rates[ratesOfType[type]![Number(isWeekend)]] ?? 0;

/** Whether a line's price is one of these, none where there are none: so a new line gets it by itself. */
export const isRateOf = ({ type, workPrice }: Pick<RepairItem, 'type' | 'workPrice'>, rates: LaborRates): boolean =>
  !!ratesOfType[type]?.some((name) => (rates[name] ?? 0) === (workPrice ?? 0));

/** What an hour of a line costs by other rates; a price that somebody has typed stays. */
export function rateInstead(
  { type, workPrice }: Pick<RepairItem, 'type' | 'workPrice'>,
  former: LaborRates,
  rates: LaborRates,
): number | null {
  const rate = ratesOfType[type]?.find((name) => workPrice && former[name] === workPrice);
  return rate ? rates[rate] : workPrice;
}
