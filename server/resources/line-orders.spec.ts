/*
 * Checks through the server's own routes that a repair line and the part order behind it stay in
 * step when either one is changed, split, refused, deleted or restored. Most cases begin a Job,
 * which is one repair with one line on one order, let it go through some steps and compare what
 * stand reads back. Later cases look at costs, stock and colleagues working at once, and the last
 * two replay random steps and test rules that must hold after each of them. All cases share one
 * server and its data, so those that depend on stock use part numbers of their own.
 */
import { afterAll, expect, it } from 'vitest';
import type { InventoryItem, InventoryTransaction } from '#model/inventory';
import { amountsOf } from '#model/order-cost';
import { isBought, type PartOrder } from '#model/part-order';
import type { ChangedItem, Repair, RepairItem } from '#model/repair';
import { TEMPLATE_VEHICLE_ID } from '#model/vehicle';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const grace = await server.signIn();
/**
 * One car serves nearly all the repairs below; what the cases tell apart is the repair, not the
 * car.
 */
const { vehicleId } = await grace.addCar();
/**
 * Gives the body alone and checks no status, so a refused request shows only in what is read
 * afterwards.
 */
const post = async <T>(path: string, body: unknown) => (await grace.send<T>('POST', path, body)).body;

const part = { partNumber: 'U002011', manufacturer: 'Umberlane' };
/**
 * No status is sent by default, and the cases rely on such an order being 'suggested'. What a case
 * passes is spread last and wins over the defaults.
 */
const add = (order: Partial<PartOrder>) =>
  post<PartOrder>('/parts/order', { ...part, poNumber: '3540', transactionDate: Date.now(), priceList: 40, ...order });

/** Beside a change: what its user saw there. */
const seen = (id: number | null, fields: object) => ({ seen: JSON.stringify({ [id!]: fields }) });

/** A repair whose one line waits for what was ordered for it. */
class Job {
  readonly repairId: number;
  readonly line: RepairItem;
  readonly order: PartOrder;
  /**
   * A constructor cannot wait for the server, so begin does the requests and hands over finished
   * records.
   */
  private constructor(line: RepairItem, order: PartOrder) {
    [this.repairId, this.line, this.order] = [line.repairId, line, order];
  }
  /**
   * The order comes first because the line carries its id. By default the line wants all that the
   * order brings; begin({ qty: 4 }, { qty: 1 }) leaves three for others.
   */
  static async begin(order: Partial<PartOrder> = {}, line: Partial<RepairItem> = {}) {
    const { id: repairId } = await post<Repair>('/repair', { vehicleId });
    const ordered = await add({ qty: 1, ...order });
    const { id: orderId, qty } = ordered;
    const fields = { ...part, repairId, type: 'P', status: 'AP', workDescription: 'Bulb', workPrice: 40, orderId, qty };
    return new Job(await post<RepairItem>('/repairItem', { ...fields, ...line }), ordered);
  }
  /**
   * The id is spread last, so a step cannot reach another line by accident. What is given as saw
   * goes along as the values the user had on the page, such as a qty of '11' that is now being
   * corrected.
   */
  say = (line: Partial<RepairItem>, saw = {}) =>
    grace.send('PUT', '/repairItem', { ...line, id: this.line.id }, seen(this.line.id, saw));
  change = (order: Partial<PartOrder>, how = '') => grace.send('PUT', `/parts/order/${this.order.id}${how}`, order);
  settle = (isBought: boolean) => grace.send('PUT', `/repairItem/${this.line.id}/bought`, { isBought });
  drop = () => grace.send('DELETE', `/repairItem/${this.line.id}`);
  /** What the lines say and what is ordered for them, and the order that the first one began with. */
  async stand() {
    // Reads everything anew from the server, as one change may split a line, move it to another
    // order or cancel an order that no line points to any longer.
    const { items, priceParts } = (await grace.get<Required<Repair>>(`/repair/${this.repairId}`)).body;
    const orderOf = async (id: number | null) => (await grace.get<PartOrder>(`/parts/order/${id}`)).body;
    // Read apart from the lines' orders, since after a deletion or another choice no line may lead
    // to it.
    const first = await orderOf(this.order.id);
    // Refused lines are not charged. Each call of stand thus checks the total as well: lines of 1
    // and 2 at 40 must give 120, and no lines give 0.
    const sold = items.filter(({ status }) => status !== 'RJ');
    expect(priceParts).toBe(sold.reduce((sum, { qty, workPrice }) => sum + qty! * workPrice!, 0));
    // An order that several lines share appears once for each of them, in the order of the lines.
    return {
      lines: items.map(({ qty, workPrice }) => [qty, workPrice]),
      orders: (await Promise.all(items.map(({ orderId }) => orderOf(orderId)))).map(({ qty, status }) => [qty, status]),
      first: [first.qty, first.priceList, first.status],
    };
  }
}

// Each row gives the steps, then the lines as quantity and price, then quantity, price and status
// of the first order, and what that order began with. A part sold in boxes of five shows why the
// two quantities may differ: a line for 6 makes the order 10, two full boxes.
it.each<
  [what: string, work: (job: Job) => Promise<unknown>, lines: number[][], first: unknown[], order?: Partial<PartOrder>]
