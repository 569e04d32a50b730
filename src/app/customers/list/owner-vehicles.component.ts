import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute, Router, RouterLink } from '@angular/router';
import { CarfaxService } from '#core/clients/carfax.service';
import { OwnerSearchService } from '#core/clients/owner-search.service';
import { toApiError } from '#core/http/api-error';
import { injectLeftBehind } from '#core/left-behind';
import { injectPages } from '#core/pages';
import { injectPhoneText } from '#core/phone/phone-text';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { Integration } from '#model/integration';
import { type Owner, type OwnerSortOrder, ownerSortOrders, type OwnerVehiclesFilter, realPhone } from '#model/owner';
import type { PageQuery } from '#model/page';
import type { Repair } from '#model/repair';
import { DayPipe } from '#shared/controls/day.pipe';
import { injectLeadTo } from '#shared/controls/lead-to';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { ListSlotDirective } from '#shared/list/list-slot.directive';
import { ListComponent } from '#shared/list/list.component';
import { OpeningRowDirective } from '#shared/list/opening-row.directive';
import { SortMenuComponent } from '#shared/list/sort-menu.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { customersHelp } from '#shared/screen/customers-help';
import { VehicleCameraService } from '../vehicle/vehicle-camera.service';
import { injectColumns, phoneRow } from './columns';
import { emptyFilter, readFilter, toRequest } from './owner-filter';
import { foundBy, mergeArrays, nameOf, type OwnerVehicle, toRows, withReadableDescription } from './owner-rows';

interface OwnersSearch {
  filter: OwnerVehiclesFilter;
  sort: OwnerSortOrder;
}

/** Finds customers and their vehicles, and leads to them and to their repairs. */
@Component({
  selector: 'kvx-owner-vehicles',
  imports: [
    DayPipe,
    IconComponent,
    LabelEditComponent,
    ListComponent,
    ListSlotDirective,
    OpeningRowDirective,
    RouterLink,
    ScreenComponent,
    SortMenuComponent,
    TranslatePipe,
  ],
  templateUrl: './owner-vehicles.component.html',
  styleUrl: './owner-vehicles.component.scss',
})
export class OwnerVehiclesComponent {
  private readonly ownerVehiclesService = inject(OwnerSearchService);
  private readonly carfaxService = inject(CarfaxService);
  private readonly storage = inject(LocalStorageService);
  private readonly camera = inject(VehicleCameraService);
  private readonly toast = inject(ToastService);
  private readonly router = inject(Router);
  private readonly leadTo = injectLeadTo();
  private readonly query = inject(ActivatedRoute).snapshot.queryParamMap;

  protected readonly videoHelpButtons = customersHelp;
  protected readonly sortArr = ownerSortOrders;
  protected readonly phoneRow = phoneRow;
  protected readonly nameOf = nameOf;
  protected readonly foundBy = (owner: Owner) => foundBy(owner, this.pages.shown()?.filter.ownerNameLast ?? '');
  private readonly phoneText = injectPhoneText();
  protected readonly phoneOf = ({ phone }: Owner) => this.phoneText(realPhone(phone));
  protected readonly rowId = ({ id }: OwnerVehicle) => id;
  protected readonly rowClass = ({ index }: OwnerVehicle) => (index ? 'further' : '');

  protected readonly dataFilter = signal(emptyFilter);
  protected readonly sortDirection = signal<OwnerSortOrder>(ownerSortOrders[0]);
  protected readonly columns = injectColumns(this.dataFilter);
  protected readonly pages = injectPages<OwnersSearch, Owner>({
    name: 'owners',
    load: (search, page) => this.load(search, page),
    id: ({ id }) => id,
    lengthOf: (page) => toRows(page).length,
    merge: mergeArrays,
    restore: () => Promise.all((this.leftUnfolded ?? []).map((id) => this.toggleRepairs(id))),
  });
  protected readonly rows = computed(() => toRows(this.pages.rows()));

  /** The repairs of vehicles, by the vehicle's id. */
  protected readonly unfolded = signal<ReadonlyMap<number, Repair[] | 'loading'>>(new Map());
  private readonly leftUnfolded = injectLeftBehind('unfolded repairs', () => [...this.unfolded().keys()]);
  private readonly unfolding = injectTask();
  private carfaxIntegration: Integration | null = null;

  constructor() {
    void this.start();
  }

  private async start(): Promise<void> {
    const { filter, sort } = this.pages.left ?? this.storedSearch();
    this.dataFilter.set(filter);
    this.sortDirection.set(sort);
    void this.loadCarfaxIntegration();
    const isFound = await this.pages.open({ filter, sort });
    if (isFound && this.query.has('isFromRepair')) {
      this.unfoldVehicle(filter.ownerPhone, Number(this.query.get('vehicleId')));
    }
  }

