import { partByNumber } from '../../catalogue/parts.ts';
import { readRecord } from '../../frame/fields.ts';
import { partOrderFields, partOrderTable } from '../../tables/part-order.ts';
import { repairItemTable, type StoredItem } from '../../tables/repair.ts';
import { Dice } from '../dice.ts';
import type { Seed } from '../seed.ts';

const DAY = 86_400_000;
const RECENT = 100 * DAY;
const suppliers: [code: string, name: string][] = [
  ['NAPA', 'NAPA Auto Parts'],
  ['ADVN_DIR', 'Advance Auto Parts'],
];

/** What isn't kept in stock was bought for the repair: so the latest reports know what the parts have cost. */
const seedPurchases: Seed = (store, shopId) => {
  const orders = store.open(partOrderTable);
  const lines = store.open(repairItemTable);
  const sql = `SELECT line.id, repair.timeStarted FROM repair JOIN repair_item AS line ON line.repairId = +repair.id
               WHERE shopId = ? AND timeEnded > ? AND repair.status = 'F' AND line.orderId IS NULL
               AND line.data ->> '$.type' = 'P' AND line.data ->> '$.status' <> 'RJ' ORDER BY repair.timeStarted`;
  const bought = store.prepare(sql).all(shopId, Date.now() - RECENT) as { id: number; timeStarted: number }[];
  let number = Math.min(...orders.find({ shopId }).map(({ poNumber }) => Number(poNumber) || Infinity)) - bought.length;
  for (const { id, timeStarted } of bought) {
    const { partNumber, manufacturer, workDescription, workPrice, qty, qtyUom } = lines.get(id) as StoredItem;
    const part = partByNumber(partNumber ?? '', manufacturer ?? '');
    if (!part) continue;
    const [supplierCode, supplier] = new Dice('bought for', id).pick(suppliers);
    const order = orders.insert({
      ...readRecord(partOrderFields, {
        ...{ partNumber, manufacturer, description: workDescription, qty, qtyUom, qtyPackage: 1, type: 'I' },
        ...{ supplierCode, supplier, supplierChannel: 'ONLINE', poNumber: String(number++), status: 'received' },
        ...{ priceUnit: part.cost, priceCost: part.cost, priceList: workPrice },
        ...{ transactionDate: timeStarted, timeExpected: timeStarted + DAY / 4, timeDone: timeStarted + DAY / 8 },
      }),
      shopId,
      qtyCurrent: 0,
    });
    lines.merge({ id, orderId: order.id });
  }
};
export default seedPurchases;