>([
  ['the line wants more', (job) => job.say({ qty: 3 }), [[3, 40]], [3, 40, 'suggested']],
  ['the line has another price', (job) => job.say({ workPrice: 55 }), [[1, 55]], [1, 55, 'suggested']],
  [
    'the order has both, and nothing is approved yet',
    async (job) => {
      // A job begins with an approved line, which would keep its 1 at 40. Back at 'SG' it takes
      // over the order's 2 at 45. In the next row the line stays approved: the order gets its 2,
      // but its price is 40 again, as the customer agreed to that.
      await job.say({ status: 'SG' });
      await job.change({ qty: 2, priceList: 45 });
    },
    [[2, 45]],
    [2, 45, 'suggested'],
  ],
  [
    'the order has both, and the customer has approved the line',
    (job) => job.change({ qty: 2, priceList: 45 }),
    [[1, 40]],
    [2, 40, 'suggested'],
  ],
  [
    'somebody types another price into the order',
    (job) => job.change({ priceList: 45 }, '?isPriceTyped=true'),
    [[1, 45]],
    [1, 45, 'suggested'],
  ],
  [
    'it is sold by the container',
    (job) => job.say({ qty: 6 }),
    [[6, 40]],
    [10, 40, 'suggested'],
    { type: 'C', containerSize: 5, qtyContainer: 1, qty: 5 },
  ],
  [
    'fewer come',
    (job) => job.change({ status: 'received', qty: 1 }),
    [
      [1, 40],
      [1, 40],
    ],
    [1, 40, 'received'],
    { status: 'paid', qty: 2 },
  ],
  [
    'fewer come while its car is finished by mistake',
    async (job) => {
      const move = (status: string, how = '') => grace.send('PUT', `/repair${how}`, { id: job.repairId, status });
      // The sequence is the case: one of two pieces arrives while the repair counts as finished.
      // Once it is reopened as not really finished, the lines must be split into 1 and 1, just as
      // if it had been open all the time.
      await move('F');
      await job.change({ status: 'received', qty: 1 });
      await move('P', '?wasFinished=false');
    },
    [
      [1, 40],
      [1, 40],
    ],
    [1, 40, 'received'],
    { status: 'paid', qty: 2 },
  ],
  [
    'fewer were in the box than it said',
    async (job) => {
      // First all 2 are booked as received, then the number is lowered. The missing one must get a
      // line of its own here too, though the status no longer changes in that step.
      await job.change({ status: 'received' });
      await job.change({ qty: 1 });
    },
    [
      [1, 40],
      [1, 40],
    ],
    [1, 40, 'received'],
    { status: 'paid', qty: 2 },
  ],
  [
    'all came, though fewer were counted at first',
    async (job) => {
      // One of three comes, so the others are split off. Counting up to 2 and 3 brings them back
      // to the first order, but the lines stay apart: three lines of 1 that all point to the same
      // order of 3.
      await job.change({ status: 'received', qty: 1 });
      for (const qty of [2, 3]) await job.change({ qty });
      expect((await job.stand()).orders).toEqual([3, 3, 3].map((qty) => [qty, 'received']));
    },
    [1, 1, 1].map((qty) => [qty, 40]),
    [3, 40, 'received'],
    { status: 'paid', qty: 3 },
  ],
  [
    'a digit too many was typed',
    async (job) => {
      // Of 11 wanted only 6 are bought, which calls for 5 more. Typing 1 must take those back as
      // well, so that one line of 1 is left, while the 6 that were paid for stay on the order.
      await job.say({ qty: 11 });
      await job.say({ qty: 1 });
    },
    [[1, 40]],
    [6, 40, 'paid'],
    { qty: 6, status: 'paid' },
  ],
  ...[
    { typed: '11', others: {} },
    { typed: '12', others: { status: 'received' as const, partNumber: 'MISTYPED' } },
  ].map(({ typed, others }): [string, (job: Job) => Promise<unknown>, number[][], unknown[], Partial<PartOrder>] => [
    `${typed} were typed instead of all that there are, and corrected before the answer came`,
    async (job) => {
      // The first change splits the line at the 2 that are there, but the page still shows the
      // mistyped number. What it saw tells the server that 3 replaces the whole of it, not just
      // the first line's share, and 2 then replaces those 3. Without that, a rest would be left
      // over.
      await job.say({ qty: Number(typed) });
      await job.say({ qty: 3 }, { qty: typed });
      await job.say({ qty: 2 }, { qty: '3' });
    },
    [[2, 40]],
    [2, 40, others.status ?? 'paid'],
    { qty: 2, status: 'paid', ...others },
  ]),
  [
    'its order is saved with one fewer, and corrected',
    async (job) => {
      // The order alone is lowered and raised again. The approved line must keep its 2 all along,
      // and no second line may come of it.
      await job.change({ qty: 1 });
      await job.change({ qty: 2 });
    },
    [[2, 40]],
    [2, 40, 'suggested'],
    { qty: 2 },
  ],
  ['more were bought', (job) => job.change({ qty: 5 }), [[2, 40]], [5, 40, 'paid'], { status: 'paid', qty: 2 }],
  [
    'the line is refused a part that was bought',
    (job) => job.say({ qty: 1 }),
    [[1, 40]],
    [2, 40, 'paid'],
    { status: 'paid', qty: 2 },
  ],
  [
    'the line gets another part',
    async (job) => job.say({ orderId: (await add({ qty: 1 })).id }),
    [[1, 40]],
    [1, 40, 'canceled'],
  ],
  [
    'the line was refused, and changed before it was wanted again',
    async (job) => {
      // Refusing cancels the order, and the 2 typed in the meantime have no live order to go to.
      // They must not be lost: when line and order are both back, the order asks for 2.
      await job.say({ status: 'RJ' });
      await job.change({ status: 'canceled' });
      await job.say({ qty: 2 });
      await job.say({ status: 'AP' });
      await job.change({ status: 'suggested' });
    },
    [[2, 40]],
    [2, 40, 'suggested'],
  ],
  [
    'the line was refused, its part bought all the same, and more are wanted then',
    async (job) => {
      // The part was bought although the refusal had canceled its order. When 3 are wanted again,
      // the line keeps the 1 that was paid for and the other 2 go to a line of their own, as a
      // paid order is not raised.
      await job.say({ status: 'RJ' });
      await job.change({ status: 'paid' });
      await job.say({ qty: 3 });
      await job.say({ status: 'SG' });
    },
    [
      [1, 40],
      [2, 40],
    ],
    [1, 40, 'paid'],
  ],
  [
    'the line was refused, and others have got its part',
    async (job) => {
      await job.say({ status: 'RJ' });
      // The copy has no id, so it becomes a new line on another repair, and it still points to the
      // same order. It thereby uses up the one piece received.
      await post('/repairItem', { ...job.line, id: null, repairId: (await post<Repair>('/repair', { vehicleId })).id });
      await job.say({ status: 'SG' });
      // The line that comes back finds its old order used up and must get a new one, while the
      // first order stays received with its 1.
      expect((await job.stand()).orders).toEqual([[1, 'suggested']]);
    },
    [[1, 40]],
    [1, 40, 'received'],
    { status: 'received', partNumber: 'WANTED' },
  ],
  [
    'the order was canceled, and its part is on the way all the same',
    async (job) => {
      // A canceled order does not follow the line to 3 for good reason, but once the part turns
      // out to be shipped it must cover what the line wants by then.
      await job.change({ status: 'canceled' });
      await job.say({ qty: 3 });
      await job.change({ status: 'shipped' });
    },
    [[3, 40]],
    [3, 40, 'shipped'],
  ],
  [
    'the order is canceled, and made again',
    async (job) => {
      await job.change({ status: 'canceled' });
      // The insteadOf id ties the new order to the canceled one, so the line moves over. The 3
      // wanted afterwards must reach the new order, and the canceled one keeps its 1.
      await post(`/parts/order?insteadOf=${job.order.id}`, { ...job.order, id: null, status: 'suggested', qty: 1 });
      await job.say({ qty: 3 });
      expect((await job.stand()).orders).toEqual([[3, 'suggested']]);
    },
    [[3, 40]],
    [1, 40, 'canceled'],
  ],
  [
    'the line was refused, fewer came, and it is wanted after all',
    async (job) => {
      // One of two arrives while nobody wants the line. The shortage must still be noticed when it
      // is approved again, and gives lines of 1 and 1.
      await job.say({ status: 'RJ' });
      await job.change({ status: 'received', qty: 1 });
      await job.say({ status: 'AP' });
    },
    [
      [1, 40],
      [1, 40],
    ],
    [1, 40, 'received'],
    { status: 'paid', qty: 2, partNumber: 'FEWER' },
  ],
  [
    'the line was refused, and its order made again before it is wanted after all',
    async (job) => {
      // The replacement is made while the line is refused, so nothing waits for it at that moment.
      // Wanting the line again must not revive the canceled order.
      await job.say({ status: 'RJ' });
      await job.change({ status: 'canceled' });
      await post(`/parts/order?insteadOf=${job.order.id}`, { ...job.order, id: null, status: 'suggested' });
      await job.say({ status: 'AP' });
    },
    [[1, 40]],
    [1, 40, 'canceled'],
  ],
  [
    'somebody looks for its part again, and takes the one that is left of the same purchase',
    async (job) => {
      // Lowering the line to 3 leaves one of the four received pieces free. Choosing that one
      // means choosing the order the line already has, so neither the 1 nor the price of 50 may
      // replace what the line says.
      await job.say({ qty: 3 });
      await job.say({ orderId: job.order.id, qty: 1, workPrice: 50 });
    },
    [[3, 40]],
    [4, 40, 'received'],
    { status: 'received', qty: 4, partNumber: 'AGAIN' },
  ],
  ...[40, 99].map((price): [string, (job: Job) => Promise<unknown>, number[][], unknown[]] => [
    price === 40 ? 'it gets a part at a price typed for somebody else' : 'it gets a part at a price typed for it',
    async (job) => {
      // The line is set to 'CM' first, so that its return to 'AP' can be seen when it gets a part
      // that is merely suggested.
      await job.say({ status: 'CM' });
      const how = '?isFromRepair=true&isPriceTyped=true';
      const order = await post<PartOrder>(`/parts/order${how}`, { ...job.order, id: null, priceList: 99 });
      const part = { id: job.line.id, orderId: order.id, qty: 1, workPrice: 99 };
      // The new order costs 99 in both rows. Only with the query that marks the price as typed for
      // this repair does the line take 99; otherwise it stays at 40, even though 99 is sent with
      // it.
      const { body } = await grace.send('PUT', `/repairItem${price === 99 ? how : ''}`, part);
      // It is yet to come.
      expect(body).toMatchObject({ status: 'AP' });
    },
    [[1, price]],
    [1, 40, 'canceled'],
  ]),
  ...[
    [4, [4]],
    [15, [12, 3]],
  ].map(([wanted, lines]): [string, (job: Job) => Promise<unknown>, number[][], unknown[]] => [
    `a box of twelve is ordered for a suggested line for ${wanted}`,
    async (job) => {
      // A line that is not approved yet must keep its wish when a full box is chosen for it. Of a
      // box of 12, a line for 4 still takes 4, and a line for 15 is split into 12 and 3. With a
      // second box the 24 cover all 15, and there is one line again.
      await job.say({ status: 'SG', qty: wanted as number });
      const box = { type: 'C', containerSize: 12, qtyContainer: 1, qty: 12 } as const;
      const { id } = await add({ ...box, partNumber: `BOX-${wanted}` });
      await job.say({ orderId: id, qty: 12 });
      expect((await job.stand()).lines.map(([qty]) => qty)).toEqual(lines);
      // Of one more the rest is for the shelf.
      await grace.send('PUT', `/parts/order/${id}`, { qty: 24, qtyContainer: 2 });
    },
    [[wanted as number, 40]],
    [wanted, 40, 'canceled'],
  ]),
  ['the line goes', (job) => job.drop(), [], [1, 40, 'canceled']],
  ['the line is refused', (job) => job.say({ status: 'RJ' }), [[1, 40]], [1, 40, 'canceled']],
  [
    'the line is refused, and others wait for it too',
    (job) => job.say({ status: 'RJ' }),
    [[1, 40]],
    [5, 40, 'suggested'],
    { qty: 10, type: 'C', containerSize: 5, qtyContainer: 2 },
  ],
  [
    'the line is refused and then wanted after all, as others do',
    async (job) => {
      // The refusal takes this line's 1 off the order of 4, and the approval must put back exactly
      // that 1.
      await job.say({ status: 'RJ' });
      await job.say({ status: 'AP' });
    },
    [[1, 40]],
    [4, 40, 'suggested'],
    { qty: 4 },
  ],
  [
    'the line comes back, and what others had ordered with it was bought meanwhile',
    async (job) => {
      // Without the line the order falls from 3 to 2, and those 2 arrive. The restored line may
      // not raise an order that was received, so it stays at 2.
      await job.drop();
      await job.change({ status: 'received' });
      // Takes the head of the list as the latest deletion, because earlier cases have deleted
      // lines too. The other cases that restore something rely on this as well.
      const [{ id }] = await post<{ id: number }[]>('/recovery/filter', { tableName: 'repairItem' });
      await grace.get(`/recovery/${id}/recover`);
    },
    [[1, 40]],
    [2, 40, 'received'],
    { qty: 3, partNumber: 'FOR-OTHERS' },
  ],
  ['the line goes, and others wait for it too', (job) => job.drop(), [], [3, 40, 'suggested'], { qty: 4 }],
])('keeps a line and its order together when %s', async (what, work, lines, first, order) => {
  // The name of a row is part of its setup: with 'others' in it the line wants 1, and the rest of
  // the order is for somebody else. Rewording a row can therefore change what it tests.
  const job = await Job.begin(order, what.includes('others') ? { qty: 1 } : {});
  await work(job);
  // The lines' orders are left out of the table, so the match is a partial one.
  expect(await job.stand()).toMatchObject({ lines, first });
});

