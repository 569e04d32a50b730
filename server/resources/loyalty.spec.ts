/*
 * Runs the loyalty rules through a real test server, as a signed-in worker (`grace`) and as a
 * customer who has only a link (`nobody`). The tests share one server and build on each other: the
 * points Ida earns in the second are corrected and deleted in the fourth, and the last relies on
 * the discount settings left by the one before it. So their order matters, and a single test
 * picked out may fail. The yearly birthday gift is the exception, with a store of its own.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import type { LoyaltyPoints, LoyaltyRule } from '#model/loyalty';
import type { Owner } from '#model/owner';
import type { Repair, RepairItem } from '#model/repair';
import type { Vehicle } from '#model/vehicle';
import type { OfShop } from '../frame/resource.ts';
import { Secrets } from '../frame/secrets.ts';
import { Store } from '../frame/store.ts';
import { Loyalty } from '../rules/loyalty.ts';
import { settings } from '../settings.ts';
import { loyaltyPointsTable } from '../tables/loyalty.ts';
import { startTestServer } from '../testing.ts';

const secret = 'of this test';
const server = await startTestServer({ secret });
afterAll(() => server.stop());
const grace = await server.signIn();
const { shopId } = grace.worker;
const nobody = server.as();
/**
 * Used only to make links. It needs the same secret as the server, or the keys in its links would
 * not be accepted there; its store is not the server's, so nothing written by the tests shows up
 * in it.
 */
const loyalty = new Loyalty({ store: new Store(':memory:'), secrets: new Secrets({ secret, data: ':memory:' }) });

let id = 0;
/** What a customer's own link hands on. */
let own = '';
beforeAll(async () => {
  id = (await grace.addCar({ nameFirst: 'Ida', nameLast: 'Berg', phone: '19165550777', birthday: '1985-04-07' }))
    .ownerId;
  // Keeps what follows the question mark (shopId, ownerId and key), so that it can be put behind
  // other paths too.
  own = new URLSearchParams(loyalty.linkFor({ id, shopId } as OfShop<Owner>).split('?')[1]).toString();
});

const total = async () => {
  // With pointsSum the answer is a list with the sum as its entry. The fallback to 0 covers a list
  // that comes back empty.
  const [sum] = (await grace.get<LoyaltyPoints[]>(`/loyalty/points/byCustomer?customerId=${id}&pointsSum=true`)).body;
  return sum?.points ?? 0;
};
/**
 * Asks for 5000 points on purpose: the total of 150 expected later shows that the rule sets the
 * number and not the request.
 */
const claim = (reason: string | null, query = own, points = 5000) =>
  nobody.send('POST', `/loyalty/points?${query}`, { shopId, customerId: id, points, reason, recordTime: 1 });

it('shows strangers the rules of the shop, and nobody who is not theirs to see', async () => {
  const rules = (await nobody.get<LoyaltyRule[]>(`/loyalty/rules?shopId=${shopId}`)).body;
  // The order counts too: the test that switches rules on and off compares them by position, with
  // FACEBOOK_LIKE in the middle.
  expect(rules.map(({ reason }) => reason)).toEqual(['HAPPY_BIRTHDAY', 'FACEBOOK_LIKE', 'REVIEW']);
  const info = async (query: string) => (await nobody.get(`/owner/getPublicInfo?${query}`)).body;
  expect(await info(own)).toMatchObject({ nameFirst: 'Ida', nameLast: 'Berg', birthday: '1985-04-07' });
  // Three ways to get it wrong: no key, a made-up key, and a genuine key used with the id of
  // another owner. The last shows that a key is bound to its owner.
  for (const guess of [`ownerId=${id}`, `ownerId=${id}&key=x`, own.replace(`ownerId=${id}`, `ownerId=${id - 1}`)]) {
    expect(await info(guess)).toBeNull();
    // The points are asked for by customerId instead of ownerId, so the same guesses are reworded
    // for them. Here a wrong key is a 404, while the public info answers with nothing.
    const asked = guess.replace('ownerId', 'customerId');
    expect((await nobody.get(`/loyalty/points/byCustomer?${asked}`)).status).toBe(404);
  }
  expect((await claim('FACEBOOK_LIKE', 'key=x')).status).toBe(404);
});

