import { newItem } from '#model/inventory';
import { sellsAt } from '#model/order-cost';
import { inContainers, isCanceled, isComing, isIncome, isThere, isUnbought, mayBeBought } from '#model/part-order';
import { isAgreed, type RepairItem } from '#model/repair';
import { isFinished } from '#model/repair-status';
import { STOCK_VEHICLE_ID, TEMPLATE_VEHICLE_ID } from '#model/vehicle';
import { partByNumber } from '../catalogue/parts.ts';
import { Failure } from '../frame/failure.ts';
import { readRecord } from '../frame/fields.ts';
import type { Store } from '../frame/store.ts';
import { plateKey } from '../frame/texts.ts';
import { inventoryFields, inventoryTable, type StoredInventoryItem } from '../tables/inventory.ts';
import { partOrderTable, type StoredOrder } from '../tables/part-order.ts';
import { repairItemTable, repairTable, type StoredItem, type StoredRepair } from '../tables/repair.ts';
import { moreOf, withQuantity } from './order-copies.ts';
import { isOfCustomer, sellPrice, shelfPriceFor } from './sell-prices.ts';
import { ShelfLines } from './shelf-lines.ts';
import { configTable } from './shop-configs.ts';
import { IS_PART, isPieces, keyOf, type Part, roundQuantity, timeOf } from './stock-parts.ts';

const notEnough = () => new Failure(409, 'ORDER.ERROR', 'NOT_ENOUGH', "There isn't enough stock for this quantity.");

export const isThereOrComing = (order: StoredOrder) => isThere(order) || isComing(order);

/** More has come, or will, than was thought. */
export const bringsMore = (former: StoredOrder, order: StoredOrder) =>
  !isCanceled(order) && (order.qty ?? 1) > (former.qty ?? 1);

const leftOf = ({ qtyCurrent }: StoredOrder) => qtyCurrent ?? 0;

const sumOf = (parts: { qty: number | null }[]) => parts.reduce((sum, { qty }) => sum + (qty ?? 1), 0);

/** What goes back is not ordered. */
const wantedBy = (lines: Pick<RepairItem, 'qty'>[]) => lines.reduce((sum, { qty }) => sum + Math.max(0, qty ?? 1), 0);

/** A refused part stays on the shelf. */
const isTaken = ({ type, status }: Pick<RepairItem, 'type' | 'status'>) => type === 'P' && status !== 'RJ';

/** Those that a line has of an order. */
const takenBy = (line: StoredItem | undefined, { id }: StoredOrder) =>
  line && isTaken(line) && line.orderId === id ? (line.qty ?? 1) : 0;

/** What comes in boxes rarely comes as many as a line wants: the others are for the shelf. */
const isInBoxes = (order: StoredOrder | undefined) => order?.type === 'C' && !isThere(order);

const hasAgreedPrice = (line: Pick<RepairItem, 'status' | 'workPrice'>) => isAgreed(line) && !!line.workPrice;

/** Its part is on a car that has left the shop, also where its invoice is corrected just now. */
export const hasLeft = ({ status }: Pick<RepairItem, 'status'>, repair: StoredRepair | undefined) =>
  isFinished(repair) || (!!repair?.firstEnded && status === 'CM');

/** Where so many of a part come from. */
export type Source = Pick<StoredItem, 'orderId'> & { qty: number };

export interface OrderChange {
  /** Somebody has typed its sell price: the customer pays that, whatever was agreed. */
  isPriceTyped?: boolean;
  /** The supplier has no more; the line still wants what is missing. */
  isShort?: boolean;
}

/**
 * What the shop has of its parts. All of it came with an order, or was taken in without one, and each line of a repair
 * takes from one of these: so the figures follow from the movements, and are counted anew after each of them.
 */
export class Stock {
  private readonly store;
  private readonly orders;
  private readonly items;
  private readonly lines;
  private readonly repairs;
  private readonly configs;
  private readonly shelfLines: ShelfLines;

  constructor(store: Store) {
    this.store = store;
    this.orders = store.open(partOrderTable);
    this.items = store.open(inventoryTable);
    this.lines = store.open(repairItemTable);
    this.repairs = store.open(repairTable);
    this.configs = store.open(configTable);
    this.shelfLines = new ShelfLines(store);
  }

  /** An approved line whose own order is chosen once more keeps its quantity and its price. */
  chosenAnew(line: StoredItem, changes: Partial<StoredItem>): Partial<StoredItem> {
    const { orderId, qty: _qty, workPrice: _price, ...others } = changes;
    return orderId && orderId === line.orderId && isAgreed(line) ? others : changes;
  }

