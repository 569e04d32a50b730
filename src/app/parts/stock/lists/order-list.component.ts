import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { AutopartService } from '#core/clients/autopart.service';
import { PartsService } from '#core/clients/parts.service';
import type { OrderSearchData } from '#core/storage/records';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { PageQuery } from '#model/page';
import { chosenStatuses, isCanceled, type OrderFilter, orderStatuses, type PartOrder } from '#model/part-order';
import { DayPipe } from '#shared/controls/day.pipe';
import type { Column } from '#shared/list/column';
import { ListSlotDirective } from '#shared/list/list-slot.directive';
import { partsVideo } from '../stock-help';
import { orderLooks } from './order-look';
import { injectPartColumns, injectPartList } from './part-list';
import { PartListComponent } from './part-list.component';

type Filter = OrderSearchData['data'] & {
  /** The order screen asks so for one visit. */
  forNapa?: boolean;
};

const STATUS = 'LBL.AUTOPART.ORDER_STATUS.';
const emptyFilter: Filter = { partNumber: '', trackingNumber: '', manufacturer: '', supplier: '', status: 'any' };

/** The parts that were ordered, or are suggested to be. */
@Component({
  selector: 'kvx-order-list',
  imports: [DayPipe, ListSlotDirective, PartListComponent, TranslatePipe],
  templateUrl: './order-list.component.html',
})
export class OrderListComponent {
  private readonly parts = inject(PartsService);
  private readonly autopart = inject(AutopartService);
  private readonly storage = inject(LocalStorageService);
  private readonly router = inject(Router);
  private readonly task = injectTask();

  protected readonly videoHelpButtons = partsVideo;
  protected readonly looks = orderLooks;
  protected readonly isGroup = isGroup;
  protected readonly addressOf = ({ id }: PartOrder) => ['/main/order', id];
  protected readonly phoneRow = `
    "number maker status open"
    "supplier supplier cost open"
    "date tracking qty open" / auto 1fr auto auto`;

  protected readonly list = injectPartList<Filter, PartOrder>({
    name: 'parts orders',
    pageSize: 24,
    id: ({ id }) => id,
    load: (filter, page) => this.load(filter, page),
    empty: emptyFilter,
    stored: () => {
      const stored = this.storage.getOrderSearchData()?.data;
      return stored && { ...stored, status: stored.status ?? 'any', forNapa: this.storage.getOrderNapaData() === true };
    },
    // A group is looked at once: later all orders are there again.
    keep: (filter) => {
      this.storage.setOrderSearchData(isGroup(filter) ? null : { data: searched(filter) });
      this.storage.setOrderNapaData(null);
    },
  });
  private readonly part = injectPartColumns<Filter, PartOrder>();
  protected readonly columns: Column<PartOrder, Filter>[] = [
    { name: 'date', label: 'LBL.AUTOPART.DATE', width: '9%', least: 116 },
    { ...this.part.number, opens: true },
    {
      name: 'tracking',
      label: 'LBL.AUTOPART.TACKING',
      width: '12%',
      cell: ({ trackingNumber }) => trackingNumber,
      filter: { name: 'trackingNumber' },
    },
    { ...this.part.maker, width: '14%' },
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
          ...chosenStatuses.map((value) => ({
            value,
            label: STATUS + value.toUpperCase(),
          })),
          // A line of its own keeps it apart.
          ...orderStatuses
            .filter((status) => isCanceled({ status }) && !chosenStatuses.includes(status))
            .map((value) => ({ value, label: STATUS + value.toUpperCase(), group: '-' })),
        ],
      },
    },
    { name: 'cost', label: 'LBL.AUTOPART.PRICE_COST', width: '7%', least: 64, look: 'num side' },
    { name: 'qty', label: 'LBL.ESTIMATE.QTY', width: '5%', look: 'num side' },
    { name: 'open', width: '4%', least: 34 },
  ];

  private async load(filter: Filter, page: PageQuery): Promise<PartOrder[]> {
    const found = await this.parts.callOrderList(searched(filter), { ...page, forNapa: !!filter.forNapa });
    if (found && 'error' in found) throw found.error;
    return found ?? [];
  }

  protected newOrder(): void {
    // Not for the line that somebody last looked for a part for.
    this.storage.removePartParams();
    void this.router.navigate(['/main/order']);
  }

  protected async exportOrder(): Promise<void> {
    const text = await this.task.run(() => this.parts.exportOrder(searched(this.list.filter())));
    if (text === undefined) return;
    const link = document.createElement('a');
    link.href = URL.createObjectURL(new Blob(['\ufeff', text], { type: 'text/csv;charset=utf-8' }));
    link.download = 'Order.csv';
    link.click();
    setTimeout(() => URL.revokeObjectURL(link.href), 10_000);
  }
}

const isGroup = ({ transactionGroup, forNapa }: Filter) => !!transactionGroup || !!forNapa;

function searched({ forNapa: _, ...filter }: Filter): OrderFilter {
  return filter as OrderFilter;
}
