/*
 * Tests the stock from outside, by requests to a running test server as one signed-in worker. Each
 * test posts orders, repairs or items and reads the results back, because the amount of an item
 * follows from orders and repair lines and isn't typed in. The tests share the server and its
 * data, so each works with part numbers of its own, and searches are narrowed to those.
 */
import { afterAll, expect, it } from 'vitest';
import type { InventoryFilter, InventoryItem, InventoryTransaction, RepairPartUse } from '#model/inventory';
import type { PartSpec } from '#model/part';
import type { PartOrder } from '#model/part-order';
import type { Repair, RepairItem } from '#model/repair';
import { STOCK_VEHICLE_ID } from '#model/vehicle';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const grace = await server.signIn();

const part = { partNumber: 'KT-4471C', manufacturer: 'Corvane', description: 'Ceramic brake pads, front' };
const post = async <T>(path: string, body: unknown) => (await grace.send<T>('POST', path, body)).body;
/**
 * Books a purchase that has already arrived, unless order says otherwise: it is spread last and
 * can replace the part number, the status or the date.
 */
const receive = (qty: number, order = {}) =>
  post<PartOrder>('/parts/order', { ...part, transactionDate: 1, status: 'received', qty, ...order });
/**
 * Keeps the order of the answer, so the tests that use it check the sorting as well.
 */
const find = async (filter: InventoryFilter) =>
  (await post<InventoryItem[]>('/parts/inventory/inventoryList', filter)).map(({ partNumber }) => partNumber);

it('keeps one item a part, whose movements follow a corrected number', async () => {
  const item = await post<InventoryItem>('/parts/inventory', { ...part, partNumber: 'KT-4417C', qtyCurrent: 50 });
  // The 50 that was sent is ignored: nothing has been bought yet, so there is nothing in stock.
  expect(item.qtyCurrent).toBe(0);
  await receive(3, { partNumber: 'KT-4417C' });
  const corrected = await grace.send<InventoryItem>('PUT', `/parts/inventory/${item.id}`, { ...item, ...part });
  // The 3 came in under the mistyped number. They are still counted after the correction, so the
  // order has moved along with the item.
  expect(corrected.body).toMatchObject({ ...part, qtyCurrent: 3 });
  await receive(2);
  // An order under the corrected number adds to the same item: 3 + 2 = 5.
  expect((await grace.get<InventoryItem>(`/parts/inventory/${item.id}`)).body.qtyCurrent).toBe(5);

  // Case and dashes don't make another part: kt4471c is taken for KT-4471C.
  const again = await grace.send('POST', '/parts/inventory', { ...part, partNumber: 'kt4471c' });
  expect(again).toMatchObject({ status: 409, body: { code: 'DUPLICATE' } });
  // Refused because 5 are still in stock.
  expect((await grace.send('DELETE', `/parts/inventory/${item.id}`)).status).toBe(409);
  // Without a number, each is a part of its own.
  const rags = [{}, {}, { partNumber: '-' }, { partNumber: '-' }].map((typed) =>
    post<InventoryItem>('/parts/inventory', typed),
  );
  // A lone dash counts as no number, just like a missing one. All four therefore get distinct
  // numbers instead of being refused as duplicates, even when they are posted at the same time.
  expect(new Set((await Promise.all(rags)).map(({ partNumber }) => partNumber)).size).toBe(4);
});

