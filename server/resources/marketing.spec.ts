import { afterAll, beforeEach, expect, it, vi } from 'vitest';
import type { Campaign, CampaignAnalytics, EmarketSchedule } from '#model/marketing';
import type { Owner } from '#model/owner';
import type { Repair } from '#model/repair';
import type { ImportMode } from '#model/report';
import type { Vehicle } from '#model/vehicle';
import { Outbox } from '../frame/outbox.ts';
import { Secrets } from '../frame/secrets.ts';
import { Imports } from '../rules/imports.ts';
import { Mailing } from '../rules/marketing-mail.ts';
import { isBirthday } from '../rules/marketing.ts';
import { dayOf } from '../rules/report-periods.ts';
import { timeZoneAt } from '../rules/shop-day.ts';
import { startOfDay } from '../rules/time-zones.ts';
import { openTestShop } from '../testing.ts';
import { integrationTable } from '../tables/integration.ts';
import { loyaltyPointsTable } from '../tables/loyalty.ts';
import { campaignTable, mailAccountTable, scheduleTable, sentLetterTable } from '../tables/marketing.ts';
import { ownerTable } from '../tables/owner.ts';
import { repairTable } from '../tables/repair.ts';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
// Half a year later the clocks have changed.
vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2027, 6, 15, 19) });
afterAll(() => vi.useRealTimers());
const shop = await openTestShop();
afterAll(() => shop.close());
const { store, worker } = shop;
const { shopId } = worker;
const send = async <T>(...request: Parameters<typeof shop.send>) => (await shop.send<T>(...request)).body;

const outbox = new Outbox(store);
const mailing = new Mailing({ store, outbox, secrets: new Secrets(shop.settings) });
store.open(integrationTable).insert({
  ...{ shopId, service: 'ACCNT', packageName: 'CHIMP', status: 'UPDATING' },
  ...{ username: 'northside', metaData: '{}', accountId: null, serviceUrl: null },
});
store.open(mailAccountTable).insert({
  ...{ shopId, key: 'k', until: 0, code: null, username: 'northside', origin: 'https://x', sender: null },
});
mailing.work();

const lettersTo = (email: string) => outbox.latest.filter(({ to }) => to === email).map(({ subject }) => subject);
const campaignOf = (title: string) => store.open(campaignTable).first({ shopId, title })!;
const turnOn = (title: string) => send('POST', `/mailchimp/campaigns/${campaignOf(title).id}/switch`);

let people = 0;
async function addRepair(owner: Partial<Owner> = {}) {
  const email = `person${++people}@mail.example`;
  const { id: ownerId } = await send<Owner>('POST', '/owner', { nameFirst: 'Ida', nameLast: 'Berg', email, ...owner });
  const { id: vehicleId } = await send<Vehicle>('POST', '/vehicle', { ownerId, modelYear: 2015, modelMake: 'Honda' });
  const repair = await send<Repair>('POST', '/repair', { vehicleId });
  return { email: owner.email ?? email, ownerId, vehicleId, repair };
}
const setStatus = ({ id }: Repair, status: Repair['status']) => send('PUT', '/repair', { id, status });

beforeEach(() => {
  for (const campaign of store.open(campaignTable).find({ shopId })) mailing.turn(campaign, false);
});

/** The worker stays signed in meanwhile. */
async function waitUntil(time: number) {
  while (Date.now() < time) {
    vi.setSystemTime(Math.min(time, Date.now() + 20 * DAY));
    await send('GET', '/emarket/schedules');
  }
}
const pass = (days: number) => waitUntil(Date.now() + days * DAY);

async function thankAfter(recurPeriod: 'INSTANT' | 'DAY') {
  const schedules = await send<EmarketSchedule[]>('GET', '/emarket/schedules');
  const schedule = schedules.find(({ campaignType }) => campaignType === 'AFTER_REPAIR_EMAIL')!;
  await send('PUT', '/emarket/schedules', {
    ...schedule,
    recurPeriod,
    recurType: recurPeriod === 'DAY' ? 'RECUR' : 'ONCE',
  });
}

/** One early in the morning, the other late in the evening. */
async function finishOnOneDay(repairs: Repair[], time = Date.now()) {
  const day = startOfDay(timeZoneAt(store, shopId), dayOf(time, timeZoneAt(store, shopId)));
  for (const [place, repair] of repairs.entries()) {
    await setStatus(repair, 'F');
    const time = day + (place ? 22 : 1) * HOUR;
    store.open(repairTable).merge({ id: repair.id, timeStarted: time, timeEnded: time });
  }
}

