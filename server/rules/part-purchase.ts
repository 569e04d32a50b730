import { listPrice } from '#model/list-price';
import { roundCents } from '#model/money';
import { customerName, vehicleName } from '#model/names';
import { costed, unitPriceOf } from '#model/order-cost';
import { isBought, isUnbought, type OrderVerdict, type PartOrder, sizeOf } from '#model/part-order';
import { isAgreed } from '#model/repair';
import { isFinished } from '#model/repair-status';
import type { Shop } from '#model/shop';
import { offerOf, type Offer } from '../catalogue/offers.ts';
import { partByNumber } from '../catalogue/parts.ts';
import { Failure } from '../frame/failure.ts';
import { datesOf, money } from '../frame/formats.ts';
import { escapeHtml } from '../frame/html.ts';
import { type Translate, translator } from '../frame/labels.ts';
import type { Api } from '../frame/resource.ts';
import { plateKey } from '../frame/texts.ts';
import { ORDERED, PART, partOrderTable, type StoredOrder, type SupplierTerms } from '../tables/part-order.ts';
import { repairTable } from '../tables/repair.ts';
import { shopSupplierTable } from '../tables/supplier.ts';
import { withQuantity } from './order-copies.ts';
import { Repairs } from './repairs.ts';
import { rangesFor } from './sell-prices.ts';
import { Stock } from './stock.ts';
import { purchaseOutcome, suppliers } from './suppliers.ts';

/** What the supplier says about an order, and on which terms it would take it. */
interface Objection extends Pick<OrderVerdict, 'code'> {
  label: string;
  terms?: SupplierTerms;
}

const LATER = 2.5 * 3_600_000;
const DEARER = 1.05;

const textOf = (verdict: OrderVerdict) => JSON.stringify(verdict);
/** As the order stands. */
const TAKEN = textOf({ code: 'OK', description: '' });

/** The supplier can be told from an account's code, too. */
const sellerOf = ({ supplierCode }: Pick<StoredOrder, 'supplierCode'>) => (supplierCode ?? '').split('-')[0];

export function offerFor(order: Pick<StoredOrder, 'supplierCode' | 'partNumber' | 'manufacturer'>): Offer | undefined {
  const part = partByNumber(order.partNumber ?? '', order.manufacturer ?? '');
  return part && offerOf(sellerOf(order), part);
}

/** Buys orders at their suppliers, each of them once: what isn't open any more is answered as it stands. */
export class Purchases {
  private readonly store;
  private readonly orders;
  private readonly accounts;
  private readonly jobs;
  private readonly stock;
  private readonly repairs;

  constructor({ store, secrets }: Pick<Api, 'store' | 'secrets'>) {
    this.store = store;
    this.repairs = new Repairs({ store, secrets });
    this.orders = store.open(partOrderTable);
    this.accounts = store.open(shopSupplierTable);
    this.jobs = store.open(repairTable);
    this.stock = new Stock(store);
  }

  /**
   * An order on the terms of its supplier, once its user has agreed: `agreed` is what the supplier said then. Its customer
   * goes on paying what was approved, and still wants what the supplier hasn't got.
   */
  agree(order: StoredOrder, agreed: unknown): StoredOrder {
    const { id, terms } = order;
    if (!terms || !isUnbought(order) || agreed !== order.extStatus) return order;
    const changes = { ...changesFor(order, terms), priceList: this.sellPrice(order, terms) };
    const changed = this.orders.merge({ ...changes, id, terms: null, extStatus: TAKEN });
    return this.repairs.followOrder(order, changed, { isShort: true });
  }

  /** Asks the supplier whether the order stands as it is. */
  prepare(order: StoredOrder, shop: Shop, language: string, isForLine = false): StoredOrder {
    if (!isUnbought(order)) return order;
    this.checkAccount(order);
    return this.objection(order, shop, language, { isForLine }) ?? { ...order, extStatus: null };
  }

