/*
 * Drives purchases of parts against a running test server, from the first question to the supplier
 * up to the paid order, the repair line and the stock behind it. Nearly every test creates a
 * suggested order through `add`, sends its id to a preparing or placing path, and reads the code
 * inside the answer's `extStatus`. Where the supplier asks for consent, that same text goes back
 * as `agreed` in the next call. The tests share one server, one signed-in worker and the accounts
 * of that shop, so they find their orders by id, supplier name or part number.
 */
import { afterAll, expect, it } from 'vitest';
import type { InventoryItem } from '#model/inventory';
import type { PartOrder } from '#model/part-order';
import type { Repair, RepairItem } from '#model/repair';
import type { ShopSupplier } from '#model/supplier';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const grace = await server.signIn();

const part = {
  partNumber: 'KT-4471C',
  manufacturer: 'Corvane',
  transactionDate: Date.now(),
  priceUnit: 20,
  priceCost: 21,
};
/**
 * The path is appended to `/parts/order`, so an empty one creates an order. The whole answer comes
 * back, because refusals are told by its status.
 */
const send = (path: string, body: unknown) => grace.send<PartOrder>('POST', `/parts/order${path}`, body as object);
/**
 * The fields of a test are spread last, so a quantity, price or supplier given there wins over the
 * common part.
 */
const add = async (order: Partial<PartOrder>) =>
  (await send('', { ...part, poNumber: '3540', status: 'suggested', ...order })).body;
/**
 * A missing `extStatus` is read as the text "null", which parses to null, so an order without a
 * verdict gives undefined and doesn't throw.
 */
const verdictOf = ({ extStatus }: PartOrder) => (JSON.parse(extStatus ?? 'null') as { code: string } | null)?.code;

const { shopId } = grace.worker;
const accounts = (await grace.get<ShopSupplier[]>(`/shopSupplier/${shopId}/findByShop`)).body;
/**
 * The account's id is part of the supplier code: account 7 gives `NAPA-7`. Without a NAPA account
 * in the shop this line throws, and no test here starts.
 */
const napa = `NAPA-${accounts.find(({ supplierId }) => supplierId === 'NAPA')!.id}`;

it.each([
  // What it says at each step: prepared and placed, and both once more, each time on its terms.
  [napa, [undefined, 'OK'], 'paid', 20],
  ['ADVN_DIR', ['UPDATE', undefined, 'OK'], 'paid', 21],
  ['ORLY', ['CANCEL', 'CANCEL'], 'suggested', 20],
  ['AZON', [undefined, 'ERROR', undefined, 'OK'], 'paid', 20],
])('buys from %s as that supplier does', async (supplierCode, expected, status, priceUnit) => {
  const { id } = await add({ supplierCode });
  const verdicts: (string | undefined)[] = [];
  // True means that the next call places the order. `ADVN_DIR` answers UPDATE first, so it is
  // prepared again with that text agreed to, then has no verdict and is placed. `AZON` fails when
  // placed, which turns the flag back to false, and both steps are repeated.
  let isPlaced = false;
  let agreed: string | null | undefined;
  for (const _ of expected) {
    const { body } = await send(isPlaced ? '/placeOrder' : '/prepareOrder', { id, agreed });
    agreed = body.extStatus;
    verdicts.push(verdictOf(body));
    isPlaced = !isPlaced && !verdictOf(body);
  }
  expect(verdicts).toEqual(expected);
  // The stored order is read again, since an answer alone would not show what was saved. For
  // `ADVN_DIR` the price has gone from 20 to 21, as its UPDATE was agreed to.
  expect((await grace.get<PartOrder>(`/parts/order/${id}`)).body).toMatchObject({ status, priceUnit });
});

it('buys at eBay what has been paid there, and nothing before', async () => {
  const { id } = await add({ supplierCode: 'EBAY' });
  const { body } = await send('/placeEbayOrder', { id });
  const pay = (token: string) => grace.send<PartOrder>('POST', `/ebay/orderPayment?paymentToken=${token}`);
  // The token `x` was not sealed by the server, so it finds no payment and answers 404. Preparing
  // has left the order suggested; it is the payment with the real token that buys it.
  expect([body.status, (await pay('x')).status]).toEqual(['suggested', 404]);
  const { paymentToken } = body as PartOrder & { paymentToken: string };
  expect((await pay(paymentToken)).body).toMatchObject({ id, status: 'paid' });
});

