import { hourAt, isRateOf, type LaborRates, rateInstead, ratesOf } from '#model/labor-rates';
import type { RepairItem } from '#model/repair';
import { isFinished } from '#model/repair-status';
import type { Shop } from '#model/shop';
import { TEMPLATE_VEHICLE_ID } from '#model/vehicle';
import type { Store } from '../frame/store.ts';
import { connectionTable } from '../tables/owner.ts';
import { shopRateTable } from '../tables/price-calc.ts';
import { linesOf, repairItemTable, repairTable, type StoredItem, type StoredRepair } from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';
import { customerOf } from './owners.ts';

/** What an hour of labor costs a repair's customer on that day: more at weekends. */
export function hourFor(store: Store, repair: StoredRepair, type: RepairItem['type']): number {
  const shop = store.open(shopTable).get(repair.shopId)!;
  const ownerId = customerOf(store, repair)?.id;
  const connection = ownerId ? store.open(connectionTable).first({ ownerId }) : undefined;
  const rates = ratesOf(store.open(shopRateTable).get(connection?.shopRateId ?? 0), shop);
  const where = { weekday: 'short', timeZone: shop.timezone || undefined } as const;
  const day = new Date(store.now).toLocaleDateString('en-US', where);
  return hourAt(type, rates, day.startsWith('S'));
}

/**
 * To be called once a customer has another group, or an order another customer. What nobody has approved follows, unless
 * somebody has typed its price: gives the repairs where something has.
 */
export function followGroup(
  store: Store,
  orders: StoredRepair[],
  groups: (number | null | undefined)[],
): StoredRepair[] {
  const open = orders.filter(({ status }) => !isFinished({ status }));
  return open.filter(({ id, shopId }) => {
    const shop = store.open(shopTable).get(shopId)!;
    const [former, rates] = groups.map((group) => ratesOf(store.open(shopRateTable).get(group ?? 0), shop));
    const changed = linesOf(store, id).flatMap((line) => {
      const workPrice = rateInstead(line, former, rates);
      return line.status === 'SG' && workPrice !== line.workPrice ? { id: line.id, workPrice } : [];
    });
    for (const line of changed) store.open(repairItemTable).follow(line);
    return changed.length > 0;
  });
}

/** A template's line costs each customer what a new one does, unless somebody has typed its rate. */
export function isRateTyped({ typedRate, ...line }: StoredItem, shop: LaborRates): boolean {
  return typedRate === (line.workPrice ?? 0) || !!line.inspectionId || !isRateOf(line, shop);
}

/** To be called once a shop has other rates: its templates show them. Gives those that have changed. */
export function followRates(store: Store, former: Shop, shop: Shop): StoredRepair[] {
  const items = store.open(repairItemTable);
  const templates = store.open(repairTable).find({ shopId: shop.id, vehicleId: TEMPLATE_VEHICLE_ID });
  return templates.filter(({ id }) => {
    const labor = linesOf(store, id).filter(({ type }) => type === 'L' || type === 'LD');
    for (const line of labor) {
      // What was typed may happen to be the shop's rate one day.
      const typedRate = isRateTyped(line, former) ? (line.workPrice ?? 0) : undefined;
      items.merge({
        id: line.id,
        ...(typedRate === undefined ? { workPrice: hourAt(line.type, shop) } : { typedRate }),
      });
    }
    return labor.length > 0;
  });
}
