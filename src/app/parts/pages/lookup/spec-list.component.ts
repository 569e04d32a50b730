import { Component, computed, inject, signal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { PartsService } from '#core/clients/parts.service';
import { injectPages } from '#core/pages';
import type { PartSpecSearchData } from '#core/storage/records';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { PageQuery } from '#model/page';
import type { PartSpec } from '#model/part';
import type { VehicleInputModel } from '#model/vehicle';
import { PopoverDirective } from '#shared/controls/popover.directive';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import type { Column } from '#shared/list/column';
import { ListSlotDirective } from '#shared/list/list-slot.directive';
import { ListComponent } from '#shared/list/list.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { VehicleInputComponent } from '#shared/vehicle-input/vehicle-input.component';
import { partsVideo } from '../../stock/stock-help';
import { partAddress } from '../part-address';
import { manufacturerName } from './manufacturer-name';
import { emptyVehicle, type Filter, filterOf, isComplete, queryOf, recordOf, vehicleText } from './lookup-search';

const emptyFilter = filterOf(null);

/** Finds parts in the catalogue by number, maker, words and car. */
@Component({
  selector: 'kvx-spec-list',
  imports: [
    IconComponent,
    LabelEditComponent,
    ListComponent,
    ListSlotDirective,
    PopoverDirective,
    RouterLink,
    ScreenComponent,
    TranslatePipe,
    VehicleInputComponent,
  ],
  templateUrl: './spec-list.component.html',
  styleUrl: './spec-list.component.scss',
})
export class SpecListComponent {
  private readonly parts = inject(PartsService);
  private readonly storage = inject(LocalStorageService);

  protected readonly videoHelpButtons = partsVideo;
  protected readonly phoneRow = `"number maker open" "description description open" / auto 1fr auto`;
  protected readonly addressOf = ({ partNumber, manufacturer }: PartSpec) => [
    '/main/partSpec',
    ...partAddress(partNumber, manufacturer),
  ];
  protected readonly rowId = ({ partNumber, manufacturer }: PartSpec) => `${manufacturer} ${partNumber}`;

  private readonly found = injectPages<Filter, PartSpec>({
    name: 'part catalog',
    pageSize: 24,
    id: this.rowId,
    load: (filter, page) => this.load(filter, page),
  });
  private readonly stored: PartSpecSearchData | null = this.storage.getPartSpecSearchData();
  protected readonly filter = signal(this.found.left ?? filterOf(this.stored));
  /** Nothing is searched for, so nothing was found either. */
  private readonly isCleared = signal(false);
  protected readonly rows = computed(() => (this.isCleared() ? [] : this.found.rows()));
  protected readonly pages = { ...this.found, shown: computed(() => !this.isCleared() && this.found.shown()) };
  protected readonly isIdle = computed(() => !this.pages.shown() && !this.pages.searching() && !this.pages.failed());

  /** The makers offered for what was typed: a chosen one is searched by its key. */
  private readonly makers = new Map<string, string>();
  private readonly suggestMakers = async (typed: string) => {
    const found = (await this.parts.callManufacturerByName(typed)).slice(0, 7);
    for (const { id, nameFull, nameShort } of found) this.makers.set(nameFull || nameShort, id);
    return found.map(({ nameFull, nameShort }) => nameFull || nameShort);
  };
  protected readonly columns: Column<PartSpec, Filter>[] = [
    {
      name: 'number',
      label: 'LBL.AUTOPART.PART_NUMBER',
      width: '16%',
      opens: true,
      cell: ({ partNumber }) => partNumber,
      filter: { name: 'partNumber' },
    },
    {
      name: 'maker',
      label: 'LBL.AUTOPART.MANUFACTURER',
      width: '18%',
      cell: ({ manufacturer }) => manufacturerName(manufacturer),
      filter: { name: 'manufacturer', suggest: this.suggestMakers },
    },
    {
      name: 'description',
      label: 'LBL.AUTOPART.DESCR',
      cell: ({ description }) => description,
      filter: { name: 'description', minLength: 3, suggest: (typed) => this.parts.callSpecDescription(typed) },
    },
    { name: 'vehicle', label: 'LBL.AUTOPART.VEHICLE', width: '22%', cell: () => '', filter: { name: 'vehicleName' } },
    { name: 'open', width: '7%', least: 94 },
  ];

  protected readonly vehicle = signal<VehicleInputModel>(this.filter().vehicle);
  protected readonly isComplete = computed(() => isComplete(this.vehicle()));

  constructor() {
    if (this.found.left ?? this.stored) void this.found.open(this.filter());
  }

  protected search(): void {
    this.isCleared.set(false);
    void this.found.search(this.filter());
  }

  private load(filter: Filter, page: PageQuery): Promise<PartSpec[]> {
    return this.parts.getPartsForList(queryOf(filter, this.makers.get(filter.manufacturer), page));
  }

  protected clearSearch(): void {
    this.filter.set(emptyFilter);
    this.vehicle.set(emptyVehicle);
    this.isCleared.set(true);
  }

  protected submitVehicle(): void {
    this.take(this.vehicle());
    this.storage.setPartSpecSearchData(recordOf(this.filter(), this.makers.get(this.filter().manufacturer)));
    this.search();
  }

  protected clearVehicle(): void {
    this.vehicle.set(emptyVehicle);
    this.take(emptyVehicle);
    this.search();
  }

  private take(vehicle: VehicleInputModel): void {
    this.filter.update((filter) => ({ ...filter, vehicle, vehicleName: vehicleText(vehicle) }));
  }
}