it('leaves an order whose supplier may have it already, whatever becomes of its line', async () => {
  const { vehicleId } = await grace.addCar();
  const { id: repairId } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
  const order = await add({ supplierCode: 'AZON', qty: 2 });
  const line = { repairId, type: 'P', qty: 2, orderId: order.id, status: 'AP' };
  const { id } = (await grace.send<RepairItem>('POST', '/repairItem', line)).body;
  // The first placing at `AZON` ends in ERROR, as in the table of suppliers above, so the order is
  // still suggested although it has been sent.
  for (const step of ['/prepareOrder', '/placeOrder']) await send(step, { id: order.id });
  // The deletion has to come last, because the two changes before it need the line. After each
  // step the order must still ask for its 2 pieces.
  const changes: [string, string, object?][] = [
    ['PUT', '/repairItem', { id, status: 'RJ' }],
    ['PUT', '/repairItem', { id, status: 'AP' }],
    ['DELETE', `/repairItem/${id}`],
  ];
  for (const change of changes) {
    expect((await grace.send(...change)).status).toBe(200);
    expect((await grace.get(`/parts/order/${order.id}`)).body).toMatchObject({ status: 'suggested', qty: 2 });
  }
});

it('leaves an order alone that the supplier could not take', async () => {
  const { id } = await add({ supplierCode: 'WPAC_PRTC' });
  const { status, body } = await send('/placeOrder', { id });
  // This refusal fails the request itself with 409, where other verdicts arrive inside an order
  // that is answered normally.
  expect([status, body]).toMatchObject([409, { code: 'PURCHASE_ORDER_CREATION_FAILED' }]);
  expect((await grace.get<PartOrder>(`/parts/order/${id}`)).body.status).toBe('suggested');
});

it('buys nothing through an account that is gone or off', async () => {
  const account = { supplierId: 'NAPA', preference: 'Another store' };
  const { id } = (await grace.send<ShopSupplier>('POST', '/shopSupplier', { ...account, status: 'on' })).body;
  const order = await add({ supplierCode: `NAPA-${id}` });
  // The order was made while the account was on, so the refusal has to come from a look at the
  // account when buying.
  await grace.send('PUT', '/shopSupplier', { id, status: 'off' });
  // The first round meets an account that is off. It ends by deleting the account, so the second
  // round, which places the order, meets one that is gone.
  for (const path of ['/prepareOrder', '/placeOrder']) {
    expect(await send(path, { id: order.id })).toMatchObject({ status: 409, body: { code: 'NO_ACCOUNT' } });
    await grace.send('DELETE', `/shopSupplier/${id}`);
  }
});

it('buys several orders as one, and none of them again', async () => {
  const supplierCode = napa;
  const [one, other] = [await add({ supplierCode, poNumber: '10' }), await add({ supplierCode, poNumber: '11' })];
  const buy = async (orders: Partial<PartOrder>[]) =>
    (await grace.send<PartOrder[]>('POST', '/parts/order/placeNapaOrders', orders)).body;
  // The second order has no id and is created on the way. Both are bought as one purchase, so it
  // ends with the number `10` of the first and not with its own `12`.
  const bought = await buy([one, { ...part, supplierCode, poNumber: '12' }]);
  const { trackingNumber, transactionGroup } = bought[0];
  const purchase = { poNumber: '10', status: 'paid', trackingNumber, transactionGroup };
  expect(bought).toMatchObject([purchase, purchase]);
  // `one` is sent as it looked before it was bought, yet comes back exactly as in the first
  // purchase. `other` gets a group of its own, so the paid order has not drawn it into the old
  // one.
  const later = await buy([one, other]);
  expect(later[0]).toEqual(bought[0]);
  expect(later[1]).toMatchObject({ poNumber: '11', status: 'paid' });
  expect(later[1].transactionGroup).not.toBe(transactionGroup);
});

