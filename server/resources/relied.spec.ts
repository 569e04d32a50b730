/*
 * Checks what an order costs when rules, prices, owners or line statuses change after a customer
 * has come to rely on the sum. `order` makes a car, a repair and one line of labor; a test then
 * adds points or lines, changes something and reads the total through the recalculating request.
 * All tests share one shop, so the shop's loyalty rules are set again before each of them, while
 * each order gets a customer of its own.
 */
import { afterAll, beforeEach, expect, it } from 'vitest';
import type { LoyaltyPoints } from '#model/loyalty';
import type { Repair, RepairItem } from '#model/repair';
import type { Vehicle } from '#model/vehicle';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const grace = await server.signIn();
const put = <T>(path: string, body: object) => grace.send<T>('PUT', path, body);
/**
 * `costPoints` is how many points make a dollar, `maxDiscount` a percentage of the order. With 10
 * and 50, 500 points take $50 off $200, but only $30 off $60.
 */
const setRules = (costPoints: number, maxDiscount: number) =>
  put('/loyalty/config', { costPoints, maxDiscount, redeemerActive: 'A' });
const taxFirst = (paramValue: 'true' | 'false') =>
  grace.send('POST', '/shop/config', { appArea: 'TAX_ALGORITHM', paramName: 'BEFORE_DISCOUNT', paramValue });
beforeEach(() => setRules(10, 50));

/**
 * One approved, untaxed hour unless `line` says otherwise, so `workPrice` is exactly what the line
 * adds to the total.
 */
const addLine = async (repairId: number, line: Partial<RepairItem>) => {
  const labor = { repairId, type: 'L', workHours: 1, status: 'AP', workTax: 0 };
  return (await grace.send<RepairItem>('POST', '/repairItem', { ...labor, ...line })).body.id;
};
const givePoints = (customerId: number, points: number) =>
  grace.send('POST', '/loyalty/points', { customerId, points, recordTime: 1 });
const pointsOf = async (id: number) =>
  (await grace.get<LoyaltyPoints[]>(`/loyalty/points/byCustomer?customerId=${id}&pointsSum=true`)).body[0].points;

/** An order for $200 of labor. */
async function order(status: RepairItem['status'] = 'AP') {
  // A new car brings a new customer, so points given in one test never count in another.
  const { ownerId, vehicleId } = await grace.addCar();
  const { id } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
  const lineId = await addLine(id, { workPrice: 200, status });
  /** As it is when somebody opens it. */
  const total = async () => (await grace.get<Repair>(`/repair/recalculateRepair/${id}`)).body.totalAmount;
  const set = (changes: Partial<Repair>) => put<Repair>('/repair', { id, ...changes });
  return { id, ownerId, vehicleId, lineId, total, set };
}
type Order = Awaited<ReturnType<typeof order>>;

// The third value is what binds the shop to the first discount. Unbound, the new rule gives 500 /
// 25 = $20 off, so 200 becomes 180; bound, the $50 of the old rule stay and it is 150.
it.each<[string, RepairItem['status'], (order: Order) => Promise<unknown>, total: number, withMoreLabor: number]>([
  ['that nobody has approved', 'SG', async () => undefined, 180, 280],
  ['whose labor is approved', 'AP', async () => undefined, 150, 250],
  ['that is paid', 'AP', ({ set }) => set({ amountPaid: 150 }), 150, 250],
  ['taken up again', 'AP', async ({ set }) => [await set({ status: 'F' }), await set({ status: 'C' })], 150, 250],
])('buys with points on an order %s what its day has promised', async (_case, status, bind, total, withMoreLabor) => {
  const job = await order(status);
  await givePoints(job.ownerId, 500);
  // This total has to be read before the rules change: it is what puts the discount of the old
  // rules on the order.
  expect(await job.total()).toBe(150);
  await bind(job);
  await setRules(25, 100);
  expect(await job.total()).toBe(total);
  await addLine(job.id, { workPrice: 100, status });
  // More labor doesn't reopen the question: the discount stays at $20 or $50, and the $100 are
  // added in full.
  expect(await job.total()).toBe(withMoreLabor);
});

