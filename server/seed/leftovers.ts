import { newItem } from '#model/inventory';
import { isCanceled } from '#model/part-order';
import { FIRST_ID, type Store } from '../frame/store.ts';
import { plateKey } from '../frame/texts.ts';
import { Stock } from '../rules/stock.ts';
import { IS_PART, keyOf } from '../rules/stock-parts.ts';
import { inventoryTable, stockToCountTable } from '../tables/inventory.ts';
import { partOrderTable, type StoredOrder } from '../tables/part-order.ts';
import { repairTable } from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';

/**
 * Of a shop from before parts left the shelf with their cars: some are still counted there, and what single cars needed
 * has a level as if it was bought for the shelf.
 */
export function tidyShelves(store: Store): void {
  const stock = new Stock(store);
  const [items, orders, repairs] = [store.open(inventoryTable), store.open(partOrderTable), store.open(repairTable)];

  /** One car that was there already got most of it, or as many boxes as it needed. */
  function isForOneCar(order: StoredOrder): boolean {
    const lines = stock.linesOf(order);
    const [repair, ...others] = new Set(lines.map(({ repairId }) => repairId));
    const { vehicleId = 0, timeStarted } = (repair && repairs.get(repair)) || {};
    const taken = lines.reduce((sum, { qty }) => sum + (qty ?? 1), 0);
    const isMost = order.type === 'C' || taken * 2 >= (order.qty ?? 1);
    return !others.length && vehicleId >= FIRST_ID && (timeStarted ?? 0) <= order.transactionDate && isMost;
  }

  for (const { id: shopId } of store.open(shopTable).find({})) {
    const shelved = items.find({ shopId });
    if (shelved.length) store.open(stockToCountTable).insert({ shopId });
    for (const item of shelved) {
      if (item.qtyNotification !== newItem.qtyNotification || !plateKey(item.partNumber)) continue;
      const bought = orders.query(IS_PART, keyOf(item)).filter((order) => !isCanceled(order));
      if (!bought.length || !bought.every(isForOneCar)) continue;
      for (const { id } of bought) orders.merge({ id, isForLine: true });
      items.merge({ id: item.id, qtyNotification: null, isLeftover: true });
    }
  }
}
