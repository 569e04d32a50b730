import { listPrice } from '#model/list-price';
import { roundCents } from '#model/money';
import { isUnbought, type OrderVerdict } from '#model/part-order';
import type { Shop } from '#model/shop';
import { offerOf, type Offer } from '../catalogue/offers.ts';
import { partByNumber } from '../catalogue/parts.ts';
import { Failure } from '../frame/failure.ts';
import { datesOf, money } from '../frame/formats.ts';
import { escapeHtml } from '../frame/html.ts';
import { translator } from '../frame/labels.ts';
import type { Api } from '../frame/resource.ts';
import { plateKey } from '../frame/texts.ts';
import { ORDERED, PART, partOrderTable, type StoredOrder } from '../tables/part-order.ts';
import { matrixTable } from '../tables/price-calc.ts';
import { shopSupplierTable } from '../tables/supplier.ts';
import { sizeOf, withQuantity } from './order-copies.ts';
import { Repairs } from './repairs.ts';
import { Stock } from './stock.ts';
import { purchaseOutcome, suppliers } from './suppliers.ts';

/** What the supplier wants to change, if anything, and what it says about that. */
type Objection = OrderVerdict & { changes?: Partial<StoredOrder> };

const LATER = 2.5 * 3_600_000;
const DEARER = 1.05;

/** The supplier can be told from an account's code, too. */
const sellerOf = ({ supplierCode }: Pick<StoredOrder, 'supplierCode'>) => (supplierCode ?? '').split('-')[0];

export function offerFor(order: Pick<StoredOrder, 'supplierCode' | 'partNumber' | 'manufacturer'>): Offer | undefined {
  const part = partByNumber(order.partNumber ?? '', order.manufacturer ?? '');
  return part && offerOf(sellerOf(order), part);
}

/** Buys orders at their suppliers, each of them once: what isn't open any more is answered as it stands. */
export class Purchases {
  private readonly orders;
  private readonly matrices;
  private readonly accounts;
  private readonly stock;
  private readonly repairs;

  constructor({ store, secrets }: Pick<Api, 'store' | 'secrets'>) {
    this.repairs = new Repairs({ store, secrets });
    this.orders = store.open(partOrderTable);
    this.matrices = store.open(matrixTable);
    this.accounts = store.open(shopSupplierTable);
    this.stock = new Stock(store);
  }

  /** Asks the supplier whether the order stands as it is. */
  prepare(order: StoredOrder, shop: Shop, language: string): StoredOrder {
    if (!isUnbought(order)) return order;
    this.checkAccount(order);
    const objection = objectionTo(order, shop, language, this.leftFor(order));
    // What it said before has been confirmed, and is kept only to know that.
    return objection ? this.note(order, objection) : { ...order, extStatus: null };
  }

  /** What is bought together has one number, of the shop and of the supplier, and one group. */
  place(orders: StoredOrder[], shop: Shop, language: string): StoredOrder[] {
    const { id, poNumber } = orders.find(isUnbought) ?? orders[0];
    return orders.map((order) => {
      if (!isUnbought(order)) return order;
      this.checkAccount(order);
      const objection = objectionTo(order, shop, language, this.leftFor(order), true);
      if (objection) return this.note(order, objection);
      return this.stock.settle(
        this.orders.merge({
          id: order.id,
          status: 'paid',
          poNumber,
          trackingNumber: String(7_000_000 + id),
          transactionGroup: String(id),
          extStatus: textOf({ code: 'OK', description: '' }),
        }),
      );
    });
  }

  /** It may have been deleted or switched off since the part was found there. */
  private checkAccount(order: StoredOrder): void {
    const [seller, id] = (order.supplierCode ?? '').split('-');
    if (!suppliers.some((supplier) => supplier.id === seller)) return;
    const own = this.accounts.find({ shopId: order.shopId, supplierId: seller, status: 'on' });
    if (!own.some((account) => !id || account.id === Number(id))) throw noAccount(order);
  }

