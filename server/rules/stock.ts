import { type InventoryFilter, type InventoryTransaction, newItem } from '#model/inventory';
import { toCents } from '#model/money';
import { isUnbought } from '#model/part-order';
import { vehicleName } from '#model/names';
import type { RepairItem } from '#model/repair';
import { STOCK_VEHICLE_ID, TEMPLATE_VEHICLE_ID } from '#model/vehicle';
import { partByBarcode, partByNumber } from '../catalogue/parts.ts';
import { makers } from '../catalogue/records.ts';
import { type Condition, startsWith } from '../frame/conditions.ts';
import { Failure } from '../frame/failure.ts';
import { readRecord } from '../frame/fields.ts';
import type { Translate } from '../frame/labels.ts';
import type { Sent } from '../frame/resource.ts';
import type { Store } from '../frame/store.ts';
import { plateKey } from '../frame/texts.ts';
import { inventoryFields, inventoryTable, type StoredInventoryItem } from '../tables/inventory.ts';
import { MAKER, PART, partOrderTable, type StoredOrder } from '../tables/part-order.ts';
import { repairItemTable, repairTable, type StoredItem, type StoredRepair } from '../tables/repair.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { inContainers, withQuantity } from './order-copies.ts';
import { configTable } from './shop-configs.ts';

type Part = Pick<StoredOrder, 'shopId' | 'partNumber' | 'manufacturer'>;

const notEnough = () => new Failure(409, 'ORDER.ERROR', 'NOT_ENOUGH', "There isn't enough stock for this quantity.");

/** Not everything that was ordered is there. */
const isThere = ({ status }: StoredOrder) => status === 'received' || status === 'noord_income';

const leftOf = ({ qtyCurrent }: StoredOrder) => qtyCurrent ?? 0;

/** More was taken from it than there is, and than before. */
const isOverdrawn = (former: StoredOrder, order: StoredOrder) =>
  isThere(order) && leftOf(order) < Math.min(0, leftOf(former));

/** Quantities are added up without the crumbs of binary fractions. */
const exact = (quantity: number) => Math.round(quantity * 1_000_000) / 1_000_000;

const isPieces = (unit: string | null) => !unit || unit.toUpperCase() === 'EA';

