import { inject, Injectable } from '@angular/core';
import { PartsService } from '#core/clients/parts.service';
import { RepairItemService } from '#core/clients/repair-item.service';
import { newRequestId } from '#core/http/request-id';
import { PermissionService } from '#core/permission/permission.service';
import { now } from '#core/server-time';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { TranslateService } from '#core/translate/translate.service';
import type { InventoryTransaction } from '#model/inventory';
import { STOCK_VEHICLE_ID } from '#model/vehicle';
import { AppSection, PermissionAction } from '#model/worker';
import { DialogService } from '#shared/dialog/dialog.service';
import { MessageModalService } from '#shared/message/message-modal.service';
import type { Correction, CorrectionDialogComponent } from './correction-dialog.component';
import { InventoryStore } from './inventory-store';
import { selectOrdersForOutgoQty, stockIn } from './movements';

/** What leaves the stock, as plain data. Under the same ids of its two requests it leaves once. */
interface Outgo {
  requestIds: [repair: string, lines: string];
  lines: Parameters<RepairItemService['addRepairItems']>[0];
}

type TransactionType = InventoryTransaction['transactionType'];

/** Books what comes into the stock without an order, and what leaves it without a repair. */
@Injectable()
export class StockCorrections {
  private readonly store = inject(InventoryStore);
  private readonly parts = inject(PartsService);
  private readonly items = inject(RepairItemService);
  private readonly storage = inject(LocalStorageService);
  private readonly permissions = inject(PermissionService);
  private readonly translate = inject(TranslateService);
  private readonly dialogs = inject(DialogService);
  private readonly messages = inject(MessageModalService);
  private readonly task = injectTask((error) => this.messages.errorApi('Error', error));

  /** Where the device has what isn't through yet. */
  private readonly outgoKey = `outgo ${this.storage.getWorker()?.id} `;

  constructor() {
    const left = this.storage.keys(this.outgoKey).map((key) => this.storage.get(key) as Outgo);
    if (left.length) void this.finish(left);
  }

  /** The page was closed after the first request. */
  private async finish(left: Outgo[]): Promise<void> {
    await Promise.all(left.map((outgo) => this.task.run(() => this.bring(outgo))));
    await this.store.refresh();
  }

  /** One that is booked already. What came in can be corrected. */
  async show(movement: InventoryTransaction): Promise<void> {
    const { transactionType: type, transactionDate, poNumber, sourceId } = movement;
    const mayCorrect =
      type === 'INCOME' && this.permissions.has(AppSection.ORDER_AND_INVENTORY, PermissionAction.UPDATE);
    const order = mayCorrect ? await this.task.run(() => this.parts.callOrderById(sourceId)) : movement;
    if (!order) return;
    const { qty, priceCost, priceList } = order;
    const numbers = { qty: String(qty ?? 1), priceCost: String(priceCost ?? 0), priceList: String(priceList ?? 0) };
    const start = { transactionDate, poNumber: poNumber ?? '', ...numbers };
    const typed = await this.open({ type, isBooked: true, mayCorrect }, start);
    if (!typed || !mayCorrect) return;
    const changes = {
      ...(typed.qty !== qty && { qty: typed.qty }),
      ...(typed.priceCost !== priceCost && { priceUnit: typed.priceCost }),
      ...(typed.priceList !== priceList && { priceList: typed.priceList }),
    };
    if (!Object.keys(changes).length) return;
    await this.task.run(() => this.parts.callOrderSave({ ...changes, id: sourceId }, { seen: order }));
    await this.store.refresh();
  }

  async book(type: TransactionType): Promise<void> {
    const label = type === 'INCOME' ? 'LBL.AUTOPART.INIT_INVENTORY' : 'LBL.AUTOPART.OUTGO';
    const most = type === 'OUTCOME' ? stockIn(this.store.movements.value()) : Infinity;
    const typed = { ...this.store.newTransaction(), poNumber: this.translate.translateRef(label) };
    const correction = await this.open({ type, most }, { ...typed, transactionDate: now() });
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
    return this.parts.callOrderSave(
      {
        id: 0,
        shopId: this.storage.getShopId(),
        ...correction,
        ...{ partNumber, manufacturer, description },
        ...{ supplierCode: null, supplier: null, isOem: 'true', isNew: 'true' },
        ...{ priceCore: 0, priceShipping: 0, priceTax: 0, qtyPackage: 0, qtyUom: 'ea' },
        ...{ trackingNumber: '', status: 'noord_income', warrantySupplier: null, warrantyManufacturer: null },
      },
      {},
    );
  }

  /** It is kept as a repair without a car, whose lines name the purchases that they empty. */
  private takeOut({ qty, poNumber }: Correction): Promise<void> {
    const { partNumber, manufacturer } = this.store.stored()!;
    const lines = selectOrdersForOutgoQty(qty, this.store.movements.value()).map((order) => ({
      ...{ lineNo: 0, workDescription: poNumber, workHours: 0, workPrice: 0 },
      ...{ status: 'AP' as const, type: 'P' as const },
      ...{ inspectionId: null, orderId: order.id, partNumber, manufacturer, qty: order.qty },
    }));
    return this.bring({ requestIds: [newRequestId(), newRequestId()], lines });
  }

  private async bring(outgo: Outgo): Promise<void> {
    const [repairRequest, linesRequest] = outgo.requestIds;
    const key = this.outgoKey + repairRequest;
    this.storage.save(key, outgo);
    try {
      const repair = { vehicleId: STOCK_VEHICLE_ID, shopId: this.storage.getShopId(), description: 'No repair outgo' };
      const { id: repairId } = await this.parts.createRepairOutgo(repair, { id: repairRequest });
      const lines = outgo.lines.map((line) => ({ ...line, repairId }));
      await this.items.addRepairItems(lines, undefined, { id: linesRequest });
    } finally {
      this.storage.remove(key);
    }
  }
}