it.each(['paid', 'received'] as const)('orders the rest where more are wanted than were %s', async (status) => {
  const job = await Job.begin({ status, partNumber: `REST-${status}` });
  // Of 3 wanted, 1 is there already, so a second line with a new order takes the other 2.
  await job.say({ qty: 3 });
  const lines = [
    [1, 40],
    [2, 40],
  ];
  expect(await job.stand()).toMatchObject({
    lines,
    orders: [
      [1, status],
      [2, 'suggested'],
    ],
  });
  // Meanwhile some came for the shelf.
  await add({ status: 'received', partNumber: `REST-${status}`, qty: 4 });
  // Nothing is said of a number seen before, so the 5 count for the first line alone. It has 1,
  // and the 4 it lacks come from the shelf on a third line, while the line of 2 stays as it is: 7
  // in all.
  await job.say({ qty: 5 });
  expect(await job.stand()).toMatchObject({ lines: [...lines, [4, 40]] });
});

it('takes nothing else from the shelf for a part without a number', async () => {
  // Both parts lack a number. If two missing numbers counted as equal, the wiper's rest would be
  // taken from these oil filters instead of being ordered.
  await add({ partNumber: null, description: 'Oil filter', status: 'received', qty: 4 });
  const job = await Job.begin({ partNumber: null, description: 'Wiper', status: 'received' });
  await job.say({ qty: 3 });
  expect((await job.stand()).orders).toEqual([
    [1, 'received'],
    [2, 'suggested'],
  ]);
});

