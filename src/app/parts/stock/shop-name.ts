import { inject, type Signal } from '@angular/core';
import { ShopService } from '#core/clients/shop.service';
import { injectRead } from '#core/read';

/** Stands under the titles of what belongs to nobody but the shop. */
export function injectShopName(): Signal<string> {
  const shops = inject(ShopService);
  return injectRead({
    params: () => true,
    load: async () => (await shops.getShop()).companyName,
    initial: '',
    // The list is there without it.
    tell: () => {},
  }).value;
}
