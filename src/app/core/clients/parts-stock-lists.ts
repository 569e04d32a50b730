import { inject, Injectable } from '@angular/core';
import type { InventoryFilter, InventoryItem } from '#model/inventory';
import { AppCacheService } from '../http/app-cache.service';

const LISTS = 'callInventoryList';
const FIFTY_MINUTES = 3_000_000;

/** The lists kept of the shop's stock. Whoever changes the stock sends the request through `changedBy`. */
@Injectable({ providedIn: 'root' })
export class StockLists {
  private readonly cache = inject(AppCacheService);

  get(filter: InventoryFilter, load: () => Promise<InventoryItem[] | null>): Promise<InventoryItem[] | null> {
    return this.cache.cacheLoad(LISTS + JSON.stringify(filter), load, {
      lifetime: FIFTY_MINUTES,
      delay: 200,
      // By now somebody else may have put it on the shelf.
      keep: (items) => items !== null,
    });
  }

  /** The lists no longer hold, even if the answer got lost. */
  changedBy<T>(request: Promise<T>): Promise<T> {
    return request.finally(() => this.cache.removeCache(LISTS));
  }
}