  /**
   * The changes of a line, completed where they choose another part for it: that brings its price and quantity, unless
   * the customer has approved others. `isPriceTyped`: somebody has typed the order's price for this line.
   */
  chosen(line: StoredItem, changes: Partial<StoredItem>, isPriceTyped = false): Partial<StoredItem> {
    const { orderId } = changes;
    const isOther = !!orderId && orderId !== line.orderId && line.type === 'P';
    const order = isOther ? this.orders.get(orderId) : undefined;
    if (!order) return changes;
    const { workPrice = (isThere(order) ? this.priceFor(order, line) : order.priceList) ?? line.workPrice } = changes;
    if (isPriceTyped) this.orders.merge({ id: order.id, isPriceTyped: false });
    if (!isAgreed(line)) return { ...changes, workPrice, ...(isInBoxes(order) && { qty: line.qty ?? 1 }) };
    // It is yet to come, whatever was there before.
    const isAwaited = line.status === 'CM' && !isThere(order) && !isFinished(this.repairs.get(line.repairId)!);
    return {
      ...(isAwaited && { status: 'AP' }),
      ...changes,
      workPrice: isPriceTyped ? order.priceList : line.workPrice || workPrice,
      qty: line.qty ?? 1,
    };
  }

  /**
   * Takes the part of a line out of its order; to be called after each write of a line. Where that order has too few left,
   * other orders of the same part fill in. Fails when the shop doesn't have that many.
   */
  takeForLine(written: StoredItem, former?: StoredItem): StoredItem {
    const isOther = former?.orderId !== written.orderId;
    if (former && isOther) this.release([former]);
    const chosen = written.orderId ? this.orders.get(written.orderId) : undefined;
    if (!chosen) return written;
    const isOrderedForIt = isOther && !isThere(chosen) && !chosen.isForLine;
    const stored = isOrderedForIt ? this.orders.merge({ id: chosen.id, isForLine: true }) : chosen;
    const line = isOther ? this.countedLike(stored, written) : written;
    const order = this.recountOrder(this.goAlong(stored, line, isOther ? undefined : former));
    this.shelveComing(order);
    const isMore = takenBy(line, order) > takenBy(former, order);
    return isMore && this.isOverdrawn(order) ? this.spread(order, line, isOther) : line;
  }

  /** Takes them from several orders, each with a line of its own. */
  private spread(order: StoredOrder, line: StoredItem, isChosen: boolean): StoredItem {
    // The line is about to be placed anew: what it has taken itself is free again.
    this.lines.merge({ id: line.id, orderId: null });
    this.count(order);
    const sources = this.sources(order, line.qty ?? 1);
    if (roundQuantity((line.qty ?? 1) - sumOf(sources))) throw notEnough();
    const [first, ...others] = sources;
    for (const source of others) {
      const other = this.orders.get(source.orderId!)!;
      const workPrice = isChosen && !isAgreed(line) ? this.priceFor(other, line) : line.workPrice;
      const restOf = isChosen ? undefined : { lineId: line.id, isFromShelf: true };
      this.lines.insert({ ...moreOf(line), ...source, workPrice, restOf });
    }
    const moved = this.lines.merge({ id: line.id, ...first });
    this.recount([order.id, first.orderId, ...others.map(({ orderId }) => orderId)]);
    return moved;
  }

  private priceFor(order: StoredOrder, { repairId }: StoredItem): number | null {
    return shelfPriceFor(this.store, order, this.repairs.get(repairId));
  }

  /** Where so many can be taken from: one order that has them all, or else several, the oldest first. */
  sources(order: StoredOrder, qty: number): Source[] {
    const whole = this.spare(order, qty);
    if (whole) return [{ orderId: whole.id, qty }];
    let missing = qty;
    return this.samePart(order).flatMap((other) => {
      const taken = Math.min(missing, leftOf(other));
      if (taken <= 0) return [];
      missing = roundQuantity(missing - taken);
      return [{ orderId: other.id, qty: taken }];
    });
  }

  /** An order follows the price and the quantity of its line until it is bought. What it brings for others stays in it. */
  private goAlong(order: StoredOrder, line: StoredItem, former?: StoredItem): StoredOrder {
    if (!isUnbought(order) || !isTaken(line) || this.isOfTemplate(line)) return order;
    const [before, now] = [former ?? line, line].map((one) => inContainers(order, wantedBy([one])));
    const isPriced = former ? line.workPrice !== former.workPrice : hasAgreedPrice(line);
    const priced = isPriced ? this.withPrice(order, line.workPrice) : order;
    return this.cover(priced, now - before);
  }

