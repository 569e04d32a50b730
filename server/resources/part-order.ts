/*
 * Handles a shop's part orders: searching and exporting them, making and changing them, and
 * deleting canceled ones. A write first reads the allowed fields, then works out costs and stores
 * the order, and only then passes the result on to stock, repair lines and sell prices. Changes
 * also pass the checks of rights and of a purchase made meanwhile before anything is written.
 * Whether a request comes from a repair or from the order's own page is told by its query, and
 * decides how far those later steps go.
 */
import { numberLocales } from '#model/country';
import { costed } from '#model/order-cost';
import { INCOME, isBought, isCanceled, isReceived, isUnbought, type OrderFilter } from '#model/part-order';
import { beginsWith, type Condition } from '../frame/conditions.ts';
import { type Columns, streamCsv } from '../frame/csv.ts';
import { denied, Failure } from '../frame/failure.ts';
import { translator } from '../frame/labels.ts';
import { everyPage, type Order, pageOf } from '../frame/pages.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { CREATE_ORDERS, DELETE_ORDERS, READ_ORDERS, UPDATE_ORDERS, UPDATE_STOCK } from '../frame/rights.ts';
import { OrderChanges } from '../rules/order-changes.ts';
import { nextOrderNumber, unbought } from '../rules/order-copies.ts';
import { unscanned } from '../rules/part-lookup.ts';
import { Purchases } from '../rules/part-purchase.ts';
import { remove as removeRecord } from '../rules/removal.ts';
import { Repairs } from '../rules/repairs.ts';
import { ShopConfigs } from '../rules/shop-configs.ts';
import { Stock } from '../rules/stock.ts';
import { partConditions } from '../rules/stock-parts.ts';
import { demandWork, workWith } from '../rules/whose-work.ts';
import { ORDERED, partOrderFields, partOrderTable, PURCHASE, STATUS, type StoredOrder } from '../tables/part-order.ts';
import { repairItemTable, repairTable } from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';
import { vehicleTable } from '../tables/vehicle.ts';

/**
 * The id settles orders of the same day, so that pages neither repeat nor skip one.
 */
const NEWEST_FIRST: Order = [`${ORDERED} DESC`, 'id DESC'];

const inUse = () =>
  new Failure(409, 'ORDER.ERROR', 'IN_USE', 'Only a canceled order that no repair uses can be deleted.');

/** A list of purchases has no room for what came in without one, but whoever asks for all there is wants that too. */
function conditionsOf(call: Call): Condition[] {
  // The page size also decides what is listed: with one, orders that came in as INCOME are left
  // out, without one they are included.
  const filter = call.filter<OrderFilter>();
  return [
    ['shopId = ?', call.shopId],
    ...partConditions(filter),
    beginsWith('supplier', filter.supplier),
    beginsWith('trackingNumber', filter.trackingNumber),
    [`${STATUS} = ?`, filter.status === 'any' ? '' : String(filter.status ?? '')],
    [`${STATUS} <> ?`, call.count('pageSize') ? INCOME : ''],
    [`${PURCHASE} = ?`, String(filter.transactionGroup ?? '')],
  ];
}

/** As it was bought. */
const purchaseFields = ['partNumber', 'manufacturer', 'supplier', 'priceUnit', 'qty'] as const;

const boughtMeanwhile = () =>
  new Failure(409, 'RECORD.ERROR', 'CHANGED_MEANWHILE', 'This has been bought meanwhile.', 'WARNING');

/**
 * Taken from the query and not from the stored order. It decides whether a new order is shelved,
 * and whether a typed price can wait for a line that doesn't exist yet.
 */
const isForRepair = (call: Call) => call.query.isFromRepair === 'true';
/** Other sell prices follow from what the part costs. */
const isPriceTyped = (call: Call) => call.query.isPriceTyped === 'true';

/** What the workflow's pages note of a part that a repair waits for. */
const deliveryFields = ['status', 'timeExpected', 'timeDone'];

/** Some countries add a word for the year, or signs that nobody sees: spreadsheets would take it for a text. */
const plainDay = (day: string) => day.replace(/[^\d./-]+\.?$|\u200f/g, '');

