import type { InventoryFilter, InventoryTransaction } from '#model/inventory';
import { vehicleName } from '#model/names';
import type { RepairItem } from '#model/repair';
import { STOCK_VEHICLE_ID, TEMPLATE_VEHICLE_ID } from '#model/vehicle';
import { type Condition, startsWith } from '../frame/conditions.ts';
import { Failure } from '../frame/failure.ts';
import { readRecord } from '../frame/fields.ts';
import type { Translate } from '../frame/labels.ts';
import type { Store } from '../frame/store.ts';
import { plateKey } from '../frame/texts.ts';
import { inventoryFields, inventoryTable, type StoredInventoryItem } from '../tables/inventory.ts';
import { MAKER, PART, partOrderTable, type StoredOrder } from '../tables/part-order.ts';
import { repairItemTable, repairTable, type StoredItem, type StoredRepair } from '../tables/repair.ts';
import { vehicleTable } from '../tables/vehicle.ts';

type Part = Pick<StoredOrder, 'shopId' | 'partNumber' | 'manufacturer'>;
type OrderIds = (number | null | undefined)[];

const notEnough = () => new Failure(409, 'ORDER.ERROR', 'NOT_ENOUGH', "There isn't enough stock for this quantity.");

/** Not everything that was ordered is there. */
const isThere = ({ status }: StoredOrder) => status === 'received' || status === 'noord_income';

const leftOf = ({ qtyCurrent }: StoredOrder) => qtyCurrent ?? 0;

/** Quantities are added up without the crumbs of binary fractions. */
const exact = (quantity: number) => Math.round(quantity * 1_000_000) / 1_000_000;

/** A refused part stays on the shelf. */
const isTaken = ({ type, status }: Pick<RepairItem, 'type' | 'status'>) => type === 'P' && status !== 'RJ';

/**
 * What the shop has of its parts. All of it came with an order, or was taken in without one, and each line of a repair
 * takes from one of these: so the figures follow from the movements, and are counted anew after each of them.
 */
export class Stock {
  private readonly orders;
  private readonly items;
  private readonly lines;
  private readonly repairs;
  private readonly vehicles;

  constructor(store: Store) {
    this.orders = store.open(partOrderTable);
    this.items = store.open(inventoryTable);
    this.lines = store.open(repairItemTable);
    this.repairs = store.open(repairTable);
    this.vehicles = store.open(vehicleTable);
  }

  /** To be called after lines were written, with the orders that they take from and took from before. */
  take(orderIds: OrderIds): void {
    for (const { former, order } of this.recount(orderIds)) {
      if (isThere(order) && leftOf(order) < Math.min(0, former)) throw notEnough();
    }
  }

  /** To be called after a change that can't be refused, such as a line that is gone. */
  recount(orderIds: OrderIds): { former: number; order: StoredOrder }[] {
    return [...new Set(orderIds)].flatMap((id) => {
      const former = id ? this.orders.get(id) : undefined;
      return former ? { former: leftOf(former), order: this.settle(former) } : [];
    });
  }

  /** To be called after every change of an order. What is bought for a repair is about to be put into it. */
  settle(order: StoredOrder, isForRepair = false): StoredOrder {
    const counted = this.count(order);
    if (leftOf(counted) > 0 && !isForRepair) this.shelve(counted);
    this.recountItem(counted);
    return counted;
  }

  private count(order: StoredOrder): StoredOrder {
    const taken = this.linesOf(order).reduce((sum, { qty }) => sum + (qty ?? 1), 0);
    const qtyCurrent = isThere(order) ? exact((order.qty ?? 0) - taken) : 0;
    return qtyCurrent === order.qtyCurrent ? order : this.orders.merge({ id: order.id, qtyCurrent });
  }

  /** What nobody has used yet is found among the stock. */
  private shelve(order: StoredOrder): void {
    if (!plateKey(order.partNumber) || this.itemOf(order)) return;
    const { shopId, partNumber, manufacturer, description, priceCost, priceCore, priceList, qtyUom } = order;
    const part = { partNumber, manufacturer, description, priceCost, priceCore, priceList, qtyUnit: qtyUom };
    this.items.insert({ ...readRecord(inventoryFields, part), shopId, qtyCurrent: 0 });
  }

  /** The stock item of that part, if there is one. */
  itemOf(part: Part): StoredInventoryItem | undefined {
    return this.items.query(IS_PART, keyOf(part))[0];
  }