  /** Raises the quantity of an order by so many, and at least to what its lines want. */
  cover(order: StoredOrder, more = 0): StoredOrder {
    const former = order.qty ?? 1;
    const qty = roundQuantity(Math.max(former + more, inContainers(order, wantedBy(this.linesOf(order)))));
    return qty === former ? order : this.orders.follow({ ...withQuantity(order, qty), id: order.id });
  }

  /** The oldest purchase of an order's part that has so many left. */
  private spare(order: StoredOrder, qty: number): StoredOrder | undefined {
    return this.samePart(order).find((other) => leftOf(other) >= qty);
  }

  /** A filter and a wiper without a number are not the same part. */
  private samePart(order: StoredOrder): StoredOrder[] {
    return this.ordersOf(order).filter(({ id }) => id === order.id || plateKey(order.partNumber));
  }

  /** More was taken from it than it has brought. */
  private isOverdrawn(order: StoredOrder): boolean {
    return isThere(order) && this.unusedOf(order) < 0;
  }

  /** How many more a line wants than were bought for it. */
  missing(line: StoredItem, { qty, orderId = line.orderId }: Partial<StoredItem>): number {
    if (orderId && orderId !== line.orderId) {
      return line.type === 'P' && (isAgreed(line) || isInBoxes(this.orders.get(orderId)))
        ? Math.max(0, roundQuantity((line.qty ?? 1) - (qty ?? line.qty ?? 1)))
        : 0;
    }
    const order = orderId === line.orderId && orderId ? this.orders.get(orderId) : undefined;
    if (!order || !isThereOrComing(order) || !isTaken(line) || this.isOutgo(line)) return 0;
    if (!qty || qty <= (line.qty ?? 1)) return 0;
    if (isThere(order) && this.spare(order, qty)) return 0;
    return Math.max(0, roundQuantity(qty - (line.qty ?? 1) - this.unusedOf(order)));
  }

  /** How many pieces a restored line lacks: others may have taken them while it was away. */
  lacking(line: StoredItem): number {
    const order = line.orderId ? this.orders.get(line.orderId) : undefined;
    if (!order || !isThereOrComing(order) || !isTaken(line) || this.isOfTemplate(line)) return 0;
    return Math.min(line.qty ?? 1, Math.max(0, -this.unusedOf(order)));
  }

  /**
   * What an order changes on its lines: its part and, until it is bought, its price and quantity where nobody has agreed
   * to others. Gives each line that was changed, and how many of its part it lacks now. Lines of finished repairs stay as
   * they are.
   */
  takeAlong(
    former: StoredOrder,
    order: StoredOrder,
    { isPriceTyped, isShort }: OrderChange,
  ): [line: StoredItem, missing: number][] {
    if (isCanceled(order)) return [];
    const { partNumber, manufacturer, priceList } = order;
    const isOtherPart = partNumber !== former.partNumber || manufacturer !== former.manufacturer;
    const isCounted = (order.qty ?? 1) !== (former.qty ?? 1) || (isThere(order) && !isThere(former));
    if (isCounted) this.count(order);
    const all = this.linesOf(order);
    const lines = all.filter((line) => !isFinished(this.repairs.get(line.repairId)!) && !this.isOutgo(line));
    let left = roundQuantity(this.unusedOf(order) + sumOf(lines));
    return lines.flatMap((line): [StoredItem, number][] => {
      const wanted = line.qty ?? 1;
      const isFree = isUnbought(former) && !isThere(order) && !isAgreed(line) && !isShort && !isInBoxes(order);
      const isSame = isFree && all.length === 1 && wanted === (former.qty ?? 1);
      const got = !isCounted ? wanted : isSame ? left : Math.max(0, Math.min(wanted, left));
      left = roundQuantity(left - got);
      const isPriced = isPriceTyped || (isUnbought(former) && !hasAgreedPrice(line));
      // Whoever booked it in at a wrong price may have offered it at that.
      const isOffered = isIncome(order) && !isAgreed(line) && line.workPrice === this.priceFor(former, line);
      const workPrice = isOffered
        ? this.priceFor(order, line)
        : isPriced && priceList !== former.priceList
          ? priceList
          : line.workPrice;
      const changes = {
        ...(isFree && got !== wanted && { qty: got }),
        ...(workPrice !== line.workPrice && { workPrice }),
        ...(isOtherPart && { partNumber, manufacturer }),
      };
      const missing = isFree ? 0 : roundQuantity(wanted - got);
      const isChanged = Object.keys(changes).length > 0;
      if (!isChanged && !missing) return [];
      return [[isChanged ? this.lines.follow({ id: line.id, ...changes }) : line, missing]];
    });
  }