it('has all that comes in stock after a car has left with more than its own order brought', async () => {
  const job = await Job.begin({ qty: 2, status: 'shipped', partNumber: 'SHORT' });
  // The car leaves with 2 on its line, yet the order turns out to bring 1.
  await grace.send('PUT', '/repair', { id: job.repairId, status: 'F' });
  await job.change({ status: 'received', qty: 1 });
  await add({ qty: 4, status: 'received', partNumber: 'SHORT' });
  const [{ qtyCurrent }] = await post<InventoryItem[]>('/parts/inventory/inventoryList', { partNumber: 'SHORT' });
  // The piece that is short belongs to the past order. Were it set off against the next delivery,
  // 3 would be shown instead of the 4 that lie there.
  expect(qtyCurrent).toBe(4);
});

const oil = { qty: 24, priceCost: 5.1, status: 'noord_income' } as const;
/**
 * Four tires cost 100, with 8 for shipping and 6 for tax, so 114 in all or 28.5 each. Tax is 1.5 a
 * piece, and a piece ordered besides costs 25 + 1.5 = 26.5, as the shipping stays with the first
 * order. If 3 of them come, these cost (75 + 8 + 4.5) / 3 = 29.17. With a tax of 3 stated for the
 * three it is 86 / 3 = 28.67, and 25 + 1 = 26 for the fourth.
 */
const tires = { qty: 4, priceUnit: 25, priceShipping: 8, priceTax: 6, status: 'paid' } as const;
it.each<[what: string, order: Partial<PartOrder>, work: (job: Job) => Promise<unknown>, costs: number[][]]>([
  [
    'one more than was taken in without an order',
    oil,
    (job) => job.say({ qty: 25 }),
    [
      [24, 5.1],
      [1, 5.1],
    ],
  ],
  [
    'one more than was bought',
    tires,
    (job) => job.say({ qty: 5 }),
    [
      [4, 28.5],
      [1, 26.5],
    ],
  ],
  [
    'the rest of a delivery',
    tires,
    (job) => job.change({ qty: 3, status: 'received' }),
    [
      [3, 29.17],
      [1, 26.5],
    ],
  ],
  [
    'a delivery that was miscounted',
    tires,
    async (job) => {
      // The first count splits off one piece with its tax. The correction must give that tax back
      // to the first order, or its cost would not return to 28.5.
      await job.change({ qty: 3, status: 'received' });
      await job.change({ qty: 4 });
    },
    [
      [4, 28.5],
      [1, 26.5],
    ],
  ],
  [
    'the rest of a delivery whose tax is known',
    tires,
    (job) => job.change({ qty: 3, status: 'received', priceTax: 3 }),
    [
      [3, 28.67],
      [1, 26],
    ],
  ],
  [
    'one of them that was fetched over the counter',
    { ...tires, status: 'suggested' },
    async (job) => {
      // The line keeps 1 while the order grows to 4 for others. Settling that 1 as bought moves it
      // to an order of its own, and the shipping stays with the 3 that remain.
      await job.say({ qty: 1 });
      await job.change({ qty: 4 });
      await job.settle(true);
    },
    [
      [3, 29.17],
      [1, 26.5],
    ],
  ],
])('charges shipping once, and each piece its own tax: %s', async (what, order, work, costs) => {
  // The list below is filtered by this number, so it has to differ from row to row.
  const partNumber = `COST ${what}`;
  const job = await Job.begin({ ...order, partNumber });
  await work(job);
  const orders = await post<PartOrder[]>('/parts/order/ordersList', { partNumber, status: 'any' });
  // The list begins with the latest order and is turned round, to have the first order in front.
  // The status 'any' lets canceled orders show up too.
  expect(orders.map(({ qty, priceCost }) => [qty, priceCost]).reverse()).toEqual(costs);
  // A note changes nothing about that.
  await job.change({ supplierNotes: 'Called', priceCost: 0 });
  const first = await grace.get<PartOrder>(`/parts/order/${job.order.id}`);
  // The 0 that was sent along as the cost must not stick, since the server works the cost out from
  // price, shipping and tax.
  expect(first.body.priceCost).toBe(costs[0][1]);
});

it('fills the rest of an approved line with the next choice', async () => {
  // The line begins without an order and wants 4, one more than the chosen order brings.
  const job = await Job.begin({ qty: 3 }, { orderId: null, qty: 4 });
  const chosen = (await job.say({ orderId: job.order.id, qty: 3 })).body as ChangedItem;
  const { id: orderId } = await add({ partNumber: 'ELSEWHERE', qty: 1 });
  // The answer to the first choice names the line that was split off for the missing piece. That
  // line already has an order made for it, which the next choice replaces.
  await grace.send('PUT', '/repairItem', { id: chosen.rest!.line.id, orderId, qty: 1 });
  const { lines, orders } = await job.stand();
  expect([lines.map(([qty]) => qty), orders.map(([qty]) => qty)]).toEqual([
    [3, 1],
    [3, 1],
  ]);
  // The order made for the rest has lost its only line and must not stay open, or the piece would
  // be bought twice.
  expect((await grace.get<PartOrder>(`/parts/order/${chosen.rest!.line.orderId}`)).body.status).toBe('canceled');
});

it('tells of the order for what has not come, and corrects the number of its part there, too', async () => {
  const job = await Job.begin({ qty: 4, status: 'paid', partNumber: 'TYPO' });
  // Of 4 paid for, 3 come. The answer carries the number of the order that was made for the
  // fourth, so the user can be told where it went.
  const { restNumber } = (await job.change({ status: 'received', qty: 3 })).body as PartOrder;
  await job.change({ partNumber: 'RIGHT' });
  // Only the first order was given the right number. That the rest is found under it shows the
  // correction went along to the order split off, and the lines below show it reached both of
  // them.
  const [rest] = await post<PartOrder[]>('/parts/order/ordersList', { partNumber: 'RIGHT', status: 'suggested' });
  expect(rest).toMatchObject({ poNumber: restNumber, qty: 1 });
  const { items } = (await grace.get<Required<Repair>>(`/repair/${job.repairId}`)).body;
  expect(items.map(({ partNumber }) => partNumber)).toEqual(['RIGHT', 'RIGHT']);
});