const resource: Resource = ({ get, post, put, delete: remove, store, access, secrets }) => {
  const repairs = new Repairs({ store, secrets });
  const orderChanges = new OrderChanges({ store, secrets });
  const stock = new Stock(store);
  const purchases = new Purchases({ store, secrets });
  const configs = new ShopConfigs({ store, secrets });
  const orders = store.open(partOrderTable);
  const items = store.open(repairItemTable);

  /** Two who make an order at once were shown the same ones. */
  function proposedNumbers({ query, shopId }: Call): Partial<StoredOrder> {
    // A comma-separated list of field names. A number is drawn just for the fields named there,
    // and it replaces what was typed; other fields keep theirs.
    const proposed = query.proposed?.split(',') ?? [];
    return {
      ...(proposed.includes('poNumber') && { poNumber: nextOrderNumber(configs, shopId) }),
      ...(proposed.includes('trackingNumber') && {
        trackingNumber: nextOrderNumber(configs, shopId, 'LAST_TRACKING_NUMBER'),
      }),
    };
  }

  // Customers are looked up for orders still to be bought; the rest pass through unchanged.
  const withCustomers = (order: StoredOrder) =>
    isUnbought(order) ? { ...order, customers: purchases.customersOf(order) } : order;

  // An account's code may come in place of an id
  get('/parts/order/:id', READ_ORDERS, (call) => {
    const order = store.ofShop(call.shopId, partOrderTable, call.params.id);
    // An order that isn't found is handed back as it is, which makes the answer null and not an
    // error.
    return order && { ...order, isPriceAgreed: !!stock.agreedLine(order) };
  });

  post('/parts/order/ordersList', READ_ORDERS, (call) =>
    pageOf(call, orders, {
      where: conditionsOf(call),
      order: NEWEST_FIRST,
      // Whoever buys several at once sees whose they are.
      ...(call.query.forNAPA === 'true' && { toRow: withCustomers }),
    }),
  );

  post('/parts/order/orderList/export', READ_ORDERS, (call) => {
    const text = translator(call.query.language);
    const shop = store.open(shopTable).get(call.shopId)!;
    // Fixes the calendar and digits, as a country's locale may bring its own. The shop's time zone
    // decides which day a late order belongs to.
    const usual = { calendar: 'gregory', numberingSystem: 'latn', timeZone: shop.timezone ?? undefined };
    const dates = new Intl.DateTimeFormat(numberLocales(shop.addressCountry), usual);
    // The status label is looked up by its capitals, so shipped becomes
    // LBL.AUTOPART.ORDER_STATUS.SHIPPED. A status without such a label has no translation to show.
    const columns: Columns<StoredOrder> = [
      ['LBL.AUTOPART.DATE', ({ transactionDate }) => plainDay(dates.format(transactionDate))],
      ['LBL.AUTOPART.PART_NUMBER', ({ partNumber }) => partNumber],
      ['LBL.AUTOPART.TACKING', ({ trackingNumber }) => trackingNumber],
      ['LBL.AUTOPART.MANUFACTURER', ({ manufacturer }) => manufacturer],
      ['LBL.AUTOPART.SUPPLIER', ({ supplier }) => supplier],
      ['LBL.AUTOPART.STATUS', ({ status }) => text(`LBL.AUTOPART.ORDER_STATUS.${status.toUpperCase()}`)],
      ['LBL.AUTOPART.PRICE_COST', ({ priceCost }) => priceCost],
      ['LBL.ESTIMATE.QTY', ({ qty }) => qty],
    ];
    // The export has no page size, so conditionsOf would let INCOME through. It is shut out here.
    const where: Condition[] = [...conditionsOf(call), [`${STATUS} <> ?`, INCOME]];
    return streamCsv(call, shop, text, columns, everyPage(orders, where, NEWEST_FIRST));
  });

  post('/parts/order', CREATE_ORDERS, (call) => {
    const order = unscanned(call.record(partOrderFields));
    // Later entries win: calculated costs replace those sent, an unbought order loses its
    // purchase, and drawn numbers replace typed ones. The shop comes last, so the body can't
    // choose it. The current quantity begins at 0 until the recount below.
    const created = orders.insert({
      ...order,
      ...costed(order),
      ...(isUnbought(order) && unbought(order)),
      ...proposedNumbers(call),
      shopId: call.shopId,
      qtyCurrent: 0,
      isPriceTyped: isForRepair(call) && isPriceTyped(call),
      isForLine: isForRepair(call),
    });
    const { insteadOf } = call.query;
    // Comes before the recount, so that lines moved over from the former order are counted with
    // the new one.
    if (insteadOf) repairs.orderInstead(call.own(partOrderTable, insteadOf), created);
    // Read again from the table, because created is the record as it was before orderInstead.
    const counted = stock.recountOrder(orders.get(created.id)!, isForRepair(call));
    if (!isForRepair(call)) orderChanges.shelve(counted);
    return counted;
  });

  /** Who works on a repair takes its parts in, and changes nothing else of their orders. */
  function checkRight(call: Call, former: StoredOrder, changes: Partial<StoredOrder>): void {
    if (access.has(call.worker, UPDATE_STOCK)) return;
    // Pages may send fields back unchanged, so what counts is the difference from the stored order
    // and not what was sent.
    const changed = Object.keys(changes).filter((name) => changes[name as 'status'] !== former[name as 'status']);
    const isDelivery = changed.every((name) => deliveryFields.includes(name));
    // Without the stock right three things must hold: only delivery fields differ, some repair
    // uses the order, and a new status means received. Shipped to received passes, received back
    // to shipped is denied.
    const work = workWith(store, former.id);
    if (!isDelivery || !work.length || (changed.includes('status') && !isReceived({ ...former, ...changes })))
      throw denied();
    demandWork(call, work);
  }

  /** A page that still shows it as unbought sends that along: more of it would never come. */
  function checkPurchase(call: Call, former: StoredOrder, changes: Partial<StoredOrder>): void {
    // The status is read from the body because changes may have kept the stored one. That the two
    // differ on a bought order is the sign that the page is out of date.
    const { status = former.status } = call.body<StoredOrder>();
    const isNews = status !== former.status && changes.status === former.status && isBought(former);
    // An outdated page can still save a note. It is stopped only if a field of the purchase
    // differs, such as a quantity of 3 where 2 were bought.
    if (isNews && purchaseFields.some((name) => name in changes && changes[name] !== former[name]))
      throw boughtMeanwhile();
  }

  /** Only the order's own page has a field for when it came. */
  function withTime(former: StoredOrder, changes: Partial<StoredOrder>): Partial<StoredOrder> {
    // A time sent along wins, even null, since only undefined counts as not sent.
    const { status = former.status, timeDone } = changes;
    if (status === former.status || timeDone !== undefined) return changes;
    // Reaching a received status stamps the present time, and leaving it for another clears the
    // time.
    return { ...changes, timeDone: isReceived({ status }) ? store.now : null };
  }

  put('/parts/order/:id', UPDATE_ORDERS, (call) => {
    const former = call.own(partOrderTable, call.id());
    const changes = unscanned(call.changes(partOrderFields, former));
    checkRight(call, former, changes);
    checkPurchase(call, former, changes);
    // Outside a repair, a typed price counts as such only while the order is unbought.
    const isTyped = isPriceTyped(call) && (isForRepair(call) || isUnbought(former));
    // True while the repair page has made the order but no line points to it yet. The order then
    // has to remember that its price was typed.
    const isWaitingForLine = isForRepair(call) && !items.first({ orderId: former.id });
    // The cost is worked out from the former order with the changes laid over it, so a request
    // with just a quantity still gets a full result. A stored cost goes before the one sent.
    const written = orders.merge({
      ...withTime(former, changes),
      // Older stock has no unit price, and the cost that is sent holds the charges.
      ...costed({ ...former, ...changes, priceCost: former.priceCost ?? changes.priceCost }),
      ...(changes.priceList !== undefined && { isPriceTyped: isTyped && isWaitingForLine }),
      id: former.id,
    });
    // Needs both versions, since what happens to lines and stock depends on what changed between
    // them.
    const order = orderChanges.follow(former, written, { isPriceTyped: isTyped }, isForRepair(call));
    // A missing quantity counts as 1. Lowering 2 to 1 can leave a remainder as an order of its
    // own, and the number of the last one is returned so that the page can name it.
    const rest = (order.qty ?? 1) < (former.qty ?? 1) ? stock.restsOf(order).at(-1) : undefined;
    return rest ? { ...order, restNumber: rest.poNumber } : order;
  });

  remove('/parts/order/:id', DELETE_ORDERS, (call) => {
    const order = call.own(partOrderTable, call.id());
    const { id } = order;
    // A line counts as use only if its repair's vehicle has a record. That is why parts taken out
    // of stock without a car don't hold the order back.
    const isUsed = items
      .find({ orderId: id })
      .some(({ repairId }) => store.open(vehicleTable).get(store.open(repairTable).get(repairId)!.vehicleId));
    if (!isCanceled(order) || isUsed) throw inUse();
    removeRecord(store, partOrderTable, id);
    return true;
  });
};
export default resource;