  /** What is still to be bought because it brings too few. */
  restsOf(order: StoredOrder): StoredOrder[] {
    return this.orders.query(IS_PART, keyOf(order)).filter((other) => other.moreOf === order.id && isUnbought(other));
  }

  /** The approved line that sets the price of its order, until that is bought. */
  agreedLine(order: StoredOrder): StoredItem | undefined {
    return isUnbought(order) ? this.linesOf(order).find(hasAgreedPrice) : undefined;
  }

  /** To be called after an order was priced anew: what a customer has approved holds. */
  withAgreedPrice(former: StoredOrder, order: StoredOrder): StoredOrder {
    const isStale = !!order.usualPrice && order.priceList !== former.priceList;
    const priced = isStale ? this.orders.merge({ id: order.id, usualPrice: null }) : order;
    const line = this.agreedLine(order);
    return line ? this.withPrice(priced, line.workPrice) : priced;
  }

  /** Gives an order one customer's price, and notes the usual one, at which others buy what is left. */
  private withPrice(order: StoredOrder, priceList: number | null): StoredOrder {
    if (priceList === order.priceList) return order;
    return this.orders.follow({ id: order.id, priceList, usualPrice: order.usualPrice ?? order.priceList });
  }

  /** Orders nothing more for lines that are gone or refused. Gives each of their orders as it was and as it is. */
  release(lines: StoredItem[]): [former: StoredOrder, order: StoredOrder][] {
    const ids = new Set(lines.map(({ orderId }) => orderId));
    const orders = [...ids].flatMap((id) => (id && this.orders.get(id)) || []);
    return orders.map((order) => {
      const left = this.recountOrder(isUnbought(order) ? this.orderLess(order, lines) : order);
      this.shelveComing(left);
      return [order, left];
    });
  }

  /** What no line wants any more comes all the same: nobody is to buy it a second time. */
  private shelveComing(order: StoredOrder): void {
    if (isComing(order) && this.unusedOf(order) > 0) this.shelve(order);
  }

  /** To be called when an order is bought. It can't be on a car that has left before. */
  keepFromFinished(order: StoredOrder): void {
    const left = this.linesOf(order).filter(({ repairId }) => isFinished(this.repairs.get(repairId)!));
    for (const { id } of left) this.lines.merge({ id, orderId: null });
    if (left.length) this.shelveComing(order);
  }

  /** Takes off what was for these lines alone, and cancels the order when nothing else is in it. */
  private orderLess(order: StoredOrder, gone: StoredItem[]): StoredOrder {
    if (mayBeBought(order)) return order;
    // What was refused before is off already, and so may be what somebody has just taken off the order.
    const less = this.orderedFor(order, gone.filter(isTaken));
    const left = roundQuantity(Math.max((order.qty ?? 1) - less, inContainers(order, wantedBy(this.linesOf(order)))));
    const changes = left > 0 ? withQuantity(order, left) : ({ status: 'canceled' } as const);
    return this.orders.follow({ ...changes, id: order.id });
  }

  /** Orders again for a line that was refused and is wanted after all. */
  orderMore(order: StoredOrder, line: StoredItem): void {
    const isStillOrdered = mayBeBought(order);
    if (isUnbought(order) && isTaken(line)) this.cover(order, isStillOrdered ? 0 : this.orderedFor(order, [line]));
  }

  /** How many fewer are to be ordered without these lines. Others may need the same container. */
  private orderedFor(order: StoredOrder, lines: StoredItem[]): number {
    const own = lines.filter(({ orderId }) => orderId === order.id);
    const others = this.linesOf(order).filter(({ id }) => !own.some((line) => line.id === id));
    const [all, rest] = [[...others, ...own], others].map((wanted) => inContainers(order, wantedBy(wanted)));
    return roundQuantity(all - rest);
  }

  /** Gives a line the unit of its part, such as quarts of oil: a new line says pieces. */
  private countedLike({ qtyUom }: StoredOrder, line: StoredItem): StoredItem {
    return isPieces(line.qtyUom) && !isPieces(qtyUom) ? this.lines.merge({ id: line.id, qtyUom }) : line;
  }

