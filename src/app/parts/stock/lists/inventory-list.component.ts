import { Component, inject } from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { AutopartService } from '#core/clients/autopart.service';
import { PartsService } from '#core/clients/parts.service';
import { PlatformService } from '#core/device/platform.service';
import { injectPages } from '#core/pages';
import { PermissionService } from '#core/permission/permission.service';
import { injectRead } from '#core/read';
import type { InventorySearchData } from '#core/storage/records';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { InventoryItem } from '#model/inventory';
import { AppSection } from '#model/worker';
import { MoneyDisplayPipe } from '#shared/controls/money-display.pipe';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import type { Column, FilterOption } from '#shared/list/column';
import { ListSlotDirective } from '#shared/list/list-slot.directive';
import { ListComponent } from '#shared/list/list.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { known } from '../../pages/part-address';
import { partHelp } from '../../search/part-help';
import { categoryIn, runsShort } from './categories';
import { MarkedPipe } from './marked.pipe';
import { injectPartFilter, injectShopName } from './part-filter';

type Filter = InventorySearchData['data'];

const emptyFilter: Filter = { partNumber: '', manufacturer: '', description: '', category: 0, qtyStatus: 'any' };

/** What the shop has on its shelves, or has run out of. */
@Component({
  selector: 'kvx-inventory-list',
  imports: [
    IconComponent,
    LabelEditComponent,
    ListComponent,
    ListSlotDirective,
    MarkedPipe,
    MoneyDisplayPipe,
    RouterLink,
    ScreenComponent,
    TranslatePipe,
  ],
  templateUrl: './inventory-list.component.html',
  styleUrl: './list.scss',
})
export class InventoryListComponent {
  private readonly parts = inject(PartsService);
  private readonly storage = inject(LocalStorageService);
  private readonly permissions = inject(PermissionService);
  private readonly router = inject(Router);

  protected readonly videoHelpButtons = partHelp;
  protected readonly shopName = injectShopName();
  protected readonly isDevice = inject(PlatformService).isDevice();
  protected readonly currency = this.storage.getCurrency() ?? '$';
  protected readonly runsShort = runsShort;
  protected readonly rowId = ({ id }: InventoryItem) => id;
  protected readonly phoneRow = `
    "description description qty open"
    "number maker cost open"
    "category category category open" / auto 1fr auto auto`;

  protected readonly pages = injectPages<Filter, InventoryItem>({
    name: 'inventory',
    pageSize: 24,
    id: this.rowId,
    load: async (filter, page) => (await this.parts.getClearInventories(filter, page)) ?? [],
  });
  protected readonly filter = injectPartFilter<Filter>({
    empty: emptyFilter,
    left: () => this.pages.left ?? this.stored(),
    keep: (data) => this.storage.setInventorySearchData({ data, extra: null }),
  });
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
    {
      name: 'number',
      label: 'LBL.AUTOPART.PART_NUMBER',
      width: '12%',
      cell: ({ partNumber }) => known(partNumber),
      filter: { name: 'partNumber' },
    },
    {
      name: 'maker',
      label: 'LBL.AUTOPART.MANUFACTURER',
      width: '13%',
      cell: ({ manufacturer }) => known(manufacturer),
      filter: { name: 'manufacturer', suggest: inject(AutopartService).getManufacturers },
    },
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

  constructor() {
    void this.pages.open(this.filter());
  }

  /** Whether it runs short was asked for one visit alone. */
  private stored(): Filter | null {
    const stored = this.storage.getInventorySearchData();
    return stored && { ...stored.data, qtyStatus: stored.extra?.qtyStatus ?? 'any' };
  }

  protected clearSearch(): void {
    this.filter.set(emptyFilter);
    void this.pages.search(emptyFilter);
  }

  protected openItem({ id }: InventoryItem): void {
    void this.router.navigate(['/main/inventory', id]);
  }

  protected newInvntory(): void {
    if (!this.permissions.canCreate(AppSection.ORDER_AND_INVENTORY)) return;
    void this.router.navigate(['/main/inventory'], { skipLocationChange: true });
  }

  protected exportInventory(): void {
    this.parts.exportInventory(this.filter(), this.isDevice);
  }
}
