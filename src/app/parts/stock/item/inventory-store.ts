import type { WriteOptions } from '#core/http/request-id';
import { disabled, form as formFor } from '@angular/forms/signals';
import { computed, inject, Injectable, signal } from '@angular/core';
import { PartsService } from '#core/clients/parts.service';
import { PermissionService } from '#core/permission/permission.service';
import { injectRead } from '#core/read';
import { Saving } from '#core/saving';
import { now } from '#core/server-time';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { type InventoryItem, newItem } from '#model/inventory';
import { plateKey } from '#model/names';
import type { PartCategory } from '#model/part';
import { isComing, isReceived, isUnbought, type PartOrder } from '#model/part-order';
import type { ShopConfig } from '#model/shop-config';
import { AppSection } from '#model/worker';
import { markRefused } from '#shared/controls/mark-refused';
import { unreadable } from '#shared/controls/unreadable';
import { describe, fieldsOf, figures, formOf, type ItemForm } from './item-form';
import { nextMovement, stockIn, type TypedMovement } from './movements';

/** The item on the screen, stored or new, and how its stock has moved. */
@Injectable()
export class InventoryStore {
  private readonly parts = inject(PartsService);
  private readonly permissions = inject(PermissionService);
  private readonly storage = inject(LocalStorageService);
  private readonly task = injectTask();

  readonly loading = this.task.loading;
  readonly record = new Saving<InventoryItem, ItemForm>(
    {
      read: formOf,
      create: (form, write) =>
        this.write({ ...newItem, shopId: this.storage.getShopId(), ...this.described(form), id: null }, write),
      update: ({ id }, changes, write) => this.write({ ...fieldsOf(changes), id }, write),
      unready: (changes) => unreadable(changes, figures),
      blamed: { DUPLICATE: ['partNumber', 'manufacturer'] },
    },
    formOf(newItem),
  );
  readonly stored = this.record.stored.asReadonly();
  readonly form = this.record.form.value;
  readonly fields = formFor(this.form, (path) => {
    disabled(path.internalCode, () => !this.stored());
    disabled(path.tax, ({ valueOf }) => !valueOf(path.taxable));
    markRefused(path, this.record);
  });

  readonly categories = signal<PartCategory[]>([]);
  readonly category = computed(() => this.categories().find(({ code }) => String(code) === this.form().category));

  private readonly id = computed(() => this.stored()?.id);
  /** The figure follows from the movements: it is counted anew once where they differ. */
  private mayRecount = true;
  readonly movements = injectRead({
    params: () => this.id(),
    load: async (id) => {
      const movements = (await this.parts.getInventoryTransactions(id)) ?? [];
      if (!this.mayRecount || stockIn(movements) === this.stored()?.qtyCurrent) return movements;
      this.mayRecount = false;
      await this.parts.recalculateInventory(id).catch(() => null);
      await this.readStock(id);
      return this.parts.getInventoryTransactions(id);
    },
    initial: [],
  });
  private readAt = now();
  /** What was typed of the next one. */
  readonly typedTransaction = signal<Partial<TypedMovement>>({});
  readonly newTransaction = computed(() => ({
    ...nextMovement(this.movements.value(), this.stored()),
    ...this.typedTransaction(),
  }));

  private described(form: ItemForm): Partial<InventoryItem> {
    return fieldsOf({ ...form, description: describe(form, this.category()) });
  }

  private async write(
    item: Pick<InventoryItem, 'id'> & Partial<InventoryItem>,
    options: WriteOptions,
  ): Promise<InventoryItem | undefined> {
    if (!this.permissions.canUpdate(AppSection.ORDER_AND_INVENTORY)) return undefined;
    return this.parts.callInventorySave(item, options);
  }

  /** False when there is no such item any more, undefined when what a new one is chosen from couldn't be read. */
  async load(id: number | null): Promise<boolean | undefined> {
    const accounts = this.parts.callConfigByAppArea('AUTOPARTS_SALES_ACCOUNT');
    const [item, categories, salesAccounts] = await Promise.all([
      id && this.parts.getInventoryById(id),
      this.task.run(() => this.parts.getCategories()),
      this.task.run(() => accounts),
    ]);
    if (!id && !categories) return undefined;
    this.categories.set(categories ?? []);
    if (id && !item) return false;
    await this.record.show(item || null);
    if (!item) this.begin(salesAccounts ?? []);
    return true;
  }

  private begin(salesAccounts: ShopConfig[]): void {
    const category = String(this.categories().at(-1)?.code ?? '');
    this.record.form.load(formOf({ ...newItem, category, salesAccount: salesAccounts.at(-1)?.paramValue ?? '' }));
  }

  async save(): Promise<InventoryItem | undefined> {
    const item = await this.task.run(() => this.record.save());
    if (item) this.mayRecount = true;
    return item;
  }

  /** What others have ordered for the shelf since this page has told of it. Some may be there by now. */
  async orderedSince(): Promise<PartOrder[]> {
    const { id, partNumber, manufacturer, ...shown } = this.stored()!;
    if (!plateKey(partNumber)) return [];
    const filter = { partNumber, manufacturer, exactMatch: true };
    const [found] = await Promise.all([this.parts.callOrderList(filter, { forNapa: true }), this.readStock(id!)]);
    if (found && !Array.isArray(found)) throw found.error;
    const isMore = (field: 'qtyComing' | 'qtyCurrent') => (this.stored()![field] ?? 0) > (shown[field] ?? 0);
    const { readAt } = this;
    this.readAt = now();
    return (found ?? []).filter((order) => {
      if (isComing(order)) return isMore('qtyComing');
      const isForShelf = isUnbought(order) ? !order.customers?.length : isReceived(order) && isMore('qtyCurrent');
      return isForShelf && order.transactionDate > readAt;
    });
  }

  /** After something has come in or gone out. What is typed stays. */
  async refresh(): Promise<void> {
    const id = this.id();
    if (!id) return;
    await this.task.run(() => this.readStock(id));
    this.typedTransaction.set({});
    this.movements.reload();
  }

  private readStock(id: number): Promise<void> {
    return this.record.refresh(async () => (await this.parts.getInventoryById(id)) ?? undefined);
  }
}
