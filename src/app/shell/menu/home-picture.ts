import type { ShopConfig } from '#model/shop-config';

/** File name of the shop's own front picture; the last such setting counts. */
export function homePicture(configs: ShopConfig[] | null): string {
  return configs?.findLast(({ paramName }) => paramName === 'IMAGE.1')?.paramValue ?? '';
}
