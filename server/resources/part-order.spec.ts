/*
 * Runs the order routes against a real test server, from searching and numbering to receiving,
 * exporting, pricing and deleting. One worker and her shop serve most tests, so orders pile up
 * there from one test to the next. Tests that need a country or price rules of their own sign in
 * elsewhere. Prices and states are read back through the same routes a page would use.
 */
import { afterAll, expect, it } from 'vitest';
import type { InventoryItem } from '#model/inventory';
import { isThere, type OrderFilter, orderStatuses, type PartOrder } from '#model/part-order';
import type { PriceCalc } from '#model/price-calc';
import type { Repair, RepairItem } from '#model/repair';
import { STOCK_VEHICLE_ID } from '#model/vehicle';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const grace = await server.signIn();

/**
 * The fields every order here begins with. A test overrides what it cares about, and a part number
 * of its own keeps its orders apart from the rest.
 */
const part = { partNumber: 'KT-4471C', manufacturer: 'Corvane', poNumber: '3540', transactionDate: Date.now() };
/**
 * Gives back the body alone and doesn't check the status, so a refused request shows up in a later
 * expectation.
 */
const post = async <T>(path: string, body: unknown) => (await grace.send<T>('POST', path, body)).body;
const add = (order: Partial<PartOrder>) => post<PartOrder>('/parts/order', { ...part, ...order });
const change = (order: Partial<PartOrder>) => grace.send('PUT', `/parts/order/${order.id}`, order);

// Has to run before the other tests add orders for KT-4471C to the same shop, because the expected
// lists are complete.
it('finds orders however their numbers and makers are written', async () => {
  const noted = await add({ supplier: 'López Refacciones', trackingNumber: 'PH-55', status: 'shipped' });
  // Stock that came in without a purchase. It matches the first filter too, but is expected only
  // in the second case, whose query has no page size.
  const taken = await add({ status: 'noord_income', poNumber: 'Initial inventory' });
  const napa = await add({ partNumber: 'X', supplierCode: 'NAPA-12', status: 'paid' });
  await change({ id: napa.id, transactionGroup: '77' });
  const basket = await add({ partNumber: 'X', supplierCode: 'VALLEY_NEXP-3' });
  await change({ id: basket.id, extTransaction: 'basket 9' });

  // Each case is a filter, the orders it should find with the newest first, and a query if it
  // differs from the usual page. Orders made on the same day fall back to the higher id, hence
  // taken before noted.
  const cases: [OrderFilter, PartOrder[], query?: string][] = [
    [{ partNumber: 'kt4471' }, [noted]],
    [{ partNumber: 'kt 4471c', manufacturer: 'CORVANE', exactMatch: true }, [taken, noted], ''],
    [{ partNumber: 'kt4471', exactMatch: true }, []],
    [{ supplier: 'lopez', status: 'any', partNumber: null }, [noted]],
    [{ trackingNumber: 'ph-5', status: 'shipped' }, [noted]],
    [{ trackingNumber: 'ph-5', status: 'paid' }, []],
    [{ transactionGroup: '77', exactMatch: true }, [napa]],
    [{ transactionGroup: 'basket 9', status: 'any' }, [basket]],
  ];
  for (const [filter, expected, query = '?page=0&pageSize=24'] of cases) {
    const found = await post<PartOrder[]>(`/parts/order/ordersList${query}`, filter);
    // The filter stands on both sides so that a failure shows which case it was.
    expect([filter, found.map(({ id }) => id)]).toEqual([filter, expected.map(({ id }) => id)]);
  }
  // A supplier's code in place of an id, or an id nobody has, is answered with null and not with
  // an error.
  for (const path of ['order/NAPA-12', 'order/99999', 'supplier/NAPA-12'])
    expect(await grace.get(`/parts/${path}`)).toEqual({ status: 200, body: null });
});

