import { signal, type WritableSignal } from '@angular/core';
import type { PartsService } from '#core/clients/parts.service';
import type { PartParams } from '#core/storage/records';
import type { PageEnd } from '#model/page';
import type { ExtendedRecord, PartSearchOptions, PartSearchRecord } from '#model/part';
import type { ShopSupplier } from '#model/supplier';
import { requestSource } from '../sources';

export type PartRecords = ExtendedRecord<PartSearchRecord>[];

export const PAGE_SIZE = 10;

/** What a source has. Stock, NAPA and eBay give it page by page, the others at once. */
export class PartPages {
  /** Why the source gave nothing, as a text to be shown. */
  error = '';
  /** What is looked for; nothing where all that there is comes. */
  readonly words: WritableSignal<string>;
  /** How many parts there are in all; each account with NAPA counts for itself. */
  private readonly totals = signal<Record<string, number>>({});
  /** How far an account with NAPA has been read. */
  private readonly lastRows = new Map<string, number>();
  private count = 0;
  private place: string | undefined;
  private readonly client: PartsService;
  private readonly params: PartParams;
  /** Of the stock, chosen in place of words. */
  private readonly category: number;

  constructor(client: PartsService, params: PartParams, category = 0) {
    this.client = client;
    this.params = params;
    this.category = category;
    this.words = signal((!category && params.searchByDescription) || '');
  }

  total(account?: ShopSupplier): number {
    const totals = this.totals();
    return totals[String(account?.id)] ?? totals[''] ?? 0;
  }

  /** Of NAPA the next parts in one store. */
  async next(account?: ShopSupplier): Promise<PartRecords> {
    const page = this.count++;
    const options = { page, pageSize: PAGE_SIZE, after: this.place };
    switch (this.params.source) {
      case 'INVENTORY':
      case undefined: {
        let items = await this.stock(options);
        // Where nothing fits the words, the whole stock is offered.
        if (!page && !items.length && this.words()) {
          this.words.set('');
          items = await this.stock(options);
        }
        if (!page) await this.countStock();
        this.place = (items.at(-1)?.data as PageEnd | undefined)?.place;
        return items;
      }
      case 'NAPA': {
        const supplierIds = account ? [account] : this.params.supplierIds;
        return this.ask({ startRow: (this.lastRows.get(String(account?.id)) ?? 0) + 1 }, supplierIds);
      }
      default:
        return this.ask({ startRow: page + 1 });
    }
  }

  private async stock(options: { page: number; pageSize: number; after?: string }): Promise<PartRecords> {
    if (this.words()) return this.ask(options);
    const filter = { partNumber: '', manufacturer: '', description: '', category: this.category };
    return (await this.client.getInventories(filter, options)) ?? [];
  }

  private async countStock(): Promise<void> {
    const filter = { partNumber: '', manufacturer: '', description: this.words(), category: this.category };
    this.totals.set({ '': (await this.client.callInventoryListCount(filter)).length });
  }

  private async ask(options: Partial<PartSearchOptions>, supplierIds?: ShopSupplier[]): Promise<PartRecords> {
    const { vehicleId, vehicle, source = 'INVENTORY' } = this.params;
    const { data, error } = await this.client.getSpecCompat(
      { vehicleId, vin: vehicle?.vin, description: this.words(), supplierIds },
      { ...options, source: requestSource(source), extra: true },
    );
    this.error = typeof error === 'string' ? error : '';
    const [summary] = data ?? [];
    if (summary && 'allCount' in summary.data && source !== 'ALL') {
      const { allCount, suppliers = {} } = summary.data;
      const counts = Object.entries(suppliers);
      for (const [id, { lastIndex }] of counts) this.lastRows.set(id, lastIndex);
      this.totals.update((totals) => ({
        ...totals,
        ...(counts.length ? Object.fromEntries(counts.map(([id, one]) => [id, one.allCount])) : { '': allCount }),
      }));
    }
    return data ?? [];
  }
}