it('gives what the rule says, once, and for a review only when there is one', async () => {
  const review = {
    shopId,
    ownerId: id,
    workerId: 0,
    rating: 80,
    personName: 'Ida',
    reviewSubject: 'Brakes',
    review: 'Good',
  };
  const write = async () => (await nobody.send('POST', `/rating/create?${own}`, review)).status;
  const statuses = [];
  // No review is written yet, so even the claim for REVIEW has to fail here. The claims run one
  // after another to keep the statuses in the order of the reasons.
  for (const reason of ['REVIEW', 'HAPPY_BIRTHDAY', 'REDEEM', null]) statuses.push((await claim(reason)).status);
  expect(statuses).toEqual([409, 409, 409, 409]);
  // The array is worked through from left to right, and the test depends on it: review, claim,
  // review, claim. It is the points received that close the review, not the first writing; without
  // a claim it can be rewritten, as the next test does.
  expect([await write(), (await claim('REVIEW')).status, await write(), (await claim('REVIEW')).status]).toEqual([
    200, 200, 409, 409,
  ]);
  // Both claims are under way together and one must lose. Which one is open, hence the sorting.
  const both = await Promise.all([claim('FACEBOOK_LIKE'), claim('FACEBOOK_LIKE')]);
  expect(both.map(({ status }) => status).sort()).toEqual([200, 409]);
  // 100 for the review and 50 for the like.
  expect(await total()).toBe(150);
});

it('brings the shop what is written in a review as a message on the last order, and a rating alone as none', async () => {
  const { ownerId, vehicleId } = await grace.addCar();
  const add = async (path: string) => (await grace.send<Repair>('POST', path, { vehicleId })).body.id;
  // The quote is opened last but must not get the message, so the order expected to have it is the
  // second of the three.
  const [, last] = [await add('/repair'), await add('/repair'), await add('/repair/quota')];
  const link = loyalty.linkFor({ id: ownerId, shopId } as OfShop<Owner>).split('?')[1];
  // Four writings, two messages: the first has no words, the second brings some, the third changes
  // only the rating from 20 to 40, and the fourth has new words.
  for (const [rating, review] of [
    [20, ''],
    [20, 'Squealing again'],
    [40, 'Squealing again'],
    [40, 'Please call me'],
  ]) {
    // An empty review leaves the subject empty as well, or "Brakes" alone would count as words and
    // be sent.
    const reviewSubject = review && 'Brakes';
    await nobody.send('POST', `/rating/create?${link}`, { ownerId, rating, reviewSubject, review });
  }
  const { chats } = (await grace.get<Repair>(`/repair/${last}`)).body;
  expect(chats!.map(({ message, direction, timeRead }) => [message, direction, timeRead])).toEqual(
    ['Brakes\nSquealing again', 'Brakes\nPlease call me'].map((message) => [message, 'TO_MECH', null]),
  );
});

