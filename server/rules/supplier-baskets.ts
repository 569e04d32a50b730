import type { NexpartBasketRequest, NexpartQuery } from '#model/part';
import { costed } from '#model/order-cost';
import { isUnbought } from '#model/part-order';
import type { RepairItem } from '#model/repair';
import { isFinished } from '#model/repair-status';
import { carOf, decodeVin } from '../cars/cars.ts';
import { type Offer, offerOf } from '../catalogue/offers.ts';
import { type CataloguePart, describe, partByNumber, searchParts } from '../catalogue/parts.ts';
import { randomText } from '../frame/access.ts';
import { Failure } from '../frame/failure.ts';
import { readRecord } from '../frame/fields.ts';
import type { Api, Sent } from '../frame/resource.ts';
import type { Store } from '../frame/store.ts';
import { partOrderFields, partOrderTable, type StoredOrder } from '../tables/part-order.ts';
import { itemFields, repairTable, type StoredRepair } from '../tables/repair.ts';
import { type BasketLine, basketTable, type StoredAccount, type SupplierBasket } from '../tables/supplier.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { nextOrderNumber } from './order-copies.ts';
import { Repairs } from './repairs.ts';
import { customersCalc, sellPrice } from './sell-prices.ts';
import { ShopConfigs } from './shop-configs.ts';
import { Stock } from './stock.ts';
import { suppliers } from './suppliers.ts';
import { linesFor } from './waiting-lines.ts';

/** Whose basket it is, and what for. */
export type Purpose = Pick<SupplierBasket, 'shopId' | 'workerId' | 'accountId' | 'repairId' | 'orderId'>;

export interface OfferedPart {
  part: CataloguePart;
  offer: Offer;
}

const HOUR = 3_600_000;
const KEPT = 30 * 24 * HOUR;
const LONGEST_LIST = 40;
const MOST = 99;

const emptyBasket = () =>
  new Failure(409, 'NEXPART.ERROR', 'NO_RECORD_ORDER.ERROR', 'No parts were ordered there.', 'WARNING');

export const keyOf = ({ partNumber, manufacturer }: BasketLine) => `${partNumber}|${manufacturer}`;
const isPart =
  ({ part }: OfferedPart) =>
  ({ partNumber, manufacturer }: BasketLine) =>
    partNumber === part.number && manufacturer === part.manufacturer;

/** Suppliers that a shop has named itself sell what such suppliers do. */
const sellerOf = (supplierId: string) => (supplierId.includes('MORE_') ? 'VALLEY_NEXP' : supplierId);

/** The catalogs of suppliers in which a basket is filled, and what becomes of it. */
export class SupplierBaskets {
  private readonly store: Store;
  private readonly baskets;
  private readonly orders;
  private readonly repairs;
  private readonly configs;
  private readonly stock;

  constructor({ store, secrets }: Pick<Api, 'store' | 'secrets'>) {
    this.store = store;
    this.baskets = store.open(basketTable);
    this.orders = store.open(partOrderTable);
    this.repairs = new Repairs({ store, secrets });
    this.configs = new ShopConfigs({ store, secrets });
    this.stock = new Stock(store);
  }

  /** The same one for the same purpose, so that nothing in it is lost. */
  open(
    purpose: Purpose,
    account: StoredAccount,
    { description, vehicleId, vinCode, repairItemId }: Sent<NexpartQuery>,
  ): SupplierBasket {
    const time = Date.now();
    for (const { id, lines } of this.baskets.query("accountId = ? AND data ->> '$.time' < ?", [
      account.id,
      time - KEPT,
    ])) {
      if (!lines.length) this.baskets.remove(id);
    }
    const vehicle = this.store.ofShop(purpose.shopId, vehicleTable, vehicleId);
    const wanted = String(description ?? '');
    const asked = { wanted, repairItemId: Number(repairItemId) || null };
    const search = { ...asked, keyword: wanted, vehicleId: vehicle?.id ?? null, vin: String(vinCode ?? ''), time };
    const known = this.baskets.first(purpose as Partial<SupplierBasket>);
    // What has been bought there waits to be fetched. Orders may have been changed since.
    if (known?.isPlaced) return known;
    const added = known?.lines.filter(({ orderId }) => !orderId) ?? [];
    const lines = [...this.toBeBought(purpose, account), ...added];
    return known
      ? this.baskets.merge({ ...search, lines, id: known.id })
      : this.baskets.insert({ ...purpose, ...search, lines, isPlaced: false, key: randomText(24) });
  }