  /** A car waits for it. */
  isMissing(line: StoredItem): boolean {
    return isTaken(line) && !this.hasPart(line);
  }

  /** Taken from the shelf, still lying there for it, or delivered since. */
  private hasPart(line: StoredItem): boolean {
    const { status, orderId, qty } = line;
    if (status === 'CM') return true;
    const order = orderId ? this.orders.get(orderId) : undefined;
    return order ? isThere(order) : this.shelfLines.comingTo(line) >= (qty ?? 1);
  }

  /** To be called after a change that can't be refused, such as a line that is gone. */
  recount(orderIds: (number | null | undefined)[]): void {
    for (const id of new Set(orderIds)) {
      const order = id ? this.orders.get(id) : undefined;
      if (order) this.recountOrder(order);
    }
  }

  /** Refuses to correct an order to fewer pieces than were used. */
  checkCorrected(former: StoredOrder, order: StoredOrder): void {
    const isFewer = isThere(former) && (order.qty ?? 1) < (former.qty ?? 1);
    if (isFewer && this.isOverdrawn(order)) throw notEnough();
  }

  /**
   * Counts what is left of an order, and of its part in stock; to be called after every change of an order. `isForRepair`:
   * it is about to be put into one, so that nothing of it goes to the shelf.
   */
  recountOrder(order: StoredOrder, isForRepair = false): StoredOrder {
    const counted = this.count(this.withUsualPrice(order));
    if (leftOf(counted) > 0 && !isForRepair) this.shelve(counted);
    this.watch(counted);
    this.recountItem(counted);
    return counted;
  }

  /** An order that was made for one customer may have had their price from the start: the usual one is worked out. */
  private withUsualPrice(order: StoredOrder): StoredOrder {
    if (order.usualPrice || !order.priceCost) return order;
    const isHis = (line: StoredItem) => hasAgreedPrice(line) && line.workPrice === order.priceList;
    const isMadeForLine = !isThere(order) && this.linesOf(order).some(isHis);
    if (!isMadeForLine && !isOfCustomer(this.store, order)) return order;
    const usualPrice = sellPrice(this.store, order).priceList;
    return usualPrice === order.priceList ? order : this.orders.merge({ id: order.id, usualPrice });
  }

  /** How many pieces of an order no line has, also before they arrive. */
  unusedOf(order: StoredOrder): number {
    return roundQuantity((order.qty ?? 1) - sumOf([...this.linesOf(order), ...(order.fitted ?? [])]));
  }

  /** Bought and not there yet, without what repairs take of it. */
  coming(part: Part): number {
    const bought = this.orders.query(IS_PART, keyOf(part)).filter(isComing);
    return roundQuantity(bought.reduce((sum, order) => sum + Math.max(0, this.unusedOf(order)), 0));
  }

  /**
   * To be called when repairs are deleted. Those of finished ones, also of one that is taken up again, have their parts on
   * a car: they don't come back.
   */
  keepFitted(lines: StoredItem[], repairs: StoredRepair[]): void {
    for (const line of lines) {
      const { id: lineId, repairId, orderId, qty, workPrice } = line;
      const repair = repairs.find(({ id }) => id === repairId);
      const order = orderId && hasLeft(line, repair) && isTaken(line) ? this.orders.get(orderId) : undefined;
      // One that was never bought is not on it.
      if (!order || !isThereOrComing(order)) continue;
      const part = { lineId, qty, workPrice, number: repair!.invoice ?? repairId, time: repair!.timeStarted };
      this.orders.merge({ id: order.id, fitted: [...(order.fitted ?? []), part] });
    }
  }

  /** To be called when those repairs are restored: their lines take the parts again. */
  forgetFitted(lines: StoredItem[]): void {
    for (const { id, orderId } of lines) {
      const order = orderId ? this.orders.get(orderId) : undefined;
      if (order?.fitted)
        this.orders.merge({ id: order.id, fitted: order.fitted.filter(({ lineId }) => lineId !== id) });
    }
  }

  /** Fewer may have come than a car has left with: the others were not from here. */
  private count(order: StoredOrder): StoredOrder {
    const qtyCurrent = isThere(order) ? Math.max(0, this.unusedOf(order)) : 0;
    return qtyCurrent === order.qtyCurrent ? order : this.orders.merge({ id: order.id, qtyCurrent });
  }