it('thanks for a repair once, at once or a day later, and for none that ended before', async () => {
  const before = await addRepair();
  await setStatus(before.repair, 'F');
  await pass(1);
  await turnOn('KVX_AFTER_REPAIR');
  const { repair, email } = await addRepair();
  const silent = await addRepair({ email: '' });
  mailing.work();
  expect(lettersTo(email)).toEqual([]);
  for (const status of ['F', 'P', 'F'] as const) {
    await setStatus(repair, status);
    await setStatus(silent.repair, status);
    mailing.work();
  }
  expect([lettersTo(email), lettersTo(''), lettersTo(before.email)]).toEqual([['Thank you for your visit'], [], []]);

  await thankAfter('DAY');
  const later = await addRepair({ language: 'MX', nameFirst: '' });
  const van = await addRepair({ email: later.email });
  await send('PUT', '/vehicle', { id: later.vehicleId, licensePlate: '7ABC123' });
  await send('PUT', '/vehicle', { id: van.vehicleId, licensePlate: '8XYZ987' });
  await finishOnOneDay([later.repair, van.repair]);
  mailing.work();
  expect(lettersTo(later.email)).toEqual([]);
  for (let half = 0; half < 4; half++) {
    await pass(0.5);
    mailing.work();
  }
  expect(lettersTo(later.email)).toEqual(['Gracias por su visita']);
  expect(outbox.latest[0].text).toMatch(/^Hola:\n\nGracias.* 2015 Honda \(7ABC123\), 2015 Honda \(8XYZ987\)\./);
});

it('welcomes new customers, and reminds those who have not come back for half a year', async () => {
  const old = await addRepair();
  await pass(1);
  await turnOn('KVX_WELCOME');
  await turnOn('KVX_REMINDERS');
  await send('POST', '/repair', { vehicleId: old.vehicleId });
  const [fresh, faithful, booked] = [await addRepair(), await addRepair(), await addRepair()];
  for (const { repair } of [fresh, faithful, booked]) await setStatus(repair, 'F');
  const finished = Date.now();
  mailing.work();
  expect([lettersTo(old.email), lettersTo(fresh.email)]).toEqual([[], ['Welcome to Northside Auto Care']]);
  await pass(100);
  await send('POST', '/repair', { vehicleId: faithful.vehicleId });
  // The other cars of the house came on the same day.
  const partner = await addRepair({ email: fresh.email.toUpperCase() });
  const van = { ownerId: fresh.ownerId, modelYear: 2018, modelMake: 'Ford', modelName: 'Transit' };
  const { id: vanId } = await send<Vehicle>('POST', '/vehicle', van);
  await finishOnOneDay([partner.repair, await send<Repair>('POST', '/repair', { vehicleId: vanId })], finished);
  await pass(80);
  const timeStart = Date.now() + 9 * DAY;
  await send('POST', '/appointment', { ownerId: booked.ownerId, workerId: worker.id, timeStart, timeEnd: timeStart });
  for (let half = 0; half < 8; half++) {
    await pass(0.5);
    mailing.work();
  }
  const reminders = outbox.latest.filter(
    ({ to, subject }) => to.toLowerCase() === fresh.email && subject === 'Time for a check of your car',
  );
  expect(reminders).toHaveLength(1);
  expect(reminders[0].text).toContain('half a year ago: 2015 Honda, 2018 Ford Transit.');
  for (const { email } of [faithful, booked]) expect(lettersTo(email)).toHaveLength(1);
});

it('writes what is true once an address is known, and no welcome to who only asked or has been here before', async () => {
  await pass(1);
  await turnOn('KVX_WELCOME');
  await thankAfter('INSTANT');
  await turnOn('KVX_AFTER_REPAIR');
  const [silent, asking, known] = [await addRepair({ email: '' }), await addRepair(), await addRepair()];
  await setStatus(silent.repair, 'F');
  store.open(repairTable).merge({ id: asking.repair.id, status: 'Q' });
  mailing.work();
  const again = await addRepair({ email: known.email.toUpperCase() });
  await pass(2);
  mailing.work();
  const email = 'late@mail.example';
  await send('PUT', '/owner', { id: silent.ownerId, email });
  mailing.work();
  const welcome = 'Welcome to Northside Auto Care';
  const letters = () => [email, asking.email, known.email, again.email].map(lettersTo);
  // The car was fetched long ago.
  expect(letters()).toEqual([[welcome], [], [welcome], []]);
  await setStatus(asking.repair, 'I');
  mailing.work();
  expect(letters()[1]).toEqual([welcome]);
});

