import { roundCents } from '#model/money';
import { costed } from '#model/order-cost';
import { inContainers, isCanceled, isComing, isUnbought, kindOfOrder } from '#model/part-order';
import { isFinished } from '#model/repair-status';
import type { Api } from '../frame/resource.ts';
import { partOrderTable, type StoredOrder } from '../tables/part-order.ts';
import { repairItemTable, repairTable, type StoredItem } from '../tables/repair.ts';
import { nextOrderNumber, orderedAgain } from './order-copies.ts';
import { Repairs } from './repairs.ts';
import { Shelf } from './shelf.ts';
import { ShelfLines } from './shelf-lines.ts';
import { ShopConfigs } from './shop-configs.ts';
import { bringsMore, hasLeft, isThereOrComing, type OrderChange, Stock } from './stock.ts';

const isTakenBack = (former: StoredOrder, order: StoredOrder) => isComing(former) && isCanceled(order);

/** What follows from a changed order for the shelf, its lines and their repairs. */
export class OrderChanges {
  private readonly store;
  private readonly stock: Stock;
  private readonly repairs: Repairs;
  private readonly configs: ShopConfigs;
  private readonly shelf: Shelf;
  private readonly shelfLines: ShelfLines;
  private readonly orders;
  private readonly lines;
  private readonly jobs;

  constructor({ store, secrets }: Pick<Api, 'store' | 'secrets'>) {
    this.store = store;
    this.stock = new Stock(store);
    this.repairs = new Repairs({ store, secrets });
    this.configs = new ShopConfigs({ store, secrets });
    this.shelf = new Shelf(store);
    this.shelfLines = new ShelfLines(store);
    this.orders = store.open(partOrderTable);
    this.lines = store.open(repairItemTable);
    this.jobs = store.open(repairTable);
  }

  /** Gives the order as it stands afterwards. `isForRepair`: it is about to be put into one. */
  follow(former: StoredOrder, written: StoredOrder, change: OrderChange = {}, isForRepair = false): StoredOrder {
    if (isCanceled(written) && isThereOrComing(former)) this.noteCosts(former);
    const isTakenUp = isCanceled(former) && !isCanceled(written);
    // Its lines may have changed meanwhile.
    const changed = isTakenUp && written.qty === former.qty ? this.stock.cover(written) : written;
    const order = this.stock.recountOrder(this.repairs.followOrder(former, changed, change), isForRepair);
    this.stock.checkCorrected(former, order);
    this.stock.recountItem(former);
    const { line } = kindOfOrder(order);
    const isOther = line !== kindOfOrder(former).line;
    if (line === 'CM' && (isOther || bringsMore(former, order))) this.deliver(order);
    if (line === 'AP' && (isOther || isTakenBack(former, order))) this.awaitAgain(order);
    return order;
  }

  /** What is sent back leaves out what has left on a car: that was paid for. */
  private noteCosts(bought: StoredOrder): void {
    const left = this.stock.linesOf(bought).filter((line) => hasLeft(line, this.jobs.get(line.repairId)));
    for (const { id } of left) this.lines.merge({ id, partCost: bought.priceCost ?? bought.priceUnit });
  }

  /** The lines that waited for the part have it, and a car that waits for nothing else goes on. */
  private deliver(order: StoredOrder): void {
    for (const line of this.lines.find({ orderId: order.id })) {
      if (line.status === 'PR' || line.status === 'AP') this.lines.follow({ id: line.id, status: 'CM' });
      this.repairs.endWaitingForParts(line.repairId);
    }
    this.shelve(order);
  }

  /** To be called when something came for the shelf: a car may have waited for that, too. */
  shelve(order: StoredOrder): void {
    const item = order.qtyCurrent ? this.stock.itemOf(order) : undefined;
    const waiting = item ? this.shelfLines.linesWithout(item) : [];
    for (const repairId of new Set(waiting.map((line) => line.repairId))) this.repairs.endWaitingForParts(repairId);
  }

  /** Somebody was wrong about that, or has sent it back: the lines of open repairs wait for it again. */
  private awaitAgain(order: StoredOrder): void {
    for (const line of this.lines.find({ orderId: order.id })) {
      const isOver = line.status === 'CM' || (line.status === 'PR' && isCanceled(order));
      if (isOver && !hasLeft(line, this.jobs.get(line.repairId))) this.lines.follow({ id: line.id, status: 'AP' });
      this.repairs.waitForPartsAgain(line.repairId);
    }
  }

  // A car is about to leave with parts that nobody has bought, as far as their orders tell

  /** The lines with such parts. */
  unbought(repairId: number): StoredItem[] {
    return this.repairs.itemsOf(repairId).filter((line) => this.unboughtFor(line));
  }

  private unboughtFor({ type, status, orderId, partCost }: StoredItem): StoredOrder | undefined {
    const order = type === 'P' && status !== 'RJ' && orderId ? this.orders.get(orderId) : undefined;
    // Only the others of its purchase were sent back.
    const isPaidFor = typeof partCost === 'number';
    return order && (isUnbought(order) || (isCanceled(order) && !isPaidFor)) ? order : undefined;
  }

  /**
   * It was fetched over the counter, or isn't the shop's, so that nothing is ordered for its line. Where somebody has
   * received it meanwhile, that stays.
   */
  settle(line: StoredItem, isBought: boolean): void {
    const former = this.unboughtFor(line);
    if (!former) return;
    if (!isBought) {
      const left = this.repairs.updateItem(line, { orderId: null });
      // The question may have come late.
      if (isFinished(this.jobs.get(line.repairId)!)) this.shelf.takeAlso(left);
      return;
    }
    const isForOthers = (former.qty ?? 1) > inContainers(former, line.qty ?? 1);
    const own = isForOthers ? this.orderApart(former, line) : former;
    this.follow(own, this.orders.merge({ id: own.id, status: 'received', timeDone: this.store.now }));
  }

  /** What it was to bring for others is still to be bought. */
  private orderApart(order: StoredOrder, line: StoredItem): StoredOrder {
    const poNumber = nextOrderNumber(this.configs, order.shopId);
    const apart = { ...orderedAgain(order, line.qty ?? 1, order), moreOf: undefined };
    const { id } = this.orders.insert({ ...apart, poNumber, transactionDate: this.store.now });
    this.repairs.updateItem(line, { orderId: id });
    const [left, own] = [this.orders.get(order.id)!, this.orders.get(id)!];
    if (left.qty !== order.qty) {
      // The tax was that of all of them.
      const priceTax = roundCents(Math.max(0, (order.priceTax ?? 0) - (own.priceTax ?? 0)));
      this.orders.follow({ id: left.id, priceTax, ...costed({ ...left, priceTax }) });
    }
    return own;
  }
}