it('leaves purchases to the part whose number a new item had by mistake', async () => {
  const [belt, hose] = ['KT-BELT', 'KT-HOSE'].map((partNumber) => ({ ...part, partNumber }));
  const { vehicleId } = await grace.addCar();
  const { id: repairId } = await post<Repair>('/repair', { vehicleId });
  const bought = await receive(1, belt);
  // Uses up the one belt that was bought, since an item can't be removed while any of it is in
  // stock.
  const line = await post<RepairItem>('/repairItem', { ...belt, repairId, type: 'P', orderId: bought.id, qty: 1 });
  const [left] = await post<InventoryItem[]>('/parts/inventory/inventoryList', belt);
  await grace.send('DELETE', `/parts/inventory/${left.id}`);
  // The same number again, but a new item: the purchase above is older than it, the one below is
  // its own.
  const item = await post<InventoryItem>('/parts/inventory', belt);
  const own = await receive(4, belt);
  await grace.send('PUT', `/parts/inventory/${item.id}`, hose);
  const numberOf = async (path: string) => (await grace.get<PartOrder>(path)).body.partNumber;
  // The older order and the repair line that used it keep the belt's number, although the item
  // they now share it with is renamed.
  expect(await Promise.all([`/parts/order/${bought.id}`, `/repairItem/${line.id}`].map(numberOf))).toEqual([
    belt.partNumber,
    belt.partNumber,
  ]);
  expect(await numberOf(`/parts/order/${own.id}`)).toBe(hose.partNumber);
});

it('misses nothing that only cars needed, until it is bought for the shelf', async () => {
  const bulb = { partNumber: 'KT-ONCE', manufacturer: 'Corvane' };
  const level = async () => (await post<InventoryItem[]>('/parts/inventory/inventoryList', bulb))[0].qtyNotification;
  const { id: repairId } = await post<Repair>('/repair', { vehicleId: (await grace.addCar()).vehicleId });
  const order = { ...bulb, transactionDate: 1, status: 'paid', qty: 5 };
  // Ordered from a repair, which sets this purchase apart from one for the shelf.
  const { id: orderId } = await post<PartOrder>('/parts/order?isFromRepair=true', order);
  await post('/repairItem', { ...bulb, repairId, type: 'P', status: 'AP', orderId, qty: 3 });
  await grace.send('PUT', `/parts/order/${orderId}`, { status: 'received' });
  // Of the 5 that came the repair takes 3. Even with some left over, the item has no alert level,
  // as its one order was made for a car.
  expect(await level()).toBeNull();
  await receive(5, bulb);
  // The first order that isn't from a repair gives the item the usual level of 1.
  expect(await level()).toBe(1);
});

it('sells a part that came with an order as any new item, at what it cost the last time', async () => {
  const bulb = { partNumber: 'HB-1157', manufacturer: 'Helmbright' };
  // What an item gets without anybody typing it, here because an order was received for a part not
  // yet in the inventory.
  const usual = { qtyNotification: 1, qtyMinsale: 1, tax: 0, taxable: 'n', salesAccount: expect.any(String) as string };
  const shelved = async () => (await post<InventoryItem[]>('/parts/inventory/inventoryList', bulb))[0];
  const first = await receive(2, { ...bulb, priceCost: 2, priceList: 4 });
  expect(await shelved()).toMatchObject({ ...usual, priceCost: 2, priceList: 4 });
  // The later transactionDate makes this the last purchase, whose prices the item takes over. The
  // amounts add up: 2 + 3 = 5.
  const last = await receive(3, { ...bulb, priceCost: 2.5, priceList: 5, transactionDate: 2 });
  expect(await shelved()).toMatchObject({ qtyCurrent: 5, priceCost: 2.5, priceList: 5 });
  await grace.send('PUT', `/parts/order/${last.id}`, { priceUnit: 3 });
  // Correcting the price on the last order reaches the item as well.
  expect((await shelved()).priceCost).toBe(3);

  // Of what is on its way repairs take some.
  const shipped = await receive(6, { ...bulb, status: 'shipped' });
  const { id: carsRepair } = await post<Repair>('/repair', { vehicleId: (await grace.addCar()).vehicleId });
  await post('/repairItem', { ...bulb, repairId: carsRepair, type: 'P', status: 'AP', orderId: shipped.id, qty: 2 });
  const item = await shelved();
  // The shipped order leaves the 5 in stock alone. Of its 6 the repair has claimed 2, so 4 are
  // still to come for the shelf.
  expect([item.qtyCurrent, item.qtyComing]).toEqual([5, 4]);

  // What leaves without a repair may come from several purchases.
  const { id: repairId } = await post<Repair>('/repair', { vehicleId: STOCK_VEHICLE_ID });
  // Takes out all that each purchase brought, 2 from the first and 3 from the last, on a repair of
  // the stock vehicle.
  const outgo = [first, last].map(({ id: orderId, qty }) => ({ ...bulb, repairId, type: 'P', orderId, qty }));
  await post('/repairItem/items', outgo);
  const { id } = await shelved();
  const { body } = await grace.get<InventoryTransaction[]>(`/parts/inventory/${id}/transactions`);
  // Both lines show as one movement of 5 at the average cost: 2 at 2 and 3 at the corrected 3 make
  // 13, and 13 / 5 = 2.6.
  expect(body.at(-1)).toMatchObject({ transactionSource: 'REPAIR_NO', qty: 5, priceCost: 2.6 });
});