it('gives no higher discount than there was when something was paid, and none once it is refused', async () => {
  const job = await order();
  // Paid while there were no points, so the 500 that come later take nothing off.
  await job.set({ amountPaid: 200 });
  await givePoints(job.ownerId, 500);
  expect(await job.total()).toBe(200);

  const other = await order();
  await givePoints(other.ownerId, 500);
  await other.total();
  await other.set({ amountPaid: 20 });
  // Starting from $50 off: a price of 60 allows half, so 30 is left; a rejected line leaves 0;
  // approved again it is 30; and at 400 the discount returns to $50 and no more, which gives 350.
  const totals = [];
  // A status goes round, and a price is mistyped.
  for (const change of [{ workPrice: 60 }, { status: 'RJ' }, { status: 'AP' }, { workPrice: 400 }]) {
    await put('/repairItem', { id: other.lineId, ...change });
    totals.push(await other.total());
  }
  expect(totals).toEqual([30, 0, 30, 350]);
  const lines = (await grace.get<RepairItem[]>(`/repair/itemsStatus/${other.id}`)).body;
  // The line with the unit `LT` is the discount for points. Once it is rejected, a recalculation
  // must not bring it back, so the full 400 is due.
  await put('/repairItem', { id: lines.find(({ qtyUom }) => qtyUom === 'LT')!.id, status: 'RJ' });
  expect(await other.total()).toBe(400);
});

it.each([
  ['gives a buyer no discount for the points of the seller', 0, 200, 500],
  ['keeps the discount of a sold car where it was paid for, and takes it off the points of the seller', 50, 150, 0],
])('%s', async (_case, amountPaid, total, left) => {
  const job = await order();
  await givePoints(job.ownerId, 500);
  await job.total();
  // With 0 nothing is sent at all, so the first row is an order without any payment.
  if (amountPaid) await job.set({ amountPaid });
  const buyer = (await grace.addCar()).ownerId;
  await put('/vehicle', { id: job.vehicleId, ownerId: buyer });
  // Without anybody opening it.
  expect((await grace.get<Repair>(`/repair/${job.id}`)).body.totalAmount).toBe(total);
  // Finishing is when the points are spent: $50 at 10 points each use up all 500 of the seller. In
  // the first row nothing was promised for good, so the seller keeps them.
  expect((await job.set({ status: 'F' })).body.totalAmount).toBe(total);
  expect(await pointsOf(job.ownerId)).toBe(left);
});

it('keeps what a seller has paid with points, whatever becomes of their record', async () => {
  const job = await order();
  const { ownerId } = job;
  await givePoints(ownerId, 500);
  await job.total();
  await job.set({ amountPaid: 150 });
  // The buyer takes the car of the order. The twin gets the seller's second car with
  // `isSamePerson`, which stands for the same customer under another record.
  const [buyer, twin] = [(await grace.addCar()).ownerId, (await grace.addCar()).ownerId];
  const { id: other } = (await grace.send<Vehicle>('POST', '/vehicle', { ownerId, modelMake: 'Ford' })).body;
  await put('/vehicle', { id: job.vehicleId, ownerId: buyer });
  await put('/vehicle?isSamePerson=true', { id: other, ownerId: twin });
  expect(await job.total()).toBe(150);
  // While the order is open the twin can't be deleted, although the car of the order belongs to
  // the buyer by now. After finishing, the deletion is sent again, and even reopening the order
  // leaves the total at 150.
  expect((await grace.send('DELETE', `/owner/${twin}`)).body).toMatchObject({ code: 'OPEN_REPAIR' });
  await job.set({ status: 'F' });
  await grace.send('DELETE', `/owner/${twin}`);
  expect((await job.set({ status: 'C' })).body.totalAmount).toBe(150);
});

