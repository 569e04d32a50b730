import { computed, DestroyRef, effect, inject, Injectable, Injector, linkedSignal, signal } from '@angular/core';
import { Router } from '@angular/router';
import { LaborService } from '#core/clients/labor.service';
import { MaintenanceService } from '#core/clients/maintenance.service';
import { RepairItemService } from '#core/clients/repair-item.service';
import { RepairService } from '#core/clients/repair.service';
import { ShopConfigService } from '#core/clients/shop-config.service';
import { isGone, toApiError } from '#core/http/api-error';
import { changeSeen } from '#core/http/change-seen';
import { Delivery } from '#core/http/delivery';
import type { Changes } from '#core/http/http.service';
import { injectNewDay } from '#core/new-day';
import { injectRead } from '#core/read';
import { injectLeftBehind } from '#core/left-behind';
import { pause } from '#core/pause';
import { LocalStorageService } from '#core/storage/local-storage.service';
import type { EstimateParams } from '#core/storage/records';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { TranslateService } from '#core/translate/translate.service';
import { lineAmount } from '#model/amounts';
import type { EstimatePart } from '#model/labor';
import type { LaborRates } from '#model/labor-rates';
import type { MaintenanceItem, VehicleAttributeFilter } from '#model/maintenance';
import { isAgreed, type RepairItem } from '#model/repair';
import { LaborPriceService } from '#shared/estimate/labor-price.service';
import { WayHere } from '#shared/leaving/back-to.directive';
import { injectUnsaved } from '#shared/leaving/unsaved';
import { getDefaultValue } from '#shared/lines/rules/line-numbers';
import { EstimateCar, type Sources } from './estimate-car';
import { type Catalog, categoriesOf, type Category, type EstimateOperation, inOrder, toCatalog } from './rules/catalog';
import { toRequest } from './rules/filter';
import { filled, linesOf, positionsBelow } from './rules/lines';
import { groupMaintenance } from './rules/maintenance-groups';
import { type EstimateRow, hoursOf, isPreparedBy, laborRows, maintenanceRows } from './rules/rows';
import type { ChosenCategory } from './system-list/shown-categories';

interface Found extends Catalog {
  search: string;
  /** What it can be narrowed by. */
  options: VehicleAttributeFilter;
}

/** So many panels are drawn at first, and more with each press. */
const STEP = 16;
/** Somebody who types on doesn't want to see what the half of a word finds. */
const REST = 350;
const SHORTEST = 3;
/** So many panels are read at a glance. */
const FEW = 6;
/** In milliseconds, for what is known already as it was. */
const PATIENCE = 3000;

/** Over a broken line what was read ahead has to do. */
const soon = <T>(answer: Promise<T>) => Promise.race([answer.catch(() => null), pause(PATIENCE)]);

/** An estimate in the making: what the catalog has for the car, and what of it was chosen. */
@Injectable()
export class EstimateStore {
  readonly car = inject(EstimateCar);
  private readonly labor = inject(LaborService);
  private readonly maintenance = inject(MaintenanceService);
  private readonly repairs = inject(RepairService);
  private readonly items = inject(RepairItemService);
  private readonly prices = inject(LaborPriceService);
  private readonly today = injectNewDay();
  private readonly configs = inject(ShopConfigService);
  private readonly storage = inject(LocalStorageService);
  private readonly translate = inject(TranslateService);
  private readonly toast = inject(ToastService);
  private readonly way = inject(WayHere);
  private readonly router = inject(Router);
  private readonly delivery = inject(Delivery);
  private readonly injector = inject(Injector);
  private readonly screen = inject(DestroyRef);
  private readonly opening = injectTask();
  private readonly adding = injectTask();
  private readonly sending = injectTask();

