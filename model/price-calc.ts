/** The shop's default, a customer group's, a vendor's. */
export type PriceCalcScope = 'D' | 'C' | 'S';

/** A way to get from the cost of a part to its price. */
export interface PriceCalc {
  id: number;
  shopId: number | string;
  relatedTo: PriceCalcScope;
  nameShort: string;
  /** The vendor, '' for the other scopes. */
  supplierId: string;
}

/**
 * The customer's own goes before the one made for the supplier, and that before the shop's. An account with NAPA has its
 * id behind the name: "NAPA-12".
 */
export function usualCalc(
  calcs: readonly PriceCalc[],
  supplierCode: string | null | undefined,
  customersId?: number | null,
): PriceCalc | undefined {
  const names = [supplierCode, supplierCode?.split('-')[0]];
  const choices = calcs.filter(({ relatedTo }) => relatedTo !== 'C').sort((one, other) => one.id - other.id);
  return (
    calcs.find(({ id, relatedTo }) => relatedTo === 'C' && id === customersId) ??
    choices.find(({ supplierId }) => supplierId && names.includes(supplierId)) ??
    choices.find(({ relatedTo }) => relatedTo === 'D') ??
    choices[0]
  );
}

/** None, down to the whole amount, and that plus 0.50, 0.99 or 1.00. */
export const priceRoundings = ['none', '0.00', '0.50', '0.99', '1.00'] as const;
export type PriceRounding = (typeof priceRoundings)[number];

/** The markup of one range of costs. */
export interface PriceCalcMatrix {
  id: number;
  pricecalcId: number;
  /** Both bounds belong to the range. */
  priceFrom: number;
  /** -1 for no upper bound. */
  priceTo: number;
  /** Spelled so in every stored record. */
  mackupPercentage: number;
  round: PriceRounding;
}

export interface PriceCalcWithMatrix {
  priceCalc: PriceCalc;
  algorithm: PriceCalcMatrix[];
}

/** Hourly labor rates of a customer group. */
export interface ShopRate {
  id: number;
  shopId: number;
  customerGroup: string;
  rateStandard: number | null;
  rateDiagnostic: number | null;
  rateOvertime: number | null;
}
