import { Component, inject } from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { AutopartService } from '#core/clients/autopart.service';
import { PartsService } from '#core/clients/parts.service';
import { PlatformService } from '#core/device/platform.service';
import { injectPages } from '#core/pages';
import type { OrderSearchData } from '#core/storage/records';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { PageQuery } from '#model/page';
import type { OrderFilter, PartOrder } from '#model/part-order';
import { DayPipe } from '#shared/controls/day.pipe';
import { MoneyDisplayPipe } from '#shared/controls/money-display.pipe';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import type { Column } from '#shared/list/column';
import { ListSlotDirective } from '#shared/list/list-slot.directive';
import { ListComponent } from '#shared/list/list.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { known } from '../../pages/part-address';
import { partsVideo } from '../stock-help';
import { orderLook } from './order-look';
import { injectPartFilter, injectShopName } from './part-filter';

type Filter = OrderSearchData['data'];

const STATUS = 'LBL.AUTOPART.ORDER_STATUS.';
const emptyFilter: Filter = { partNumber: '', trackingNumber: '', manufacturer: '', supplier: '', status: 'any' };

/** The parts that were ordered, or are suggested to be. */
@Component({
  selector: 'kvx-order-list',
  imports: [
    DayPipe,
    IconComponent,
    LabelEditComponent,
    ListComponent,
    ListSlotDirective,
    MoneyDisplayPipe,
    RouterLink,
    ScreenComponent,
    TranslatePipe,
  ],
  templateUrl: './order-list.component.html',
  styleUrl: './list.scss',
})
export class OrderListComponent {
  private readonly parts = inject(PartsService);
  private readonly autopart = inject(AutopartService);
  private readonly storage = inject(LocalStorageService);
  private readonly router = inject(Router);
  private readonly task = injectTask();

  protected readonly videoHelpButtons = partsVideo;
  protected readonly shopName = injectShopName();
  protected readonly isDevice = inject(PlatformService).isDevice();
  protected readonly currency = this.storage.getCurrency() ?? '$';
  protected readonly lookOf = orderLook;
  protected readonly rowId = ({ id }: PartOrder) => id;
  protected readonly phoneRow = `
    "number maker status open"
    "supplier supplier cost open"
    "date tracking qty open" / auto 1fr auto auto`;

  protected readonly pages = injectPages<Filter, PartOrder>({
    name: 'parts orders',
    pageSize: 24,
    id: this.rowId,
    load: (filter, page) => this.load(filter, page),
  });
  protected readonly filter = injectPartFilter<Filter>({
    empty: emptyFilter,
    left: () => this.pages.left ?? this.storage.getOrderSearchData()?.data,
    keep: (data) => this.storage.setOrderSearchData({ data }),
  });
  /** The order screen asks so for one visit. */
  private forNapa = this.storage.getOrderNapaData() === true;

  protected readonly columns: Column<PartOrder, Filter>[] = [
    { name: 'date', label: 'LBL.AUTOPART.DATE', width: '8.5%', least: 96 },
    {
      name: 'number',
      label: 'LBL.AUTOPART.PART_NUMBER',
      width: '12%',
      least: 104,
      opens: true,
      cell: ({ partNumber }) => known(partNumber),
      filter: { name: 'partNumber' },
    },
    {
      name: 'tracking',
      label: 'LBL.AUTOPART.TACKING',
      width: '12%',
      cell: ({ trackingNumber }) => trackingNumber,
      filter: { name: 'trackingNumber' },
    },
    {
      name: 'maker',
      label: 'LBL.AUTOPART.MANUFACTURER',
      width: '14%',
      cell: ({ manufacturer }) => known(manufacturer),
      filter: { name: 'manufacturer', suggest: this.autopart.getManufacturers },
    },
    {
      name: 'supplier',
      label: 'LBL.AUTOPART.SUPPLIER',
      cell: ({ supplier }) => supplier,
      filter: { name: 'supplier', suggest: this.autopart.getSuppliers },
    },
    {
      name: 'status',
      label: 'LBL.AUTOPART.STATUS',
      width: '11%',
      least: 104,
      look: 'side',
      filter: {
        name: 'status',
        options: () => [
          { value: 'any', isAll: true, label: `${STATUS}ANY` },
          ...['suggested', 'paid', 'shipped', 'received'].map((value) => ({
            value,
            label: STATUS + value.toUpperCase(),
          })),
          // A line of its own keeps it apart.
          { value: 'canceled', label: `${STATUS}CANCELED`, group: '-' },
        ],
      },
    },
    { name: 'cost', label: 'LBL.AUTOPART.PRICE_COST', width: '7%', least: 64, look: 'num side' },
    { name: 'qty', label: 'LBL.ESTIMATE.QTY', width: '5%', look: 'num side' },
    { name: 'open', width: '4%', least: 34 },
  ];

  constructor() {
    void this.pages.open(this.filter());
  }

  private async load(filter: Filter, page: PageQuery): Promise<PartOrder[]> {
    const found = await this.parts.callOrderList(filter as OrderFilter, { ...page, forNapa: this.forNapa });
    this.storage.setOrderNapaData(null);
    if (found && 'error' in found) throw found.error;
    return found ?? [];
  }

  protected clearSearch(): void {
    this.filter.set(emptyFilter);
    this.forNapa = false;
    void this.pages.search(emptyFilter);
  }

  protected goToOrder({ id }: PartOrder): void {
    void this.router.navigate(['/main/order', id]);
  }

  protected newOrder(): void {
    // Not for the line that somebody last looked for a part for.
    this.storage.removePartParams();
    void this.router.navigate(['/main/order']);
  }

  protected async exportOrder(): Promise<void> {
    const text = await this.task.run(() => this.parts.exportOrder(this.filter() as OrderFilter));
    if (text === undefined) return;
    const link = document.createElement('a');
    link.href = URL.createObjectURL(new Blob([text], { type: 'text/csv;charset=utf-8' }));
    link.download = 'Order.csv';
    link.click();
    setTimeout(() => URL.revokeObjectURL(link.href), 10_000);
  }
}
