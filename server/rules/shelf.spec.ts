/*
 * Runs a test shop through its requests and checks what a finished, reopened, deleted or corrected
 * repair does to the stock of a part. The tests share one store, so a fixture gives each case a
 * part number of its own and keeps the id of the repair it works on. A case usually buys stock,
 * adds lines, moves the repair between statuses and then compares the quantity left with the
 * lines, where a line that took stock carries an order. The last test also changes the store
 * directly, to bring back an older state of its data.
 */
import { afterAll, expect, it } from 'vitest';
import type { InventoryItem } from '#model/inventory';
import type { PartOrder } from '#model/part-order';
import type { Repair, RepairItem, RepairStatus } from '#model/repair';
import { FIRST_ID } from '../frame/store.ts';
import { seed } from '../seed/seed.ts';
import { inventoryTable } from '../tables/inventory.ts';
import { partOrderTable } from '../tables/part-order.ts';
import type { StoredItem } from '../tables/repair.ts';
import { openTestShop } from '../testing.ts';

const { store, send, close } = await openTestShop();
afterAll(close);
/**
 * Returns the body alone, so a refused request shows up only in what a test later expects of that
 * body.
 */
const post = async <T>(path: string, payload: object) => (await send<T>('POST', path, payload)).body;

/** A part of the shelf, and a car whose order needs it though nobody picks it up. */
class Shelf {
  /**
   * Counts across the whole run: two shelves with the same number would add up their stock in the
   * shared store.
   */
  private static count = 0;
  readonly part = { partNumber: `SH-${++Shelf.count}`, manufacturer: 'Halvermark' };
  repairId = 0;

  /**
   * Purchases are made one after the other, as separate orders, so that a line can be split
   * between them. Without arguments the shelf stays empty, but a repair is opened all the same.
   */
  static async of(...purchases: number[]) {
    const shelf = new Shelf();
    for (const qty of purchases) await shelf.bring(qty);
    await shelf.open();
    return shelf;
  }
  /**
   * `order` is spread last and so replaces the defaults, such as the status. The unit price of 2
   * is what the sales report is expected to give as cost further down.
   */
  bring(qty: number, order: Partial<PartOrder> = {}) {
    const income = { ...this.part, status: 'received', qty, priceUnit: 2, transactionDate: 1 } as const;
    return post<PartOrder>('/parts/order', { ...income, ...order });
  }
  /**
   * Overwrites `repairId`: after a second call, adding, moving and reading lines concern the new
   * repair.
   */
  async open(path = '/repair') {
    this.repairId = (await post<Repair>(path, { vehicleId: FIRST_ID })).id;
  }
  /**
   * What `line` gives wins over the defaults, even a null, which is how a line loses its part
   * number.
   */
  add(qty: number, line: Partial<StoredItem> = {}) {
    const wanted = { ...this.part, repairId: this.repairId, type: 'P', status: 'AP', workDescription: 'Oil' };
    return post<RepairItem>('/repairItem', { ...wanted, workPrice: 8.99, qtyUom: 'EA', qty, ...line });
  }
  /**
   * A plain move from finished back to another status leaves the parts on the car; with
   * `?wasFinished=false` the finish counts as a mistake and they return to the shelf.
   */
  async move(status: RepairStatus, query = '') {
    return (await send<Repair>('PUT', `/repair${query}`, { id: this.repairId, status })).body;
  }
  async item() {
    return (await post<InventoryItem[]>('/parts/inventory/inventoryList', { ...this.part, exactMatch: true }))[0];
  }
  async left() {
    return (await this.item()).qtyCurrent;
  }
  /**
   * Pairs of quantity and whether the line has an order. Labour and discounts are left out, so
   * tests can add them freely.
   */
  async lines() {
    const { items } = (await send<Required<Repair>>('GET', `/repair/${this.repairId}`)).body;
    return items.filter(({ type }) => type === 'P').map(({ qty, orderId }) => [qty, !!orderId]);
  }
}

