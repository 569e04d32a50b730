import { Component, inject } from '@angular/core';
import { Router } from '@angular/router';
import { AutopartService } from '#core/clients/autopart.service';
import { PartsService } from '#core/clients/parts.service';
import { systemError } from '#core/http/api-error';
import { injectPages } from '#core/pages';
import type { RepairHistorySearchData } from '#core/storage/records';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { RepairPartUse } from '#model/inventory';
import { DayPipe } from '#shared/controls/day.pipe';
import { StartsSelectedDirective } from '#shared/controls/starts-selected.directive';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import type { Column } from '#shared/list/column';
import { FilterFieldComponent } from '#shared/list/filter-field.component';
import { ListSlotDirective } from '#shared/list/list-slot.directive';
import { ListComponent } from '#shared/list/list.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { known } from '../../pages/part-address';
import { partsVideo } from '../stock-help';
import { injectPartFilter, injectShopName } from './part-filter';
import { ON_DAY, periodOptions } from './period';

type Filter = RepairHistorySearchData['data'];

const emptyFilter: Filter = { partNumber: '', manufacturer: '', date: '', page: 0 };
const named = ['I', 'D', 'C', 'O', 'T', 'P', 'F'];

/** The repairs that a part went into. */
@Component({
  selector: 'kvx-inrepair-list',
  imports: [
    DayPipe,
    FilterFieldComponent,
    IconButtonComponent,
    ListComponent,
    ListSlotDirective,
    ScreenComponent,
    StartsSelectedDirective,
    TranslatePipe,
  ],
  templateUrl: './inrepair-list.component.html',
  styleUrls: ['./list.scss', './inrepair-list.component.scss'],
})
export class InrepairListComponent {
  private readonly parts = inject(PartsService);
  private readonly storage = inject(LocalStorageService);
  private readonly router = inject(Router);

  protected readonly videoHelpButtons = partsVideo;
  protected readonly shopName = injectShopName();
  protected readonly rowId = ({ repairId }: RepairPartUse) => repairId;
  protected readonly phoneRow = `
    "description description status open"
    "number maker date open"
    "vehicle vehicle vehicle open" / auto 1fr auto auto`;

  /** The server gives them all at once; a phone takes its time to show hundreds. */
  private readonly found = new WeakMap<Filter, RepairPartUse[]>();
  protected readonly pages = injectPages<Filter, RepairPartUse>({
    name: 'parts in repairs',
    pageSize: 50,
    id: this.rowId,
    load: async (filter, { page, pageSize }) => {
      const found = page ? this.found.get(filter) : await this.parts.callRepairsByPartNumber(filter);
      // The client answers a failure so; what failed is no empty list.
      if (!found) throw systemError('NO_CONNECTION');
      this.found.set(filter, found);
      return found.slice(page * pageSize, (page + 1) * pageSize);
    },
  });
  protected readonly filter = injectPartFilter<Filter>({
    empty: emptyFilter,
    left: () => this.pages.left ?? this.storage.getRepairHistorySearchData()?.data,
    keep: (data) => this.storage.setRepairHistorySearchData({ data: { ...data, date: withDay(data.date) } }),
  });

  protected readonly columns: Column<RepairPartUse, Filter>[] = [
    {
      name: 'date',
      label: 'LBL.AUTOPART.DATE',
      width: '11%',
      least: 112,
      look: 'side',
      filter: { name: 'date', options: () => periodOptions(this.filter().date) },
    },
    { name: 'status', label: 'LBL.AUTOPART.STATUS', width: '14%', least: 158, look: 'side' },
    {
      name: 'description',
      label: 'LBL.AUTOPART.DESCR',
      opens: true,
      cell: ({ repairDescription }) => repairDescription?.replaceAll(';', ', '),
    },
    {
      name: 'number',
      label: 'LBL.AUTOPART.PART_NUMBER',
      width: '12%',
      least: 108,
      cell: ({ partNumber }) => known(partNumber),
      filter: { name: 'partNumber' },
    },
    {
      name: 'maker',
      label: 'LBL.AUTOPART.MANUFACTURER',
      width: '12%',
      cell: ({ manufacturer }) => known(manufacturer),
      filter: { name: 'manufacturer', suggest: inject(AutopartService).getManufacturers },
    },
    {
      name: 'vehicle',
      label: 'LBL.AUTOPART.VEHICLE',
      width: '17%',
      cell: ({ vehicleMake, vehicleModel, vehicleTrim, vehicleYear }) =>
        [vehicleMake, vehicleModel, vehicleTrim, vehicleYear].filter(Boolean).join(' '),
    },
    { name: 'open', width: '4%', least: 34 },
  ];

  constructor() {
    void this.pages.open(this.filter());
  }

  protected statusOf({ repairStatus }: RepairPartUse): string {
    return named.includes(repairStatus) ? `REPAIR.STATUS.${repairStatus}` : '';
  }

  protected readonly isOnDay = () => this.filter().date.startsWith(ON_DAY);

  protected search(): void {
    // The day is chosen next.
    if (this.filter().date !== ON_DAY) void this.pages.search(this.filter());
  }

  protected change(filter: Partial<Filter>): void {
    this.filter.update((former) => ({ ...former, ...filter }));
    this.search();
  }

  /** While a year is typed it passes through days long gone. */
  protected pickDay(day: string): void {
    if (day >= '1900') this.change({ date: ON_DAY + day });
  }

  protected clearSearch(): void {
    this.filter.set(emptyFilter);
    this.search();
  }

  protected openRepair({ repairId }: RepairPartUse): void {
    void this.router.navigate(['/main/repair', repairId]);
  }
}

const withDay = (date: string) => (date === ON_DAY ? '' : date);