  /** An order that came from here is bought here, together with the others of its basket. */
  private toBeBought({ orderId }: Purpose, account: StoredAccount): BasketLine[] {
    const order = orderId ? this.orders.get(orderId) : undefined;
    if (!order || order.supplierCode !== codeOf(account)) return [];
    const others = order.extTransaction
      ? this.orders
          .find({ shopId: account.shopId })
          .filter(({ extTransaction }) => extTransaction === order.extTransaction)
      : [order];
    return others
      .filter(isUnbought)
      .sort((one, other) => Number(other.id === order.id) - Number(one.id === order.id))
      .map(({ id, partNumber, manufacturer, qty }) => ({
        partNumber: partNumber ?? '',
        manufacturer: manufacturer ?? '',
        qty: qty ?? 1,
        orderId: id,
      }));
  }

  // Its page

  byKey(key: string): SupplierBasket | undefined {
    return this.baskets.first({ key });
  }

  offers({ keyword, vehicleId, vin }: SupplierBasket, { supplierId }: StoredAccount): OfferedPart[] {
    const vehicle = vehicleId ? this.store.open(vehicleTable).get(vehicleId) : undefined;
    const car = vehicle ? carOf(vehicle) : decodeVin(vin)[0];
    return searchParts(keyword, car)
      .flatMap((part) => offered(supplierId, part) ?? [])
      .slice(0, LONGEST_LIST);
  }

  search({ id }: SupplierBasket, keyword: string): SupplierBasket {
    return this.baskets.merge({ id, keyword });
  }

  /**
   * So many are wanted of the parts in the basket, and of others that might come into it: as many as their lines say, or
   * the order that looks for its part.
   */
  wanted({ lines, ...basket }: SupplierBasket, others: CataloguePart[] = []): number[] {
    const isNew = ({ orderId }: BasketLine) => !orderId;
    const names = [...lines.filter(isNew).map(nameOf), ...others.map(({ name }) => name)];
    const { repairId, orderId } = basket;
    const asking = orderId && !lines.some((line) => line.orderId === orderId) ? this.orders.get(orderId) : undefined;
    const waiting = repairId ? linesFor(this.repairs.itemsOf(repairId), names, basket) : [asking];
    const counts = names.map((_, place) => waiting[place]?.qty ?? 1);
    return [...lines.map((line) => (isNew(line) ? counts.shift()! : line.qty)), ...counts];
  }

  /** How many more of an offered part are wanted, at least one. */
  missing(basket: SupplierBasket, found: OfferedPart): number {
    const place = basket.lines.findIndex(isPart(found));
    const wanted = place < 0 ? this.wanted(basket, [found.part]).at(-1)! : this.wanted(basket)[place];
    return Math.max(1, wanted - (basket.lines[place]?.qty ?? 0));
  }

  add(basket: SupplierBasket, found: OfferedPart, count = this.missing(basket, found)): SupplierBasket {
    const { id, lines } = basket;
    const isSame = isPart(found);
    const { number: partNumber, manufacturer } = found.part;
    const line = lines.find(isSame) ?? { partNumber, manufacturer, qty: 0, orderId: null };
    const more = { ...line, qty: Math.min(line.qty + count, MOST) };
    const isThere = lines.some(isSame);
    return this.baskets.merge({
      id,
      lines: isThere ? lines.map((one) => (one === line ? more : one)) : [...lines, more],
    });
  }