it('gives two who make an order at once a number each, and a typed one as it is', async () => {
  // With PO-99 as the last number, the next one drawn is PO-100.
  await grace.send('PUT', '/shop/config', { appArea: 'LAST_ORDER_NUMBER', paramName: '', paramValue: 'PO-99' });
  const make = (query: string) => post<PartOrder>(`/parts/order${query}`, { ...part, poNumber: 'PO-100' });
  const made = await Promise.all(['?proposed=poNumber', '?proposed=poNumber', ''].map(make));
  // Both proposals were typed as PO-100, yet the second is moved on to PO-101. The third request
  // proposes nothing, so its PO-100 stays although it is taken.
  expect(made.map(({ poNumber }) => poNumber)).toEqual(['PO-100', 'PO-101', 'PO-100']);
});

it('completes the line that waits for a part, and lets the car go on', async () => {
  const { vehicleId } = await grace.addCar();
  const { id: repairId } = await post<Repair>('/repair', { vehicleId, status: 'I' });
  await grace.send('PUT', '/repair', { id: repairId, status: 'O' });
  const { id } = await add({ status: 'shipped', qty: 2, partNumber: 'AWAITED' });
  const line = { repairId, type: 'P', status: 'PR', orderId: id, qty: 2 };
  const { id: lineId } = await post<RepairItem>('/repairItem', line);
  // A second part that is already there. It makes sure that the awaited line alone decides whether
  // the car can go on.
  const { id: stocked } = await add({ status: 'received', qty: 1 });
  await post<RepairItem>('/repairItem', { repairId, type: 'P', status: 'AP', orderId: stocked, qty: 1 });
  // The repair's status and that of its first line, which is the one waiting for the part.
  const stand = async () => {
    const { status, items } = (await grace.get<Required<Repair>>(`/repair/${repairId}`)).body;
    return [status, items[0].status];
  };
  // It wasn't in the box after all, or was the wrong one.
  for (const status of orderStatuses.filter((status) => !isThere({ status }))) {
    await change({ id, status: 'received' });
    expect(await stand()).toEqual(['T', 'CM']);
    await change({ id, status });
    expect([status, ...(await stand())]).toEqual([status, 'O', 'AP']);
  }
  await change({ id, status: 'received' });
  // One of two came: the line counts as complete, but the repair stays at O until the order's
  // quantity is 2 again.
  await change({ id, qty: 1 });
  expect(await stand()).toEqual(['O', 'CM']);
  await change({ id, qty: 2 });
  expect(await stand()).toEqual(['T', 'CM']);
  await change({ id, status: 'shipped' });
  // Puts the line back to waiting, so that canceling is tested on a line that was never completed
  // by this order.
  await grace.send('PUT', '/repairItem', { id: lineId, status: 'PR' });
  await change({ id, status: 'canceled' });
  expect(await stand()).toEqual(['O', 'AP']);

  // A repair needs it, then only what left the stock without one.
  await change({ id, status: 'canceled' });
  const { items } = (await grace.get<Repair>(`/repair/${repairId}`)).body;
  expect((await grace.send('DELETE', `/parts/order/${id}`)).status).toBe(409);
  for (const item of items!) await grace.send('DELETE', `/repairItem/${item.id}`);
  // A line of a repair on the stock vehicle still names the order, but unlike the customer's
  // repair it doesn't prevent the deletion.
  const outgo = await post<Repair>('/repair', { vehicleId: STOCK_VEHICLE_ID });
  await post('/repairItem', { repairId: outgo.id, type: 'P', status: 'AP', orderId: id });
  expect((await grace.send('DELETE', `/parts/order/${id}`)).status).toBe(200);
});

it('knows when a part came, also from a click on its line', async () => {
  const { id } = await add({ status: 'shipped' });
  const timeAfter = async (order: Partial<PartOrder>) => {
    const { timeDone } = (await change({ id, ...order })).body as PartOrder;
    // The server's clock sets the time, so anything within a minute counts as now. Null and a
    // typed time come back as they are.
    return timeDone && Math.abs(Date.now() - timeDone) < 60_000 ? 'now' : timeDone;
  };
  // The steps build on each other. Receiving stamps the time, going back to shipped clears it, a
  // typed 5 is kept, and a note that leaves the status alone leaves the 5 too.
  expect([
    await timeAfter({ status: 'received' }),
    await timeAfter({ status: 'shipped' }),
    await timeAfter({ status: 'received', timeDone: 5 }),
    await timeAfter({ supplierNotes: 'Called' }),
  ]).toEqual(['now', null, 5, 5]);
});

