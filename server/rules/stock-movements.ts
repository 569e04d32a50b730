import type { InventoryTransaction } from '#model/inventory';
import { toCents } from '#model/money';
import { vehicleName } from '#model/names';
import { sellsAt } from '#model/order-cost';
import { isIncome } from '#model/part-order';
import { STOCK_VEHICLE_ID } from '#model/vehicle';
import type { Translate } from '../frame/labels.ts';
import type { Store } from '../frame/store.ts';
import type { StoredInventoryItem } from '../tables/inventory.ts';
import type { FittedPart, StoredOrder } from '../tables/part-order.ts';
import { repairTable, type StoredItem } from '../tables/repair.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { Stock } from './stock.ts';
import { roundQuantity, timeOf } from './stock-parts.ts';

/** What came of an item and what became of it: the oldest first, in the words of whoever looks at them. */
export function movementsOf(store: Store, item: StoredInventoryItem, text: Translate): InventoryTransaction[] {
  const stock = new Stock(store);
  const outgoes = new Map<number, InventoryTransaction>();
  const movements = stock.ordersOf(item).flatMap((order) => {
    const uses = stock.linesOf(order).flatMap((line) => {
      const use = useOf(store, order, line, text);
      const booked = outgoes.get(line.repairId);
      if (use.transactionSource === 'REPAIR') return use;
      // One outgo may have emptied several orders.
      if (booked) Object.assign(booked, together(booked, use));
      else outgoes.set(line.repairId, use);
      return booked ? [] : use;
    });
    return [income(order, text), ...uses, ...(order.fitted ?? []).map((part) => fittedUse(order, part, text))];
  });
  return movements.sort((one, other) => one.transactionDate - other.transactionDate);
}

function useOf(store: Store, order: StoredOrder, line: StoredItem, text: Translate): InventoryTransaction {
  const repair = store.open(repairTable).get(line.repairId)!;
  const isBooked = repair.vehicleId === STOCK_VEHICLE_ID;
  const vehicle = store.open(vehicleTable).get(repair.vehicleId);
  const title = [
    text('STOCK.MOVEMENT.REPAIR', { number: repair.invoice || repair.id }),
    vehicle && vehicleName(vehicle),
  ];
  return {
    transactionSource: isBooked ? 'REPAIR_NO' : 'REPAIR',
    transactionType: 'OUTCOME',
    sourceId: repair.id,
    title: isBooked ? line.workDescription : title.filter(Boolean).join(', '),
    // Nothing leaves before it came.
    transactionDate: Math.max(repair.timeStarted ?? 0, timeOf(order)),
    qty: line.qty ?? 1,
    priceCost: order.priceCost,
    priceList: line.workPrice,
    poNumber: isBooked ? line.workDescription : order.poNumber,
  };
}

/** What several purchases cost on average. */
function together(one: InventoryTransaction, other: InventoryTransaction) {
  const qty = roundQuantity(one.qty + other.qty);
  const [cost, more] = [one, other].map((use) => (use.priceCost ?? 0) * use.qty);
  return { qty, priceCost: toCents((cost + more) / qty) / 100 };
}

function fittedUse(order: StoredOrder, part: FittedPart, text: Translate): InventoryTransaction {
  return {
    transactionSource: 'REPAIR_NO',
    transactionType: 'OUTCOME',
    sourceId: part.lineId,
    title: text('STOCK.MOVEMENT.REPAIR', { number: part.number }),
    transactionDate: Math.max(part.time ?? 0, timeOf(order)),
    qty: part.qty ?? 1,
    priceCost: order.priceCost,
    priceList: part.workPrice,
    poNumber: order.poNumber,
  };
}

function income(order: StoredOrder, text: Translate): InventoryTransaction {
  const { id, poNumber, supplier, qty, qtyCurrent, priceCost } = order;
  const isOrdered = !isIncome(order);
  const title = [text('STOCK.MOVEMENT.ORDER', { number: poNumber }), supplier];
  return {
    transactionSource: isOrdered ? 'ORDER' : 'ORDER_NO',
    transactionType: 'INCOME',
    sourceId: id,
    title: isOrdered ? title.filter(Boolean).join(', ') : poNumber,
    transactionDate: timeOf(order),
    qty: qty ?? 1,
    qtyCurrent: Math.max(0, qtyCurrent ?? 0),
    priceCost,
    priceList: sellsAt(order),
    poNumber,
  };
}
