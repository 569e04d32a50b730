/*
 * Loads the parts that one source has for a search, page by page, and holds them as signals for a
 * list. start() fetches accounts, price rules and categories before the first page, because
 * turning records into priced parts needs them. All parts live in one signal; a location narrows
 * it and a limit cuts it to what is shown. Loading, choosing a location and showing more each end
 * in settle(), which asks for purchases or availability of just the parts shown. Those answers are
 * written back into the same signal by part key.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { OwnerService } from '#core/clients/owner.service';
import { PartsService } from '#core/clients/parts.service';
import { PriceCalcMatrixService } from '#core/clients/price-calc-matrix.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
import type { PartParams } from '#core/storage/records';
import { injectTask } from '#core/task';
import type { PartAvailability, PartCategory } from '#model/part';
import { shelfPrice } from '#model/shelf-price';
import { injectPartSearch } from '#shared/parts/found-search';
import {
  type Account,
  locationsOf,
  partsOf,
  type PriceRules,
  rangesFor,
  type ResultPart,
  type SupplierOffer,
  withAvailability,
} from './offers';
import { PAGE_SIZE, PartPages, type PartRecords } from './part-pages';

/** There are no tabs. */
export const ALL = 'all';

/** What one source of the search has: its parts, what each costs, and where. */
@Injectable()
export class PartResults {
  private readonly client = inject(PartsService);
  private readonly owners = inject(OwnerService);
  private readonly calculations = inject(PriceCalcMatrixService);
  private readonly storage = inject(LocalStorageService);
  /**
   * Two tasks, so that replacing the list and adding to it have separate loading flags.
   */
  private readonly first = injectTask();
  private readonly next = injectTask();

  /** Without a search that was handed over, the stock can be looked through. */
  readonly params: PartParams = injectPartSearch() ?? {};
  readonly source = this.params.source ?? 'INVENTORY';
  readonly isStock = this.source === 'INVENTORY';
  readonly isLoading = this.first.loading;
  readonly isContinuing = this.next.loading;
  /** Why there is nothing to show; '' when there simply is nothing. */
  readonly failMsg = signal('');

  private readonly accounts = signal<Account[]>([]);
  /**
   * A plain field, no signal: prices are worked out when records are read, so the rules must be
   * set before the first load().
   */
  private rules: PriceRules = { calculations: [] };
  readonly categories = signal<PartCategory[]>([]);
  readonly searchByCategoryId = signal(0);

  /** Another category has pages of its own, so that no late answer gets into it. */
  private readonly pages = signal(new PartPages(this.client, this.params));
  readonly words = computed(() => this.pages().words());
  private readonly parts = signal<ResultPart[]>([]);
  /** Stock parts whose purchases have been asked for. */
  private readonly asked = new WeakSet<object>();
  /**
   * Counts parts shown, not parts fetched. It goes back to one page with a new category or
   * location.
   */
  private readonly limit = signal(PAGE_SIZE);
  /**
   * Only a wish: it may name a location that the present parts don't have. It is kept all the same
   * and takes effect once that location turns up.
   */
  private readonly chosenLocation = signal(this.params.supplierId);
  readonly locations = computed(() => locationsOf(this.parts(), this.accounts(), this.source));
  /**
   * With "B" chosen and only A and C in the list, A is taken. With no locations at all this is
   * undefined, and the selected id becomes ALL.
   */
  private readonly location = computed(
    () => this.locations().find(({ id }) => id === this.chosenLocation()) ?? this.locations().at(0),
  );
  readonly selectedLocationId = computed(() => this.location()?.id ?? ALL);
  private readonly visible = computed(() => {
    const id = this.selectedLocationId();
    return this.isStock ? this.parts() : this.parts().filter((part) => offersAt(part, id).length);
  });
  readonly shown = computed(() => this.visible().slice(0, this.limit()));
  /** Of those that can be had the first one is known. */
  readonly isFirstKnown = computed(() => {
    const id = this.selectedLocationId();
    // An empty list of orders counts as known too, since an array is truthy; only a part without
    // an answer has none.
    if (this.isStock) return !!this.shown().at(0)?.orders;
    const offers = this.shown().flatMap((part) => offersAt(part, id));
    // Offers that were answered as not available are passed over; the first one left decides. If
    // it is still unanswered the result is false, even when a later offer has already come in as
    // available.
    return !!offers.find(({ loaded, isAvailability }) => !loaded || isAvailability)?.loaded;
  });
  readonly hasMore = computed(() => {
    const total = this.pages().total(this.location()?.extra.data);
    // Others may take more in.
    if (this.isStock) return total > PAGE_SIZE;
    // Either parts already fetched are hidden by the limit, or the source has more than were
    // fetched. At a limit of 20, 25 visible parts meet the first test, and 20 visible out of a
    // total of 60 meet the second.
    return this.visible().length > this.limit() || this.visible().length < total;
  });