  /** What is bought together has one number, of the shop and of the supplier, and one group. */
  place(orders: StoredOrder[], shop: Shop, language: string): StoredOrder[] {
    const { id, poNumber } = orders.find(isUnbought) ?? orders[0];
    const purchase = { poNumber, trackingNumber: String(7_000_000 + id), transactionGroup: String(id) };
    let isAnyTaken = false;
    return orders.map((order) => {
      if (!isUnbought(order)) return order;
      try {
        this.checkAccount(order);
        const objection = this.objection(order, shop, language, { isPlaced: true });
        if (objection) return objection;
      } catch (failure) {
        // The supplier has those before it: they stay bought.
        if (!isAnyTaken || !(failure instanceof Failure)) throw failure;
        const { type, code } = failure.record;
        const description = `${escapeHtml(order.partNumber ?? '')}: ${translator(language)(`${type}.${code}`)}`;
        return this.orders.merge({ id: order.id, extStatus: textOf({ code: 'CANCEL', description }) });
      }
      isAnyTaken = true;
      const bought = this.orders.merge({ ...purchase, id: order.id, status: 'paid', extStatus: TAKEN });
      this.stock.keepFromFinished(bought);
      return this.stock.recountOrder(bought);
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
      .filter((other) => isBought(other) && sellerOf(other) === offer.supplierId);
    const there = offer.stores.reduce((sum, { qty }) => sum + qty, offer.warehouseQty);
    return Math.max(0, there - bought.reduce((sum, { qty }) => sum + (qty ?? 1), 0));
  }

  /** The supplier's word is kept with the order, which stays as it is until somebody agrees. */
  private objection(
    order: StoredOrder,
    shop: Shop,
    language: string,
    { isPlaced = false, isForLine = false },
  ): StoredOrder | undefined {
    const text = translator(language);
    const objection = objectionTo(order, this.leftFor(order), isPlaced);
    if (!objection) return undefined;
    const { id, supplier, partNumber } = order;
    const names = { supplier: escapeHtml(supplier ?? ''), part: escapeHtml(partNumber ?? '') };
    const { code, label, terms = null } = objection;
    const description = text(label, { ...names, ...(terms && figuresOf(order, terms, shop, language)) });
    const customers = terms ? this.customers(order, terms, shop, text) : '';
    const missing = terms?.qty && (customers || isForLine) ? (order.qty ?? 1) - terms.qty : 0;
    const rest = missing ? `<p>${text('LBL.PURCHASE.REST_STAYS', { qty: missing })}</p>` : '';
    return this.orders.merge({ id, terms, extStatus: textOf({ code, description: description + customers + rest }) });
  }

  /** The usual one for what the part would cost, unless somebody has typed another. */
  private sellPrice(order: StoredOrder, terms: SupplierTerms): number | null {
    const { priceCost } = changesFor(order, terms);
    const { pricecalcId, priceList, isPriceTyped } = order;
    const isUsual = priceCost && pricecalcId && !isPriceTyped;
    return isUsual ? listPrice(rangesFor(this.store, order), priceCost) : priceList;
  }

  private nameOf(repairId: number): string {
    const { owner, vehicle, invoice, id } = this.repairs.whole(this.jobs.get(repairId)!);
    return [customerName(owner), vehicleName(vehicle), `#${invoice ?? id}`].filter(Boolean).join(', ');
  }

  /** Whom the part is for. */
  customersOf(order: StoredOrder): Required<PartOrder>['customers'] {
    return this.stock.linesOf(order).map((line) => ({
      name: this.nameOf(line.repairId),
      hasApproved: isAgreed(line),
      isFinished: isFinished(this.jobs.get(line.repairId)!),
    }));
  }

  /** What changes for whom it is for: several orders may be asked about at once. */
  private customers(order: StoredOrder, terms: SupplierTerms, shop: Shop, text: Translate): string {
    const price = this.sellPrice(order, terms) ?? 0;
    const words = this.stock.linesOf(order).map(({ repairId, status, workPrice }) => {
      const who = this.nameOf(repairId);
      const prices = { price: amountIn(shop, price), former: amountIn(shop, workPrice) };
      const isOther = status === 'SG' && price !== workPrice;
      return `<p>${escapeHtml(who)}${isOther ? `: ${text('LBL.PURCHASE.SELLS_AT', prices)}` : ''}</p>`;
    });
    return words.join('');
  }
}

const noAccount = ({ supplier }: StoredOrder) =>
  new Failure(409, 'ORDER.ERROR', 'NO_ACCOUNT', `There is no active account with ${supplier ?? 'this supplier'}.`);

function objectionTo(order: StoredOrder, left: number, isPlaced: boolean): Objection | undefined {
  const refused = { code: 'CANCEL', label: 'LBL.PURCHASE.REFUSED' } as const;
  const changed = (priceUnit: number): Objection => ({
    code: 'UPDATE',
    label: 'LBL.PURCHASE.CHANGED',
    terms: { priceUnit, timeExpected: (order.timeExpected ?? Date.now()) + LATER },
  });
  switch (purchaseOutcome(order.supplierCode ?? '')) {
    case 'FAILED':
      throw new Failure(409, 'ORDER.ERROR', 'PURCHASE_ORDER_CREATION_FAILED', 'The supplier could not take the order.');
    case 'CANCELLED':
      return refused;
    case 'WHILE_IN_STOCK': {
      const cost = offerFor(order)?.cost ?? 0;
      if ((order.qty ?? 1) > left) {
        const size = sizeOf(order);
        const qty = Math.floor(left / size) * size;
        return qty ? { code: 'UPDATE', label: 'LBL.PURCHASE.FEWER', terms: { qty } } : refused;
      }
      return order.type !== 'C' && cost > (unitPriceOf(order) ?? 0) ? changed(cost) : undefined;
    }
    case 'UNANSWERED':
      // It knows the order by our number, so asking again buys nothing more.
      return !order.extStatus && isPlaced ? { code: 'ERROR', label: 'LBL.PURCHASE.NO_ANSWER' } : undefined;
    case 'CHANGED_ONCE':
      return order.extStatus === TAKEN ? undefined : changed(roundCents((unitPriceOf(order) ?? 0) * DEARER));
    case 'AS_OFFERED':
      return undefined;
  }
}

/** Screens write figures alike everywhere. */
const amountIn = ({ metricCurrency }: Shop, amount: number | null | undefined) =>
  money(amount ?? 0, { metricCurrency });

/** As the supplier counts: one unit, or one container of them. */
function figuresOf(order: StoredOrder, terms: SupplierTerms, shop: Shop, language: string) {
  const field = order.type === 'C' ? 'containerPrice' : 'priceUnit';
  const [price, former] = [changesFor(order, terms), order].map((one) => amountIn(shop, one[field]));
  const time = terms.timeExpected ? datesOf(shop, language).moment(terms.timeExpected) : '';
  return { price, former, time, qty: String(terms.qty) };
}

/** What the order says on these terms. */
function changesFor(order: StoredOrder, { qty, priceUnit, timeExpected }: SupplierTerms): Partial<StoredOrder> {
  if (qty) return withQuantity(order, qty);
  const [price, former] = [priceUnit ?? 0, unitPriceOf(order) ?? 0];
  return {
    ...costed({ ...order, priceUnit: price }),
    ...(order.type === 'C' && {
      containerPrice: roundCents((order.containerPrice ?? 0) * (price / (former || price))),
    }),
    timeExpected,
  };
}