it('writes to nobody about invoices and open orders of a former program', async () => {
  await turnOn('KVX_WELCOME');
  await thankAfter('INSTANT');
  await turnOn('KVX_AFTER_REPAIR');
  const imports = new Imports(store);
  const day = new Date().toISOString().slice(0, 10);
  await pass(2);
  const files: [ImportMode, string][] = [
    ['OWNER', 'Name,Email\nAnn Zed,ann@zed.example\nBob Zed,bob@zed.example'],
    ['VEHICLE', 'Customer name,Plate,Make\nAnn Zed,ZZ1,Kia\nBob Zed,ZZ2,Kia'],
    ['REPAIR_ITEM', `RO,Date,Plate,Description,Price,Status\n71,${day},ZZ1,Pads,9,Closed\n72,${day},ZZ2,Oil,9,Open`],
  ];
  for (const [mode, lines] of files) {
    imports.start(shopId, mode, Buffer.from(lines));
    await expect.poll(() => imports.status(shopId, mode).status, { interval: 1 }).toBe('FINISHED_OK');
  }
  const letters = () => ['ann@zed.example', 'bob@zed.example'].map(lettersTo);
  mailing.work();
  expect(letters()).toEqual([[], []]);
  // This one is finished here.
  await setStatus(store.open(repairTable).first({ shopId, invoice: 72 })!, 'F');
  mailing.work();
  expect(letters()).toEqual([[], ['Thank you for your visit']]);
});

it('reminds of each car whose owner had it serviced, whatever else was booked or declined', async () => {
  await pass(1);
  await turnOn('KVX_REMINDERS');
  const [firm, declining, seller] = [await addRepair(), await addRepair(), await addRepair()];
  const buyer = await addRepair();
  for (const { repair } of [firm, declining, seller]) await setStatus(repair, 'F');
  await send('POST', '/vehicle', { ownerId: firm.ownerId, modelYear: 2018, modelMake: 'Ford' });
  await pass(100);
  await send('POST', '/repair/quota', { vehicleId: declining.vehicleId });
  await send('PUT', '/vehicle', { id: seller.vehicleId, ownerId: buyer.ownerId });
  await pass(81);
  const timeStart = Date.now() + 9 * DAY;
  await send('POST', '/appointment', { ownerId: firm.ownerId, workerId: worker.id, timeStart, timeEnd: timeStart });
  for (let day = 0; day < 3; day++) {
    await pass(1);
    mailing.work();
  }
  expect([firm, declining, seller, buyer].map(({ email }) => lettersTo(email).length)).toEqual([1, 1, 0, 0]);
});

it('catches up with the letters and birthdays of days on which the server was off, within a week', async () => {
  await turnOn('KVX_NEWSLETTERS');
  const { id: campaignId } = campaignOf('KVX_NEWSLETTERS');
  const schedule = store.open(scheduleTable).first({ shopId, campaignId })!;
  const sent = () => store.open(sentLetterTable).find({ campaignId }).length;
  const before = sent();
  for (const [daysOff, isSent] of [
    [2, true],
    [8, false],
  ] as const) {
    mailing.work();
    mailing.greet();
    const birthday = (days: number) => new Date(Date.now() + days * DAY).toISOString().replace(/^..../, '1985');
    const people = [await addRepair({ birthday: birthday(-2) }), await addRepair({ birthday: birthday(0.5) })];
    store.open(scheduleTable).merge({ id: schedule.id, timeNext: Date.now() + HOUR });
    await pass(daysOff);
    mailing.greet();
    for (let portion = 0; portion < 20; portion++) mailing.work();
    expect(people.map(({ email }) => lettersTo(email).includes('Happy Birthday!'))).toEqual([false, isSent]);
    expect(sent() > before).toBe(isSent);
    store.open(sentLetterTable).removeAll({ campaignId });
  }
});

