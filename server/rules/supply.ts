import { roundCents } from '#model/money';
import { costed } from '#model/order-cost';
import { isCanceled, isThere, isUnbought, mayBeBought } from '#model/part-order';
import type { ChangedItem } from '#model/repair';
import { isFinished } from '#model/repair-status';
import type { Api } from '../frame/resource.ts';
import { partOrderTable, type StoredOrder } from '../tables/part-order.ts';
import { repairItemTable, repairTable, type StoredItem } from '../tables/repair.ts';
import { moreOf, nextOrderNumber, orderedAgain, unbought } from './order-copies.ts';
import { ShopConfigs } from './shop-configs.ts';
import { hasLeft, type Source, Stock } from './stock.ts';
import { roundQuantity } from './stock-parts.ts';

type StoredChange = StoredItem & Pick<ChangedItem, 'rest'>;

/**
 * How the lines of repairs get their parts: from their order, from the shelf, or from a further order.
 *
 * `Repairs` writes a line, then calls `Supply.change`, which calls `Stock.takeForLine`. When an order changes,
 * `OrderChanges` calls `Repairs.followOrder`: that changes the order's lines by `Stock.takeAlong`, and has `Supply.find`
 * look for what they lack. `Stock` calls neither of the others, and `Supply` never calls `Repairs`.
 */
export class Supply {
  private readonly store;
  private readonly configs: ShopConfigs;
  private readonly stock: Stock;
  private readonly orders;
  private readonly lines;
  private readonly repairs;

  constructor({ store, secrets }: Pick<Api, 'store' | 'secrets'>) {
    this.store = store;
    this.configs = new ShopConfigs({ store, secrets });
    this.stock = new Stock(store);
    this.orders = store.open(partOrderTable);
    this.lines = store.open(repairItemTable);
    this.repairs = store.open(repairTable);
  }

  /**
   * To be called when a line was written. `missing`: so many more it wants than were bought for it. `last`: of the lines
   * that its user knew.
   */
  change(former: StoredItem, written: StoredItem, { missing, last }: { missing: number; last?: number }): StoredChange {
    const { id, repairId, orderId } = written;
    const [wasRefused, isRefused] = [former, written].map(({ status }) => status === 'RJ');
    const isSameOrder = orderId === former.orderId;
    if (isSameOrder && !wasRefused && isRefused) this.stock.release([former]);
    const isBack = !!orderId && isSameOrder && wasRefused && !isRefused && !isFinished(this.repairs.get(repairId)!);
    const line = isBack
      ? this.wantAgain(written)
      : this.stock.takeForLine(
          missing ? this.lines.follow({ id, qty: roundQuantity(written.qty! - missing) }) : written,
          former,
        );
    const rest = missing && missing - this.addedSince(former, last);
    const added = rest > 0 ? this.addRest(line, rest) : [];
    const orders = added.map(({ orderId }) => this.orders.get(orderId!)!);
    const place = orders.findIndex(isUnbought);
    return place < 0 ? line : { ...line, rest: { line: added[place], orderNumber: orders[place].poNumber } };
  }

  /** How many more of a line's part somebody else has put on the repair meanwhile. */
  private addedSince(line: StoredItem, last = Infinity): number {
    const { repairId, type, workDescription, partNumber, manufacturer } = line;
    const same = this.lines.find({ repairId, type, workDescription, partNumber, manufacturer });
    const added = same.filter(({ id }) => id > last);
    return added.reduce((sum, { status, qty }) => sum + (status === 'RJ' ? 0 : (qty ?? 1)), 0);
  }

  /** What was bought stays as it is. The rest stands below it, from the shelf or still to be ordered. */
  private addRest(line: StoredItem, qty: number, sources = this.sourcesFor(line, qty)): StoredItem[] {
    return sources.map((source) => {
      const restOf = { lineId: line.id, isFromShelf: isThere(this.orders.get(source.orderId!)!) };
      return this.stock.takeForLine(this.lines.insert({ ...moreOf(line), ...source, restOf }));
    });
  }

  /**
   * Whoever types fewer on a line means all of them: the rest that it made goes, as far as nobody has bought it. On an
   * invoice each line stands for itself.
   */
  takeBackRest({ id, repairId }: StoredItem): void {
    const repair = this.repairs.get(repairId);
    for (const line of this.lines.find({ repairId })) {
      const order = line.orderId ? this.orders.get(line.orderId) : undefined;
      const isFree = line.restOf?.isFromShelf || !order || (isUnbought(order) && !mayBeBought(order));
      if (line.restOf?.lineId !== id || !isFree || hasLeft(line, repair)) continue;
      this.lines.remove(line.id);
      this.stock.release([line]);
    }
  }

