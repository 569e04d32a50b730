import { BreakpointObserver } from '@angular/cdk/layout';
import { NgTemplateOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, inject, input, type OnInit, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { WorkflowListService } from '#core/clients/workflow-list.service';
import { injectPages } from '#core/pages';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslateService } from '#core/translate/translate.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { emptyRepairFilter, type ProcessRepair, type RepairListFilter } from '#model/shop';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { ShowMoreComponent } from '#shared/controls/show-more.component';
import { StartsHereDirective } from '#shared/controls/starts-here.directive';
import { injectUnreadNews } from '#shared/chat/unread-news';
import { DialogService } from '#shared/dialog/dialog.service';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import type { FilterOption } from '#shared/list/column';
import { FilterCommandsComponent } from '#shared/list/filter-commands.component';
import { FilterFieldComponent } from '#shared/list/filter-field.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { changedSince } from '../changes';
import { carText, restoreFilter, toRequest } from '../filter';
import { injectFilterFields, injectShopWorkers } from '../filter-fields';
import { workflowHelp } from '../help';
import { EndInSightDirective } from './end-in-sight.directive';
import { namingStatuses } from './steps';
import { WorkflowLineComponent } from './workflow-line.component';

/** As many as the screen holds, by pixels. Where lines are folded, ten are more than that. */
const linesInSight = () => (innerWidth > 1260 ? Math.max(10, Math.ceil((innerHeight - 170) / 47)) : 10);

/** Every repair in the shop, and where it stands. */
@Component({
  selector: 'kvx-workflow-list',
  imports: [
    EmptyComponent,
    EndInSightDirective,
    FilterCommandsComponent,
    FilterFieldComponent,
    IconButtonComponent,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    NgTemplateOutlet,
    ScreenComponent,
    ShowMoreComponent,
    StartsHereDirective,
    TranslatePipe,
    WorkflowLineComponent,
  ],
  templateUrl: './workflow-list.component.html',
  styleUrl: './workflow-list.component.scss',
})
export class WorkflowListComponent implements OnInit {
  /** Within the vehicles in the shop, whose filter it shares. */
  readonly withoutHeader = input(false, { transform: booleanAttribute });
  readonly withoutFooter = input(false, { transform: booleanAttribute });

  private readonly workflowListService = inject(WorkflowListService);
  private readonly storage = inject(LocalStorageService);
  private readonly dialogs = inject(DialogService);
  private readonly translate = inject(TranslateService);
  private readonly router = inject(Router);

  protected readonly workflowHelp = workflowHelp;
  protected readonly shopWorkers = injectShopWorkers();
  protected readonly fields = injectFilterFields(this.shopWorkers);
  protected readonly statuses = namingStatuses;
  protected readonly dataFilter = signal(emptyRepairFilter());
  protected readonly hideFilters = signal(false);
  private readonly width = toSignal(inject(BreakpointObserver).observe('(max-width: 700px)'));
  private readonly isOpenOnPhone = signal(false);
  protected readonly showsFilters = computed(() =>
    this.width()?.matches ? this.isOpenOnPhone() : !this.hideFilters(),
  );
  protected readonly pages = injectPages<RepairListFilter, ProcessRepair>({
    name: 'workflow',
    load: (filter, { page, pageSize, after }) =>
      this.workflowListService.getVehicleRepairWorkflow(
        toRequest(filter, this.storage.getWorker()?.id),
        page,
        pageSize,
        after,
      ),
    pageSize: linesInSight(),
    id: ({ repairId }) => repairId,
  });
  /** What was changed on the board since its rows were found; they keep their places until the next search. */
  private readonly changes = signal<ReadonlyMap<number, Partial<ProcessRepair>>>(new Map());
  protected readonly activeRaces = computed(() =>
    this.pages.rows().map((race) => {
      const changes = this.changes().get(race.repairId);
      return changes ? { ...race, ...changes } : race;
    }),
  );