it('puts what comes in a scanned box to its part', async () => {
  const bulb = { partNumber: 'U002011', manufacturer: 'Umberlane' };
  const [{ barcode }] = (await grace.get<PartSpec[]>(`/parts/spec/${bulb.partNumber}`)).body;
  const scanned = { partNumber: barcode![0], manufacturer: '' };
  // The whole code, the code without its first and last character, and a fragment of two digits
  // that is expected to find nothing.
  const seen = [barcode![0], barcode![0].slice(1, -1), '12'];
  const found = seen.map(async (code) => (await grace.get<PartSpec[]>(`/parts/spec/barcode/*${code}*`)).body);
  expect((await Promise.all(found)).map((parts) => parts.map(({ partNumber }) => partNumber))).toEqual([
    [bulb.partNumber],
    [bulb.partNumber],
    [],
  ]);
  // Two are received by part number and two by barcode without a manufacturer. Both must land on
  // one item, which then has 4.
  for (const typed of [bulb, scanned]) await receive(2, typed);
  expect(await post<InventoryItem[]>('/parts/inventory/inventoryList', scanned)).toMatchObject([
    { ...bulb, qtyCurrent: 4 },
  ]);
  expect(await grace.send('POST', '/parts/inventory', scanned)).toMatchObject({ body: { code: 'DUPLICATE' } });
});

it('finds items by words, category and what is left', async () => {
  // With an alert at 4, the receipts below leave ZZ1 with 2, ZZ2 with 9 and ZZ3 with none, so ZZ1
  // and ZZ3 are short while ZZ1 and ZZ2 are in stock.
  const oil = { manufacturer: 'Zz', category: '1601', qtyNotification: 4 };
  await post('/parts/inventory', { ...oil, partNumber: 'ZZ1', description: 'Aceite sintético 5W-30' });
  await post('/parts/inventory', { ...oil, partNumber: 'ZZ2', description: 'Synthetic oil' });
  await post('/parts/inventory', { ...oil, partNumber: 'ZZ3', description: 'Horn, loud', category: '9' });
  await receive(2, { partNumber: 'ZZ1', manufacturer: 'Zz' });
  await receive(9, { partNumber: 'ZZ2', manufacturer: 'Zz' });
  // Words match in any order, without regard to accents or case, but just from their beginning:
  // "tic" doesn't find "sintético". "óleos de motor" finds both oils though neither description
  // has these words. The deficit list starts with the least left, so ZZ3 with 0 comes before ZZ1
  // with 2; the others go by description. Category 1600 takes in 1601, 1602 does not.
  const cases: [InventoryFilter, string[]][] = [
    [{ description: '5w-30  SINTETICO' }, ['ZZ1']],
    [{ description: 'óleos de motor' }, ['ZZ1', 'ZZ2']],
    [{ description: 'tic' }, []],
    [{ description: 'Cambio de claxon' }, ['ZZ3']],
    [{ description: 'zz-3' }, ['ZZ3']],
    [{ description: 'Part Number: ZZ-3' }, ['ZZ3']],
    [{ description: 'horn '.repeat(200) }, ['ZZ3']],
    [{ qtyStatus: 'deficit' }, ['ZZ3', 'ZZ1']],
    [{ qtyStatus: 'instock' }, ['ZZ1', 'ZZ2']],
    [{ category: 1601 }, ['ZZ1', 'ZZ2']],
    [{ category: '1600', qtyStatus: 'any' }, ['ZZ1', 'ZZ2']],
    [{ category: 1602 }, []],
  ];
  for (const [filter, expected] of cases) {
    // The filter stands on both sides so that a failure shows which case it was.
    expect([filter, await find({ manufacturer: 'zz', ...filter })]).toEqual([filter, expected]);
  }
  // Quotes and percent signs are plain text to search for, so this matches no item.
  expect(await find({ description: "%' OR 1=1 --" })).toEqual([]);
});