  async start(): Promise<void> {
    const { ownerId = this.params.vehicle?.ownerId } = this.params;
    // The work ends with true so that its success can be told from a run that broke off, which
    // gives nothing.
    const isLoaded = await this.first.run(async () => {
      // The four requests run side by side, and if one of them is rejected none of the lines below
      // run, so no parts are loaded.
      const [accounts, calculations, connection, categories] = await Promise.all([
        this.client.getShopSuppliers(),
        this.calculations.getAllAlgorithmWithPriceCalc(this.storage.getShopId()!),
        ownerId ? this.owners.getConnectionCheck(ownerId) : null,
        this.params.source === 'INVENTORY' ? this.client.getCategories({ notEmpty: true }) : [],
      ]);
      // Accounts and rules have to be in place before load(), because read() uses both for the
      // parts it makes.
      this.accounts.set((accounts ?? []).filter(({ data }) => data.status === 'on'));
      this.rules = { calculations, pricecalcId: connection?.pricecalcId };
      this.categories.set(categories ?? []);
      await this.load(0);
      return true;
    });
    if (!isLoaded) this.failMsg.set('LBL.SHARED.NOT_LOADED');
  }

  private async load(category: number): Promise<void> {
    const pages = new PartPages(this.client, this.params, category);
    // Made current before the wait, so that each load can tell afterwards whether it is still the
    // latest. If category 3 answers after category 5 was chosen, its pages are no longer the
    // current ones and the answer is dropped.
    this.pages.set(pages);
    const found = await pages.next();
    if (pages !== this.pages()) return;
    this.limit.set(PAGE_SIZE);
    this.failMsg.set(pages.error);
    this.parts.set(this.read(found));
    // Comes after the limit and the parts are set, as it works on what is shown by then.
    this.settle();
  }

  /**
   * The former parts stay in the list until the answer for the new category is there.
   */
  getListOfPartsByCategory(id: number): void {
    this.searchByCategoryId.set(id);
    void this.first.run(() => this.load(id));
  }

  selectLocation(id: string): void {
    this.chosenLocation.set(id);
    this.limit.set(PAGE_SIZE);
    // Another location brings other offers into view, which may not have been checked yet.
    this.settle();
  }

  async showMore(): Promise<void> {
    if (this.isContinuing()) return;
    const pages = this.pages();
    // A page is fetched only when nothing fetched is left to uncover. With 25 visible parts and a
    // limit of 20, raising the limit is enough.
    if (this.visible().length <= this.limit()) {
      const found = await this.next.run(() => pages.next(this.location()?.extra.data));
      if (!found || pages !== this.pages()) return;
      // Only the new page is sorted; parts already listed keep their places.
      this.parts.update((parts) => [...parts, ...this.read(found)]);
    }
    this.limit.update((limit) => limit + PAGE_SIZE);
    this.settle();
  }

