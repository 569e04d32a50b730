import type { ShopBay } from '#model/shop-bay';
import type { Worker } from '#model/worker';
import { workerTable } from '../frame/access.ts';
import { type HasId, type Store, table } from '../frame/store.ts';
import { shopBayTable } from './shop-bay.ts';

type FormerWorker = Pick<Worker, 'id' | 'shopId' | 'nameFirst' | 'nameLast'> & { isGone: true };

/** Who has left, and bays that are gone. What was done by them or booked with them keeps their names. */
export const formerWorkerTable = table<FormerWorker>('former_worker', ['shopId'], { kept: true });
export const formerBayTable = table<ShopBay & HasId>('former_bay', ['shopId'], { kept: true });

export function removeWorker(store: Store, { id, shopId, nameFirst, nameLast }: Worker): void {
  store.open(workerTable).remove(id);
  store.open(formerWorkerTable).insert({ id, shopId, nameFirst, nameLast, isGone: true });
}

export function removeBay(store: Store, bay: ShopBay & HasId): void {
  store.open(shopBayTable).remove(bay.id);
  store.open(formerBayTable).insert({ ...bay, isGone: true });
}

export const workerNamed = (store: Store, id: number | null): Pick<Worker, 'nameFirst' | 'nameLast'> | undefined =>
  store.open(workerTable).get(id ?? 0) ?? store.open(formerWorkerTable).get(id ?? 0);