it('keeps totals true when points are corrected and deleted, and tells the customer with the way to look', async () => {
  const records = (await grace.get<LoyaltyPoints[]>(`/loyalty/points/byCustomer?customerId=${id}`)).body;
  const review = records.find(({ reason }) => reason === 'REVIEW')!;
  // `review` itself stays as it was read, which lets the next PUT play the part of a window with
  // an outdated copy. The total becomes 120.5 + 50 = 170.5.
  await grace.send('PUT', '/loyalty/points', { ...review, points: 120.5, recordTime: Date.now() });
  expect(await total()).toBe(170.5);
  // Read before they were raised.
  expect((await grace.send('PUT', '/loyalty/points', { ...review, points: 110 })).status).toBe(409);
  // The sums of the whole shop come as one entry per customer, so exactly one may be left for this
  // id, unchanged by the refused PUT.
  const sums = (await grace.get<LoyaltyPoints[]>(`/loyalty/points?shopId=${shopId}&pointsSum=true`)).body;
  expect(sums.filter(({ customerId }) => customerId === id)).toMatchObject([{ points: 170.5 }]);
  for (const record of records) await grace.send('DELETE', `/loyalty/points/${record.id}`);
  expect(await total()).toBe(0);
  const outbox = await (await fetch(`${server.address}/outbox?key=${settings.outboxKey}`)).text();
  // Takes the text from its start after a tag up to the short link on the next line. If no such
  // message is in the outbox, `message` is undefined and the check below fails.
  const [message, short = ''] = /[^>]*: Your loyalty points have changed[^<]*\n(http[^<\s]*)/.exec(outbox) ?? [];
  expect(message?.length).toBeLessThan(160);
  // The redirect is not followed, since its target is what is to be checked: the short link must
  // lead to the long one with the customer's key.
  const link = (await fetch(short, { redirect: 'manual' })).headers.get('location');
  expect(link).toContain(`shopId=${shopId}&ownerId=${id}&key=`);
});

it.each([
  ['all on', 'true', 'https://facebook.com/shop', ['A', 'A', 'A']],
  ['all on, but no page that could be liked', 'true', '', ['A', null, 'A']],
  ['all off', 'false', 'facebook.com/shop', [null, null, null]],
])('turns %s', async (_case, status, fieldArray, active) => {
  // The page is saved before the switch because switching on looks at it: with an empty one the
  // like stays off, even though the case before had turned it on.
  await grace.send('PUT', '/loyalty/rules', { reason: 'FACEBOOK_LIKE', fieldArray });
  await grace.send('POST', `/loyalty/rules/switchRules?shopId=${shopId}&status=${status}`, {});
  const rules = (await grace.get<LoyaltyRule[]>(`/loyalty/rules?shopId=${shopId}`)).body;
  expect(rules.map((rule) => rule.active)).toEqual(active);
});

it('gives points for a birthday once a year, whatever becomes of them', () => {
  const store = new Store(':memory:');
  const program = new Loyalty({ store, secrets: new Secrets({ secret, data: ':memory:' }) });
  const customer = { id: 200, shopId: 100 } as OfShop<Owner>;
  // Nothing is given while the rule is not active.
  expect(program.give(customer, 'HAPPY_BIRTHDAY')).toBeUndefined();
  program.saveRule({ ...program.rulesOf(100)[0], active: 'A', qtyPoints: 75 });
  const [first, second] = [1, 2].map(() => program.give(customer, 'HAPPY_BIRTHDAY'));
  expect([first?.points, second]).toEqual([75, undefined]);
  // Moves the gift to the year before but sets recordTime to now. That a new one is given
  // afterwards shows that `year` decides, not the time of the record.
  store.open(loyaltyPointsTable).merge({ id: first!.id, year: first!.year! - 1, recordTime: Date.now() });
  expect(program.give(customer, 'HAPPY_BIRTHDAY')?.points).toBe(75);
});

