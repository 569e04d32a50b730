import { Component, inject } from '@angular/core';
import { PartsService } from '#core/clients/parts.service';
import { injectDayText } from '#core/day-text';
import { systemError } from '#core/http/api-error';
import type { RepairHistorySearchData } from '#core/storage/records';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { RepairPartUse } from '#model/inventory';
import { colorOfStatus, repairOrderStatuses } from '#model/repair-status';
import { DayPipe } from '#shared/controls/day.pipe';
import { StartsSelectedDirective } from '#shared/controls/starts-selected.directive';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import type { Column } from '#shared/list/column';
import { FilterFieldComponent } from '#shared/list/filter-field.component';
import { ListSlotDirective } from '#shared/list/list-slot.directive';
import { partsVideo } from '../stock-help';
import { injectPartColumns, injectPartList } from './part-list';
import { PartListComponent } from './part-list.component';
import { ON_DAY, periodOptions } from './period';

type Filter = RepairHistorySearchData['data'];

const emptyFilter: Filter = { partNumber: '', manufacturer: '', date: '', page: 0 };

/** The repairs that a part went into. */
@Component({
  selector: 'kvx-inrepair-list',
  imports: [
    DayPipe,
    FilterFieldComponent,
    IconButtonComponent,
    ListSlotDirective,
    PartListComponent,
    StartsSelectedDirective,
    TranslatePipe,
  ],
  templateUrl: './inrepair-list.component.html',
  styleUrl: './inrepair-list.component.scss',
})
export class InrepairListComponent {
  protected readonly colorOf = colorOfStatus;
  private readonly parts = inject(PartsService);
  private readonly storage = inject(LocalStorageService);
  private readonly dayText = injectDayText();
  private readonly write = (day: string) => this.dayText(`${day}T00:00`);

  protected readonly videoHelpButtons = partsVideo;
  protected readonly addressOf = ({ repairId }: RepairPartUse) => ['/main/repair', repairId];
  protected readonly phoneRow = `
    "description description status open"
    "number maker date open"
    "vehicle vehicle vehicle open" / auto minmax(0, 1fr) auto auto`;

  /** The server gives them all at once; a phone takes its time to show hundreds. */
  private readonly found = new WeakMap<Filter, RepairPartUse[]>();
  protected readonly list = injectPartList<Filter, RepairPartUse>({
    name: 'parts in repairs',
    pageSize: 50,
    id: ({ repairId }) => repairId,
    load: async (filter, { page, pageSize }) => {
      const found = page ? this.found.get(filter) : await this.parts.callRepairsByPartNumber(filter);
      // The client answers a failure so; what failed is no empty list.
      if (!found) throw systemError('NO_CONNECTION');
      this.found.set(filter, found);
      return found.slice(page * pageSize, (page + 1) * pageSize);
    },
    empty: emptyFilter,
    stored: () => this.storage.getRepairHistorySearchData()?.data,
    keep: (data) => this.storage.setRepairHistorySearchData({ data: { ...data, date: withDay(data.date) } }),
    // The day is chosen next.
    isHalf: ({ date }) => date === ON_DAY,
  });
  private readonly part = injectPartColumns<Filter, RepairPartUse>();

  protected readonly columns: Column<RepairPartUse, Filter>[] = [
    {
      name: 'date',
      label: 'LBL.AUTOPART.DATE',
      width: '11%',
      least: 112,
      look: 'side',
      filter: { name: 'date', options: () => periodOptions(this.list.filter().date, this.write) },
    },
    { name: 'status', label: 'LBL.AUTOPART.STATUS', width: '14%', least: 158, look: 'side' },
    {
      name: 'description',
      label: 'LBL.AUTOPART.DESCR',
      opens: true,
      cell: ({ repairDescription }) => repairDescription?.replaceAll(';', ', '),
    },
    { ...this.part.number, least: 108 },
    { ...this.part.maker, width: '12%' },
    {
      name: 'vehicle',
      label: 'LBL.AUTOPART.VEHICLE',
      width: '17%',
      cell: ({ vehicleMake, vehicleModel, vehicleTrim, vehicleYear }) =>
        [vehicleMake, vehicleModel, vehicleTrim, vehicleYear].filter(Boolean).join(' '),
    },
    { name: 'open', width: '4%', least: 34 },
  ];

  protected statusOf({ repairStatus }: RepairPartUse): string {
    return repairOrderStatuses.some((status) => status === repairStatus) ? `REPAIR.STATUS.${repairStatus}` : '';
  }

  protected readonly isOnDay = () => this.list.filter().date.startsWith(ON_DAY);

  protected change(filter: Partial<Filter>): void {
    this.list.filter.update((former) => ({ ...former, ...filter }));
    this.list.search();
  }

  /** While a year is typed it passes through days long gone. */
  protected pickDay(day: string): void {
    if (day >= '1900') this.change({ date: ON_DAY + day });
  }
}

const withDay = (date: string) => (date === ON_DAY ? '' : date);