it('tells whom the orders at a supplier are for, and keeps what it has taken before one of them fails', async () => {
  const { vehicleId } = await grace.addCar({ nameLast: 'Whose' });
  const repairId = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body.id;
  const supplier = 'Whose store';
  const orders: PartOrder[] = [];
  // Four cases in order: an approved line, one not yet approved, a rejected one and no line at
  // all. The second also names another account, at which its purchase will fail.
  for (const [supplierCode, status] of [[napa, 'AP'], ['NAPA-1', 'SG'], [napa, 'RJ'], [napa]] as const) {
    const order = await add({ supplier, supplierCode });
    orders.push(order);
    if (status) await grace.send('POST', '/repairItem', { repairId, type: 'P', status, orderId: order.id });
  }
  const listed = await grace.send<PartOrder[]>('POST', '/parts/order/ordersList?forNAPA=true', { supplier });
  const whose = listed.body.map(({ customers }) => customers!.map(({ name, hasApproved }) => [name, hasApproved]));
  const name = expect.stringMatching(/^Whose, 2015 Honda Civic, #\d+$/) as string;
  // The list comes in the opposite order to that of creation, hence the reversal. A rejected line
  // names no customer, just like an order without a line.
  expect(whose.reverse()).toEqual([[[name, true]], [[name, false]], [], []]);

  const sent = orders.map(({ id }) => ({ id }));
  const bought = (await grace.send<PartOrder[]>('POST', '/parts/order/placeNapaOrders', sent)).body;
  // The second order is cancelled and stays suggested, while those before and after it are paid:
  // one failure neither undoes nor stops the others.
  expect(bought.map((order) => [order.status, verdictOf(order)])).toEqual([
    ['paid', 'OK'],
    ['suggested', 'CANCEL'],
    ['paid', 'OK'],
    ['paid', 'OK'],
  ]);
  expect((await grace.get<PartOrder>(`/parts/order/${orders[0].id}`)).body.status).toBe('paid');
});

it('buys for the shelf what a car has left without', async () => {
  const { vehicleId } = await grace.addCar();
  const { id } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
  const order = await add({ supplierCode: napa, partNumber: 'LEFT-WITHOUT' });
  const line = { repairId: id, type: 'P', status: 'AP', workPrice: 40, orderId: order.id };
  await grace.send('POST', '/repairItem', line);
  // The status has to change before the order is placed. The purchase then finds a repair that no
  // longer waits for the part, and the piece is counted as coming into stock.
  await grace.send('PUT', '/repair', { id, status: 'F' });
  await grace.send('POST', '/parts/order/placeOrder', { id: order.id });
  const filter = { partNumber: 'LEFT-WITHOUT' };
  const stocked = await grace.send<InventoryItem[]>('POST', '/parts/inventory/inventoryList', filter);
  expect(stocked.body).toMatchObject([{ qtyComing: 1 }]);
  const { items, priceParts } = (await grace.get<Required<Repair>>(`/repair/${id}`)).body;
  // The line has let go of its order, but the customer's price of 40 stays on the repair.
  expect([items[0].orderId, priceParts]).toEqual([null, 40]);
});

it('sells no more than the supplier has, nor below its price, once its user has agreed', async () => {
  // There are some of it every day.
  const filter = { partNumber: 'U002011', manufacturer: 'Umberlane', supplierCode: napa };
  // The first order offers less than the supplier's price, and the other two want more pieces than
  // it has. These two are alike, so they compete for the same pieces.
  const orders = [
    await add({ ...filter, qty: 1, priceUnit: 1, priceShipping: 2 }),
    await add({ ...filter, qty: 1000, priceUnit: 90 }),
    await add({ ...filter, qty: 1000, priceUnit: 90 }),
  ];
  const buy = async (agreedTo: PartOrder[] = []) => {
    // Consent is matched by position, so the answers must keep the order of `orders`. Without an
    // argument nothing has been agreed to, and the call merely asks.
    const sent = orders.map(({ id }, place) => ({ id, agreed: agreedTo[place]?.extStatus }));
    return (await grace.send<PartOrder[]>('POST', '/parts/order/placeNapaOrders', sent)).body;
  };
  const figures = (all: PartOrder[]) => all.map(({ priceUnit, priceCost, qty }) => [priceUnit, priceCost, qty]);
  // Whoever only asks changes nothing, however often.
  const forLine = await send('/prepareOrder', { id: orders[1].id, isFromRepair: true });
  expect(forLine.body.extStatus).toMatch(/Still to be ordered: \d+/);
  const asked = await buy();
  expect([asked.map(verdictOf), figures(asked)]).toEqual([['UPDATE', 'UPDATE', 'UPDATE'], figures(orders)]);
  // The first one takes a piece, so the second is asked about again, and leaves nothing.
  const first = await buy(asked);
  expect(first.map(verdictOf)).toEqual(['OK', 'UPDATE', 'UPDATE']);
  const [{ priceUnit, priceCost }, { qty: left }] = first;
  expect(priceUnit).toBeGreaterThan(1);
  // Shipping of 2 stays on top of whatever unit price the supplier has set.
  expect(priceCost! - priceUnit!).toBeCloseTo(2);
  expect(left).toBeLessThan(1000);
  // If the supplier has 5 pieces, the second order was set to 5 in the last round, but the first
  // one took a piece. Now it buys 4, and the third, also lowered to 4, finds none left and is
  // cancelled.
  expect((await buy(first)).map((order) => [verdictOf(order), order.status, order.qty])).toEqual([
    ['OK', 'paid', 1],
    ['OK', 'paid', left! - 1],
    ['CANCEL', 'suggested', left! - 1],
  ]);
});