// With purchases of 2 and 6, a line of 5 is taken whole from the 6, leaving 2 + 1 = 3. With 2 and
// 4 no purchase has enough, so the line is split into 2 and 3. The halves matter for money: 2.5 ×
// 8.99 is 22.475, and rounding that up twice gives 44.96 instead of 44.95.
it.each<[what: string, purchases: number[], line: Partial<StoredItem>, left: number, lines: unknown[][]]>([
  ['one purchase that has them all', [2, 6], { qty: 5 }, 3, [[5, true]]],
  [
    'several',
    [2, 4],
    { qty: 5 },
    1,
    [
      [2, true],
      [3, true],
    ],
  ],
  [
    'several, whose halves would be rounded up',
    [2.5, 2.5],
    { qty: 5 },
    0,
    [
      [2.5, true],
      [2.5, true],
    ],
  ],
  [
    'what there is',
    [3],
    { qty: 5 },
    0,
    [
      [3, true],
      [2, false],
    ],
  ],
  ['nothing for what was refused', [3], { qty: 1, status: 'RJ' }, 3, [[1, false]]],
  ['nothing for what goes back', [3], { qty: -1 }, 3, [[-1, false]]],
  ['nothing in another unit', [3], { qty: 1, qtyUom: 'GA' }, 3, [[1, false]]],
  ['nothing by its name', [3], { qty: 1, partNumber: null }, 3, [[1, false]]],
  ['nothing that comes from elsewhere', [3], { qty: 1, partSource: 'ELSEWHERE' }, 3, [[1, false]]],
])('takes off the shelf with a finished car: %s', async (_, purchases, line, left, lines) => {
  const shelf = await Shelf.of(...purchases);
  await shelf.add(line.qty!, line);
  await post('/repairItem', { repairId: shelf.repairId, type: 'L', status: 'AP', workHours: 1, workPrice: 90 });
  // Read before the finish and compared after it, because splitting a line must not change what
  // the customer pays.
  const { totalAmount } = (await send<Repair>('GET', `/repair/${shelf.repairId}`)).body;
  expect(await shelf.move('F')).toMatchObject({ totalAmount });
  expect([await shelf.left(), await shelf.lines()]).toEqual([left, lines]);
});

it('takes nothing twice from a car that is taken up again, and gives back what a mistake took', async () => {
  const shelf = await Shelf.of(20);
  await shelf.add(5);
  await shelf.move('F');
  await shelf.move('C');
  await shelf.add(2);
  await shelf.move('F');
  // The second finish takes just the new line, as the first already has its order: 20 - 5 - 2 =
  // 13.
  expect([await shelf.left(), await shelf.lines()]).toEqual([
    13,
    [
      [5, true],
      [2, true],
    ],
  ]);
  // A percentage that was off all of it still is.
  const half = await Shelf.of(2);
  await half.add(4);
  const discount = { type: 'DISCOUNT_P', workDescription: '50 % Oil', discountType: 'Last', discountPercent: 50 };
  await post('/repairItem', { ...discount, repairId: half.repairId, workPrice: 17.98, status: 'AP' });
  await half.move('F');
  // The finish splits the 4 into 2 from the shelf and 2 without an order. The discount has to
  // cover both parts: half of 4 × 8.99 = 35.96 is 17.98.
  expect(await half.move('C')).toMatchObject({ priceParts: 35.96, discountParts: 17.98 });
  // It was finished too early, and only the oil that was there is on the car.
  const mistake = await Shelf.of(3);
  await mistake.add(5);
  const before = await mistake.lines();
  await mistake.move('F');
  await mistake.move('C', '?wasFinished=false');
  // The 3 and 2 that the finish made are one line of 5 again, without an order, and the 3 are
  // back.
  expect([await mistake.left(), await mistake.lines()]).toEqual([3, before]);
  await mistake.bring(4);
  await mistake.move('F');
  // Now 3 + 4 = 7 are there: the line takes 3 from the first purchase and 2 from the second, which
  // leaves 2.
  const fromBoth = [3, 2].map((qty) => [qty, true]);
  expect([await mistake.left(), await mistake.lines()]).toEqual([2, fromBoth]);
});

it('asks about a part that was sent back while its car seemed to have left', async () => {
  const shelf = await Shelf.of();
  const { id: orderId } = await shelf.bring(4);
  const { id } = await shelf.add(2, { orderId });
  await shelf.move('F');
  // Cancelled while the repair is finished, the order raises no question yet; the line counts as
  // unbought once the finish is taken back.
  await send('PUT', `/parts/order/${orderId}`, { status: 'canceled' });
  const unbought = async () => (await send('GET', `/repair/${shelf.repairId}/unbought`)).body;
  expect(await unbought()).toEqual([]);
  await shelf.move('I', '?wasFinished=false');
  expect(await unbought()).toEqual([id]);
});

it.each([
  ['keeps off the shelf what has left on a car', false, 5],
  ['takes nothing twice where the order for the wrong car is made anew', true, 10],
])('%s, though its order is deleted', async (_, isOtherCar, left) => {
  const shelf = await Shelf.of(10);
  await shelf.add(5);
  await shelf.move('F');
  await shelf.move('C');
  await send('DELETE', `/repair/${shelf.repairId}?isOtherCar=${isOtherCar}`);
  expect(await shelf.left()).toBe(left);
  const [deleted] = await post<{ id: number }[]>('/recovery/filter', { tableName: 'repair' });
  await send('GET', `/recovery/${deleted.id}/recover`);
  // Both cases end alike: recovering the repair takes the 5 again if deleting it had returned
  // them, and takes nothing more if they had stayed off.
  expect([await shelf.left(), await shelf.lines()]).toEqual([5, [[5, true]]]);
});