  /** The line that asks for the estimate, if it is one of the repair that the address names. */
  readonly params: Partial<EstimateParams> =
    injectLeftBehind('estimate', () => this.params) ?? this.paramsOf(this.storage.getEstimateParams());
  readonly isReadOnly = this.params.isReadOnly === true;
  readonly mayAdd = this.car.fullMode && !this.isReadOnly;
  /** An existing line is to be filled: its work is chosen with one press. */
  readonly mayTick = this.mayAdd && !this.params.repairItemId;
  /** The line has its work from the catalog: that is shown, whatever the line is called by now. */
  private readonly isLinked = !!this.params.maintenanceId || !!this.params.laborId?.includes('-');
  private readonly lineText = this.params.search?.replace(/^- /, '') ?? '';
  private readonly callingLine = injectRead<RepairItem | null, number | undefined>({
    params: () => this.params.repairItemId ?? undefined,
    load: (id) => this.items.getRepairItemById(id),
    initial: null,
    // The work comes as new lines then.
    tell: () => undefined,
  });
  private readonly isOEM = this.configs.setting('ESTIMATE', 'OEM').then(
    (value) => value === 'ON',
    () => false,
  );

  constructor() {
    // The repair would be shown without what is being added.
    injectUnsaved('estimate', { isChanged: this.sending.loading, save: this.sending.ended, isSent: () => true });
    // For a reload.
    this.storage.setEstimateParams(this.params as EstimateParams);
    this.screen.onDestroy(() => this.storage.remove('estimateParams'));
    void this.car.findCar();
    effect((onCleanup) => {
      const text = this.parentSearch().trim();
      if (text && text.length < SHORTEST) return;
      const rest = setTimeout(() => this.search.set(text), REST);
      onCleanup(() => clearTimeout(rest));
    });
  }

  private paramsOf(params: EstimateParams | null): Partial<EstimateParams> {
    const { repairId, vehicleId } = this.car;
    const isOwn = params?.vehicleId === vehicleId && [repairId, null].includes(params.repairId);
    return isOwn ? params : {};
  }

  // What there is

  /** As it stands in the search box. */
  readonly parentSearch = signal(this.isLinked ? '' : this.lineText);
  private readonly search = signal(this.parentSearch().trim());
  private readonly count = signal(0);
  readonly found = injectRead<Found | null, { sources: Sources; search: string } | undefined>({
    params: () => {
      this.count();
      this.car.isUndecided();
      const sources = this.car.sources();
      return sources && { sources, search: this.search() };
    },
    load: (request) => this.load(request.sources, request.search),
    initial: null,
  });
  readonly categories = computed(() => this.found.value()?.categories ?? []);
  readonly loading = computed(() => this.found.loading() || this.car.loading());
  readonly isAdding = this.adding.loading;
  private isFirstLoad = true;
  /** Whatever one looks for. */
  readonly hasNothing = signal(false);

  private async load(sources: Sources, search: string): Promise<Found> {
    const filter = toRequest(this.car.filter());
    const [options, items, tree] = await Promise.all([
      this.labor.getEstimateCatalogTreeFilter(sources.maintenance, search),
      this.readMaintenance(sources, search, filter),
      this.labor.getEstimateCatalogTree(sources.labor, search, filter),
    ]);
    const catalog = toCatalog(
      this.maintenanceOf(items),
      this.translate.translateRef('LBL.ESTIMATE.MAINTENANCE'),
      categoriesOf(tree),
    );
    if (this.isFirstLoad && !this.car.isUndecided())
      await this.fillUp(sources, search, items.length, tree.children.length);
    return { ...catalog, options, search };
  }

  /** Engines want different oils and filters. */
  private async readMaintenance({ maintenance: of }: Sources, search: string, filter: VehicleAttributeFilter | null) {
    if (this.car.isUndecided()) return [];
    return this.repairs.getMaintenances(of.vehicleId, search, of.refVehicleId, filter);
  }

  /** A car that has only one half gets the other one from a similar car. A search may have found none by its words. */
  private async fillUp(sources: Sources, search: string, maintenance: number, labor: number): Promise<void> {
    this.isFirstLoad = false;
    if (maintenance && labor) return;
    if (search) {
      const all = await this.countIn(sources, '');
      [maintenance, labor] = [all.maintenances, all.operations];
    }
    this.hasNothing.set(!maintenance && !labor);
    if (!maintenance === !labor) return;
    await this.car.fillUp(maintenance ? 'maintenance' : 'labor');
  }

  private async countIn(sources: Sources, search: string) {
    const [items, tree] = await Promise.all([
      this.readMaintenance(sources, search, null),
      this.labor.getEstimateCatalogTree(sources.labor, search, null),
    ]);
    const operations = tree.children.flatMap((top) => top.children.flatMap((sub) => sub.children));
    return { maintenances: items.length, operations: operations.length };
  }

