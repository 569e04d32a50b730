import { costed } from '#model/order-cost';
import { isUnbought, type OrderToBuy } from '#model/part-order';
import { Failure, notFound } from '../frame/failure.ts';
import { translator } from '../frame/labels.ts';
import type { Call, Resource, Sent } from '../frame/resource.ts';
import { CREATE_ORDERS, UPDATE_STOCK } from '../frame/rights.ts';
import { unscanned } from '../rules/part-lookup.ts';
import { offerFor, Purchases } from '../rules/part-purchase.ts';
import { partOrderFields, partOrderTable, type StoredOrder } from '../tables/part-order.ts';
import { shopTable } from '../tables/shop.ts';

/** For what isn't in the store around the corner. */
const DELIVERY = 6.5;
const HOUR = 3_600_000;

/** In the worker's language: that page may have no text for it. */
const pageOutdated = ({ worker }: Call) =>
  new Failure(
    409,
    'RECORD.ERROR',
    'PAGE_OUTDATED',
    translator(worker.language)('RECORD.ERROR.PAGE_OUTDATED'),
    'WARNING',
  );

/** Orders on their way to the supplier's own system. */
const resource: Resource = ({ post, store, secrets }) => {
  const purchases = new Purchases({ store, secrets });
  const orders = store.open(partOrderTable);

  /** A screen saves what it changes before it buys, and others may have changed the order since: it counts as stored. */
  function orderOf(call: Call, sent: Sent<OrderToBuy>): StoredOrder {
    if (sent.id) {
      const order = purchases.agree(call.own(partOrderTable, sent.id), sent.agreed);
      // Its user may have agreed, and would be asked the same for ever.
      if (order.terms && call.isOutdated) throw pageOutdated(call);
      return order;
    }
    call.demandRight(CREATE_ORDERS);
    const order = unscanned(call.record(partOrderFields, sent));
    return orders.insert({
      ...order,
      ...costed(order),
      shopId: call.shopId,
      extStatus: null,
      qtyCurrent: 0,
    });
  }

  const context = ({ shopId, worker }: Call) => [store.open(shopTable).get(shopId)!, worker.language] as const;
  const place = (call: Call, sent: Sent<OrderToBuy>[]) =>
    sent.length
      ? purchases.place(
          sent.map((order) => orderOf(call, order)),
          ...context(call),
        )
      : [];

  post('/parts/order/prepareOrder', UPDATE_STOCK, (call) => {
    const sent = call.body<OrderToBuy>();
    return purchases.prepare(orderOf(call, sent), ...context(call), sent.isFromRepair === true);
  });
  post('/parts/order/placeOrder', UPDATE_STOCK, (call) => place(call, [call.body()])[0]);
  for (const path of ['/parts/order/placeNapaOrders', '/nexpart/placeOrders']) {
    post(path, UPDATE_STOCK, (call) => place(call, call.list()));
  }

  /** eBay sells once it is paid, by the token that it gives for that. */
  post('/parts/order/placeEbayOrder', UPDATE_STOCK, (call) => {
    const order = purchases.prepare(orderOf(call, call.body()), ...context(call));
    if (!isUnbought(order) || order.extStatus) return order;
    return { ...order, paymentToken: secrets.seal({ ebayOrder: order.id, until: Date.now() + HOUR }) };
  });
  post('/ebay/orderPayment', UPDATE_STOCK, (call) => {
    const payment = secrets.unseal<{ ebayOrder?: number; until: number }>(call.query.paymentToken ?? '');
    if (!payment?.ebayOrder || payment.until < Date.now()) throw notFound();
    return purchases.place([call.own(partOrderTable, payment.ebayOrder)], ...context(call))[0];
  });

  post('/parts/order/preparePartsTechOrder', UPDATE_STOCK, (call) => {
    const { partNumber, manufacturer, supplierCode, qty } = partOrderFields;
    const order = call.record({ partNumber, manufacturer, supplierCode, qty });
    const isInStore = (offerFor(order)?.qty ?? 0) >= (order.qty ?? 1);
    return { ...call.body(), priceShipping: isInStore ? 0 : DELIVERY };
  });
};
export default resource;