  /** Not by its place: whoever presses twice would lose the next one too. */
  take({ id, lines }: SupplierBasket, key: string): SupplierBasket {
    const place = lines.findIndex((line) => keyOf(line) === key);
    return this.baskets.merge({ id, lines: lines.filter((_, index) => index !== place) });
  }

  /** `isWhole`: as many as are wanted, whatever was put in. */
  buy(basket: SupplierBasket, isWhole = false): SupplierBasket {
    const wanted = isWhole ? this.wanted(basket) : [];
    const lines = basket.lines.map((line, place) => ({ ...line, qty: Math.max(line.qty, wanted[place] ?? 0) }));
    return this.baskets.merge({ id: basket.id, lines, isPlaced: lines.length > 0 });
  }

  // What becomes of it

  /**
   * Once: the basket is empty afterwards. Answers the order that was asked for, or else the first one. `isBought`: its
   * window may still be open, so nothing else is taken out.
   */
  bringOver(purpose: Purpose, account: StoredAccount, isBought = false): StoredOrder {
    const basket = this.baskets.first(purpose as Partial<SupplierBasket>);
    // Whoever looks at their order there, and doesn't buy, has changed nothing.
    const isUnchanged = !basket?.isPlaced && !basket?.lines.some(({ orderId }) => !orderId);
    if (!basket || isUnchanged || (isBought && !basket.isPlaced)) throw emptyBasket();
    this.baskets.merge({ id: basket.id, lines: [], isPlaced: false });
    return this.toOrders(basket, account);
  }

  private toOrders(basket: SupplierBasket, account: StoredAccount): StoredOrder {
    const own = basket.orderId ? this.orders.get(basket.orderId) : undefined;
    const group = own?.extTransaction && own.supplierCode === codeOf(account) ? own.extTransaction : randomText(12);
    // An order that only asked who sells its part takes the first one.
    const asking = own && isUnbought(own) && !basket.lines.some(({ orderId }) => orderId === own.id) ? own : undefined;
    const orders = this.broughtOver(basket).map((line, place) => {
      const id = line.orderId ?? (place === 0 ? asking?.id : undefined);
      return this.order({ ...line, orderId: id ?? null }, account, group, basket);
    });
    // It may have been deleted meanwhile, or finished without them. The parts are there all the same.
    const repair = basket.repairId ? this.store.open(repairTable).get(basket.repairId) : undefined;
    if (repair && !isFinished(repair)) this.putOn(repair.id, orders, basket);
    return orders.find(({ id }) => id === own?.id) ?? orders[0];
  }

  /** An order that was dealt with here meanwhile comes back only if it was bought there as well. */
  private broughtOver({ lines, isPlaced }: SupplierBasket): BasketLine[] {
    const isOpen = (order?: StoredOrder) => !!order && isUnbought(order);
    return lines.filter(({ orderId }) => isPlaced || !orderId || isOpen(this.orders.get(orderId)));
  }

  /** With the account its baskets go, but nothing that was bought there. */
  close(account: StoredAccount): void {
    for (const basket of this.baskets.find({ accountId: account.id })) {
      if (basket.isPlaced) this.toOrders(basket, account);
      this.baskets.remove(basket.id);
    }
  }

