import { isFinished } from '#model/repair-status';
import { AppSection } from '#model/worker';
import type { Call } from '../frame/resource.ts';
import type { Store } from '../frame/store.ts';
import type { StoredConcern } from '../tables/concern.ts';
import type { KeptConcern } from '../tables/kept-concern.ts';
import { repairItemTable, repairTable, type StoredRepair } from '../tables/repair.ts';
import { settledBy } from './concerns.ts';
import { isKept } from './order-concerns.ts';
import { finished } from './repairs.ts';

/** What stands in repair orders without being one of their lines is changed by whoever may change one of them. */
export function demandWork(call: Call, repairs: StoredRepair[]): void {
  const isOwn = repairs.some(({ workerId }) => !workerId || workerId === call.worker.id);
  call.demand(AppSection.QUOTAS_AND_REPAIRS, 'myUpdate', isOwn ? null : repairs[0]?.workerId);
}

/**
 * On the page of a finished repair, which the request names. Whoever changes there what its customer was shown is asked
 * whether it is taken up again.
 */
export function demandOpen(call: Call, store: Store, isIt: (kept: KeptConcern) => boolean): void {
  const repair = store.ofShop(call.shopId, repairTable, call.query.repairId);
  if (repair && isKept(store, repair, isIt)) throw finished(repair.id);
}

/** The repair order of that id. */
export const workOf = (store: Store, repairId: number | null): StoredRepair[] =>
  [repairId ? store.open(repairTable).get(repairId) : undefined].flatMap((repair) => repair ?? []);

/** Those that wait for a part. */
export const workWith = (store: Store, orderId: number): StoredRepair[] =>
  store
    .open(repairItemTable)
    .find({ orderId })
    .flatMap(({ repairId }) => workOf(store, repairId));

/** Those for which a car is here. */
export const workOn = (store: Store, vehicleId: number): StoredRepair[] =>
  store
    .open(repairTable)
    .find({ vehicleId })
    .filter(({ status }) => !isFinished({ status }));

/** A concern that nobody has settled goes along with its car. */
export function workAbout(store: Store, concern: StoredConcern): StoredRepair[] {
  const settled = workOf(store, settledBy(store, concern) ?? null);
  if (settled.length) return settled;
  const open = workOn(store, concern.vehicleId);
  return open.length ? open : workOf(store, concern.repairId);
}
