import type { Shop } from '#model/shop';
import type { ShopConfig } from '#model/shop-config';

/** How the shop's money and distances are shown. */
export function shopDefaults({ metric, metricCurrency }: Pick<Shop, 'metric' | 'metricCurrency'>) {
  return {
    currency: !metricCurrency || metricCurrency === 'USD' ? '$' : metricCurrency,
    distanceUnit: metric === 'USA' ? 'mi' : 'km',
  };
}

/** File name of the shop's own front picture; the last such setting counts. */
export function homePicture(configs: ShopConfig[] | null): string {
  return configs?.findLast(({ paramName }) => paramName === 'IMAGE.1')?.paramValue ?? '';
}