it.each<[answer: string, work: (job: Job) => Promise<unknown>, order: unknown[], hasOrder: boolean]>([
  ['yes', (job) => job.settle(true), [1, 40, 'received'], true],
  ['yes, but others want it', (job) => job.settle(true), [2, 40, 'suggested'], true],
  ['no', (job) => job.settle(false), [1, 40, 'canceled'], false],
  ['no, but others want it', (job) => job.settle(false), [2, 40, 'suggested'], false],
  [
    'no, but it has come meanwhile',
    async (job) => {
      await job.change({ status: 'received' });
      await job.settle(false);
    },
    [1, 40, 'received'],
    true,
  ],
])('knows which parts of a car were never bought, and settles them: %s', async (answer, work, order, hasOrder) => {
  // With 'others' in the name the order has 2 pieces more than the line wants, and these must stay
  // suggested whichever answer is given.
  const job = await Job.begin({ qty: answer.includes('others') ? 3 : 1 }, { qty: 1 });
  const unbought = async () => (await grace.get(`/repair/${job.repairId}/unbought`)).body;
  // A merely suggested order counts as not bought, so the line is reported until somebody settles
  // it.
  expect(await unbought()).toEqual([job.line.id]);
  await work(job);
  const { qty, priceList, status } = (await grace.get<PartOrder>(`/parts/order/${job.order.id}`)).body;
  // Nothing may be left to ask about afterwards. A yes marks the line's own piece as received, a
  // no cancels it, but a no given too late leaves a received part as it is.
  expect([await unbought(), [qty, priceList, status]]).toEqual([[], order]);
  // Its customer pays the line as it stands.
  const { items, priceParts } = (
    await grace.send<Required<Repair>>('PUT', '/repair', { id: job.repairId, status: 'F' })
  ).body;
  // Finishing completes the line and charges its 40 whatever the answer was. What differs is
  // whether the line still has an order.
  expect([items[0].status, !!items[0].orderId, priceParts]).toEqual(['CM', hasOrder, 40]);
});

it('shows to the next repair what is bought already for a line that wants fewer, or is gone', async () => {
  const job = await Job.begin({ qty: 2, status: 'paid', partNumber: 'COMING' });
  const items = () => post<InventoryItem[]>('/parts/inventory/inventoryList', { partNumber: 'COMING' });
  // Both paid pieces are spoken for by the line, so there is nothing to offer to anybody else.
  expect(await items()).toEqual([]);
  await job.say({ qty: 1 });
  // Each piece the line gives up appears as coming, not as current, because the order is paid and
  // has not arrived: first 1, then both.
  expect(await items()).toMatchObject([{ qtyCurrent: 0, qtyComing: 1 }]);
  await job.drop();
  expect(await items()).toMatchObject([{ qtyCurrent: 0, qtyComing: 2 }]);
});

it('orders the rest once for two who want it from pages opened before', async () => {
  const job = await Job.begin({ status: 'paid', partNumber: 'TWICE' });
  const marcus = await server.signIn('Marcus');
  // Both pages know just the first line, and its id goes along as the last one they have. The
  // number is thus read as the total for that line and whatever was split off since.
  const raise = (who: typeof grace, qty: number) =>
    who.send('PUT', `/repairItem?last=${job.line.id}`, { id: job.line.id, qty });
  const quantities = async () => (await job.stand()).lines.map(([qty]) => qty);
  await raise(grace, 3);
  // The second 3 is the same wish from an older page: 1 and 2 are already there, so nothing is
  // added. A total of 4 adds just the one that is missing.
  await raise(marcus, 3);
  expect(await quantities()).toEqual([1, 2]);
  await raise(marcus, 4);
  expect(await quantities()).toEqual([1, 2, 1]);
});

it("follows a supplier that has fewer, and never changes a finished repair's line", async () => {
  const { body: accounts } = await grace.get<{ id: number; supplierId: string }[]>(
    `/shopSupplier/${grace.worker.shopId}/findByShop`,
  );
  const supplierCode = `NAPA-${accounts.find(({ supplierId }) => supplierId === 'NAPA')!.id}`;
  // Both orders ask the same supplier for 900, so the two repairs differ in nothing but being open
  // or finished.
  const [open, finished] = [await Job.begin({ supplierCode, qty: 900 }), await Job.begin({ supplierCode, qty: 900 })];
  await grace.send('PUT', '/repair', { id: finished.repairId, status: 'F' });
  for (const { order } of [open, finished]) {
    // The first call brings back the supplier's terms in extStatus, and the second sends them
    // along as agreed.
    const { id, extStatus: agreed } = await post<PartOrder>('/parts/order/prepareOrder', { id: order.id });
    await post('/parts/order/prepareOrder', { id, agreed });
  }
  const [{ lines, first }, paper] = [await open.stand(), await finished.stand()];
  // Makes sure that the supplier did have fewer. With all 900 at hand the next two expectations
  // would say nothing about a shortage.
  expect(first[0]).toBeLessThan(900);
  // The open repair is split at what the supplier has: with 600 it would be lines of 600 and 300.
  // The finished one stays at 900, since its customer has the paper.
  expect(lines).toEqual([first.slice(0, 2), [900 - Number(first[0]), 40]]);
  expect(paper.lines).toEqual([[900, 40]]);
});

it('orders as many as a line wants, though another one was refused before it is deleted, or gets its part elsewhere', async () => {
  const refused = await Job.begin({ qty: 2 }, { qty: 1 });
  // A copy on the same repair and order, so two lines of 1 share the order of 2.
  const other = await post<RepairItem>('/repairItem', { ...refused.line, id: null });
  await refused.say({ status: 'RJ' });
  // The refusal has already taken this line's 1 off the order. If the deletion did so again, the
  // order would be canceled although the other line still waits for its piece.
  await refused.drop();
  expect((await refused.stand()).first).toEqual([1, 40, 'suggested']);
  await grace.send('DELETE', `/repairItem/${other.id}`);

  const fewer = await Job.begin({ qty: 5 }, { qty: 3 });
  await post('/repairItem', { ...fewer.line, id: null, qty: 2 });
  // Lines of 3 and 2 share an order of 5. Lowered to 3 by hand it must stay at 3, and not be
  // raised again for the sake of the second line.
  await fewer.change({ qty: 3 });
  expect((await fewer.stand()).first).toEqual([3, 40, 'suggested']);
});

it('lets a car wait again for a part whose line was deleted by mistake', async () => {
  const job = await Job.begin();
  const status = async () => (await grace.get<Repair>(`/repair/${job.repairId}`)).body.status;
  await grace.send('PUT', '/repair', { id: job.repairId, status: 'O' });
  // With its only awaited part gone the repair no longer waits and moves from 'O' to 'T' by
  // itself. Restoring the line has to undo that too.
  await job.drop();
  const without = await status();
  const bringBack = async () => {
    const [{ id }] = await post<{ id: number }[]>('/recovery/filter', { tableName: 'repairItem' });
    await grace.get(`/recovery/${id}/recover`);
  };
  await bringBack();
  expect([without, await status()]).toEqual(['T', 'O']);

  // Somebody goes on without it, whatever else comes back.
  const { id } = await post<RepairItem>('/repairItem', { repairId: job.repairId, type: 'L' });
  await grace.send('DELETE', `/repairItem/${id}`);
  // This time a person sets 'T', rather than a deletion, so bringing back a line that has nothing
  // to do with the part must leave the status alone.
  await grace.send('PUT', '/repair', { id: job.repairId, status: 'T' });
  await bringBack();
  expect(await status()).toBe('T');
});

