import { listPrice } from '#model/list-price';
import type { NexpartBasketRequest, NexpartQuery } from '#model/part';
import { isUnbought } from '#model/part-order';
import { usualCalc } from '#model/price-calc';
import type { RepairItem } from '#model/repair';
import { carOf, decodeVin } from '../cars/cars.ts';
import { type Offer, offerOf } from '../catalogue/offers.ts';
import { type CataloguePart, describe, partByNumber, searchParts } from '../catalogue/parts.ts';
import { randomText } from '../frame/access.ts';
import { Failure } from '../frame/failure.ts';
import { readRecord } from '../frame/fields.ts';
import type { Api, Sent } from '../frame/resource.ts';
import type { Store } from '../frame/store.ts';
import { partOrderFields, partOrderTable, type StoredOrder } from '../tables/part-order.ts';
import { matrixTable, priceCalcTable } from '../tables/price-calc.ts';
import { itemFields, repairTable } from '../tables/repair.ts';
import { type BasketLine, basketTable, type StoredAccount, type SupplierBasket } from '../tables/supplier.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { nextOrderNumber } from './order-copies.ts';
import { Repairs } from './repairs.ts';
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

const lineOf = ({ part }: OfferedPart): BasketLine => ({
  partNumber: part.number,
  manufacturer: part.manufacturer,
  qty: 1,
  orderId: null,
});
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

  add({ id, lines }: SupplierBasket, found: OfferedPart): SupplierBasket {
    const isSame = isPart(found);
    const isThere = lines.some(isSame);
    const more = lines.map((line) => (isSame(line) ? { ...line, qty: Math.min(line.qty + 1, MOST) } : line));
    return this.baskets.merge({ id, lines: isThere ? more : [...lines, lineOf(found)] });
  }

  /** Not by its place: whoever presses twice would lose the next one too. */
  take({ id, lines }: SupplierBasket, key: string): SupplierBasket {
    const place = lines.findIndex((line) => keyOf(line) === key);
    return this.baskets.merge({ id, lines: lines.filter((_, index) => index !== place) });
  }

  buy({ id, lines }: SupplierBasket): SupplierBasket {
    return this.baskets.merge({ id, isPlaced: lines.length > 0 });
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
      return this.order({ ...line, orderId: id ?? null }, account, group, basket.isPlaced);
    });
    // It may have been deleted meanwhile. The parts are there all the same.
    if (basket.repairId && this.store.open(repairTable).get(basket.repairId)) {
      this.putOn(basket.repairId, orders, basket);
    }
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

  private order(line: BasketLine, account: StoredAccount, group: string, isPlaced: boolean): StoredOrder {
    const { shopId } = account;
    const former = line.orderId ? this.orders.get(line.orderId) : undefined;
    const supplier = suppliers.find(({ id }) => id === account.supplierId)!;
    const part = partByNumber(line.partNumber, line.manufacturer);
    const found = part && offered(account.supplierId, part);
    const offer = found && {
      description: describe(part),
      priceUnit: found.offer.cost,
      priceCost: found.offer.cost,
      priceCore: found.offer.core,
      qtyUom: part.unit,
      ...this.priceFor(shopId, codeOf(account), found.offer.cost),
      timeExpected: Date.now() + (found.offer.qty >= line.qty ? 2 : 24) * HOUR,
    };
    const { partNumber, manufacturer, qty } = line;
    const fields = {
      ...{ partNumber, manufacturer, qty, ...offer },
      supplier: (account.supplierId.includes('MORE_') && account.preference) || supplier.nameFull,
      supplierCode: codeOf(account),
      supplierChannel: 'WHI',
      extTransaction: group,
    };
    const open = former && isUnbought(former) ? former : undefined;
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
    if (open) this.repairs.followOrder(open, order);
    const { id } = order;
    const bought = isPlaced && {
      status: 'paid' as const,
      trackingNumber: String(7_000_000 + id),
      extStatus: JSON.stringify({ code: 'OK', description: '' }),
    };
    return this.stock.settle(this.orders.merge({ id, ...bought }), true);
  }

  private priceFor(shopId: number, supplierCode: string, cost: number) {
    const calc = usualCalc(this.store.open(priceCalcTable).find({ shopId }), supplierCode);
    const ranges = calc ? this.store.open(matrixTable).find({ pricecalcId: calc.id }) : [];
    return { pricecalcId: calc?.id ?? null, priceList: listPrice(ranges, cost) };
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
      if (former) this.repairs.updateItem(former, line);
      else {
        const status = waiting.find((other) => !!other)?.status ?? 'SG';
        this.repairs.addItems(repairId, [readRecord(itemFields, { ...line, type: 'P', status })]);
      }
    }
  }
}

const nameOf = ({ partNumber, manufacturer, description }: StoredOrder) =>
  partByNumber(partNumber ?? '', manufacturer ?? '')?.name ?? description ?? '';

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
