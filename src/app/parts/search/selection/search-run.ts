import { computed, signal, type Signal } from '@angular/core';
import type { PartsService } from '#core/clients/parts.service';
import type { NexpartAnswer, PartSearchAnswer, PartSearchOptions } from '#model/part';
import type { ShopSupplier } from '#model/supplier';
import type { Vehicle } from '#model/vehicle';
import { type Pace, TimedProgress } from '#shared/progress/timed-progress';
import { offeredBy, requestSource } from '../sources';
import { type Channel, channelsOf } from './channels';

/** Nothing as long as the source is searched. */
export interface Outcome {
  isLoaded?: boolean;
  isFailed?: boolean;
  /** A label key or a plain text. */
  failMsg?: string;
  count?: number;
  /** Nothing fits the words: these are all parts in stock. */
  isAll?: boolean;
  /** The address of the supplier's own catalog. */
  response?: NexpartAnswer;
}

/** One source on its way, and what came of it. */
export class SearchBar {
  private readonly progress: TimedProgress;
  private readonly result = signal<Outcome>({});
  readonly outcome = this.result.asReadonly();
  /** Percent; 100 is the end. */
  readonly bar: Signal<number>;

  constructor(pace: Pace) {
    this.progress = new TimedProgress(pace);
    this.bar = this.progress.percent;
  }

  async run(work: Promise<Outcome>): Promise<void> {
    this.result.set(await this.progress.run(work));
  }
}

export class SearchChannel extends SearchBar {
  readonly channel: Channel;

  constructor(channel: Channel) {
    super({ step: 1, every: channel.timeout, last: 99 });
    this.channel = channel;
  }
}

export interface PartQuestion {
  /** The words. */
  description: string;
  vehicleId?: number | null;
  repairId?: number | null;
  repairItemId?: number | null;
  orderId?: number | null;
  /** Of a repair's car it may come during the search. */
  vehicle: Signal<Partial<Vehicle> | null>;
}

const loaded = (count: number): Outcome => ({ isLoaded: true, count });
/** To have nothing is no failure, but there is nothing to be seen either. */
const nothing = (failMsg = 'LBL.AUTOPART.NO_PARTS_FOUND'): Outcome => ({ count: 0, failMsg });
const failed = (failMsg: string): Outcome => ({ isFailed: true, failMsg });

/**
 * One search of all sources at once: none waits for another, or fails with it. The next search has bars of its own, so
 * that no late answer gets into it.
 */
export class SearchRun {
  readonly srcInventory = new SearchBar({ step: 5, every: 200, last: 95 });
  /** Nothing until the shop's accounts are known. */
  readonly suppliers = signal<SearchChannel[] | undefined>(undefined);
  /** They couldn't be read. */
  readonly isFailed = signal(false);
  readonly isAllSuppliersFinish = computed(() => !!this.suppliers()?.every(({ bar }) => bar() === 100));
  /** The first supplier in the list that has parts, known once those before it have none. */
  readonly isFirstFound = computed(() => {
    const outcomes = this.suppliers()?.map(({ outcome }) => outcome());
    return !!outcomes?.find(({ isFailed, count }) => !isFailed && count !== 0)?.isLoaded;
  });
  readonly summAllSuppliers = computed(() =>
    (this.suppliers() ?? []).reduce((sum, { outcome }) => sum + (outcome().count ?? 0), 0),
  );
  readonly question: PartQuestion;
  private readonly parts: PartsService;

  constructor(parts: PartsService, question: PartQuestion) {
    this.parts = parts;
    this.question = question;
  }

  /** Fails when the shop's accounts can't be read. */
  async start(): Promise<void> {
    const { description, vehicleId, vehicle } = this.question;
    this.parts.beginSearch({ description, vehicleId, vin: vehicle()?.vin });
    void this.srcInventory.run(this.searchStock());
    try {
      const [suppliers, accounts] = await Promise.all([this.parts.callSupplierAll(), this.parts.callShopSupplier()]);
      const channels = channelsOf(accounts ?? [], suppliers).map((channel) => new SearchChannel(channel));
      this.suppliers.set(channels);
      for (const bar of channels) void bar.run(this.searchChannel(bar.channel));
    } catch (error) {
      this.isFailed.set(true);
      throw error;
    }
  }

  private ask(options: PartSearchOptions, more = {}): Promise<PartSearchAnswer<{ data: object }>> {
    const { description, vehicleId, vehicle } = this.question;
    return this.parts.getSpecCompat({ description, vehicleId, vin: vehicle()?.vin, ...more }, options);
  }

  /** Where nothing fits the words, all that is in stock is offered. */
  private async searchStock(): Promise<Outcome> {
    const fitting = this.question.description && (await this.ask({ source: 'INVENTORY' })).data;
    if (fitting && fitting.length) return loaded(fitting.length);
    const { data, error } = await this.ask({ source: 'INVENTORY' }, { description: '' });
    return data?.length ? { ...loaded(data.length), isAll: true } : error ? failed(error as string) : nothing();
  }

  private async searchChannel({ source, extra }: Channel): Promise<Outcome> {
    if (!this.question.description) return nothing('LBL.AUTOPART.USE_KEYWORD');
    if (source === 'WHI') return this.openCatalog(extra.shopSupplier as ShopSupplier);
    const supplierIds = source === 'NAPA' ? [extra.shopSupplier].flat() : undefined;
    const { data, error } = await this.ask({ source: requestSource(source), startRow: 1 }, { supplierIds });
    if (!data?.length) return error ? failed(error as string) : nothing();
    // These two begin with a summary.
    const [{ data: first }] = data;
    const count = 'allCount' in first ? Number(first.allCount) : offersBy(data, extra.partSupplier.id);
    return count > 0 ? loaded(count) : nothing();
  }

  private async openCatalog({ supplierId, id }: ShopSupplier): Promise<Outcome> {
    const { description, vehicleId, repairId, repairItemId, orderId, vehicle } = this.question;
    const vinCode = vehicle()?.vin;
    const account = { shopSupplierCode: supplierId, shopSupplierId: id! };
    try {
      const query = { vehicleId, vinCode, description, repairId, repairItemId, orderId, ...account };
      return { isLoaded: true, response: await this.parts.getNexPart(query) };
    } catch (error) {
      return failed(this.parts.reasonOf(error));
    }
  }
}

const offersBy = (rows: { data: { supplier?: string[] } }[], supplierId: string) =>
  rows.flatMap(({ data }) => data.supplier ?? []).filter((entry) => offeredBy(entry) === supplierId).length;