  /** The best matches first, and those that can be seen before the others. */
  private read(records: PartRecords): ResultPart[] {
    const { item } = this.params;
    // Gives 0 with a picture and 1 without, so pictures outweigh rank: a part with a picture and
    // rank 2 comes before one without and rank 9, as 0 - 1 is negative.
    const withoutPicture = ({ imageLinks }: ResultPart) => Number(!imageLinks.length);
    return partsOf(records, this.accounts(), this.pricing, item?.qty).sort(
      (one, other) => withoutPicture(one) - withoutPicture(other) || other.rank - one.rank,
    );
  }

  /**
   * An arrow function keeps "this" when it is handed on as a callback, and it reads the rules at
   * the time of the call.
   */
  private readonly pricing = (supplierId: string, cost: number) =>
    this.client.calculatePriceList(rangesFor(supplierId, this.rules), cost);

  // What is asked only for parts that are seen

  private settle(): void {
    // Can be called as often as needed: both requests mark their part or offer before they first
    // wait, so neither is sent twice.
    const id = this.selectedLocationId();
    for (const part of this.shown()) {
      if (this.isStock && !this.asked.has(part.key)) void this.findOrders(part);
      for (const offer of offersAt(part, id)) if (offer.loaded === null) void this.checkOffer(part, offer);
    }
  }

  /**
   * Parts are replaced by copies, so they are matched by key, which every copy carries on. When
   * the part has left the list, nothing matches and a late answer changes no part.
   */
  private change(part: ResultPart, change: (part: ResultPart) => ResultPart): void {
    this.parts.update((parts) => parts.map((other) => (other.key === part.key ? change(other) : other)));
  }

  private async checkOffer(part: ResultPart, offer: SupplierOffer): Promise<void> {
    // Works on the current copy of the part, so that answers for its other offers, arriving in the
    // meantime, are kept.
    const set = (changed: SupplierOffer) =>
      this.change(part, (current) => ({
        ...current,
        shopSuppliers: current.shopSuppliers.map((other) => (isSame(other, offer) ? changed : other)),
      }));
    // null means not asked, false means asked and waiting. Without this mark the next settle()
    // would ask again.
    set({ ...offer, loaded: false });
    const { supplierPartNumber, supplierManufacturerId, epid, supplierId, linkPage } = offer;
    const answer = await this.client.callSpecAvailability({
      partNumber: supplierPartNumber ?? '',
      manufacturerId: supplierManufacturerId ?? '',
      epid,
      supplierId,
      linkPage,
    });
    set(withAvailability(offer, answer as Partial<PartAvailability>, this.pricing));
  }

  /** What is left of its purchases, and what the oldest of them cost. */
  private async findOrders(part: ResultPart): Promise<void> {
    this.asked.add(part.key);
    const { partNumber, manufacturerNameFull: manufacturer } = part;
    const filter = { partNumber, manufacturer, exactMatch: true, supplier: null, status: null };
    const found = await this.client.callOrderList(filter, { noord_income: true });
    // An answer that is no list counts as no purchases. Purchases with nothing left, or without a
    // quantity, drop out, and the rest run from the oldest to the newest.
    const orders = (Array.isArray(found) ? found : [])
      .filter(({ qtyCurrent }) => Number(qtyCurrent) > 0)
      .sort((one, other) => one.transactionDate - other.transactionDate)
      .map((order) => ({
        id: order.id!,
        priceCost: order.priceCost,
        priceList: shelfPrice(order, this.rules.calculations, this.rules.pricecalcId),
        qtyCurrent: Number(order.qtyCurrent),
      }));
    this.change(part, (current) => ({ ...current, orders }));
  }
}

const offersAt = ({ shopSuppliers }: ResultPart, id: string) =>
  shopSuppliers.filter(({ locationId }) => id === ALL || locationId === id);

/**
 * Tells offers of one part apart. A changed offer must keep both values, or the next change would
 * not find it.
 */
const isSame = (one: SupplierOffer, other: SupplierOffer) =>
  one.locationId === other.locationId && one.supplierPartNumber === other.supplierPartNumber;
