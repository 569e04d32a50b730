import type { Store } from '../frame/store.ts';
import { shopTable } from '../tables/shop.ts';
import { dayOf } from './report-periods.ts';

/** Nothing for a shop that has none yet: then the server's stands in. */
export const timeZoneAt = (store: Store, shopId: number): string | undefined =>
  store.open(shopTable).get(shopId)!.timezone || undefined;

export const todayAt = (store: Store, shopId: number): string => dayOf(Date.now(), timeZoneAt(store, shopId));