// The ids exist only once the test has made its order, so each case is a function that turns them
// into the request to send.
it.each<[string, (ids: { line: number; pointsId: number }) => [string, string, object?]]>([
  ['that was refused', ({ line }) => ['PUT', '/repairItem', { id: line, status: 'RJ' }]],
  ['whose points the shop has taken back', ({ pointsId }) => ['DELETE', `/loyalty/points/${pointsId}`]],
])('spends nothing on a discount %s', async (_case, change) => {
  // Ten points are worth 1, and at most 50 percent of the labor can be paid with them. The 300
  // points given below therefore take 30 off a labor of 100, under the limit of 50.
  await grace.send('PUT', '/loyalty/config', { costPoints: 10, maxDiscount: 50, redeemerActive: 'A' });
  const { ownerId, vehicleId } = await grace.addCar();
  const given = { customerId: ownerId, points: 300, recordTime: 1 };
  const pointsId = (await grace.send<LoyaltyPoints>('POST', '/loyalty/points', given)).body.id;
  const { id } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
  await grace.send('POST', '/repairItem', { repairId: id, type: 'L', workHours: 1, workPrice: 100, status: 'AP' });
  const { items, totalAmount } = (await grace.get<Repair>(`/repair/${id}`)).body;
  const line = items!.find(({ qtyUom }) => qtyUom === 'LT')!.id;
  // What the order costs without the discount, which is the 30 already taken off in totalAmount.
  const full = totalAmount + 30;
  await grace.send(...change({ line, pointsId }));
  expect((await grace.send<Repair>('PUT', '/repair', { id, status: 'F' })).body.totalAmount).toBeCloseTo(full);
  const records = (await grace.get<LoyaltyPoints[]>(`/loyalty/points/byCustomer?customerId=${ownerId}`)).body;
  expect(records.filter(({ reason }) => reason === 'REDEEM')).toEqual([]);
  // Nor is it work to be offered again.
  const next = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body.id;
  expect((await grace.get(`/repair/${next}/previous/rejectedItems`)).body).toEqual([]);
});

it('pays for its share of the labor with points, which never go to two orders', async () => {
  await grace.send('PUT', '/loyalty/config', { costPoints: 10, maxDiscount: 50, redeemerActive: 'A' });
  const { ownerId, vehicleId } = await grace.addCar();
  const { id: secondCar } = (await grace.send<Vehicle>('POST', '/vehicle', { ownerId, modelMake: 'Ford' })).body;
  await grace.send('POST', '/loyalty/points', { customerId: ownerId, points: 900, recordTime: 1 });
  const open = async (vehicleId: number, workPrice: number) => {
    const { id } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
    const line = { repairId: id, type: 'L', workHours: 1, status: 'AP' };
    await grace.send('POST', '/repairItem', { ...line, workPrice });
    return id;
  };
  // Opened one after the other, because the earlier order has first call on the points: it gets
  // its full 50 for 500 points, and the second gets 40 for the remaining 400, though its limit
  // would be 100.
  const [first, second] = [await open(vehicleId, 100), await open(secondCar, 200)];
  /** What each order takes off, and what the customer's page says is left. */
  const state = async () => {
    // Has both orders worked out anew before reading, so a discount that should stay put is really
    // put to the test.
    const orders = [first, second].map((id) => grace.get<Repair>(`/repair/recalculateRepair/${id}`));
    const off = (await Promise.all(orders)).map(({ body }) => body.discountLabor);
    const points = await grace.get<LoyaltyPoints[]>(`/loyalty/points/byCustomer?customerId=${ownerId}&pointsSum=true`);
    return [...off, points.body[0].points];
  };
  const setStatus = (id: number, status: string) => grace.send('PUT', '/repair', { id, status });
  // Open orders hold their share without spending it, so the sum is still 900. Finishing the
  // second takes 400, finishing the first the other 500.
  expect(await state()).toEqual([50, 40, 900]);
  await setStatus(second, 'F');
  expect(await state()).toEqual([50, 40, 500]);
  await setStatus(first, 'F');
  expect(await state()).toEqual([50, 40, 0]);
  // Points that come later change no invoice.
  await grace.send('POST', '/loyalty/points', { customerId: ownerId, points: 900, recordTime: 1 });
  expect(await state()).toEqual([50, 40, 900]);
  await setStatus(second, 'C');
  // Taken up again, the second order returns its 400 points but keeps its discount.
  expect(await state()).toEqual([50, 40, 1300]);

  // Nor do they go to one that comes back.
  await setStatus(first, 'C');
  await grace.send('DELETE', `/repair/${first}`);
  const third = await open(secondCar, 1000);
  // With the first order's 500 back there are 1800 points, of which the second still holds 400.
  // The other 1400 make 140, well under the limit of 500, and leave nothing for the first when it
  // is recovered.
  expect((await grace.get<Repair>(`/repair/${third}`)).body.discountLabor).toBe(140);
  const [{ id: deleted }] = (await grace.send<{ id: number }[]>('POST', '/recovery/filter', { tableName: 'repair' }))
    .body;
  await grace.get(`/recovery/${deleted}/recover`);
  expect((await grace.get<Repair>(`/repair/${first}`)).body.discountLabor).toBe(0);

  const lineOf = async (id: number) =>
    (await grace.get<RepairItem[]>(`/repair/itemsStatus/${id}`)).body.find(({ qtyUom }) => qtyUom === 'LT')!;
  expect(await lineOf(second)).toMatchObject({ type: 'DISCOUNT_L', workDescription: 'Loyalty points' });
  await grace.send('PUT', '/loyalty/config', { redeemerActive: null });
  // What was taken stays, as far as there is labor left for it.
  const [labor] = (await grace.get<RepairItem[]>(`/repair/itemsStatus/${second}`)).body;
  // Half of 60 is 30, so the 40 taken before shrinks to that, even with redeeming switched off.
  await grace.send('PUT', '/repairItem', { id: labor.id, workPrice: 60 });
  expect(await state()).toEqual([0, 30, 1800]);
  await grace.send('DELETE', `/repairItem/${(await lineOf(second)).id}`);
  expect(await state()).toEqual([0, 0, 1800]);
  // The next test counts on redeeming being on, with the same cost and limit.
  await grace.send('PUT', '/loyalty/config', { redeemerActive: 'A' });
});