it('sends a newsletter on its day to every address once, and then sets the next day', async () => {
  await turnOn('KVX_NEWSLETTERS');
  const { id } = campaignOf('KVX_NEWSLETTERS');
  const nextTime = async () =>
    (await send<EmarketSchedule[]>('GET', '/emarket/schedules')).find(({ campaignId }) => campaignId === id)!.timeNext;
  const time = Number(await nextTime());
  expect(new Date(time).toLocaleString('en', { timeZone: 'America/Los_Angeles' })).toMatch(/^\d+\/1\/.*12:00:00 PM$/);
  await waitUntil(time - 1);
  mailing.work();
  expect(store.open(sentLetterTable).find({ campaignId: id })).toEqual([]);
  await waitUntil(time);
  while ((await nextTime()) === time) mailing.work();
  mailing.work();
  const reached = store.open(sentLetterTable).find({ campaignId: id });
  const addressed = store.open(ownerTable).query("shopId = ? AND email > ''", [shopId]);
  const first = new Map(addressed.toReversed().map(({ id, email }) => [email.toLowerCase(), id]));
  expect(first.size).toBeLessThan(addressed.length);
  expect(reached.map(({ ownerId }) => ownerId)).toEqual([...first.values()].sort((one, other) => one - other));
  expect(new Date(Number(await nextTime())).getMonth()).toBe((new Date(time).getMonth() + 1) % 12);
});

it('sends what began on a 31st on the last day of each month', async () => {
  const { id } = store.open(scheduleTable).first({ shopId, campaignId: campaignOf('KVX_PROMOTION').id })!;
  const year = new Date().getFullYear() + 1;
  await send('PUT', '/emarket/schedules', { id, timeNext: Date.UTC(year, 0, 31, 20) });
  const days: number[] = [];
  for (let month = 0; month < 4; month++) {
    const { timeNext } = store.open(scheduleTable).get(id)!;
    days.push(new Date(timeNext!).getUTCDate());
    await waitUntil(timeNext!);
    mailing.work();
  }
  expect([days[0], days[1] >= 28, ...days.slice(2)]).toEqual([31, true, 31, 30]);
});

it('greets on the birthday once a year, with the points of the rule', async () => {
  const year = new Date().getFullYear() + 1;
  // In the shop it is still the 8th.
  await waitUntil(Date.UTC(year, 2, 9, 5));
  const { email, ownerId } = await addRepair({ birthday: '1985-03-08' });
  const others = [await addRepair({ birthday: '1985-03-09' }), await addRepair({ birthday: '1985-03-08', email: '' })];
  const points = (customerId = ownerId) => store.open(loyaltyPointsTable).find({ customerId });
  mailing.greet();
  mailing.greet();
  expect(lettersTo(email)).toEqual(['Happy Birthday!']);
  expect(outbox.latest.find(({ to }) => to === email)!.text).toContain('75 loyalty points');
  expect(points()).toMatchObject([{ points: 75, reason: 'HAPPY_BIRTHDAY' }]);
  expect(others.map((other) => [lettersTo(other.email).length, points(other.ownerId).length])).toEqual([
    [0, 0],
    [0, 1],
  ]);
  // Taken back by the shop: they stay so.
  store.open(loyaltyPointsTable).remove(points()[0].id);
  mailing.greet();
  expect(points()).toEqual([]);
  await waitUntil(Date.UTC(year + 1, 2, 8, 20));
  mailing.greet();
  expect([lettersTo(email).length, points().length]).toEqual([2, 1]);
  // The page promises them, whether or not the shop sends letters.
  const link = mailing.linkOf(shopId)!;
  store.open(integrationTable).merge({ id: link.id, status: 'ON_HOLD' });
  await waitUntil(Date.UTC(year + 2, 2, 8, 20));
  mailing.greet();
  store.open(integrationTable).merge({ id: link.id, status: 'ACTIVE' });
  expect([lettersTo(email).length, points().length]).toEqual([2, 2]);
});

it.each([
  ['1985-04-07', '2027-04-07', true],
  ['1985-04-07', '2027-04-08', false],
  [Date.UTC(1985, 3, 7), '2027-04-07', true],
  ['1984-02-29', '2027-02-28', true],
  ['1984-02-29', '2028-02-28', false],
  ['1984-02-29', '2028-02-29', true],
  ['soon', '2027-04-07', false],
  [1e17, '2027-04-07', false],
])('who was born on %s has a birthday on %s: %s', (birthday, today, expected) => {
  expect(isBirthday(birthday, today)).toBe(expected);
});

