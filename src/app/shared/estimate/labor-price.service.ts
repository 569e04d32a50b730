import { inject, Injectable } from '@angular/core';
import { OwnerService } from '#core/clients/owner.service';
import { ShopRateService } from '#core/clients/shop-rate.service';
import { ShopService } from '#core/clients/shop.service';
import { toApiError } from '#core/http/api-error';
import { ToastService } from '#core/toast/toast.service';
import { PLACEHOLDER_OWNER_ID } from '#model/owner';
import type { ShopRate } from '#model/price-calc';
import type { Shop } from '#model/shop';
import { getDefaultValue } from '../lines/rules/line-numbers';

/** What an hour of work costs. */
@Injectable({ providedIn: 'root' })
export class LaborPriceService {
  private readonly owners = inject(OwnerService);
  private readonly rates = inject(ShopRateService);
  private readonly shops = inject(ShopService);
  private readonly toast = inject(ToastService);

  /** For that customer, today. */
  async priceFor(ownerId: number | null | undefined): Promise<number> {
    return getDefaultValue('L', await this.ratesFor(ownerId));
  }

  /** Those of the customer's group, else the shop's. What an hour costs by them depends on the day. */
  async ratesFor(ownerId: number | null | undefined): Promise<ShopRate | Shop> {
    const isCustomer = ownerId && ownerId !== PLACEHOLDER_OWNER_ID;
    const shopRateId = isCustomer && (await this.owners.getConnectionCheck(ownerId)).shopRateId;
    if (!shopRateId) return this.shops.getShop();
    try {
      return await this.rates.getById(Number(shopRateId));
    } catch (failure) {
      this.toast.errorPopupApi(toApiError(failure));
      return this.shops.getShop();
    }
  }
}