  /** Adds up what is left of its orders. */
  recountItem(part: Part): StoredInventoryItem | undefined {
    const item = this.itemOf(part);
    const qtyCurrent = exact(this.ordersOf(part).reduce((sum, order) => sum + leftOf(order), 0));
    return item && (qtyCurrent === item.qtyCurrent ? item : this.items.merge({ id: item.id, qtyCurrent }));
  }

  /** From the movements up. */
  recountAll(item: StoredInventoryItem): StoredInventoryItem | undefined {
    for (const order of this.ordersOf(item)) this.count(order);
    return this.recountItem(item);
  }

  /** A corrected number or maker is corrected on what came, or still comes, under the former one. */
  rename(former: StoredInventoryItem, { partNumber, manufacturer }: StoredInventoryItem): void {
    if (partNumber === former.partNumber && manufacturer === former.manufacturer) return;
    for (const { id } of this.orders.query(IS_PART, keyOf(former))) this.orders.merge({ id, partNumber, manufacturer });
  }

  /** What the item came with, the oldest first. */
  private ordersOf(part: Part): StoredOrder[] {
    return this.orders
      .query(IS_PART, keyOf(part))
      .filter(isThere)
      .sort((one, other) => timeOf(one) - timeOf(other) || one.id - other.id);
  }

  /** A template only names its parts. */
  private linesOf({ id }: StoredOrder): StoredItem[] {
    return this.lines
      .find({ orderId: id })
      .filter((line) => isTaken(line) && this.repairs.get(line.repairId)?.vehicleId !== TEMPLATE_VEHICLE_ID);
  }

  /** The oldest first, in the words of whoever looks at them. */
  movementsOf(item: StoredInventoryItem, text: Translate): InventoryTransaction[] {
    const outgoes = new Map<number, InventoryTransaction>();
    const movements = this.ordersOf(item).flatMap((order) => {
      const uses = this.linesOf(order).flatMap((line) => {
        const repair = this.repairs.get(line.repairId)!;
        const use = this.use(order, line, repair, text);
        const booked = outgoes.get(repair.id);
        if (use.transactionSource === 'REPAIR') return use;
        // One outgo may have emptied several orders.
        if (booked) booked.qty = exact(booked.qty + use.qty);
        else outgoes.set(repair.id, use);
        return booked ? [] : use;
      });
      return [income(order, text), ...uses];
    });
    return movements.sort((one, other) => one.transactionDate - other.transactionDate);
  }

  private use(order: StoredOrder, line: StoredItem, repair: StoredRepair, text: Translate): InventoryTransaction {
    const isBooked = repair.vehicleId === STOCK_VEHICLE_ID;
    const vehicle = this.vehicles.get(repair.vehicleId);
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
}

/** A part and its maker, however they are written. */
const IS_PART = `shopId = ? AND ${PART} = ? AND ${MAKER} = ?`;
const keyOf = ({ shopId, partNumber, manufacturer }: Part) => [shopId, plateKey(partNumber), plateKey(manufacturer)];

const timeOf = ({ timeDone, transactionDate }: StoredOrder) => timeDone || transactionDate;

function income(order: StoredOrder, text: Translate): InventoryTransaction {
  const { id, poNumber, supplier, qty, qtyCurrent, priceCost, priceList } = order;
  const isOrdered = order.status !== 'noord_income';
  const title = [text('STOCK.MOVEMENT.ORDER', { number: poNumber }), supplier];
  return {
    transactionSource: isOrdered ? 'ORDER' : 'ORDER_NO',
    transactionType: 'INCOME',
    sourceId: id,
    title: isOrdered ? title.filter(Boolean).join(', ') : poNumber,
    transactionDate: timeOf(order),
    qty: qty ?? 0,
    qtyCurrent,
    priceCost,
    priceList,
    poNumber,
  };
}

/** The usual search for a part: numbers and makers that begin so, or just these. */
export function partConditions({
  partNumber,
  manufacturer,
  exactMatch,
}: Omit<InventoryFilter, 'category'>): Condition[] {
  const fits = (field: string, typed: string): Condition =>
    exactMatch ? [`${field} = ?`, typed] : startsWith(field, typed);
  return [fits(PART, plateKey(partNumber)), fits(MAKER, plateKey(manufacturer))];
}
