import type { Shop } from '#model/shop';
import type { Api } from '../frame/resource.ts';
import { matrixTable, priceCalcTable } from '../tables/price-calc.ts';
import { ShopConfigs } from './shop-configs.ts';

/** What a new shop's bills lack, until it is set or somebody has said that there is none. */
export function lackingIn(
  { store, secrets }: Pick<Api, 'store' | 'secrets'>,
  { id: shopId, taxLabor, taxParts }: Shop,
): NonNullable<Shop['lacks']> {
  const configs = new ShopConfigs({ store, secrets });
  const hasMarkup = store
    .open(priceCalcTable)
    .find({ shopId })
    .some(({ id }) =>
      store
        .open(matrixTable)
        .find({ pricecalcId: id })
        .some((range) => range.mackupPercentage),
    );
  return [
    ...(hasMarkup || configs.setting(shopId, 'NEW_SHOP', 'HAS_NO_MARKUP') ? [] : ['MARKUP' as const]),
    ...(taxLabor || taxParts || configs.setting(shopId, 'NEW_SHOP', 'HAS_NO_TAX') ? [] : ['TAX' as const]),
  ];
}