// Country, the beginning of the expected row with its separator, and a phone number. Each country
// is a separate sign-in, so phone and email must differ.
it.each([
  ['DE', '3.1.2027;', '14155550151'],
  ['BG', '3.01.2027;', '14155550152'],
  ['SA', '3/1/2027,', '14155550153'],
])('writes the days of a table as spreadsheets in %s read them', async (addressCountry, day, workerPhoneNumber) => {
  const email = `${addressCountry}@elsewhere.example`;
  const eve = await server.signInElsewhere({ addressCountry, workerPhoneNumber, email });
  // Month 0 is January. Noon UTC keeps the date at the third in nearly every time zone the shop
  // could have.
  await eve.send('POST', '/parts/order', { ...part, transactionDate: Date.UTC(2027, 0, 3, 12), priceCost: 2.5 });
  // Fetched directly because the answer is CSV text. The token in the cookie and the one in the
  // header have to be the same.
  const headers = {
    pubtoken: eve.token!,
    cookie: 'XSRF-TOKEN=x',
    'x-xsrf-token': 'x',
    'content-type': 'application/json',
  };
  const address = `${server.address}/deze-ravo/parts/order/orderList/export?language=EN`;
  const csv = await (await fetch(address, { method: 'POST', headers, body: '{}' })).text();
  // The line break before the day proves that it opens a row, with nothing invisible ahead of it.
  expect(csv).toContain(`\r\n${day}KT-4471C`);
});

it('copies an order without its purchase', async () => {
  const bought = { extStatus: '{"code":"OK"}', transactionGroup: '8', timeDone: 5, supplierCode: 'NAPA-12' };
  // What belongs to the purchase is emptied, while the supplier's code stays, since it says where
  // to buy again.
  expect(await add({ ...bought, status: 'suggested' })).toMatchObject({
    ...{ extStatus: null, transactionGroup: null, timeDone: null },
    supplierCode: 'NAPA-12',
  });
});

it("sells by the shop's own rule again once an order's rule is deleted", async () => {
  const path = `/shop/${grace.worker.shopId}/pricecalcs`;
  const own = (await grace.get<PriceCalc[]>(path)).body.find(({ relatedTo }) => relatedTo === 'D')!;
  const { id: pricecalcId } = await post<PriceCalc>('/pricecalc', { relatedTo: 'S', nameShort: 'Tires' });
  // Makes the order now and returns a function that asks for its price later, so that the rule can
  // be deleted in between.
  const buy = async (order: Partial<PartOrder>) => {
    const { id } = await add({ ...order, supplierCode: 'ADVN_DIR', priceUnit: 20, priceCost: 20 });
    return async () => {
      // Preparing takes two steps: the first answer holds what is to be agreed in extStatus, and
      // the second request sends it back to get the price.
      const { extStatus: agreed } = await post<PartOrder>('/parts/order/prepareOrder', { id });
      return (await post<PartOrder>('/parts/order/prepareOrder', { id, agreed })).priceList;
    };
  };
  const [usual, other] = [await buy({ pricecalcId: own.id }), await buy({ pricecalcId })];
  await grace.send('DELETE', `/pricecalc/${pricecalcId}`);
  const price = await usual();
  // The part costs 20, so a price above 21 shows that a markup was really applied before the two
  // orders are compared.
  expect(price).toBeGreaterThan(21);
  expect(await other()).toBe(price);
});

