import { Component, computed, inject, input, type OnInit, output, signal } from '@angular/core';
import { injectPages } from '#core/pages';
import { PermissionService } from '#core/permission/permission.service';
import { injectPhoneText } from '#core/phone/phone-text';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { colorOfStatus } from '#model/repair-status';
import { realPhone } from '#model/owner';
import { emptyRepairFilter, isStuck, type ProcessRepair, type RepairListFilter } from '#model/shop';
import { AppSection } from '#model/worker';
import { injectUnreadNews } from '#shared/chat/unread-news';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { ListSlotDirective } from '#shared/list/list-slot.directive';
import { ListComponent } from '#shared/list/list.component';
import { changedSince } from '../changes';
import { restoreFilter } from '../filter';
import { injectShopWorkers } from '../filter-fields';
import { injectColumns, nameOf, phoneRow } from './columns';
import { NewQuoteComponent } from './new-quote.component';
import { isOfAllOpen, OpenOrders } from './open-orders';
import { VehicleFilterComponent } from './vehicle-filter.component';

/** So few quotes leave room for an invitation to write another one. */
const FEW = 10;

/** The shop's quotes, or its repair orders. */
@Component({
  selector: 'kvx-quotes-repair',
  imports: [
    IconComponent,
    LabelEditComponent,
    ListComponent,
    ListSlotDirective,
    NewQuoteComponent,
    TranslatePipe,
    VehicleFilterComponent,
  ],
  templateUrl: './quotes-repair.component.html',
  styleUrl: './quotes-repair.component.scss',
})
export class QuotesRepairComponent implements OnInit {
  protected readonly colorOf = colorOfStatus;
  readonly isQuotes = input(false);
  readonly openQuoteForm = input(false);
  readonly onOpenQuotaForm = output();
  readonly onOwnerVehicles = output();
  readonly onCancelQuoteForm = output();

  private readonly orders = inject(OpenOrders);
  private readonly permissions = inject(PermissionService);
  private readonly storage = inject(LocalStorageService);

  protected readonly columns = injectColumns(injectShopWorkers(), this.isQuotes);
  protected readonly phoneRow = phoneRow;
  protected readonly nameOf = nameOf;
  private readonly phoneText = injectPhoneText();
  protected readonly phoneOf = ({ phone }: ProcessRepair) => this.phoneText(realPhone(phone));
  protected readonly rowId = ({ repairId }: ProcessRepair) => repairId;
  protected readonly addressOf = ({ repairId }: ProcessRepair) => ['/main/repair', repairId];

  protected readonly dataFilter = signal(emptyRepairFilter());
  protected readonly hideFilters = signal(false);
  protected readonly pages = injectPages<RepairListFilter, ProcessRepair>({
    name: 'repairs',
    load: (filter, query) => this.orders.page(filter, query),
    id: this.rowId,
  });
  protected readonly asksForQuotes = computed(
    () => this.dataFilter().repairStatus === 'Q' && this.pages.rows().length < FEW && !this.openQuoteForm(),
  );

  /** Who looks for an order by its number or car may mean one of last year. */
  protected readonly leavesOutFinished = computed(
    () => !isOfAllOpen(this.dataFilter()) && this.dataFilter().repairStatus === '!F',
  );

  /** Of those that have got messages since the list was read. */
  protected readonly unread = signal<ReadonlyMap<number, number>>(new Map());

  constructor() {
    injectUnreadNews((repairId, count) => this.unread.update((counts) => new Map([...counts, [repairId, count]])));
  }

  ngOnInit(): void {
    this.getRepairsSearchData();
    if (!this.storage.get('repairsSearchData')) this.setRepairsSearchData();
    void this.pages.open(this.pages.left ?? this.dataFilter());
  }

  private getRepairsSearchData(): void {
    const { dataFilter, hideFilters } = restoreFilter(this.storage.get('repairsSearchData'), this.isQuotes());
    this.dataFilter.set(dataFilter);
    this.hideFilters.set(hideFilters);
  }

  private setRepairsSearchData(): void {
    this.storage.save('repairsSearchData', { dataFilter: this.dataFilter(), hideFilters: this.hideFilters() });
  }

  protected async searchByFilters(): Promise<void> {
    this.setRepairsSearchData();
    const known = this.unread();
    if (await this.pages.search(this.dataFilter())) this.unread.update((counts) => changedSince(known, counts));
  }

  protected searchAll(): void {
    this.dataFilter.update((filter) => ({ ...filter, repairStatus: 'A' }));
    void this.searchByFilters();
  }

  protected clearRepairs(): void {
    this.dataFilter.set(emptyRepairFilter(this.isQuotes() ? 'Q' : '!F'));
    void this.searchByFilters();
  }

  protected fold(isHidden: boolean | undefined): void {
    this.hideFilters.set(!!isHidden);
    this.setRepairsSearchData();
  }

  /** Whatever has been open for more than a week. The fields keep their own search. */
  showStuckRepairs(): void {
    void this.pages.search({ ...emptyRepairFilter(), startedTimeFrom: 7 });
  }

  protected isStuck(repair: ProcessRepair): boolean {
    return isStuck(repair, Date.now());
  }

  protected openQuotaForm(): void {
    if (this.permissions.canCreate(AppSection.QUOTAS_AND_REPAIRS)) this.onOpenQuotaForm.emit();
  }

  protected cancelQuoteForm(): void {
    this.getRepairsSearchData();
    this.onCancelQuoteForm.emit();
  }
}