it.each([1, 2])('wants no more and no less when one of %i lines is deleted, and restored', async (qty) => {
  const job = await Job.begin({ qty }, { qty: 1 });
  if (qty > 1) await post('/repairItem', { ...job.line, id: null });
  await job.drop();
  // With two lines the order falls from 2 to 1 and stays open. With one it is canceled and keeps
  // its 1, so quantity is the same in both rows and the status tells them apart.
  expect((await job.stand()).first).toEqual([1, 40, qty > 1 ? 'suggested' : 'canceled']);
  const [{ id }] = await post<{ id: number }[]>('/recovery/filter', { tableName: 'repairItem' });
  await grace.get(`/recovery/${id}/recover`);
  // The restored line adds its 1 just once: 1 becomes 2 where another line kept the order open,
  // and the canceled order is suggested again with 1.
  expect((await job.stand()).first).toEqual([qty, 40, 'suggested']);
});

it('lets a part be found again for a line that came back without its order', async () => {
  const job = await Job.begin();
  await job.drop();
  // An order without lines can be deleted, which leaves the deleted line with an id that leads
  // nowhere. On its return that id must be cleared, or nobody could choose a part for it.
  expect((await grace.send('DELETE', `/parts/order/${job.order.id}`)).status).toBe(200);
  const [{ id }] = await post<{ id: number }[]>('/recovery/filter', { tableName: 'repairItem' });
  await grace.get(`/recovery/${id}/recover`);
  expect((await grace.get<RepairItem>(`/repairItem/${job.line.id}`)).body).toMatchObject({ orderId: null, qty: 1 });
});

it.each<[was: PartOrder['status'], others: number, orders: unknown[][]]>([
  ['paid', 2, [[2, 'suggested']]],
  [
    'paid',
    1,
    [
      [2, 'paid'],
      [1, 'suggested'],
    ],
  ],
  ['received', 2, [[2, 'suggested']]],
])('orders again what came back too late for the %s part that others have got: %i', async (status, qty, orders) => {
  // Two pieces are on a completed line when it is deleted. Another repair then takes as many of
  // them as the row says, before the line comes back.
  const job = await Job.begin({ status, qty: 2, partNumber: `LATE-${status}-${qty}` }, { status: 'CM' });
  await job.drop();
  const other = await post<Repair>('/repair', { vehicleId });
  await post('/repairItem', { ...job.line, id: null, repairId: other.id, qty });
  const [{ id }] = await post<{ id: number }[]>('/recovery/filter', { tableName: 'repairItem' });
  expect((await grace.get(`/recovery/${id}/recover`)).status).toBe(200);
  // If both pieces are taken, the line gets a new order for 2. If one is, it is split: the first
  // order, which still reads 2, covers one piece and a new order the other.
  expect((await job.stand()).orders).toEqual(orders);
  const { items } = (await grace.get<Required<Repair>>(`/repair/${job.repairId}`)).body;
  // What has to be ordered again cannot count as done, so it returns to 'AP', and what is still
  // covered stays 'CM'.
  expect(items.map((item) => item.status)).toEqual(orders.map((order) => (order.includes('suggested') ? 'AP' : 'CM')));
  // When the part arrives, everybody still has what they want.
  await job.change({ status: 'received' });
  const { lines, first } = await job.stand();
  expect(lines.reduce((sum, [qty]) => sum + qty!, 0)).toBe(2);
  expect(first[0]).toBe(2);
});

it('tells nobody of a colleague where the order has followed their own change, nor the line', async () => {
  const job = await Job.begin({}, { status: 'SG' });
  const marcus = await server.signIn('Marcus');
  const { line, order } = job;
  // Both pages were opened before.
  await job.say({ qty: 2 });
  const write = (who: typeof grace, qty: number, saw: string) =>
    who.send('PUT', `/parts/order/${order.id}`, { qty }, seen(order.id!, { qty: saw }));
  // Both send the outdated 1 as what they saw. For Marcus somebody else has changed the order,
  // hence the conflict. For Grace the difference stems from her own change to the line, so she may
  // go on.
  expect((await write(marcus, 3, '1')).status).toBe(409);
  expect((await write(grace, 4, '1')).status).toBe(200);
  // The same the other way round: her change to the order has moved the line from 2 to 4, which
  // she has not seen yet.
  const answer = await grace.send('PUT', '/repairItem', { id: line.id, qty: 5 }, seen(line.id, { qty: '2' }));
  expect(answer.status).toBe(200);
  expect((await job.stand()).first[0]).toBe(5);
});

it.each([
  ['before it took over that price', 40, 40],
  ['with that price from the start', 120, 34],
  ['where the shop adds nothing to the cost', 20, 120],
])("sells to others as usual what is left of one customer's part, ordered %s", async (_, priceList, usual) => {
  const partNumber = `LEFT-OVER-${priceList}`;
  // The customer's line asks for 120 before it has an order. The order's own price is what the
  // rows vary, against a cost of 20.
  const job = await Job.begin({ partNumber, priceCost: 20, priceList }, { orderId: null, workPrice: 120 });
  await job.say({ orderId: job.order.id });
  await job.change({ qty: 3, status: 'received' });
  // By taking the order the line gives it the price of 120, and that price is not meant for the 2
  // pieces left over.
  expect(await job.stand()).toMatchObject({ lines: [[1, 120]], first: [3, 120, 'received'] });
  const [item] = await post<InventoryItem[]>('/parts/inventory/inventoryList', { partNumber });
  // The leftovers go back to the order's former price of 40 if it had one. If it began with 120
  // the usual price is worked out from the cost of 20, which gives 34, and where list price and
  // cost were the same 20 it stays at 120.
  expect([item.qtyCurrent, item.priceList]).toEqual([2, usual]);
  // What is taken in next is priced like this one.
  const { body } = await grace.get<InventoryTransaction[]>(`/parts/inventory/${item.id}/transactions`);
  expect(body.map(({ priceList }) => priceList)).toEqual([usual, 120]);
});

/** Always the same steps, so that a failure can be looked into. */
function* randomNumbers(seed: number) {
  for (let state = seed; ;) {
    // The product stays far below what a number can hold exactly, so the sequence is the same on
    // each run. A seed of 0 would yield nothing but zeros.
    state = (state * 48_271) % 2_147_483_647;
    // Yields a function rather than a number, so that each draw can have its own range, from 0 up
    // to length - 1. From the seed 7 the first state is 337897, and a draw among 9 gives 1.
    yield (length: number) => state % length;
  }
}