  private order(line: BasketLine, account: StoredAccount, group: string, basket: SupplierBasket): StoredOrder {
    const { shopId } = account;
    const former = line.orderId ? this.orders.get(line.orderId) : undefined;
    const supplier = suppliers.find(({ id }) => id === account.supplierId)!;
    const open = former && isUnbought(former) ? former : undefined;
    const part = partByNumber(line.partNumber, line.manufacturer);
    const found = part && offered(account.supplierId, part);
    const { partNumber, manufacturer, qty } = line;
    const cost = found?.offer.cost ?? 0;
    // What it says already stays as it is.
    const isPriced = open?.partNumber === partNumber && open.priceUnit === cost;
    const customersId = open ? open.pricecalcId : customersCalc(this.store, this.repairOf(basket));
    const price = costed({ ...open, priceUnit: cost, qty });
    const offer = found && {
      description: describe(part),
      ...price,
      priceCore: found.offer.core,
      qtyUom: part.unit,
      ...(!isPriced && sellPrice(this.store, { shopId, supplierCode: codeOf(account), ...price }, customersId)),
      timeExpected: Date.now() + (found.offer.qty >= line.qty ? 2 : 24) * HOUR,
    };
    const fields = {
      ...{ partNumber, manufacturer, qty, ...offer },
      supplier: (account.supplierId.includes('MORE_') && account.preference) || supplier.nameFull,
      supplierCode: codeOf(account),
      supplierChannel: 'WHI',
      extTransaction: group,
    };
    const order = open
      ? this.orders.merge({ ...fields, id: open.id })
      : this.orders.insert({
          ...readRecord(partOrderFields, {
            ...{ ...fields, type: 'I', qtyPackage: 1, containerSize: 1, transactionDate: Date.now() },
            poNumber: nextOrderNumber(this.configs, shopId),
          }),
          shopId,
          qtyCurrent: 0,
        });
    if (open) this.repairs.followOrder(open, order, { isShort: true });
    const { id } = order;
    const bought = basket.isPlaced && {
      status: 'paid' as const,
      trackingNumber: String(7_000_000 + id),
      extStatus: JSON.stringify({ code: 'OK', description: '' }),
    };
    const stored = this.orders.merge({ id, ...bought });
    if (bought) this.stock.keepFromFinished(stored);
    return this.stock.recountOrder(stored, true);
  }

  private repairOf({ repairId }: SupplierBasket): StoredRepair | undefined {
    return repairId ? this.store.open(repairTable).get(repairId) : undefined;
  }

  /** The lines that wait for these parts get them, and the others get lines of their own. */
  private putOn(repairId: number, orders: StoredOrder[], basket: SupplierBasket): void {
    const lines = this.repairs.itemsOf(repairId);
    const left = orders.filter(({ id }) => !lines.some(({ orderId }) => orderId === id));
    const waiting = linesFor(lines, left.map(nameOf), basket);
    for (const [place, order] of left.entries()) {
      const { id: orderId, description, partNumber, manufacturer, qty, qtyUom, priceList } = order;
      const part = { orderId, partNumber, manufacturer, qty, qtyUom, workPrice: priceList };
      const line = { ...part, workDescription: description ?? partNumber ?? '' } satisfies Partial<RepairItem>;
      const former = waiting[place];
      if (!former) {
        // Nobody has agreed to it yet.
        this.repairs.addItems(repairId, [readRecord(itemFields, { ...line, type: 'P', status: 'SG' })]);
        continue;
      }
      const written = this.repairs.updateItem(former, line);
      // Whoever takes fewer still wants the others. For what was approved that is seen to.
      const isShort = former.status === 'SG' && (former.qty ?? 1) > (written.qty ?? 1);
      if (isShort) this.repairs.updateItem({ ...former, ...written }, { qty: former.qty });
    }
  }
}

const nameOf = (order: Pick<StoredOrder, 'partNumber' | 'manufacturer'> & Partial<StoredOrder>) =>
  partByNumber(order.partNumber ?? '', order.manufacturer ?? '')?.name ?? order.description ?? '';

const codeOf = ({ supplierId, id }: StoredAccount) => `${supplierId}-${id}`;

export function offered(supplierId: string, part: CataloguePart): OfferedPart | undefined {
  const offer = offerOf(sellerOf(supplierId), part);
  return offer && { part, offer };
}

/** A purpose as it is sent: other workers have baskets of their own. */
export const purposeOf = (
  { shopId, id: workerId }: { shopId: number; id: number },
  accountId: number,
  { repairId, orderId }: Sent<Pick<NexpartBasketRequest, 'repairId' | 'orderId'>>,
): Purpose => ({
  shopId,
  workerId,
  accountId,
  repairId: Number(repairId) || null,
  orderId: Number(orderId) || null,
});
