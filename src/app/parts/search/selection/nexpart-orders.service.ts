import { inject, Injectable } from '@angular/core';
import { toApiError } from '#core/http/api-error';
import { ToastService } from '#core/toast/toast.service';
import type { NexpartBasketRequest } from '#model/part';
import type { PartOrder } from '#model/part-order';
import type { ShopSupplier } from '#model/supplier';
import { NexpartCatalog } from '#shared/parts/nexpart-catalog.service';

/** What was put into the basket of a supplier's own catalog becomes an order. */
@Injectable({ providedIn: 'root' })
export class NexpartOrders {
  private readonly catalog = inject(NexpartCatalog);
  private readonly toast = inject(ToastService);

  /** Nothing when the basket stayed empty, or didn't come over, which is told. */
  async fill(
    address: string,
    { supplierId, id }: ShopSupplier,
    purpose: Pick<NexpartBasketRequest, 'repairId' | 'orderId'>,
  ): Promise<PartOrder | undefined> {
    const basket = { ...purpose, shopSupplierCode: supplierId, shopSupplierId: id! };
    const pageTransaction = await this.catalog.visit(address, basket);
    if (pageTransaction === undefined) return undefined;
    try {
      return await this.catalog.fetch(basket, pageTransaction);
    } catch (failure) {
      const error = toApiError(failure);
      const isEmpty = error.type === 'NEXPART.ERROR' && error.code.startsWith('NO_RECORD_ORDER');
      if (!isEmpty) this.toast.errorPopupApi({ ...error, type: 'LBL.NEXPART', code: 'DATA_NOT_SYNC' });
      return undefined;
    }
  }
}
