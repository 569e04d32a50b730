/*
 * Price calculations and shop rates belong to a shop and have bin entries under the configuration
 * section, while a matrix hangs on its calculation through `pricecalcId`.
 */
import type { PriceCalc, PriceCalcMatrix, ShopRate } from '#model/price-calc';
import { AppSection } from '#model/worker';
import type { OfShop } from '../frame/resource.ts';
import { table } from '../frame/store.ts';

export const priceCalcTable = table<OfShop<PriceCalc>>('price_calc', ['shopId'], {
  kept: true,
  bin: { kind: 'priceCalc', fields: ['nameShort'], section: AppSection.CONFIGURATIONS },
});
/**
 * Has to come after `priceCalcTable`: `parent` reads that constant while the module loads.
 */
export const matrixTable = table<PriceCalcMatrix>('price_calc_matrix', ['pricecalcId'], {
  parent: ['pricecalcId', priceCalcTable],
});
export const shopRateTable = table<OfShop<ShopRate>>('shop_rate', ['shopId'], {
  kept: true,
  bin: { kind: 'shopRate', fields: ['customerGroup', 'rateStandard'], section: AppSection.CONFIGURATIONS },
});
