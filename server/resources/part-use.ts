import type { RepairPartUse } from '#model/inventory';
import { all, type Condition } from '../frame/conditions.ts';
import { type Order, pageOf } from '../frame/pages.ts';
import type { Resource } from '../frame/resource.ts';
import { READ_PART_USES } from '../frame/rights.ts';
import { partConditions } from '../rules/stock-parts.ts';
import { startOfDay } from '../rules/time-zones.ts';
import { ORDERED } from '../tables/part-order.ts';
import {
  IS_ORDINARY,
  LINE_REPAIR,
  LINE_TYPE,
  repairItemTable,
  repairTable,
  type StoredRepair,
} from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';
import { vehicleTable } from '../tables/vehicle.ts';

const NEWEST_FIRST: Order = ['timeStarted DESC', 'id DESC'];
const DAY = 86_400_000;

/** Since a day, or on one: GE2026-12-31, EQ2026-12-31. */
function periodOf(date: string | undefined, zone: string | undefined): Condition[] {
  const [, kind, day] = /^(GE|EQ)(\d{4}-\d\d-\d\d)$/.exec(date ?? '') ?? [];
  if (!kind) return [];
  const start = startOfDay(zone, day);
  // Some days last an hour longer.
  const next = new Date(Date.parse(day) + DAY).toISOString().slice(0, 10);
  return [
    ['timeStarted >= ?', start],
    ['timeStarted < ?', kind === 'EQ' ? startOfDay(zone, next) : ''],
  ];
}

/** The repairs that a part went into. */
const resource: Resource = ({ get, store }) => {
  const lines = store.open(repairItemTable);
  const vehicles = store.open(vehicleTable);

  get('/repair/getByPartNumber', READ_PART_USES, (call) => {
    const { timezone } = store.open(shopTable).get(call.shopId)!;
    const { partNumber, manufacturer, date } = call.query;
    const { sql, values } = all(partConditions({ partNumber, manufacturer }));
    // In this order an index holds them all, and with the plus the lines' own one is used, whose numbers have no type.
    const ofOrders = `SELECT +id FROM part_order WHERE shopId = ?${sql} ORDER BY ${ORDERED} LIMIT -1`;
    // From a part it is a short way to its repairs; without one, the newest repairs are looked through. What a finished
    // repair calls otherwise, its order knows.
    const [hasPart, ...parts]: Condition = values.length
      ? [
          `id IN (SELECT ${LINE_REPAIR} FROM repair_item WHERE ${LINE_TYPE} = 'P'${sql}
                  UNION SELECT ${LINE_REPAIR} FROM repair_item WHERE orderId IN (${ofOrders}))`,
          ...values,
          call.shopId,
          ...values,
        ]
      : [`EXISTS (SELECT 1 FROM repair_item WHERE repairId = +repair.id AND ${LINE_TYPE} = 'P')`];

    const toRow = (repair: StoredRepair): RepairPartUse => {
      const isOrdered = `EXISTS (SELECT 1 FROM part_order WHERE id = orderId${sql})`;
      const isPart = `repairId = ? AND ${LINE_TYPE} = 'P' AND ((TRUE${sql}) OR ${isOrdered})`;
      const [line] = lines.query(isPart, [repair.id, ...values, ...values]);
      const vehicle = vehicles.get(repair.vehicleId);
      return {
        repairId: repair.id,
        repairDate: repair.timeStarted,
        repairStatus: repair.status,
        repairDescription: repair.description,
        partNumber: line.partNumber,
        manufacturer: line.manufacturer,
        vehicleMake: vehicle?.modelMake ?? null,
        vehicleModel: vehicle?.modelName ?? null,
        vehicleTrim: vehicle?.modelTrim ?? null,
        vehicleYear: vehicle?.modelYear ?? null,
      };
    };
    return pageOf(call, store.open(repairTable), {
      // Templates and what left the stock without a repair have no car.
      where: [
        [
          `shopId = ? AND ${IS_ORDINARY} AND EXISTS (SELECT 1 FROM vehicle WHERE id = vehicleId) AND ${hasPart}`,
          call.shopId,
          ...parts,
        ],
        ...periodOf(date, timezone ?? undefined),
      ],
      order: NEWEST_FIRST,
      toRow,
    });
  });
};
export default resource;
