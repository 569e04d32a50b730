import type { Api } from '../frame/resource.ts';
import { IS_ORDINARY, repairTable } from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';
import { removeRepair } from './removal.ts';
import { ShopConfigs } from './shop-configs.ts';
import { timeZoneAt, todayAt } from './shop-day.ts';
import { startOfDay } from './time-zones.ts';

/** At once: the shop works meanwhile, and the rest goes the next time. */
const MOST = 100;
const HAS_CAR = 'vehicleId IN (SELECT id FROM vehicle)';

/** Quotes hold through their last day; then they are where everything is that was deleted. */
export function removeOldQuotes({ store, secrets }: Pick<Api, 'store' | 'secrets'>): void {
  const configs = new ShopConfigs({ store, secrets });
  const repairs = store.open(repairTable);
  for (const { id: shopId } of store.open(shopTable).find({})) {
    const lifetime = Number(configs.get(shopId, 'QUOTA_REPAIR', 'TIME_TO_LIVE')?.paramValue);
    if (!lifetime) continue;
    const until = startOfDay(timeZoneAt(store, shopId), todayAt(store, shopId)) - lifetime;
    const old = `shopId = ? AND timeStarted < ? AND status = 'Q' AND ${IS_ORDINARY} AND ${HAS_CAR}
                 AND data ->> '$.outlived' IS NULL ORDER BY timeStarted LIMIT ${MOST}`;
    store.transaction(() => {
      for (const { id } of repairs.query(old, [shopId, until])) {
        repairs.merge({ id, outlived: true });
        removeRepair(store, id);
      }
    });
  }
}