it.each([7, 11, 23, 42, 77, 101])(
  'changes neither what a customer approved nor what was bought, whatever happens to a part (%i)',
  async (seed) => {
    const numbers = randomNumbers(seed);
    const draw = (length: number) => numbers.next().value!(length);
    const pick = <T>(list: readonly T[]) => list[draw(list.length)];
    const partNumber = `RANDOM-${seed}`;
    // These two must survive whatever happens: the customer approved 6 pieces at 120 each.
    const [wanted, price] = [6, 120];
    // Stock to choose from, at another price than the line's, so that a price taken over by
    // mistake is noticed.
    for (const qty of [1, 2]) await add({ partNumber, qty, status: 'received', priceList: 50, poNumber: 'shelf' });
    const { id: repairId } = await post<Repair>('/repair', { vehicleId });
    const line = { repairId, type: 'P', status: 'AP', workDescription: 'Bulb', workPrice: price, qty: wanted };
    await post('/repairItem', line);

    // Names the steps so far. It goes into each failure message, and with the seed it is enough to
    // replay the case.
    const done: string[] = [];
    let shipments = 0;
    const linesOf = async () => (await grace.get<Required<Repair>>(`/repair/${repairId}`)).body.items;
    const orders = () => post<PartOrder[]>('/parts/order/ordersList', { partNumber, status: 'any' });
    const put = async (path: string, body: object) => {
      expect(await grace.send('PUT', path, body), done.join(', ')).toMatchObject({ status: 200 });
    };
    // A step whose order is missing or in the wrong status does nothing, yet it is still written
    // down and checked, which costs no more than a wasted turn.
    const steps: Record<string, (item: RepairItem, order?: PartOrder) => Promise<unknown>> = {
      'chooses a part': async ({ id }) => {
        const { id: orderId, qty } = await add({
          ...{ partNumber, qty: 1 + draw(9), priceList: 48.96 },
          ...{ priceUnit: 24, priceShipping: 1, priceTax: 7 },
        });
        // Each order chosen here has a shipping of 1, so the sum of all shipping must equal this
        // count. Orders the server splits off may not add to it.
        shipments++;
        await put('/repairItem', { id, orderId, qty, workPrice: 48.96 });
      },
      'takes from the shelf': async ({ id, orderId }) => {
        // Any order with pieces left will do, except the one the line has already.
        const found = (await orders()).find((order) => Number(order.qtyCurrent) > 0 && order.id !== orderId);
        if (found) await put('/repairItem', { id, orderId: found.id, qty: 1, workPrice: 50, partNumber });
      },
      'prices it anew': async (_, order) => order && put(`/parts/order/${order.id}`, { priceList: 30 + draw(9) }),
      'orders more or fewer': async (_, order) =>
        order?.status === 'suggested' && put(`/parts/order/${order.id}`, { qty: 1 + draw(9) }),
      'buys it': async (_, order) =>
        order?.status === 'suggested' && put(`/parts/order/${order.id}`, { status: pick(['paid', 'shipped']) }),
      'gets some of it': async (_, order) =>
        order && isBought(order) && put(`/parts/order/${order.id}`, { status: 'received', qty: 1 + draw(order.qty!) }),
      'finds one more in the box': async (_, order) =>
        order?.status === 'received' && put(`/parts/order/${order.id}`, { qty: order.qty! + 1 }),
      'says no, and then yes': async ({ id }) => {
        await put('/repairItem', { id, status: 'RJ' });
        await put('/repairItem', { id, status: 'AP' });
      },
      'deletes it by mistake': async ({ id }) => {
        await grace.send('DELETE', `/repairItem/${id}`);
        const [deleted] = await post<{ id: number }[]>('/recovery/filter', { tableName: 'repairItem' });
        await grace.get(`/recovery/${deleted.id}/recover`);
      },
    };

    for (let count = 0; count < 25; count++) {
      // Read before the step, to find the order of the chosen line and to compare afterwards what
      // had been bought by then.
      const before = await orders();
      const item = pick(await linesOf());
      const name = pick(Object.keys(steps));
      await steps[name](
        item,
        before.find(({ id }) => id === item.orderId),
      );
      done.push(name);

      const [lines, after] = [await linesOf(), await orders()];
      const story = done.join(', ');
      // However often the line was split, all its parts must still cost 120, so the set has a
      // single member.
      expect([...new Set(lines.map(({ workPrice }) => workPrice))], story).toEqual([price]);
      expect(
        lines.reduce((sum, { qty }) => sum + qty!, 0),
        story,
      ).toBe(wanted);
      for (const order of before.filter(isBought)) {
        // A bought order has to be found again, still bought and with its tracking number. Its
        // quantity may change, as fewer may arrive.
        const now = after.find(({ id }) => id === order.id)!;
        expect([now.trackingNumber, isBought(now)], story).toEqual([order.trackingNumber, true]);
      }
      // Whatever the server orders besides, nobody has sent anything more.
      expect(
        after.reduce((sum, { priceShipping }) => sum + (priceShipping ?? 0), 0),
        story,
      ).toBe(shipments);
      // The stored cost has to agree with the shared calculation after each step, including on
      // orders that were split.
      for (const order of after) expect(order.priceCost ?? 0, story).toBe(amountsOf(order).cost);
      // Nobody has more of an order than it brings.
      for (const order of after.filter(({ status }) => status !== 'canceled')) {
        // Several lines may share an order, so their quantities are added up first. Canceled
        // orders are left out, as they bring nothing.
        const used = lines.filter(({ orderId }) => orderId === order.id).reduce((sum, { qty }) => sum + qty!, 0);
        expect(used, `${story}: ${JSON.stringify(lines)}`).toBeLessThanOrEqual(order.qty!);
      }
    }
  },
);