  private maintenanceOf(items: MaintenanceItem[]): EstimateOperation[] {
    const title = this.translate.translateRef('LBL.ESTIMATE.MAINTENANCE');
    return groupMaintenance(items).map((group) => ({
      id: `maintenance-${group.items[0].id}`,
      path: [title],
      name: this.maintenance.dueText(group),
      intervalMileage: group.intervalMileage,
      texts: {},
      children: group.items.map((item) => ({
        name: `${item.action} ${item.item}`,
        item,
        isOptional: false,
        texts: {
          Description: item.itemDescription,
          Symptoms: item.symptoms,
          BestPractices: item.bestPractices,
        },
      })),
      maintenance: {
        headerTitle: this.maintenance.getTitleOfOperationGroup(group),
        popupInfo: this.maintenance.textOfFrequency(group.frequency),
      },
    }));
  }

  searchTree(text = this.parentSearch()): void {
    this.parentSearch.set(text);
    this.search.set(text.trim());
  }

  /** Only where the text alone finds many: the hints would hide what it has found. */
  async getKeywords(text: string): Promise<string[]> {
    const [keywords, count] = await Promise.all([this.repairs.getEstimateKeywords(text), this.countOf(text.trim())]);
    return count > FEW ? keywords : [];
  }

  /** How many operations a text finds, once it was searched; none when something else is typed before. */
  private countOf(text: string): Promise<number> {
    return new Promise((resolve) => {
      const waiting = effect(
        () => {
          const found = this.found.value();
          const isLeft = this.parentSearch().trim() !== text;
          if (!isLeft && found?.search !== text) return;
          waiting.destroy();
          resolve(isLeft ? 0 : found!.operations.length);
        },
        { injector: this.injector },
      );
    });
  }

  /** Loads again with what is ticked. */
  reload(): void {
    this.count.update((count) => count + 1);
  }

  chooseVehicle(): Promise<void> {
    const search = this.search();
    return this.car.choose(search, (own) => this.countIn({ maintenance: own, labor: own }, search));
  }

  // What is shown

  /** Nothing chosen shows all. */
  readonly selectedCategory = linkedSignal<Found | null, ChosenCategory>({
    source: this.found.value,
    computation: (found) => (found?.search ? {} : (found?.categories[0] ?? {})),
  });
  readonly operations = computed(() => {
    const { id } = this.selectedCategory();
    const category = this.categories().find((other) => other.id === id);
    return inOrder(category?.children ?? this.found.value()?.operations ?? []);
  });
  readonly limitOperations = linkedSignal({ source: this.selectedCategory, computation: () => STEP });

  selectCategory(category: Category | null): void {
    this.selectedCategory.set(category ?? {});
  }

  showMore(): void {
    this.limitOperations.update((limit) => limit + STEP);
  }

  // The open panel

  /** What is open stays so while somebody goes on typing the search; times of another car don't. */
  private readonly shown = linkedSignal<Found | null, object>({
    source: this.found.value,
    computation: (found, former) => (former && former.source?.search !== found?.search ? former.value : {}),
  });
  readonly openId = linkedSignal<object, string | null>({ source: this.shown, computation: () => null });
  private readonly rows = linkedSignal<object, ReadonlyMap<string, EstimateRow[]>>({
    source: this.shown,
    computation: () => new Map(),
  });
  readonly isOpening = this.opening.loading;

  /** Undefined until they were read. */
  rowsOf(operation: EstimateOperation): EstimateRow[] | undefined {
    return operation.maintenance ? maintenanceRows(operation) : this.rows().get(operation.id);
  }

  async toggle(operation: EstimateOperation): Promise<void> {
    const isOpen = this.openId() === operation.id;
    this.openId.set(isOpen ? null : operation.id);
    if (isOpen) return;
    const shown = this.shown();
    if (!operation.maintenance) await this.readRows(operation);
    await this.whenFound();
    if (shown === this.shown() || this.openId()) return;
    // Another car's work was on its way: the same of it is opened instead.
    const same = this.found.value()?.operations.find(({ id }) => id === operation.id);
    if (same) await this.toggle(same);
  }