it('keeps what has left on a car while its invoice is corrected and the rest of the purchase sent back', async () => {
  const shelf = await Shelf.of(3);
  const { id: last } = await shelf.bring(4);
  await shelf.add(5);
  await shelf.move('F');
  await shelf.move('C');
  const { items } = (await send<Required<Repair>>('GET', `/repair/${shelf.repairId}`)).body;
  // The finish split the 5 into 3 and 2, and the 3 is lowered here, which gives two lines of 2.
  await send('PUT', '/repairItem', { id: items[0].id, qty: 2 });
  await send('PUT', `/parts/order/${last}`, { status: 'canceled' });
  const bothLeft = [2, 2].map((qty) => [qty, true]);
  expect(await shelf.lines()).toEqual(bothLeft);
  expect((await send('GET', `/repair/${shelf.repairId}/unbought`)).body).toEqual([]);
  await shelf.move('F');
  const today = `startTimeEpoch=${Date.now() - 1000}&endTimeEpoch=${Date.now()}`;
  const { data } = (await send<{ data: { name: string }[] }>('GET', `/report/dailySales?${today}`)).body;
  // Matching the end of the name, prefix included, keeps `SH-1` apart from `SH-12`, which other
  // tests may have sold.
  const sold = data.filter(({ name }) => name.endsWith(shelf.part.partNumber));
  expect(sold).toMatchObject([{ qtySold: 4, priceCost: 2 }]);
});

// A typed number goes before the stock item the line was quoted from: without one, 8 - 5 = 3 are
// left, while `ELSE` matches nothing here and the 8 stay.
it.each([
  ['that part', {}, 3],
  ['the one whose number was typed since', { partNumber: 'ELSE', manufacturer: 'Halvermark' }, 8],
])('takes for a quote without a number %s', async (_, typed, left) => {
  const shelf = await Shelf.of(8);
  const { id: inventoryId } = await shelf.item();
  await shelf.open('/repair/quota');
  const line = { partNumber: null, manufacturer: null, status: 'SG', inventoryId } as const;
  const { id } = await shelf.add(5, line);
  const quote = (await send<Required<Repair>>('GET', `/repair/${shelf.repairId}`)).body;
  expect(quote.items).toMatchObject([{ partNumber: null, fromShelf: 5 }]);
  await send('PUT', '/repairItem', { id, ...typed });
  await shelf.move('I');
  await shelf.move('F');
  expect(await shelf.left()).toBe(left);
});

it('lets no car wait for what lies there for it, whoever else needs it later', async () => {
  const shelf = await Shelf.of(5);
  const { id } = await shelf.add(4);
  await shelf.add(2);
  await shelf.move('O');
  const refuse = async (lineId: number, status: string) => {
    await send('PUT', '/repairItem', { id: lineId, status });
    return (await send<Repair>('GET', `/repair/${shelf.repairId}`)).body.status;
  };
  const { items } = (await send<Required<Repair>>('GET', `/repair/${shelf.repairId}`)).body;
  // The earlier line is served first: it gets its 4, and 1 of the 5 remains for the line that
  // wants 2.
  expect(items).toMatchObject([{ fromShelf: 4 }, { fromShelf: 1 }]);
  // It goes on without the one that isn't there, until that is wanted after all.
  const missing = items.find((line) => line.id !== id)!.id;
  // The calls are awaited from left to right, so the line is refused before it is approved again.
  // One more part then makes 6, enough for 4 + 2.
  expect([await refuse(missing, 'RJ'), await refuse(missing, 'AP')]).toEqual(['T', 'O']);
  await shelf.bring(1);
  expect((await send<Repair>('GET', `/repair/${shelf.repairId}`)).body.status).toBe('T');
});

it('says once to a shop from before that its stock is to be counted, and misses no leftovers there', async () => {
  const toCount = async () => (await send('GET', '/parts/inventory/toCount')).body;
  expect(await toCount()).toBe(false);
  // The second shelf starts empty, and its 4 are ordered for a line of 3, so that 1 is left over
  // on arrival.
  const [stocked, leftover] = [await Shelf.of(10), await Shelf.of()];
  const { id } = await leftover.bring(4, { status: 'paid', transactionDate: Date.now() });
  const orderId = id!;
  await leftover.add(3, { orderId });
  await send('PUT', `/parts/order/${orderId}`, { status: 'received' });
  // As it was before.
  store.open(partOrderTable).merge({ id: orderId, isForLine: false });
  store.open(inventoryTable).merge({ id: (await leftover.item()).id!, qtyNotification: 1, isLeftover: false });
  // Set back before seeding, so that the store is taken for one of that earlier version.
  store.database.exec('PRAGMA user_version = 2');
  await seed(store, '');
  // The ordinary stock keeps its notification quantity of 1, while the leftover loses the one
  // merged above.
  expect([await stocked.item(), await leftover.item()]).toMatchObject([
    { qtyCurrent: 10, qtyNotification: 1 },
    { qtyCurrent: 1, qtyNotification: null },
  ]);
  expect(await toCount()).toBe(true);
  await send('DELETE', '/parts/inventory/toCount');
  expect(await toCount()).toBe(false);
});
