import type { OrderVerdict } from '#model/part-order';
import type { Shop } from '#model/shop';
import { offerOf, type Offer } from '../catalogue/offers.ts';
import { partByNumber } from '../catalogue/parts.ts';
import { datesOf, money } from '../documents/frame/formats.ts';
import { Failure } from '../frame/failure.ts';
import { escapeHtml } from '../frame/html.ts';
import { translator } from '../frame/labels.ts';
import type { Store } from '../frame/store.ts';
import { partOrderTable, type StoredOrder } from '../tables/part-order.ts';
import { Stock } from './stock.ts';
import { purchaseOutcome } from './suppliers.ts';

/** What the supplier wants to change, if anything, and what it says about that. */
type Objection = OrderVerdict & { changes?: Partial<StoredOrder> };

const LATER = 2.5 * 3_600_000;
const DEARER = 1.05;
const toCents = (amount: number) => Math.round(amount * 100) / 100;

const isOpen = ({ status }: StoredOrder) => status === 'suggested';

/** The supplier can be told from an account's code, too. */
export function offerFor(order: Pick<StoredOrder, 'supplierCode' | 'partNumber' | 'manufacturer'>): Offer | undefined {
  const part = partByNumber(order.partNumber ?? '', order.manufacturer ?? '');
  return part && offerOf((order.supplierCode ?? '').split('-')[0], part);
}

/** Buys orders at their suppliers, each of them once: what isn't open any more is answered as it stands. */
export class Purchases {
  private readonly orders;
  private readonly stock;

  constructor(store: Store) {
    this.orders = store.open(partOrderTable);
    this.stock = new Stock(store);
  }

  /** Asks the supplier whether the order stands as it is. */
  prepare(order: StoredOrder, shop: Shop, language: string): StoredOrder {
    if (!isOpen(order)) return order;
    const objection = objectionTo(order, shop, language, false);
    // What it said before has been confirmed, and is kept only to know that.
    return objection ? this.note(order, objection) : { ...order, extStatus: null };
  }

  /** What is bought together has one number, of the shop and of the supplier, and one group. */
  place(orders: StoredOrder[], shop: Shop, language: string): StoredOrder[] {
    const { id, poNumber } = orders.find(isOpen) ?? orders[0];
    return orders.map((order) => {
      if (!isOpen(order)) return order;
      const objection = objectionTo(order, shop, language, true);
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

  private note({ id }: StoredOrder, { changes, ...verdict }: Objection): StoredOrder {
    return this.orders.merge({ ...changes, id, extStatus: textOf(verdict) });
  }
}

const textOf = (verdict: OrderVerdict) => JSON.stringify(verdict);

function objectionTo(order: StoredOrder, shop: Shop, language: string, isPlaced: boolean): Objection | undefined {
  const text = translator(language);
  const names = { supplier: escapeHtml(order.supplier ?? ''), part: escapeHtml(order.partNumber ?? '') };
  const isFirst = !order.extStatus;
  switch (purchaseOutcome(order.supplierCode ?? '')) {
    case 'FAILED':
      throw new Failure(409, 'ORDER.ERROR', 'PURCHASE_ORDER_CREATION_FAILED', 'The supplier could not take the order.');
    case 'CANCELLED':
      return { code: 'CANCEL', description: text('LBL.PURCHASE.REFUSED', names) };
    case 'UNANSWERED':
      // It knows the order by our number, so asking again buys nothing more.
      return isFirst && isPlaced ? { code: 'ERROR', description: text('LBL.PURCHASE.NO_ANSWER', names) } : undefined;
    case 'CHANGED_ONCE': {
      if (!isFirst) return undefined;
      const { changes, price, former } = dearer(order);
      const prices = { price: money(price, shop), former: money(former, shop) };
      const time = datesOf(shop, language).moment(changes.timeExpected);
      return { code: 'UPDATE', description: text('LBL.PURCHASE.CHANGED', { ...names, ...prices, time }), changes };
    }
    case 'AS_OFFERED':
      return undefined;
  }
}

/** The price of what the order counts: one unit, or one container of them. */
function dearer({ type, priceUnit, priceCost, containerPrice, timeExpected }: StoredOrder) {
  const price = toCents((priceUnit ?? 0) * DEARER);
  const container = toCents((containerPrice ?? 0) * DEARER);
  const changes = {
    priceUnit: price,
    priceCost: toCents((priceCost ?? 0) + price - (priceUnit ?? 0)),
    ...(type === 'C' && { containerPrice: container }),
    timeExpected: (timeExpected ?? Date.now()) + LATER,
  };
  return type === 'C'
    ? { changes, price: container, former: containerPrice ?? 0 }
    : { changes, price, former: priceUnit ?? 0 };
}