  private whenFound(): Promise<void> {
    return new Promise((resolve) => {
      const waiting = effect(
        () => {
          if (this.found.loading()) return;
          waiting.destroy();
          resolve();
        },
        { injector: this.injector },
      );
    });
  }

  async readRows(operation: EstimateOperation): Promise<void> {
    const shown = this.shown();
    const source = this.car.sources()!.labor;
    const filter = toRequest(this.car.filter());
    const rows = await this.opening.run(async () => {
      const isOEM = await this.isOEM;
      const refVehicleId = (this.car.fullMode && source.refVehicleId) || null;
      const read = operation.children.map(async (child) => {
        const [times, parts] = await Promise.all([
          this.labor.getEstimateLaborByCatalogNew(child.keys!, source, filter),
          // The time is worth having without them.
          this.labor.getEstimatePartsByCatalogNew(child.keys!, source, filter).catch((failure: unknown) => {
            this.toast.errorPopupApi(toApiError(failure));
            return [] as EstimatePart[];
          }),
        ]);
        return laborRows(operation, child, times, parts, { isOEM, refVehicleId });
      });
      return (await Promise.all(read)).flat();
    });
    if (rows && shown === this.shown()) this.rows.update((all) => new Map(all).set(operation.id, rows));
  }

  /** The work that the calling line has already. */
  readonly lineRow = signal<EstimateRow | undefined>(undefined);

  async openById(): Promise<void> {
    const { laborId, maintenanceId } = this.params;
    if (!this.isLinked) return;
    const isWanted = (operation: EstimateOperation) =>
      operation.children.some(({ item, keys, isOptional }) =>
        maintenanceId ? String(item?.id) === maintenanceId : !isOptional && !!laborId && keys?.join('-') === laborId,
      );
    const operation = this.found.value()?.operations.find(isWanted);
    if (!operation) {
      this.searchTree(this.lineText);
      return;
    }
    const category = this.categories().findLast(({ children }) => children.includes(operation));
    this.selectCategory(category!);
    await this.toggle(operation);
    const isIts = (row: EstimateRow) => row.laborId === laborId || String(row.maintenanceId) === maintenanceId;
    this.lineRow.set(this.rowsOf(operation)?.find(isIts));
  }

  // What it makes of the calling line

  private readonly line = computed(() => (this.mayAdd ? this.callingLine.value() : null));
  /** What its customer has agreed to. */
  readonly agreed = computed(() => {
    const line = this.line();
    return line && isAgreed(line) ? line : null;
  });

  private readonly isPrepared = computed(() =>
    isPreparedBy(this.car.repair.value()?.items ?? [], this.params.repairItemId),
  );

  /** As the order gets it. */
  asAdded(row: EstimateRow): EstimateRow {
    return { ...row, hours: hoursOf(row, this.selectedOperations(), this.isPrepared()) };
  }

  /** Undefined where the sum stays as it is, or nobody knows the price yet. */
  newAmount(row: EstimateRow): { from: number; to: number } | undefined {
    const [line, rates] = [this.line(), this.rates.value()];
    if (!line || !rates) return undefined;
    const from = lineAmount(line);
    const to = lineAmount({ ...line, ...filled(line, this.asAdded(row), getDefaultValue('L', rates, this.today())) });
    return from === to ? undefined : { from, to };
  }

  // What was chosen

  /** In the order of choosing. Times of another car are of no use any more. */
  readonly selectedOperations = linkedSignal<unknown, EstimateRow[]>({
    source: this.car.shown,
    computation: () => [],
  });
  private readonly selectedIds = computed(() => new Set(this.selectedOperations().map(({ id }) => id)));
  private readonly markedIds = computed(() => new Set(this.selectedOperations().map(({ operation }) => operation.id)));

  isSelected(row: EstimateRow): boolean {
    return this.selectedIds().has(row.id);
  }

  /** Something of it was chosen. */
  isMarked(operation: EstimateOperation): boolean {
    return this.markedIds().has(operation.id);
  }

  select(...rows: EstimateRow[]): void {
    const added = rows.filter((row) => !this.isSelected(row));
    this.selectedOperations.update((selected) => [...selected, ...added]);
  }

  remove(row: EstimateRow): void {
    this.selectedOperations.update((selected) => selected.filter(({ id }) => id !== row.id));
  }

  removeAll(operation: EstimateOperation): void {
    this.selectedOperations.update((selected) => selected.filter((row) => row.operation.id !== operation.id));
  }