  private stuckAt: number | undefined;

  constructor() {
    injectUnreadNews((repairId, unreadChatsCount) => this.change(repairId, { unreadChatsCount }));
  }

  ngOnInit(): void {
    const stored = this.storage.get(this.storageKey());
    const { dataFilter, hideFilters } = restoreFilter(stored);
    this.dataFilter.set(dataFilter);
    this.hideFilters.set(hideFilters);
    if (!stored) this.store();
    void this.pages.open(this.pages.left ?? dataFilter);
  }

  private readonly storageKey = computed(() => (this.withoutHeader() ? 'repairsSearchData' : 'workflowSearchData'));

  private store(): void {
    this.storage.save(this.storageKey(), { dataFilter: this.dataFilter(), hideFilters: this.hideFilters() });
  }

  protected async searchByFilters(): Promise<void> {
    this.store();
    this.isOpenOnPhone.set(false);
    const known = this.changes();
    if (await this.pages.search(this.dataFilter())) this.changes.update((all) => changedSince(known, all));
  }

  /** Scrolling leads on by itself, until a page doesn't come. */
  protected async scrollOn(): Promise<void> {
    const { length } = this.pages.rows();
    if (this.stuckAt === length) return;
    await this.pages.more();
    this.stuckAt = this.pages.rows().length === length ? length : undefined;
  }

  /** The lists beside the board have more fields than it has, and share their filter with it. Its own may be folded. */
  protected readonly hiddenConditions = computed(() => {
    const filter = this.dataFilter();
    const chosen = ({ name, options }: { name: keyof RepairListFilter; options: () => FilterOption[] }) => {
      const option = options().find(({ value, isAll }) => value === filter[name] && !isAll);
      return option && this.translate.translateRef(option.label);
    };
    const { vehicleModelYear, vehicleModelMake, vehicleModelName, invoice } = filter;
    const own = [
      chosen(this.fields.worker),
      filter.vehicleLicensePlate,
      filter.repairStatus !== '!F' && chosen(this.fields.status),
      filter.ownerNameLast,
      filter.ownerPhone,
    ];
    const others = [
      chosen(this.fields.started),
      carText(vehicleModelYear, vehicleModelMake, vehicleModelName),
      invoice,
    ];
    return [...(this.showsFilters() ? [] : own), ...others].filter(Boolean).join(', ');
  });

  protected dropHiddenConditions(): void {
    if (!this.showsFilters()) return this.clearFilter();
    const { ownerNameLast, ownerPhone, vehicleLicensePlate, repairWorker, repairStatus } = this.dataFilter();
    const own = { ownerNameLast, ownerPhone, vehicleLicensePlate, repairWorker, repairStatus };
    this.dataFilter.set({ ...emptyRepairFilter(), ...own });
    void this.searchByFilters();
  }

  protected clearFilter(): void {
    this.dataFilter.set(emptyRepairFilter());
    void this.searchByFilters();
  }

  /** On a phone they only open for a search. */
  protected filterBtn(): void {
    if (this.width()?.matches) return this.isOpenOnPhone.update((isOpen) => !isOpen);
    this.hideFilters.update((isHidden) => !isHidden);
    this.store();
  }

  protected change(repairId: number, changes: Partial<ProcessRepair>): void {
    this.changes.update((all) => new Map(all).set(repairId, { ...all.get(repairId), ...changes }));
  }

  protected openLegend(): void {
    void this.dialogs.open(() => import('./workflow-legend.component').then((m) => m.WorkflowLegendComponent));
  }

  protected ownerVehicles(): void {
    this.leaveFor('/main/ownerVehicles');
  }

  protected configsWorkflow(): void {
    this.leaveFor('/main/configs/workflow');
  }

  /** The way back leads to the board again. */
  private leaveFor(screen: string): void {
    this.storage.saveString('workflow', 'true');
    void this.router.navigate([screen]);
  }
}
