import { inject, Injectable } from '@angular/core';
import { RepairListService } from '#core/clients/repair-list.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
import type { PageQuery } from '#model/page';
import { emptyRepairFilter, type ProcessRepair, type RepairListFilter } from '#model/shop';
import { toRequest } from '../filter';

/** Finds nothing but open orders, and all of them. */
export const isOfAllOpen = (filter: RepairListFilter) => JSON.stringify(filter) === JSON.stringify(emptyRepairFilter());

/** The rows of the screen's lists. The open orders are read as a whole, once for their list and for their number. */
@Injectable()
export class OpenOrders {
  private readonly repairs = inject(RepairListService);
  private readonly storage = inject(LocalStorageService);
  private open: ProcessRepair[] = [];
  private reading?: Promise<ProcessRepair[]>;

  /** Whoever asks while they are read gets the same ones. */
  read(): Promise<ProcessRepair[]> {
    return (this.reading ??= this.find(emptyRepairFilter(), -1).finally(() => (this.reading = undefined)));
  }

  async page(filter: RepairListFilter, { page, pageSize, after }: PageQuery): Promise<ProcessRepair[]> {
    // Only the last row that was read has a place to go on from.
    if (!isOfAllOpen(filter) || after) return this.find(filter, page, pageSize, after);
    if (!page) this.open = await this.read();
    return this.open.slice(page * pageSize, (page + 1) * pageSize);
  }

  private find(filter: RepairListFilter, page: number, pageSize?: number, after?: string): Promise<ProcessRepair[]> {
    return this.repairs.getRepairOrders(toRequest(filter, this.storage.getWorker()?.id), page, pageSize, after);
  }
}
