import { inject, Injectable } from '@angular/core';
import { PartsService } from '#core/clients/parts.service';
import { RepairItemService } from '#core/clients/repair-item.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { TranslateService } from '#core/translate/translate.service';
import type { InventoryTransaction } from '#model/inventory';
import { STOCK_VEHICLE_ID } from '#model/vehicle';
import { DialogService } from '#shared/dialog/dialog.service';
import { MessageModalService } from '#shared/message/message-modal.service';
import type { Correction, CorrectionDialogComponent } from './correction-dialog.component';
import { InventoryStore } from './inventory-store';
import { selectOrdersForOutgoQty, stockIn } from './movements';

type TransactionType = InventoryTransaction['transactionType'];

/** Books what comes into the stock without an order, and what leaves it without a repair. */
@Injectable()
export class StockCorrections {
  private readonly store = inject(InventoryStore);
  private readonly parts = inject(PartsService);
  private readonly items = inject(RepairItemService);
  private readonly storage = inject(LocalStorageService);
  private readonly translate = inject(TranslateService);
  private readonly dialogs = inject(DialogService);
  private readonly messages = inject(MessageModalService);
  private readonly task = injectTask((error) => this.messages.errorApi('Error', error));

  /** One that is booked already. */
  async show({ transactionType, transactionDate, qty, poNumber, priceCost, priceList }: InventoryTransaction) {
    const numbers = { qty: String(qty), priceCost: String(priceCost ?? 0), priceList: String(priceList ?? 0) };
    await this.open(
      { type: transactionType, isBooked: true },
      { transactionDate, poNumber: poNumber ?? '', ...numbers },
    );
  }

  async book(type: TransactionType): Promise<void> {
    const label = type === 'INCOME' ? 'LBL.AUTOPART.INIT_INVENTORY' : 'LBL.AUTOPART.OUTGO';
    const most = type === 'OUTCOME' ? stockIn(this.store.movements.value()) : Infinity;
    const typed = { ...this.store.newTransaction(), poNumber: this.translate.translateRef(label) };
    const correction = await this.open({ type, most }, { ...typed, transactionDate: Date.now() });
    if (!correction) return;
    await this.task.run(() => (type === 'INCOME' ? this.takeIn(correction) : this.takeOut(correction)));
    // Also after a refusal: somebody else may have taken some.
    await this.store.refresh();
  }

  private open(inputs: Record<string, unknown>, start: object): Promise<Correction | undefined> {
    return this.dialogs.open<CorrectionDialogComponent, Correction>(
      () => import('./correction-dialog.component').then((module) => module.CorrectionDialogComponent),
      { size: 'modal-sm', inputs: { ...inputs, start } },
    );
  }

  private takeIn(correction: Correction): Promise<unknown> {
    const { partNumber, manufacturer, description } = this.store.stored()!;
    return this.parts.callOrderSave({
      id: 0,
      shopId: this.storage.getShopId(),
      ...correction,
      ...{ partNumber, manufacturer, description },
      ...{ supplierCode: null, supplier: null, isOem: 'true', isNew: 'true' },
      ...{ priceCore: 0, priceShipping: 0, priceTax: 0, qtyPackage: 0, qtyUom: 'ea' },
      ...{ trackingNumber: '', status: 'noord_income', warrantySupplier: null, warrantyManufacturer: null },
    });
  }

  /** It is kept as a repair without a car, whose lines name the purchases that they empty. */
  private async takeOut({ qty, poNumber }: Correction): Promise<void> {
    const { partNumber, manufacturer } = this.store.stored()!;
    const orders = selectOrdersForOutgoQty(qty, this.store.movements.value());
    const { id: repairId } = await this.parts.createRepairOutgo({
      vehicleId: STOCK_VEHICLE_ID,
      shopId: this.storage.getShopId(),
      description: 'No repair outgo',
    });
    await this.items.addRepairItems(
      orders.map((order) => ({
        ...{ repairId, lineNo: 0, workDescription: poNumber, workHours: 0, workPrice: 0, status: 'AP', type: 'P' },
        ...{ inspectionId: null, orderId: order.id, partNumber, manufacturer, qty: order.qty },
      })),
    );
  }
}