  /** Makes the stock item of a part that is new to the shop. */
  private shelve(order: StoredOrder): void {
    if (!plateKey(order.partNumber) || this.itemOf(order)) return;
    const { shopId, partNumber, manufacturer, description, priceCost, priceCore, qtyUom } = order;
    const priceList = sellsAt(order);
    const { category, specification } = partByNumber(partNumber ?? '', manufacturer ?? '') ?? {};
    const part = { partNumber, manufacturer, description, priceCost, priceCore, priceList, category, specification };
    const accounts = this.configs.find({ shopId, appArea: 'AUTOPARTS_SALES_ACCOUNT' });
    const usual = { ...newItem, qtyUnit: qtyUom || newItem.qtyUnit, salesAccount: accounts.at(-1)?.paramValue };
    // The shop may never want it again.
    const isLeftover = !!order.isForLine;
    const level = isLeftover ? { qtyNotification: null } : {};
    const record = readRecord(inventoryFields, { ...usual, ...part, ...level });
    this.items.insert({ ...record, shopId, qtyCurrent: 0, isLeftover });
  }

  /** What is bought for the shelf is to be there. */
  private watch(order: StoredOrder): void {
    const item = order.isForLine || !isThere(order) ? undefined : this.itemOf(order);
    if (!item?.isLeftover) return;
    const { qtyNotification } = newItem;
    this.items.merge({ id: item.id, isLeftover: false, qtyNotification: item.qtyNotification ?? qtyNotification });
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
    const last = orders.findLast((order) => order.priceCost);
    // What came without a price gets none here: it is worked out with each sale, and a corrected import may bring one.
    const priceOf = (order: StoredOrder) =>
      sellsAt(order) == null ? null : shelfPriceFor(this.store, order, undefined);
    const { priceCost, priceList } = last ? { ...last, priceList: priceOf(last) } : item;
    const left = orders.reduce((sum, order) => sum + leftOf(order), 0);
    const figures = { priceCost, priceList, qtyCurrent: Math.max(0, roundQuantity(left)) };
    const isSame = Object.entries(figures).every(([name, value]) => item[name as keyof typeof figures] === value);
    return isSame ? item : this.items.merge({ id: item.id, ...figures });
  }

  /** To be called after the shop's price rules have changed: what came at cost follows them. */
  priceAnew(shopId: number): void {
    const isAtCost = "shopId = ? AND data ->> '$.qtyCurrent' > 0 AND data ->> '$.priceList' = data ->> '$.priceCost'";
    for (const order of this.orders.query(isAtCost, [shopId])) this.recountItem(order);
  }

  /** Counts each order of an item anew, and then the item. */
  recountAll(item: StoredInventoryItem): StoredInventoryItem | undefined {
    for (const order of this.ordersOf(item)) this.count(order);
    return this.recountItem(item);
  }

  /** The last purchase of a part, also of one that is still to be bought. */
  lastOrderOf(part: Part): number {
    return Math.max(0, ...this.orders.query(IS_PART, keyOf(part)).map(({ id }) => id));
  }

  /** A corrected number or maker is corrected on what came, or still comes, under the former one, and on its open lines. */
  rename(former: StoredInventoryItem, { partNumber, manufacturer }: StoredInventoryItem): void {
    if (partNumber === former.partNumber && manufacturer === former.manufacturer) return;
    for (const order of this.orders.query(IS_PART, keyOf(former))) {
      // Whoever made the item may have given it the number of another part.
      if (order.id <= (former.madeAfter ?? 0)) continue;
      // Older items have a dash for a number, which all orders without one seem to share.
      if (!plateKey(order.partNumber) && order.partNumber !== former.partNumber) continue;
      this.takeAlong(order, this.orders.merge({ id: order.id, partNumber, manufacturer }), {});
    }
  }

  /** What the item came with, the oldest first. */
  ordersOf(part: Part): StoredOrder[] {
    return this.orders
      .query(IS_PART, keyOf(part))
      .filter(isThere)
      .sort((one, other) => timeOf(one) - timeOf(other) || one.id - other.id);
  }

  /** The lines that take from an order, or will. Templates only name their parts. */
  linesOf({ id }: StoredOrder): StoredItem[] {
    return this.lines.find({ orderId: id }).filter((line) => isTaken(line) && !this.isOfTemplate(line));
  }

  private isOfTemplate({ repairId }: StoredItem): boolean {
    return this.repairs.get(repairId)?.vehicleId === TEMPLATE_VEHICLE_ID;
  }

  /** It left the stock without a repair: no more of it is ordered. */
  private isOutgo({ repairId }: StoredItem): boolean {
    return this.repairs.get(repairId)?.vehicleId === STOCK_VEHICLE_ID;
  }
}
