import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, computed, DestroyRef, inject, signal } from '@angular/core';
import { ActivatedRoute, Router, RouterLink } from '@angular/router';
import { PartsService } from '#core/clients/parts.service';
import { Moment } from '#core/moment';
import { PermissionService } from '#core/permission/permission.service';
import type { Draft } from '#core/saving';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { AppSection } from '#model/worker';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { WayHere } from '#shared/leaving/back-to.directive';
import { injectUnsaved } from '#shared/leaving/unsaved';
import { MessageModalService } from '#shared/message/message-modal.service';
import { ScreenComponent } from '#shared/screen/screen.component';
import { known, partAddress } from '../../pages/part-address';
import { partHelp } from '../../search/part-help';
import { InventoryStore } from './inventory-store';
import { ItemExtras } from './item-extras';
import type { ItemForm } from './item-form';
import { ItemMovementsComponent } from './item-movements.component';
import { ItemPartComponent } from './item-part.component';
import { ItemStockComponent } from './item-stock.component';
import { StockCorrections } from './stock-corrections';

/** One part of the shop's stock, or a new one. */
@Component({
  selector: 'kvx-inventory',
  imports: [
    CdkMenu,
    CdkMenuItem,
    CdkMenuTrigger,
    EmptyComponent,
    IconComponent,
    ItemMovementsComponent,
    ItemPartComponent,
    ItemStockComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    RouterLink,
    ScreenComponent,
    TranslatePipe,
  ],
  providers: [Moment, InventoryStore, ItemExtras, StockCorrections],
  templateUrl: './inventory.component.html',
  styleUrls: ['../../fields/record.scss', './inventory.component.scss'],
})
export class InventoryComponent {
  protected readonly store = inject(InventoryStore);
  private readonly parts = inject(PartsService);
  private readonly permissions = inject(PermissionService);
  private readonly messages = inject(MessageModalService);
  private readonly router = inject(Router);
  private readonly way = inject(WayHere);
  private readonly task = injectTask();
  private readonly screen = inject(DestroyRef);
  private readonly search = injectTask((error) => this.messages.errorApi('Error', error));

  private readonly id = Number(inject(ActivatedRoute).snapshot.paramMap.get('id')) || null;
  protected readonly videoHelpButtons = partHelp;
  protected readonly places = [
    { path: '/main/reports/import', icon: 'upload_file', label: 'LBL.AUTOPART.IMPORT' },
    { path: '/main/configs/parts-price-algorithm', icon: 'sell', label: 'LBL.AUTOPART.PRICING' },
    { path: '/main/configs/shop-suppliers', icon: 'local_shipping', label: 'LBL.AUTOPART.SUPPLIERS' },
  ] as const;
  protected readonly state = signal<'loading' | 'loaded' | 'failed' | 'gone'>('loading');
  protected readonly isWorking = computed(() => this.task.loading() || this.search.loading() || this.store.loading());
  protected readonly isChanged = this.store.record.form.isChanged;
  protected readonly subtitle = computed(() => {
    const { partNumber, manufacturer, description } = this.store.stored() ?? {};
    return [known(partNumber), known(manufacturer), description];
  });

  private readonly unsaved = injectUnsaved<Draft<ItemForm> | undefined>('inventory item', {
    isChanged: this.isChanged,
    // A new one is made by its buttons alone.
    save: () => (this.store.stored() ? this.store.save() : this.task.ended()),
    isStuck: () => this.store.record.isStuck(),
    draft: () => this.store.record.draft(),
    resume: (draft) => draft && this.store.record.resume(draft),
  });

  constructor() {
    void this.start();
  }

  protected async start(): Promise<void> {
    this.state.set('loading');
    const isThere = await this.task.run(() => this.store.load(this.id));
    this.state.set(isThere ? 'loaded' : isThere === undefined ? 'failed' : 'gone');
    if (!isThere) return;
    this.unsaved.resume();
    if (!this.id) setTimeout(() => this.store.fields.partNumber().focusBoundControl());
  }

  // A new item

  protected newInventory(): void {
    if (!this.permissions.canUpdate(AppSection.ORDER_AND_INVENTORY)) return;
    void this.router.navigate(['/main/inventory']);
  }

  protected async addInventory(): Promise<void> {
    const item = await this.store.save();
    if (item) await this.open(item.id!);
  }

  /** A search that fails decides nothing: the part may be there. */
  protected async findOrAddInventory(): Promise<void> {
    const { partNumber, manufacturer } = this.store.form();
    if (!partNumber || !manufacturer) return this.addInventory();
    const filter = { partNumber, manufacturer, description: '', category: 0, qtyStatus: 'any', exactMatch: true };
    const found = await this.search.run(async () => ({
      item: (await this.parts.getClearInventories(filter, { page: 0, pageSize: 1 }))?.[0],
    }));
    if (!found) return;
    if (!found.item) return this.addInventory();
    // What was typed is about an item that there is already.
    this.store.record.form.load(this.store.form());
    await this.open(found.item.id!);
  }

  /** The way back leads to no empty form. */
  private open(id: number): Promise<boolean> {
    return this.router.navigate(['/main/inventory', id], { replaceUrl: true });
  }

  // A stored item

  protected async deleteInventory(): Promise<void> {
    if (!this.permissions.canDelete(AppSection.ORDER_AND_INVENTORY)) return;
    const { record } = this.store;
    if (this.store.stored()!.qtyCurrent !== 0) {
      return this.messages.warning('LBL.AUTOPART.ATTENTION', 'LBL.REMOVE_INVENTORY_DIALOG.CANT_DELETE');
    }
    const isDeleted = await this.task.run(() => record.delete(({ id }) => this.parts.callInventoryDelete(id!)));
    if (!isDeleted) return;
    record.form.load(record.form.value());
    if (!this.screen.destroyed) await this.way.returnTo('/main/inventoryHistory');
  }

  protected readonly uses = computed(() => {
    const item = this.store.stored();
    const address = item && partAddress(item.partNumber, item.manufacturer);
    const sources = this.store.movements.value().map(({ transactionSource }) => transactionSource);
    return {
      orders: address && (item.qtyComing || sources.includes('ORDER')) ? ['/main/orderHistory', ...address] : null,
      repairs: address && sources.includes('REPAIR') ? ['/main/repairHistory', ...address] : null,
    };
  });
}