it.each([3, 8])('counts a month of parts as plainly as somebody with a pencil (%i)', async (seed) => {
  const numbers = randomNumbers(seed);
  const draw = (length: number) => numbers.next().value!(length);
  const workerPhoneNumber = `${14_155_550_200 + seed}`;
  // Each seed signs in with a phone number and address of its own, which keeps the stock and the
  // report of one run out of the other.
  const eve = await server.signInElsewhere({ workerPhoneNumber, email: `${seed}@elsewhere.example` });
  const send = async <T>(method: string, path: string, body?: unknown) => {
    const answer = await eve.send<T>(method, path, body);
    expect(answer, path).toMatchObject({ status: 200 });
    return answer.body;
  };
  const { vehicleId } = await eve.addCar();
  // Marks the beginning of the period for the report, so it must be taken before the first
  // purchase.
  const begun = Date.now();
  const done: string[] = [];

  /** What the pencil knows of a part: how many there are, and whether the shop wants to have it. */
  class Count {
    /**
     * Pieces that should lie on the shelf. It cannot fall below zero, since a car takes at most
     * what is there.
     */
    left = 0;
    /**
     * Becomes true with the first purchase made for the shelf and stays so. A part bought just for
     * one car never gets it.
     */
    isStocked = false;
    /**
     * Money paid less what came back for returned pieces. Orders the server suggests by itself are
     * not in it, because nobody has bought them.
     */
    spent = 0;
    readonly part;
    constructor(partNumber: string) {
      this.part = { partNumber, manufacturer: 'Umberlane' };
    }
    async buy(qty: number, order: Partial<PartOrder> = {}, how = '') {
      const priceUnit = 1 + draw(9);
      // Unit prices are whole numbers from 1 to 9 without shipping or tax, so the sums below can
      // be compared exactly.
      this.spent += qty * priceUnit;
      const bought = { ...this.part, qty, priceUnit, transactionDate: Date.now(), status: 'received', ...order };
      return (await send<PartOrder>('POST', `/parts/order${how}`, bought)).id;
    }
    async item() {
      const filter = { ...this.part, exactMatch: true };
      return (await send<InventoryItem[]>('POST', '/parts/inventory/inventoryList', filter)).at(0);
    }
    async movements() {
      // A part that was never bought may have no item yet, and then there are no movements to ask
      // for.
      const item = await this.item();
      return item ? send<InventoryTransaction[]>('GET', `/parts/inventory/${item.id}/transactions`) : [];
    }
  }
  const parts = ['FILTER', 'OIL', 'ONCE'].map((name) => new Count(name));
  const wanted = (count: Count, repairId: number, qty: number) => ({
    ...{ ...count.part, repairId, type: 'P', status: 'AP', workDescription: 'Part', workPrice: 20, qty },
  });
  const open = async (path = '/repair') => (await send<Repair>('POST', path, { vehicleId })).id;
  const move = (id: number, status: string, how = '') => send('PUT', `/repair${how}`, { id, status });
  const partsOf = async (id: number) => (await send<Required<Repair>>('GET', `/repair/${id}`)).items;

  /** Each opens an order that wants so many of a part. */
  const ways: Record<string, (count: Count, qty: number) => Promise<number>> = {
    'quotes it from the shelf': async (count, qty) => {
      const id = await open('/repair/quota');
      // The line names the item on the shelf instead of a part number, so the server has to find
      // out itself which purchase it uses. Without an item the id is left undefined.
      const line = { ...wanted(count, id, qty), partNumber: null, inventoryId: (await count.item())?.id };
      await send('POST', '/repairItem', line);
      await move(id, 'I');
      return id;
    },
    'adds a template': async (count, qty) => {
      const template = await send<Repair>('POST', '/repair', { vehicleId: TEMPLATE_VEHICLE_ID, description: 'Job' });
      // The line is written on the template, and adding the template to a fresh repair has to copy
      // it and find its parts.
      await send('POST', '/repairItem', wanted(count, template.id, qty));
      const id = await open();
      await send('GET', `/repair/${id}/addRepairTemplate?templateId=${template.id}`);
      return id;
    },
    'picks it up': async (count, qty) => {
      const id = await open();
      const purchases = (await count.movements()).filter(({ qtyCurrent }) => qtyCurrent);
      // An order is named only if the shelf holds enough, and then there is at least one purchase
      // with pieces left. That first purchase may still hold fewer than wanted, and the server
      // must take the others from elsewhere.
      const orderId = count.left >= qty ? purchases[0].sourceId : undefined;
      await send('POST', '/repairItem', { ...wanted(count, id, qty), orderId });
      return id;
    },
  };
  /** Each ends with how many are on the car. */
  const ends: Record<string, (id: number, there: number) => Promise<number>> = {
    'finishes it': async (_, there) => there,
    'corrects a word': async (id, there) => {
      // Reopened and finished again without a change, the repair must not take its parts a second
      // time.
      await move(id, 'C');
      await move(id, 'F');
      return there;
    },
    'was too early': async (id, there) => {
      // Here the repair is declared never to have been finished, so its parts may be given back
      // for a moment, but the second finish must take the same number.
      await move(id, 'C', '?wasFinished=false');
      await move(id, 'F');
      return there;
    },
    'takes it off again': async (id) => {
      await move(id, 'C');
      // Refusing the lines returns their parts to the shelf, so nothing counts as used on this
      // car.
      for (const line of await partsOf(id)) await send('PUT', '/repairItem', { id: line.id, status: 'RJ' });
      await move(id, 'F');
      return 0;
    },
  };
  const pick = <T>(choices: Record<string, T>): T => {
    const names = Object.keys(choices);
    const name = names[draw(names.length)];
    done.push(name);
    return choices[name];
  };

  for (let day = 1; day <= 30; day++) {
    // The first two parts are those bought for the shelf, and the third is bought for a car. Each
    // draw moves the sequence on, so adding or reordering draws changes the rest of the month.
    const [once, stocked] = [parts[2], parts[draw(2)]];
    if (draw(3) === 0) {
      const qty = 3 + draw(6);
      await stocked.buy(qty);
      Object.assign(stocked, { left: stocked.left + qty, isStocked: true });
    }
    if (draw(6) === 0) {
      const [id, qty] = [await open(), 1 + draw(2)];
      // One piece more than the car needs is bought, paid first and received after the line has
      // claimed its share. The one left over goes to the shelf, without making the part one the
      // shop keeps in stock.
      const orderId = await once.buy(qty + 1, { status: 'paid' }, '?isFromRepair=true');
      await send('POST', '/repairItem', { ...wanted(once, id, qty), orderId });
      await send('PUT', `/parts/order/${orderId}`, { status: 'received' });
      await move(id, 'F');
      once.left++;
    }
    const [purchase] = draw(5) === 0 ? (await stocked.movements()).filter(({ qtyCurrent }) => qtyCurrent) : [];
    if (purchase) {
      done.push('sends the rest back');
      await send('PUT', `/parts/order/${purchase.sourceId}`, { status: 'canceled' });
      // Only what is left of that purchase goes back, at the cost it was bought for. What is on a
      // car already stays paid.
      stocked.left -= purchase.qtyCurrent!;
      stocked.spent -= purchase.qtyCurrent! * purchase.priceCost!;
    }
    const [count, qty] = [parts[draw(3)], 1 + draw(4)];
    const id = await pick(ways)(count, qty);
    await move(id, 'F');
    // With 2 left and 3 wanted, just 2 leave the shelf. JavaScript reads the old value of left
    // before it waits, so no ending may change left itself.
    count.left -= await pick(ends)(id, Math.min(count.left, qty));

    // In the evening.
    const story = `day ${day}: ${done.join(', ')}`;
    const low = await send<InventoryItem[]>('POST', '/parts/inventory/inventoryList', { qtyStatus: 'deficit' });
    let value = 0;
    for (const one of parts) {
      const { part, left, isStocked } = one;
      const shelved = await one.item();
      expect([part.partNumber, shelved?.qtyCurrent ?? 0], story).toEqual([part.partNumber, left]);
      const isLow = low.some(({ partNumber }) => partNumber === part.partNumber);
      // A stocked part is low at one piece or none. The part bought for single cars must not be
      // reported, even with nothing left.
      expect([part.partNumber, isLow], story).toEqual([part.partNumber, isStocked && left <= 1]);
      const movements = await one.movements();
      // Values the shelf by what is left of each purchase at that purchase's own cost, as the unit
      // prices differ.
      value += movements.reduce((sum, { qtyCurrent, priceCost }) => sum + (qtyCurrent ?? 0) * (priceCost ?? 0), 0);
    }
    const period = { startTimeEpoch: begun, endTimeEpoch: Date.now() };
    // Covers all repairs since the start. If 5 pieces were bought at 3 and 2 are on a finished
    // car, the report has to show 6 and the shelf 9, together the 15 that were spent.
    const { summary } = await send<{ summary: { costParts: number } }>('POST', '/report/financialTable', period);
    // What was paid lies on the shelf, or is on a car.
    expect(summary.costParts + value, story).toBe(parts.reduce((sum, { spent }) => sum + spent, 0));
  }
});