/** What goes back is not ordered. */
const wantedBy = (lines: Pick<RepairItem, 'qty'>[]) => lines.reduce((sum, { qty }) => sum + Math.max(0, qty ?? 1), 0);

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
  private readonly configs;

  constructor(store: Store) {
    this.orders = store.open(partOrderTable);
    this.items = store.open(inventoryTable);
    this.lines = store.open(repairItemTable);
    this.repairs = store.open(repairTable);
    this.vehicles = store.open(vehicleTable);
    this.configs = store.open(configTable);
  }

  /**
   * To be called after each line that was written. Where its purchase has too little left, another one of the same part
   * helps out, so that nobody is told there is none while there is some.
   */
  take(written: StoredItem, former?: StoredItem): StoredItem {
    const isOther = former?.orderId !== written.orderId;
    if (former && isOther) this.release([former]);
    const stored = written.orderId ? this.orders.get(written.orderId) : undefined;
    if (!stored) return written;
    const line = isOther ? this.countedLike(stored, written) : written;
    const before = this.goAlong(stored, isOther ? line : former!, line);
    const order = this.settle(before);
    if (!isOverdrawn(before, order)) return line;
    const other = this.spare(order, line.qty ?? 1);
    if (!other) throw notEnough();
    const moved = this.lines.merge({ id: line.id, orderId: other.id });
    this.recount([order.id, other.id]);
    return moved;
  }

  /** Until it is bought, an order says what its line does. What it was for besides stays. */
  private goAlong(order: StoredOrder, former: StoredItem, line: StoredItem): StoredOrder {
    if (!isUnbought(order) || !isTaken(line) || this.isOfTemplate(line)) return order;
    const [before, now] = [former, line].map((one) => inContainers(order, wantedBy([one])));
    const isPriced = line.workPrice !== former.workPrice;
    const priced = isPriced ? this.orders.follow({ id: order.id, priceList: line.workPrice }) : order;
    return this.cover(priced, now - before);
  }

  /** What is to be bought is enough for its lines, also for one that was refused, and changed, meanwhile. */
  cover(order: StoredOrder, more = 0): StoredOrder {
    const former = order.qty ?? 1;
    const qty = exact(Math.max(former + more, inContainers(order, wantedBy(this.linesOf(order)))));
    return qty === former ? order : this.orders.follow({ ...withQuantity(order, qty), id: order.id });
  }

  /** The oldest purchase of a part that has so many left. */
  spare(part: Part, qty: number): StoredOrder | undefined {
    return this.ordersOf(part).find((order) => leftOf(order) >= qty);
  }

  /** How many more a line wants than were bought for it. */
  missing(line: StoredItem, { qty, orderId = line.orderId }: Partial<StoredItem>): number {
    const order = orderId === line.orderId && orderId ? this.orders.get(orderId) : undefined;
    const isBought = order && !isUnbought(order) && order.status !== 'canceled' && order.status !== 'noord_income';
    if (!isBought || !isTaken(line) || !qty || qty <= (line.qty ?? 1)) return 0;
    if (isThere(order) && this.spare(order, qty)) return 0;
    return Math.max(0, exact(qty - (line.qty ?? 1) - this.unusedOf(order)));
  }

  /** How many of its part a line lacks that comes back: others may have got them meanwhile. */
  lacking(line: StoredItem): number {
    const order = line.orderId ? this.orders.get(line.orderId) : undefined;
    const isBought = !!order && !isUnbought(order) && order.status !== 'canceled';
    if (!isBought || !isTaken(line) || this.isOfTemplate(line)) return 0;
    return Math.min(line.qty ?? 1, Math.max(0, -this.unusedOf(order)));
  }

  /**
   * The lines that an order takes along when it changes: until it is bought the one that it is for, later those that
   * would take more than comes. The customer of a finished repair knows what it says.
   */
  takeAlong(former: StoredOrder, order: StoredOrder): StoredItem[] {
    const isOther = (order.qty ?? 1) !== (former.qty ?? 1) || isThere(order);
    if (isThere(former) || order.status === 'canceled') return [];
    const lines = this.linesOf(order);
    let left = order.qty ?? 1;
    return lines.flatMap((line) => {
      const wanted = line.qty ?? 1;
      if (this.repairs.get(line.repairId)!.status === 'F') {
        left -= wanted;
        return [];
      }
      const isSame = isUnbought(former) && lines.length === 1 && wanted === (former.qty ?? 1);
      const qty = !isOther ? wanted : isSame ? left : Math.max(0, Math.min(wanted, left));
      left = exact(left - qty);
      const isPriced = isUnbought(former) && order.priceList !== former.priceList;
      const workPrice = isPriced ? order.priceList : line.workPrice;
      return qty === wanted && workPrice === line.workPrice ? [] : this.lines.follow({ id: line.id, qty, workPrice });
    });
  }

  /** What was still to be bought for these lines is not needed any more. Gives each order as it was and as it is. */
  release(lines: StoredItem[]): [former: StoredOrder, order: StoredOrder][] {
    const ids = new Set(lines.map(({ orderId }) => orderId));
    const orders = [...ids].flatMap((id) => (id && this.orders.get(id)) || []);
    return orders.map((order) => [order, this.settle(isUnbought(order) ? this.orderLess(order, lines) : order)]);
  }

  /** What it was for besides stays. */
  private orderLess(order: StoredOrder, gone: StoredItem[]): StoredOrder {
    const [others, less] = [this.linesOf(order), gone.filter(({ orderId }) => orderId === order.id)].map((lines) =>
      inContainers(order, wantedBy(lines)),
    );
    const left = exact(Math.max(others, (order.qty ?? 1) - less));
    const changes = left > 0 ? withQuantity(order, left) : ({ status: 'canceled' } as const);
    return this.orders.follow({ ...changes, id: order.id });
  }

  /** A line says pieces until it is known what it takes: oil is sold by the quart. */
  private countedLike({ qtyUom }: StoredOrder, line: StoredItem): StoredItem {
    return isPieces(line.qtyUom) && !isPieces(qtyUom) ? this.lines.merge({ id: line.id, qtyUom }) : line;
  }

  /** Taken from the shelf, or delivered since. */
  hasPart({ status, orderId }: Pick<RepairItem, 'status' | 'orderId'>): boolean {
    const order = orderId ? this.orders.get(orderId) : undefined;
    return status === 'CM' || (!!order && isThere(order));
  }

  /** To be called after a change that can't be refused, such as a line that is gone. */
  recount(orderIds: (number | null | undefined)[]): void {
    for (const id of new Set(orderIds)) {
      const order = id ? this.orders.get(id) : undefined;
      if (order) this.settle(order);
    }
  }

  /** After a correction: what has been used was there. */
  checkCorrected(former: StoredOrder, order: StoredOrder): void {
    if (isThere(former) && isOverdrawn(former, order)) throw notEnough();
  }

  /** To be called after every change of an order. What is bought for a repair is about to be put into it. */
  settle(order: StoredOrder, isForRepair = false): StoredOrder {
    const counted = this.count(order);
    if (leftOf(counted) > 0 && !isForRepair) this.shelve(counted);
    this.recountItem(counted);
    return counted;
  }

  /** Also of one that has yet to come. */
  private unusedOf(order: StoredOrder): number {
    return exact((order.qty ?? 1) - this.linesOf(order).reduce((sum, { qty }) => sum + (qty ?? 1), 0));
  }

  private count(order: StoredOrder): StoredOrder {
    const qtyCurrent = isThere(order) ? this.unusedOf(order) : 0;
    return qtyCurrent === order.qtyCurrent ? order : this.orders.merge({ id: order.id, qtyCurrent });
  }

  /** What nobody has used yet is found among the stock. */
  private shelve(order: StoredOrder): void {
    if (!plateKey(order.partNumber) || this.itemOf(order)) return;
    const { shopId, partNumber, manufacturer, description, priceCost, priceCore, priceList, qtyUom } = order;
    const { category, specification } = partByNumber(partNumber ?? '', manufacturer ?? '') ?? {};
    const part = { partNumber, manufacturer, description, priceCost, priceCore, priceList, category, specification };
    const accounts = this.configs.find({ shopId, appArea: 'AUTOPARTS_SALES_ACCOUNT' });
    const usual = { ...newItem, qtyUnit: qtyUom || newItem.qtyUnit, salesAccount: accounts.at(-1)?.paramValue };
    const record = readRecord(inventoryFields, { ...usual, ...part });
    this.items.insert({ ...record, shopId, qtyCurrent: 0 });
  }

  /** The stock item of that part, if there is one. */
  itemOf(part: Part): StoredInventoryItem | undefined {
    return this.items.query(IS_PART, keyOf(part))[0];
  }

  /** Adds up what is left of its orders. It costs what it cost the last time. */
  recountItem(part: Part): StoredInventoryItem | undefined {
    const item = this.itemOf(part);
    if (!item) return undefined;
    const orders = this.ordersOf(part);
    const { priceCost, priceList } = orders.findLast((order) => order.priceCost) ?? item;
    const left = orders.reduce((sum, order) => sum + leftOf(order), 0);
    const figures = { priceCost, priceList, qtyCurrent: Math.max(0, exact(left)) };
    const isSame = Object.entries(figures).every(([name, value]) => item[name as keyof typeof figures] === value);
    return isSame ? item : this.items.merge({ id: item.id, ...figures });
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
    return this.lines.find({ orderId: id }).filter((line) => isTaken(line) && !this.isOfTemplate(line));
  }

  private isOfTemplate({ repairId }: StoredItem): boolean {
    return this.repairs.get(repairId)?.vehicleId === TEMPLATE_VEHICLE_ID;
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
        if (booked) Object.assign(booked, together(booked, use));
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
const IS_MAKER = `${MAKER} IN (SELECT value FROM json_each(?))`;
const IS_PART = `shopId = ? AND ${PART} = ? AND ${IS_MAKER}`;
const keyOf = ({ shopId, partNumber, manufacturer }: Part) => [shopId, plateKey(partNumber), namesOf(manufacturer)];

/** Some screens name a maker by its key, some by its full name. */
const makerNames = new Map(
  makers.flatMap(({ id, name, fullName }) => {
    const names = [id, name, fullName].map(plateKey);
    return names.map((known) => [known, JSON.stringify(names)]);
  }),
);
const namesOf = (manufacturer: string | null) =>
  makerNames.get(plateKey(manufacturer)) ?? JSON.stringify([plateKey(manufacturer)]);

const timeOf = ({ timeDone, transactionDate }: StoredOrder) => timeDone || transactionDate;

/** What several purchases cost on average. */
function together(one: InventoryTransaction, other: InventoryTransaction) {
  const qty = exact(one.qty + other.qty);
  const [cost, more] = [one, other].map((use) => (use.priceCost ?? 0) * use.qty);
  return { qty, priceCost: toCents((cost + more) / qty) / 100 };
}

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
    qty: qty ?? 1,
    qtyCurrent,
    priceCost,
    priceList,
    poNumber,
  };
}

/** As numbers are compared. Scanners type the code on the box. */
export const numberTyped = (typed: unknown): string => plateKey(partByBarcode(String(typed ?? ''))?.number ?? typed);

/** The usual search for a part: numbers and makers that begin so, or just these. */
export function partConditions({
  partNumber,
  manufacturer,
  exactMatch,
}: Sent<Omit<InventoryFilter, 'category'>>): Condition[] {
  const [number, maker] = [numberTyped(partNumber), plateKey(manufacturer)];
  return exactMatch
    ? [
        [`${PART} = ?`, number],
        [IS_MAKER, maker && namesOf(maker)],
      ]
    : [startsWith(PART, number), startsWith(MAKER, maker)];
}
