import { nextNumber } from '#model/next-number';
import type { ShopConfigs } from './shop-configs.ts';

/** The shop's own series goes on, whoever makes the order. */
export function nextOrderNumber(configs: ShopConfigs, shopId: number): string {
  const next = nextNumber(configs.get(shopId, 'LAST_ORDER_NUMBER', '')?.paramValue);
  return configs.set(shopId, 'LAST_ORDER_NUMBER', '', next).paramValue!;
}