it("sells from the shelf by the customer's own rule, unless somebody has typed the price", async () => {
  const eve = await server.signInElsewhere();
  const create = async (path: string, body: object) => (await eve.send<{ id: number }>('POST', path, body)).body.id;
  // Returns the rule's id and that of its one range, which starts at 0 and so covers every price
  // used here.
  const rule = async (relatedTo: PriceCalc['relatedTo'], mackupPercentage: number) => {
    const pricecalcId = await create('/pricecalc', { relatedTo });
    return [pricecalcId, await create('/pricecalc/matrix', { pricecalcId, priceFrom: 0, mackupPercentage })];
  };
  const shelve = (order: Partial<PartOrder>) =>
    create('/parts/order', { ...part, status: 'received', qty: 9, priceUnit: 10, priceList: 20, ...order });
  // It came before the shop had thought of a markup.
  const early = await shelve({ partNumber: 'EARLY', priceList: 10 });
  const unpriced = await shelve({ partNumber: 'UNPRICED', priceList: null });
  // On a unit price of 10, the shop's 100 percent gives 20 and the customer's 50 percent gives 15.
  const [[, usualRange], [fleet]] = [await rule('D', 100), await rule('C', 50)];
  const [{ vehicleId }, van] = [await eve.addCar(), await eve.addCar({ companyName: 'Tenvan' })];
  await eve.send('PUT', '/connection', { ownerId: van.ownerId, pricecalcId: fleet });
  // 24 fits neither rule, which marks it as typed by somebody. It should survive every change
  // below.
  const typed = await shelve({ partNumber: 'TYPED', priceList: 24 });
  // This sequence is the order of the columns in all the expected prices.
  const orders = [await shelve({}), await shelve({ pricecalcId: fleet, priceList: 15 }), typed, early, unpriced];
  const sellTo = async (vehicleId: number) => {
    const repairId = await create('/repair', { vehicleId });
    const prices = orders.map(async (orderId) => {
      // The line begins without a part. Its price is set when the order is put on it, and that is
      // the answer being read.
      const id = await create('/repairItem', { repairId, type: 'P', status: 'SG' });
      return (await eve.send<RepairItem>('PUT', '/repairItem', { id, orderId, qty: 1 })).body.workPrice;
    });
    return Promise.all(prices);
  };
  // The first row is for an ordinary customer, the second for the one with the fleet rule. Only
  // the typed 24 is the same in both.
  expect([await sellTo(vehicleId), await sellTo(van.vehicleId)]).toEqual([
    [20, 20, 24, 20, 20],
    [15, 15, 24, 15, 15],
  ]);
  // Quoted for a car before anybody knew whose it is.
  const shopRateId = await create('/shop/rate', { customerGroup: 'Fleets', rateStandard: 85 });
  await eve.send('PUT', '/connection', { ownerId: van.ownerId, shopRateId });
  const quotedId = await create('/vehicle', { modelMake: 'Ford' });
  expect(await sellTo(quotedId)).toEqual([20, 20, 24, 20, 20]);
  const [{ id: repairId, shopId }] = (await eve.get<Repair[]>(`/vehicle/${quotedId}/repairs`)).body;
  await eve.send('PUT', '/shop', { id: shopId, rateStandard: 95 });
  // One labor line at the shop's own rate of 95 and one at 99, which no rate explains.
  for (const workPrice of [95, 99]) await create('/repairItem', { repairId, type: 'L', status: 'SG', workPrice });
  await eve.send('PUT', '/vehicle', { id: quotedId, ownerId: van.ownerId });
  const { items } = (await eve.get<Required<Repair>>(`/repair/${repairId}`)).body;
  // Once the owner is known, parts move from 20 to 15 and labor from 95 to 85, while the typed 24
  // and 99 stay.
  expect(items.map(({ workPrice }) => workPrice)).toEqual([15, 15, 24, 15, 15, 85, 99]);
  // What lies there was priced by the shop's rule of its day.
  await eve.send('PUT', '/pricecalc/matrix', { id: usualRange, mackupPercentage: 130 });
  expect(await sellTo(van.vehicleId)).toEqual([15, 15, 24, 15, 15]);
  // At 130 percent, 10 becomes 23. That reaches the two parts shelved before there was a rule;
  // those priced at 20 under the old one keep it.
  expect(await sellTo(vehicleId)).toEqual([20, 20, 24, 23, 23]);
  const { body } = await eve.send<InventoryItem[]>('POST', '/parts/inventory/inventoryList', { description: 'early' });
  expect(body).toMatchObject([{ priceList: 23 }]);
});
