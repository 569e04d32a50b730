import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { PartsService } from '#core/clients/parts.service';
import { PlatformService } from '#core/device/platform.service';
import { PermissionService } from '#core/permission/permission.service';
import { injectRead } from '#core/read';
import type { InventorySearchData } from '#core/storage/records';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import type { InventoryItem } from '#model/inventory';
import { AppSection, PermissionAction } from '#model/worker';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import type { Column, FilterOption } from '#shared/list/column';
import { ListSlotDirective } from '#shared/list/list-slot.directive';
import { partHelp } from '../../search/part-help';
import { StockFigureComponent } from '../stock-figure.component';
import { categoryIn } from './categories';
import { MarkedPipe } from './marked.pipe';
import { injectPartColumns, injectPartList } from './part-list';
import { PartListComponent } from './part-list.component';

type Filter = InventorySearchData['data'];

const emptyFilter: Filter = { partNumber: '', manufacturer: '', description: '', category: 0, qtyStatus: 'any' };

/** What the shop has on its shelves, or has run out of. */
@Component({
  selector: 'kvx-inventory-list',
  imports: [
    IconButtonComponent,
    IconComponent,
    LabelEditComponent,
    ListSlotDirective,
    MarkedPipe,
    PartListComponent,
    StockFigureComponent,
  ],
  templateUrl: './inventory-list.component.html',
  styles: `
    .banner {
      margin-bottom: 12px;

      button {
        margin-left: auto;
      }
    }
  `,
})
export class InventoryListComponent {
  private readonly parts = inject(PartsService);
  private readonly storage = inject(LocalStorageService);
  private readonly permissions = inject(PermissionService);
  private readonly router = inject(Router);

  private readonly isDevice = inject(PlatformService).isDevice();
  protected readonly videoHelpButtons = partHelp;
  protected readonly addressOf = ({ id }: InventoryItem) => ['/main/inventory', id];
  protected readonly phoneRow = `
    "description description qty open"
    "number maker cost open"
    "category category category open" / auto 1fr auto auto`;

  protected readonly list = injectPartList<Filter, InventoryItem>({
    name: 'inventory',
    pageSize: 24,
    id: ({ id }) => id,
    load: async (filter, page) => (await this.parts.getClearInventories(filter, page)) ?? [],
    empty: emptyFilter,
    stored: () => this.stored(),
    keep: (data) => this.storage.setInventorySearchData({ data, extra: null }),
  });
  /** Said until somebody who can do it has read it. */
  protected readonly toCount = injectRead({
    params: () => true,
    load: () => this.parts.mustBeCounted(),
    initial: false,
  });
  protected readonly mayCount = this.permissions.has(AppSection.ORDER_AND_INVENTORY, PermissionAction.UPDATE);
  private readonly task = injectTask();
  private readonly part = injectPartColumns<Filter, InventoryItem>();
  private readonly categories = injectRead<FilterOption[], true>({
    params: () => true,
    load: async () =>
      (await this.parts.getCategories())
        .map(({ id, nameShort }) => ({ value: id, label: nameShort }))
        .sort((one, other) => (one.label < other.label ? -1 : Number(one.label > other.label))),
    initial: [],
  });

  protected readonly columns: Column<InventoryItem, Filter>[] = [
    { name: 'description', label: 'LBL.AUTOPART.DESCR', opens: true, filter: { name: 'description' } },
    this.part.number,
    { ...this.part.maker, width: '13%' },
    {
      name: 'category',
      label: 'LBL.AUTOPART.CATEGORY',
      width: '16%',
      cell: ({ categoryName }) => categoryIn(categoryName),
      filter: {
        name: 'category',
        options: () => [{ value: 0, isAll: true, label: 'LBL.AUTOPART.ALL' }, ...this.categories.value()],
      },
    },
    {
      name: 'qty',
      label: 'LBL.AUTOPART.QUANTITY',
      width: '11%',
      least: 96,
      look: 'num side',
      filter: {
        name: 'qtyStatus',
        options: () => [
          { value: 'any', isAll: true, label: 'LBL.AUTOPART.ANY' },
          { value: 'instock', label: 'LBL.AUTOPART.IN_STOCK' },
          { value: 'deficit', label: 'LBL.AUTOPART.DEFICIT' },
        ],
      },
    },
    { name: 'cost', label: 'LBL.AUTOPART.PRICE_COST', width: '7%', least: 64, look: 'num side' },
    { name: 'open', width: '4%', least: 34 },
  ];

  /** Whether it runs short was asked for one visit alone. */
  private stored(): Filter | null {
    const stored = this.storage.getInventorySearchData();
    return stored && { ...stored.data, qtyStatus: stored.extra?.qtyStatus ?? 'any' };
  }

  protected async forgetToCount(): Promise<void> {
    await this.task.run(() => this.parts.forgetToCount());
    this.toCount.reload();
  }

  protected newInvntory(): void {
    if (!this.permissions.canCreate(AppSection.ORDER_AND_INVENTORY)) return;
    void this.router.navigate(['/main/inventory']);
  }

  protected exportInventory(): void {
    this.parts.exportInventory(this.list.filter(), this.isDevice);
  }
}