  /** What the supplier still has of the part: the shop may have bought some of it today. */
  private leftFor(order: StoredOrder): number {
    const offer = offerFor(order);
    if (!offer) return Infinity;
    const today = new Date().setHours(0, 0, 0, 0);
    const bought = this.orders
      .query(`shopId = ? AND ${PART} = ? AND ${ORDERED} >= ?`, [order.shopId, plateKey(order.partNumber), today])
      .filter((other) => !isUnbought(other) && other.status !== 'canceled' && sellerOf(other) === offer.supplierId);
    const there = offer.stores.reduce((sum, { qty }) => sum + qty, offer.warehouseQty);
    return Math.max(0, there - bought.reduce((sum, { qty }) => sum + (qty ?? 1), 0));
  }

  /** What the shop's customer pays follows from the new cost. */
  private note(order: StoredOrder, { changes, ...verdict }: Objection): StoredOrder {
    const { id, pricecalcId } = order;
    const { priceCost } = changes ?? {};
    const priceList =
      priceCost && pricecalcId ? listPrice(this.matrices.find({ pricecalcId }), priceCost) : order.priceList;
    const changed = this.orders.merge({ ...changes, priceList, id, extStatus: textOf(verdict) });
    this.repairs.followOrder(order, changed);
    return changed;
  }
}

const noAccount = ({ supplier }: StoredOrder) =>
  new Failure(409, 'ORDER.ERROR', 'NO_ACCOUNT', `There is no active account with ${supplier ?? 'this supplier'}.`);

const textOf = (verdict: OrderVerdict) => JSON.stringify(verdict);

function objectionTo(
  order: StoredOrder,
  shop: Shop,
  language: string,
  left: number,
  isPlaced = false,
): Objection | undefined {
  const text = translator(language);
  const names = { supplier: escapeHtml(order.supplier ?? ''), part: escapeHtml(order.partNumber ?? '') };
  const isFirst = !order.extStatus;
  const refusal = (): Objection => ({ code: 'CANCEL', description: text('LBL.PURCHASE.REFUSED', names) });
  const changed = (price: number): Objection => {
    const { changes, ...prices } = withPrice(order, price);
    const [now, former] = [prices.price, prices.former].map((amount) => money(amount, shop));
    const time = datesOf(shop, language).moment(changes.timeExpected);
    return {
      code: 'UPDATE',
      description: text('LBL.PURCHASE.CHANGED', { ...names, price: now, former, time }),
      changes,
    };
  };
  switch (purchaseOutcome(order.supplierCode ?? '')) {
    case 'FAILED':
      throw new Failure(409, 'ORDER.ERROR', 'PURCHASE_ORDER_CREATION_FAILED', 'The supplier could not take the order.');
    case 'CANCELLED':
      return refusal();
    case 'WHILE_IN_STOCK': {
      const cost = offerFor(order)?.cost ?? 0;
      if ((order.qty ?? 1) > left) {
        const size = sizeOf(order);
        const changes = withQuantity(order, Math.floor(left / size) * size);
        if (!changes.qty) return refusal();
        const qty = String(changes.qty);
        return { code: 'UPDATE', description: text('LBL.PURCHASE.FEWER', { ...names, qty }), changes };
      }
      return order.type !== 'C' && cost > (order.priceUnit ?? 0) ? changed(cost) : undefined;
    }
    case 'UNANSWERED':
      // It knows the order by our number, so asking again buys nothing more.
      return isFirst && isPlaced ? { code: 'ERROR', description: text('LBL.PURCHASE.NO_ANSWER', names) } : undefined;
    case 'CHANGED_ONCE':
      return isFirst ? changed(roundCents((order.priceUnit ?? 0) * DEARER)) : undefined;
    case 'AS_OFFERED':
      return undefined;
  }
}

/** Also the price of what the order counts: one unit, or one container of them. */
function withPrice({ type, priceUnit, priceCost, containerPrice, timeExpected }: StoredOrder, price: number) {
  const container = roundCents((containerPrice ?? 0) * (price / (priceUnit || price)));
  const changes = {
    priceUnit: price,
    priceCost: roundCents((priceCost ?? 0) + price - (priceUnit ?? 0)),
    ...(type === 'C' && { containerPrice: container }),
    timeExpected: (timeExpected ?? Date.now()) + LATER,
  };
  return type === 'C'
    ? { changes, price: container, former: containerPrice ?? 0 }
    : { changes, price, former: priceUnit ?? 0 };
}