it('tells which repairs a part went into, and when', async () => {
  const { vehicleId } = await grace.addCar();
  const { id } = await post<Repair>('/repair', { vehicleId });
  await post('/repairItem', { repairId: id, type: 'P', ...part, partNumber: 'USED-1' });
  await post('/repairItem', { repairId: id, type: 'L', ...part, partNumber: 'LABOR-1' });
  const uses = async (query: string) =>
    (await grace.get<RepairPartUse[]>(`/repair/getByPartNumber?page=0&${query}`)).body.map(({ repairId }) => repairId);
  // The en-CA locale writes year, month and day in the form that the date filter reads. The day is
  // that of Los Angeles, not of the machine that runs the test.
  const dayOf = (time: number) => new Date(time).toLocaleDateString('en-CA', { timeZone: 'America/Los_Angeles' });
  const [today, tomorrow] = [dayOf(Date.now()), dayOf(Date.now() + 86_400_000)];
  // The number is found without its dash and in lower case, the manufacturer by its beginning.
  expect(await uses(`partNumber=used1&manufacturer=Corv&date=EQ${today}`)).toEqual([id]);
  expect(await uses(`partNumber=used1&date=GE${tomorrow}`)).toEqual([]);
  // The line of type L has a part number too, but isn't a part that was used.
  expect(await uses('partNumber=labor1')).toEqual([]);
  // Without a number the first row is this repair, although earlier tests put parts into repairs
  // as well.
  expect((await uses(''))[0]).toBe(id);
});

it('corrects the number of a part on open repairs, and finds the finished ones, whose invoice has the former one', async () => {
  const { vehicleId } = await grace.addCar();
  await receive(5, { partNumber: 'WRONG-1' });
  const [order] = await post<PartOrder[]>('/parts/order/ordersList', { partNumber: 'WRONG-1' });
  const [open, finished] = [await post<Repair>('/repair', { vehicleId }), await post<Repair>('/repair', { vehicleId })];
  // Both repairs draw on the same order, so their status is all that can make the renaming treat
  // them differently.
  for (const { id: repairId } of [open, finished]) {
    await post('/repairItem', { ...part, repairId, type: 'P', partNumber: 'WRONG-1', orderId: order.id });
  }
  // Has to happen before the number is corrected, as the test is about lines that were finished by
  // then.
  await grace.send('PUT', '/repair', { id: finished.id, status: 'F' });
  const [item] = await post<InventoryItem[]>('/parts/inventory/inventoryList', { partNumber: 'WRONG-1' });
  await grace.send('PUT', `/parts/inventory/${item.id}`, { partNumber: 'RIGHT-1' });

  const uses = (await grace.get<RepairPartUse[]>('/repair/getByPartNumber?page=0&partNumber=right1')).body;
  const names = new Map(uses.map(({ repairId, partNumber }) => [repairId, partNumber]));
  // The search by the new number finds both repairs, but the finished one still shows the number
  // on its invoice.
  expect([names.get(open.id), names.get(finished.id)]).toEqual(['RIGHT-1', 'WRONG-1']);

  await grace.send('PUT', `/parts/order/${order.id}`, { partNumber: 'RIGHT-2' });
  const numbers = [open, finished].map(async ({ id }) => {
    const { items } = (await grace.get<Required<Repair>>(`/repair/${id}`)).body;
    return items[0].partNumber;
  });
  // Renaming the order instead of the item keeps to the same rule: the open line follows, the
  // finished one stays.
  expect(await Promise.all(numbers)).toEqual(['RIGHT-2', 'WRONG-1']);
});