it('counts what left, was opened and clicked', async () => {
  await pass(60);
  await thankAfter('INSTANT');
  await turnOn('KVX_AFTER_REPAIR');
  const figures = async (period: string) => {
    const query = `period=${period}&campaignType=AFTER_REPAIR_EMAIL`;
    return (await send<CampaignAnalytics[]>('GET', `/emarket/specialAnalytics?${query}`))[0];
  };
  const finish = async () => {
    const { repair, email } = await addRepair();
    await setStatus(repair, 'F');
    mailing.work();
    return outbox.latest.find(({ to }) => to === email)!.attachments![0].replace('https://x', '');
  };
  expect(await figures('DAY')).toBeUndefined();
  const letter = await finish();
  await finish();
  for (const path of [letter, letter, `${letter}/visit`]) await shop.visit(path);
  expect(await figures('DAY')).toEqual({
    ...{
      sentNumber: 2,
      sentIncrease: 100,
      openedNumber: 1,
      openedIncrease: 100,
      clickedNumber: 1,
      clickedIncrease: 100,
    },
  });
  await pass(1.5);
  await finish();
  expect(await figures('DAY')).toMatchObject({
    sentNumber: 1,
    sentIncrease: -50,
    openedNumber: 0,
    openedIncrease: -100,
  });
  expect(await figures('TOTAL')).toMatchObject({ sentIncrease: 100, openedNumber: 1 });
});

it('leaves deleted what the shop has deleted, until it brings that back', async () => {
  const { id } = campaignOf('KVX_HOLIDAYS');
  const schedule = (await send<EmarketSchedule[]>('GET', '/emarket/schedules')).find((one) => one.campaignId === id)!;
  const statuses = () =>
    Promise.all(
      [`/mailchimp/campaigns/${id}`, `/emarket/schedules/${schedule.id}`, '/mailchimp/templates/3'].map(
        async (path) => (await shop.send('GET', path)).status,
      ),
    );
  expect(await statuses()).toEqual([200, 200, 200]);
  await send('DELETE', `/mailchimp/campaigns/${id}`);
  await send('DELETE', '/mailchimp/templates/3');
  mailing.setUp(shopId);
  expect([await statuses(), campaignOf('KVX_HOLIDAYS')]).toEqual([[404, 404, 404], undefined]);
  await send('POST', '/recovery/latest', { tableName: 'campaign', id });
  await send('POST', '/mailchimp/updateAccount?force=true');
  expect(await statuses()).toEqual([200, 200, 200]);
});

it("sends a shop's own campaign when it is told to, and again on its day", async () => {
  const { email } = await addRepair();
  const { id } = await send<Campaign>('POST', '/mailchimp/campaigns', { title: 'May', subject: 'Brakes in May' });
  const sendNow = async () => (await shop.send('POST', `/mailchimp/campaigns/${id}/send`)).status;
  const day = Date.now() + 3 * DAY;
  await send('POST', '/emarket/schedules', { campaignId: id, campaignType: 'NEWSLETTERS_EMAIL', timeNext: day });
  expect(await sendNow()).toBe(400);
  await turnOn('May');
  expect(await sendNow()).toBe(200);
  const received = async (count: number) => {
    for (let portion = 0; portion < 20; portion++) mailing.work();
    expect(lettersTo(email)).toEqual(Array<string>(count).fill('Brakes in May'));
  };
  await received(1);
  await waitUntil(day);
  await received(2);
  await pass(3);
  await received(2);
  const { id: welcome } = campaignOf('KVX_WELCOME');
  await turnOn('KVX_WELCOME');
  expect((await shop.send('POST', `/mailchimp/campaigns/${welcome}/send`)).status).toBe(400);
});

it('takes no address for its sender that has not been confirmed', async () => {
  const replyTo = async () => (await send<Campaign[]>('GET', '/mailchimp/campaigns'))[0].replyTo;
  const verificationEmail = 'office@northside.example';
  await send('POST', '/mailchimp/domains', { domain: 'northside.example', verificationEmail, verified: true });
  const verify = async (code: string) =>
    (await shop.send('POST', `/mailchimp/domains/verify?domainName=northside.example&code=${code}`)).status;
  // Whoever may change settings can write this one.
  await send('POST', '/shop/config', { appArea: 'EMARKET', paramName: 'IS_VERIFIED_EMAIL', paramValue: true });
  expect([await verify(''), await replyTo()]).toEqual([400, null]);
  const letters = await shop.visit(`/outbox?key=${shop.settings.outboxKey}`);
  expect(await verify(/(\d{6}) is your confirmation code/.exec(letters)![1])).toBe(200);
  expect(await replyTo()).toBe(verificationEmail);
  const domain = '/mailchimp/domains/northside.example';
  expect([await send('GET', domain)]).toEqual(await send('GET', '/mailchimp/domains'));
  await send('DELETE', domain);
  expect([await send('GET', '/mailchimp/domains'), await replyTo()]).toEqual([[], null]);
});