  /** Read ahead: the line may be gone when something is added, and lines alone wait for it. */
  private readonly rates = injectRead<LaborRates | null, { ownerId?: number } | undefined>({
    params: () => {
      const repair = this.mayAdd && this.car.repair.value();
      return repair ? { ownerId: repair.owner?.id } : undefined;
    },
    load: ({ ownerId }) => this.prices.ratesFor(ownerId),
    initial: null,
    // It is read again when it is needed.
    tell: () => undefined,
  });

  /** Goes back to the repair once it has the lines. Until it is there they can't be added again. */
  async addOperationsToRepair(): Promise<void> {
    if (this.isAdding()) return;
    const repairId = this.car.repairId!;
    await this.adding.run(async () => {
      const isAdded = await this.sending.run(() => this.addLines(repairId));
      // Whoever didn't wait for it goes somewhere else.
      if (!isAdded || this.screen.destroyed || this.router.currentNavigation()) return;
      await this.way.returnTo(`/main/repair/${repairId}?checkStatus=true`);
    });
    // After a refusal another press begins anew: nothing can be unticked there.
    if (!this.mayTick) this.selectedOperations.set([]);
  }

  private async addLines(repairId: number): Promise<boolean> {
    const [rates, calling] = await Promise.all([this.ratesNow(), this.lineNow()]);
    const price = getDefaultValue('L', rates, this.today());
    const rows = this.selectedOperations().map((row) => this.asAdded(row));
    const about = { repairId, price, concernId: this.params.concernId };
    let { added, changed } = linesOf(rows, { ...about, calling });
    let isThere: Promise<boolean> | undefined;
    if (calling && changed) {
      // What else somebody has written there meanwhile stands.
      isThere = this.isThere(changed, { ...calling, ...this.callingLine.value(), status: calling.status });
      // In a dead spot the others wait beside it: a tablet may close the page before there is an answer.
      const mayGoOn = await Promise.race([isThere, this.delivery.whenHeldUp()]);
      if (!mayGoOn) ({ added, changed } = linesOf(rows, about));
    }
    const lines = added.length ? await this.items.addRepairItems(added) : [];
    if (changed) {
      const [labor] = linesOf(rows.slice(0, 1), about).added;
      const { id } = (await isThere) ? changed : await this.items.addRepairItem(labor);
      if (lines.length) await this.putBelow(id, lines);
    }
    this.selectedOperations.set([]);
    return true;
  }

  /** Its customer may have approved it meanwhile. */
  private async lineNow(): Promise<RepairItem | null> {
    const { repairItemId } = this.params;
    if (!repairItemId) return null;
    return (await soon(this.items.getRepairItemById(repairItemId))) ?? this.callingLine.value();
  }

  /** Changes the line, unless somebody has deleted it meanwhile. */
  private async isThere(line: Changes<RepairItem>, seen: RepairItem): Promise<boolean> {
    try {
      await changeSeen(seen, line, (changes, write) => this.items.updateRepairItem(changes, write));
    } catch (failure) {
      const error = toApiError(failure);
      if (isGone(error)) return false;
      if (!error.theirs) throw failure;
      // Theirs stands, which is told. The other lines are added all the same.
      this.toast.errorPopupApi(error);
    }
    return true;
  }

  /** The customer may be in another group by now. */
  private async ratesNow(): Promise<LaborRates> {
    return (await soon(this.readRates())) ?? this.rates.value() ?? this.readRates();
  }

  private async readRates(): Promise<LaborRates> {
    const repair = this.car.repair.value() ?? (await this.repairs.getRepairByIdWithOwnerAndVehicle(this.car.repairId!));
    return this.prices.ratesFor(repair.owner?.id);
  }

  /** New lines stand at the end of a repair, but parts belong to their labor. */
  private async putBelow(id: number, added: readonly RepairItem[]): Promise<void> {
    try {
      const { items = [] } = await this.repairs.getRepairByID(this.car.repairId!);
      const positions = positionsBelow(id, added, items);
      if (positions.length) await this.repairs.rearrangeLineNo(positions, {});
    } catch (failure) {
      // They are there, if only at the end.
      this.toast.errorPopupApi(toApiError(failure));
    }
  }
}