it('takes a percentage off what the customer wants, until somebody types a sum or the order is finished', async () => {
  const job = await order('SG');
  const refused = await addLine(job.id, { workPrice: 100 });
  const percent = { discountType: 'All', discountPercent: 10, workPrice: 30 } as const;
  const discount = await addLine(job.id, { type: 'DISCOUNT_L', workDescription: '10 % off all Labor', ...percent });
  // 10 % of 200 + 100 is 30, whatever `workPrice` came with the discount. With the second line
  // rejected it is 20 off 200.
  expect(await job.total()).toBe(270);
  await put('/repairItem', { id: refused, status: 'RJ' });
  expect(await job.total()).toBe(180);
  const typed = await put<RepairItem>('/repairItem', { id: discount, workPrice: 25 });
  // A typed sum ends the percentage, so the text may no longer name one. The line approved again
  // then leaves the $25 alone: 300 - 25 = 275.
  expect(typed.body.workDescription).toBe('Fixed discount');
  await put('/repairItem', { id: refused, status: 'AP' });
  expect(await job.total()).toBe(275);
});

it('takes a percentage off one line, whatever becomes of that', async () => {
  const job = await order();
  const pads = await addLine(job.id, { workPrice: 100, workDescription: 'Brake pads' });
  const percent = { discountType: 'Last', discountPercent: 20, workPrice: 20 } as const;
  const id = await addLine(job.id, { type: 'DISCOUNT_L', workDescription: '20 % off Brake pads', ...percent });
  // Added after the discount, so that the pads are no longer the line before the end: the
  // percentage has to stay with them.
  await addLine(job.id, { workPrice: 50, workDescription: 'Wipers' });
  const totals = [await job.total()];
  for (const change of [{ workPrice: 200, workDescription: 'Front pads' }, { status: 'RJ' }, { status: 'AP' }]) {
    await put('/repairItem', { id: pads, ...change });
    totals.push(await job.total());
  }
  // 200 + 100 - 20 + 50 = 330. With pads at 200 the discount is 40, so 410; with the pads rejected
  // it falls away as well and 250 is left.
  expect(totals).toEqual([330, 410, 250, 410]);
  expect((await grace.get<RepairItem>(`/repairItem/${id}`)).body.workDescription).toBe('20 % off Front pads');

  // Deleting the pads takes their discount along, and recovering that one deletion brings back
  // both, as the 410 shows.
  await grace.send('DELETE', `/repairItem/${pads}`);
  expect(await job.total()).toBe(250);
  expect((await grace.get(`/repairItem/${id}`)).status).toBe(404);
  const deleted = await grace.send<{ id: number }[]>('POST', '/recovery/filter', { tableName: 'repairItem' });
  await grace.get(`/recovery/${deleted.body[0].id}/recover`);
  expect(await job.total()).toBe(410);
});

it('takes a percentage off the line above it, whatever else has that name', async () => {
  const job = await order();
  const filter = { repairId: job.id, type: 'P', workDescription: 'Filter', status: 'AP', workTax: 0 } as const;
  const percent = { type: 'DISCOUNT_P', workDescription: '20 % off Filter', discountType: 'Last', discountPercent: 20 };
  const copied = [
    { ...filter, workPrice: 10 },
    { ...filter, ...percent, workPrice: 2 },
    { ...filter, workPrice: 100 },
  ];
  await grace.send('POST', '/repairItem/items', copied);
  // 20 % of the 10 above it is 2, so 200 + 10 - 2 + 100 = 308. Matching by name could pick the
  // second filter, and 20 off would give 290.
  expect(await job.total()).toBe(308);
});

// Labor of 200 at 5 % with 16 off: tax before the discount gives 200 + 10 - 16 = 194, tax after it
// 184 * 1.05 = 193.20. Only the order nobody has agreed to moves to the new rule.
it.each([
  ['nobody has agreed to', 'SG', {}, 194],
  ['is approved', 'AP', {}, 193],
  ['is partly paid', 'SG', { amountPaid: 10 }, 193],
] as const)('taxes by the rule of the day what %s', async (_case, status, paid, total) => {
  const job = await order('SG');
  await put('/repairItem', { id: job.lineId, status, workTax: 5 });
  await addLine(job.id, { type: 'DISCOUNT_L', workPrice: 16 });
  await job.set(paid);
  await taxFirst('true');
  // Zero digits allow a difference below 0.5, which accepts 193.20 for 193 and still tells it from
  // 194.
  expect(await job.total()).toBeCloseTo(total, 0);
  // `beforeEach` only resets the loyalty rules, so the tax rule is put back here for the next row.
  await taxFirst('false');
});
