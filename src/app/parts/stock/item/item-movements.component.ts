import { Component, computed, inject, signal } from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { gestureBegan } from '#core/gesture';
import { Moment } from '#core/moment';
import { PermissionService } from '#core/permission/permission.service';
import { asMarkup } from '#core/plain-text';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import { Unsaved } from '#core/unsaved';
import type { InventoryTransaction } from '#model/inventory';
import { AppSection } from '#model/worker';
import { DayPipe } from '#shared/controls/day.pipe';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { MoneyDisplayPipe } from '#shared/controls/money-display.pipe';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { ConfirmService } from '#shared/message/confirm.service';
import { FigureFieldDirective } from '../../fields/figure-field.directive';
import { InventoryStore } from './inventory-store';
import { lastOrder, numbersOf, type TypedMovement } from './movements';
import { StockCorrections } from './stock-corrections';

/** An order, or a correction: what came without one, or left without a repair. */
type InventoryCreateType = 'NORMAL' | 'INCOME' | 'OUTGO';

const captions: Record<InventoryCreateType, string> = {
  INCOME: 'LBL.AUTOPART.INCOME_WITHOUT_ORDER',
  NORMAL: 'LBL.AUTOPART.NEW_ORDER',
  OUTGO: 'LBL.AUTOPART.OUTGO_WITHOUT_REPAIR',
};

const nextFields = [
  { name: 'qty', look: 'qty', label: 'LBL.AUTOPART.QUANTITY' },
  { name: 'priceCost', look: 'cost', label: 'LBL.AUTOPART.PRICE_COST' },
  { name: 'priceList', look: 'price', label: 'LBL.AUTOPART.SUGGESTED_PRICE' },
] as const;

/** Where a movement comes from. Corrections have no screen. */
const screens: Partial<Record<InventoryTransaction['transactionSource'], string>> = {
  REPAIR: 'repair',
  ORDER: 'order',
};

/** What has come in and gone out, and the next one. */
@Component({
  selector: 'kvx-item-movements',
  imports: [
    DayPipe,
    EmptyComponent,
    FigureFieldDirective,
    IconButtonComponent,
    IconComponent,
    LoadingSpinnerComponent,
    MoneyDisplayPipe,
    RouterLink,
    TranslatePipe,
  ],
  templateUrl: './item-movements.component.html',
  styleUrl: './item-movements.component.scss',
  host: { class: 'card flush' },
})
export class ItemMovementsComponent {
  protected readonly store = inject(InventoryStore);
  protected readonly corrections = inject(StockCorrections);
  private readonly permissions = inject(PermissionService);
  private readonly storage = inject(LocalStorageService);
  protected readonly currency = this.storage.getCurrency() ?? '$';
  private readonly router = inject(Router);
  private readonly translate = inject(TranslateService);
  private readonly confirmation = inject(ConfirmService);
  private readonly moment = inject(Moment);
  private readonly unsaved = inject(Unsaved);
  protected readonly opening = injectTask();

  protected readonly movements = this.store.movements;
  protected readonly showAllTransactions = signal(false);
  protected readonly shownTransactions = computed(() =>
    this.movements.value().filter(({ transactionType }) => this.showAllTransactions() || transactionType !== 'OUTCOME'),
  );
  protected readonly screens = screens;
  protected readonly nextFields = nextFields;
  protected readonly types = Object.entries(captions) as [InventoryCreateType, string][];
  protected readonly selectTypeOrder = signal<InventoryCreateType>('NORMAL');

  protected changeViewOfTransaction(): void {
    this.showAllTransactions.update((isAll) => !isAll);
  }

  protected type(name: keyof TypedMovement, text: string): void {
    this.store.typedTransaction.update((movement) => ({ ...movement, [name]: text }));
  }

  protected createNewOrder(): void {
    if (!this.permissions.canCreate(AppSection.ORDER_AND_INVENTORY)) return;
    const type = this.selectTypeOrder();
    if (type === 'NORMAL') void this.opening.run(() => this.order());
    else void this.corrections.book(type === 'INCOME' ? 'INCOME' : 'OUTCOME');
  }

  /** A colleague may have ordered it since the page was opened. */
  private async isMissingStill(): Promise<boolean> {
    const begun = gestureBegan();
    const orders = await this.store.orderedSince();
    if (!orders.length) return true;
    const text = (key: string) => this.translate.translateRef(key);
    const list = orders.map(({ poNumber, qty, status }) => {
      const state = text(`LBL.AUTOPART.ORDER_STATUS.${status.toUpperCase()}`);
      return `<li>${poNumber ? `#${asMarkup(poNumber)}: ` : ''}<b>${qty}</b>, ${state}</li>`;
    });
    const question = `${text('LBL.AUTOPART.ORDERED_MEANWHILE')}<ul>${list.join('')}</ul>`;
    return (
      (await this.moment.pauseSince(begun)) && !!(await this.confirmation.confirm('LBL.AUTOPART.NEW_ORDER', question))
    );
  }

  private async order(): Promise<void> {
    // By then the item may go by another number.
    if (!(await this.unsaved.mayLeave()) || !(await this.isMissingStill())) return;
    const { partNumber, manufacturer, qtyUnit } = this.store.stored()!;
    const last = lastOrder(this.movements.value());
    const typed = numbersOf(this.store.typedTransaction());
    this.storage.setSelectInventoryPart({
      // Ordered again as it was the last time, but for what was typed here.
      ...(last ? typed : numbersOf(this.store.newTransaction())),
      priceList: typed.priceList,
      qtyUom: qtyUnit,
      partNumber,
      manufacturerName: manufacturer,
      manufacturerId: null,
      reorderId: last?.sourceId ?? null,
    });
    await this.router.navigate(['/main/order']);
  }
}