it('gives back what a deleted invoice has cost, and leaves nobody below zero', async () => {
  const { ownerId, vehicleId } = await grace.addCar();
  const given = { customerId: ownerId, points: 300, recordTime: 1 };
  const { id: pointsId } = (await grace.send<LoyaltyPoints>('POST', '/loyalty/points', given)).body;
  const { id: repairId } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
  await grace.send('POST', '/repairItem', { repairId, type: 'L', workHours: 1, workPrice: 40, status: 'AP' });
  await grace.send('PUT', '/repair', { id: repairId, status: 'F' });
  const left = async () =>
    (await grace.get<LoyaltyPoints[]>(`/loyalty/points/byCustomer?customerId=${ownerId}&pointsSum=true`)).body[0]
      .points;
  // The labor of 40 allows a discount of 20, which costs 200 of the 300 points.
  expect(await left()).toBe(100);

  await grace.send('DELETE', `/vehicle/${vehicleId}`);
  expect(await left()).toBe(300);
  const takes: [string, string, object?][] = [
    ['DELETE', `/loyalty/points/${pointsId}`],
    ['POST', '/loyalty/points', { customerId: ownerId, points: -200, reason: 'REDEEM', recordTime: 1 }],
  ];
  // Leaves 150. Deleting the 300 would then end at -150 and taking another 200 at -50, so both are
  // refused.
  expect((await grace.send('POST', '/loyalty/points', { ...takes[1][2], points: -150 })).status).toBe(200);
  for (const take of takes) expect((await grace.send(...take)).status).toBe(409);
  const [{ id }] = (await grace.send<{ id: number }[]>('POST', '/recovery/filter', { tableName: 'vehicle' })).body;
  await grace.get(`/recovery/${id}/recover`);
  // It takes what is left, and taken up again it gives that back.
  expect(await left()).toBe(0);
  await grace.send('PUT', '/repair', { id: repairId, status: 'C' });
  expect(await left()).toBe(150);

  // The discount is refused, then the labor; taken back, it has nothing left to be on.
  const [labor, discount] = (await grace.get<RepairItem[]>(`/repair/itemsStatus/${repairId}`)).body;
  const setStatus = async ({ id }: RepairItem, status: string) =>
    (await grace.send('PUT', '/repairItem', { id, status })).status;
  expect([await setStatus(discount, 'RJ'), await setStatus(labor, 'RJ')]).toEqual([200, 200]);
  expect(await setStatus(discount, 'AP')).toBe(200);
});