  /**
   * So many of a line's part: those on the shelf, and a new order for the others. `whole`: the line's order from before it
   * brought fewer, whose tax the new one shares.
   */
  private sourcesFor({ orderId }: StoredItem, qty: number, whole?: StoredOrder): Source[] {
    const bought = this.orders.get(orderId!)!;
    const sources = this.stock.sources(bought, qty);
    const missing = roundQuantity(sources.reduce((left, source) => left - source.qty, qty));
    if (missing <= 0) return sources;
    const poNumber = nextOrderNumber(this.configs, bought.shopId);
    // Unless somebody has corrected it, its tax is that of all of them.
    const isShared = !!whole && whole.priceTax === bought.priceTax && (whole.qty ?? 1) > (bought.qty ?? 1);
    const more = orderedAgain(bought, missing, isShared ? whole : bought);
    const rest = this.orders.insert({ ...more, poNumber, transactionDate: this.store.now });
    if (isShared) {
      // A whole container more may be taxed higher than what is missing.
      const priceTax = roundCents(Math.max(0, (bought.priceTax ?? 0) - (rest.priceTax ?? 0)));
      this.orders.follow({ id: bought.id, priceTax, ...costed({ ...bought, priceTax }) });
    }
    return [...sources, { orderId: rest.id, qty: missing }];
  }

  private supplyOtherwise(line: StoredItem, missing: number, whole?: StoredOrder): void {
    const { id, qty } = line;
    if (missing < (qty ?? 1)) {
      const left = this.lines.follow({ id, qty: roundQuantity((qty ?? 1) - missing) });
      this.addRest(left, missing, this.sourcesFor(left, missing, whole));
      return;
    }
    const [first, ...others] = this.sourcesFor(line, missing, whole);
    const moved = this.lines.follow({ id, ...first });
    // It is yet to come, whatever was there before.
    if (this.stock.isMissing({ ...moved, status: 'AP' })) this.lines.follow({ id, status: moreOf(line).status });
    this.addRest(line, 0, others);
  }

  /** Gets a line the pieces that are `missing` from its own order, which was `whole` before. */
  find(line: StoredItem, missing: number, whole?: StoredOrder): StoredItem {
    if (missing) this.supplyOtherwise(line, missing, whole);
    return this.stock.takeForLine(this.lines.get(line.id)!, line);
  }

  /** More came than was counted at first: it is for the lines that wait for the rest. */
  endRests(former: StoredOrder, order: StoredOrder): void {
    const rests = this.stock.restsOf(order);
    for (const line of rests.flatMap((rest) => this.stock.linesOf(rest))) {
      const wanted = line.qty ?? 1;
      const qty = Math.min(wanted, this.stock.unusedOf(order));
      if (qty <= 0 || isFinished(this.repairs.get(line.repairId)!)) continue;
      const source = { orderId: order.id, qty };
      const isWhole = qty === wanted;
      const parted = line.restOf && isUnbought(order) ? this.lines.get(line.restOf.lineId) : undefined;
      if (isWhole && parted?.orderId === order.id) {
        // Nothing has come of its being parted.
        this.lines.remove(line.id);
        this.stock.release([line]);
        this.lines.follow({ id: parted.id, qty: roundQuantity((parted.qty ?? 1) + qty) });
        continue;
      }
      const changes = isWhole ? source : { qty: roundQuantity(wanted - qty) };
      this.stock.takeForLine(this.lines.follow({ id: line.id, ...changes }), line);
      if (!isWhole) this.addRest(line, qty, [source]);
    }
    const ended = rests.filter(({ id }) => isCanceled(this.orders.get(id)!));
    if (!ended.length || order.priceTax !== former.priceTax) return;
    // They had their share of it.
    const priceTax = roundCents(ended.reduce((sum, rest) => sum + (rest.priceTax ?? 0), order.priceTax ?? 0));
    this.orders.follow({ id: order.id, priceTax, ...costed({ ...order, priceTax }) });
  }

  /** The customer has said no, and then yes: the part is ordered again. */
  private wantAgain(line: StoredItem): StoredItem {
    const order = line.orderId ? this.orders.get(line.orderId) : undefined;
    if (order && isCanceled(order)) this.orders.follow({ ...unbought(order), id: order.id, status: 'suggested' });
    else if (order) this.stock.orderMore(order, line);
    this.stock.recount([line.orderId]);
    return this.again([line])[0];
  }

  /** To be called for lines that came back, or are wanted again. A finished repair stays as its customer knows it. */
  again(lines: StoredItem[]): StoredItem[] {
    return lines.map((line) => {
      if (isFinished(this.repairs.get(line.repairId)!)) return line;
      // Another part can be found for it.
      if (line.orderId && !this.orders.get(line.orderId)) this.lines.merge({ id: line.id, orderId: null });
      return this.find(line, this.stock.lacking(line));
    });
  }
}