  private storedSearch(): OwnersSearch {
    const filter = readFilter(this.storage.getOwnersSearchData()?.dataFilter ?? {});
    const code = this.storage.get('ownersSearchSortDirection')?.code;
    return {
      filter: this.query.has('isFromRepair') ? filter : withoutFirstName(filter),
      sort: ownerSortOrders.find((order) => order.code === code) ?? ownerSortOrders[0],
    };
  }

  private async loadCarfaxIntegration(): Promise<void> {
    try {
      this.carfaxIntegration = await this.carfaxService.getCarfaxIntegration();
    } catch (error) {
      this.toast.errorPopup(toApiError(error).message);
    }
  }

  // Searching

  protected async search(): Promise<void> {
    const [filter, from] = [this.dataFilter(), document.activeElement];
    const isFound = await this.pages.search({ filter, sort: this.sortDirection() });
    if (!isFound) return;
    this.unfolded.set(new Map());
    // Whoever types on looks for somebody else.
    if (!this.rows().length && filter === this.dataFilter()) void this.leadTo(['add-searched'], from);
  }

  private async load({ filter, sort }: OwnersSearch, page: PageQuery): Promise<Owner[]> {
    this.storage.setOwnersSearchData({ dataFilter: filter });
    const owners = await this.ownerVehiclesService.search(toRequest(filter), page.page, sort.code, page);
    this.storage.setOwnersSearchSortDirection(JSON.stringify(sort));
    return owners ?? [];
  }

  protected selectSortDirection(sort: OwnerSortOrder): void {
    this.sortDirection.set(sort);
    void this.search();
  }

  protected clearSearch(): void {
    this.dataFilter.set(emptyFilter);
  }

  protected changeFilter(filter: OwnerVehiclesFilter): void {
    this.dataFilter.set(withoutFirstName(filter));
  }

  protected async scanBarcode(): Promise<void> {
    const scanned = await this.camera.readVin();
    if (!scanned) return;
    this.dataFilter.set({ ...emptyFilter, vehicleVin: scanned.vin ?? '' });
    await this.search();
  }

  // Repairs

  protected async toggleRepairs(vehicleId: number): Promise<void> {
    if (this.unfolded().has(vehicleId)) return this.unfold(vehicleId, undefined);
    this.unfold(vehicleId, 'loading');
    const withHistory = this.carfaxIntegration?.status === 'ACTIVE';
    const found = await this.unfolding.run(
      async () => (await this.ownerVehiclesService.getVehicleRepairs(vehicleId, withHistory)) ?? [],
    );
    // Unless it was folded again meanwhile.
    if (this.unfolded().has(vehicleId)) this.unfold(vehicleId, found?.map(withReadableDescription));
  }

  private unfold(vehicleId: number, repairs: Repair[] | 'loading' | undefined): void {
    this.unfolded.update((unfolded) => {
      const changed = new Map(unfolded);
      if (repairs) changed.set(vehicleId, repairs);
      else changed.delete(vehicleId);
      return changed;
    });
  }

  private unfoldVehicle(ownerPhone: string, vehicleId: number): void {
    const owner = this.pages.rows().find(({ phone }) => phone === ownerPhone);
    if (owner?.vehicles?.some(({ id }) => id === vehicleId)) void this.toggleRepairs(vehicleId);
  }

  // Ways to other screens

  /** What was searched for comes before the customer's other cars. */
  protected readonly addressOf = ({ owner, vehicle, index }: OwnerVehicle) =>
    this.router.createUrlTree(['/main/addOwnerVehicle', owner.id, index], {
      queryParams: { vehicleSearchId: vehicle?.id },
    });

  protected openEmptyForm(): void {
    void this.router.navigate(['/main/addOwnerVehicle', 0]);
  }

  /** A new customer with what was searched for in vain. */
  protected openOwnerVehicleByVin(): void {
    const { vehicleVin, ownerPhone, vehicleLicensePlate } = this.dataFilter();
    this.storage.setUnknownVehicle({
      vehicleVin: vehicleVin || null,
      ownerPhone: ownerPhone || null,
      licensePlate: vehicleLicensePlate || null,
    });
    this.openEmptyForm();
  }

  protected openRecord(repair: Repair, { owner, vehicle }: OwnerVehicle): void {
    this.storage.setCarfaxRepair(repair);
    this.storage.setCarfaxOwner(owner);
    this.storage.setCarfaxVehicle(vehicle ?? null);
    void this.router.navigate(['/main/repair'], { queryParams: { isCarfax: true } });
  }
}

/** The repair order searches by the first name too, which has no field here: it ends with that search. */
function withoutFirstName(filter: OwnerVehiclesFilter): OwnerVehiclesFilter {
  return { ...filter, ownerNameFirst: '' };
}
