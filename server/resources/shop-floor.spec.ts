/*
 * Tests the list of repairs and the workflow board of a shop through a running server. Before the
 * tests a database is seeded and seven repairs with known numbers, ages and workers are written
 * straight into its tables; then the server opens the same file. The tests run in order on this
 * one server, and some change workflow settings or add cars, so a new test has to reckon with what
 * the earlier ones left behind.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import type { PageEnd } from '#model/page';
import type { Repair } from '#model/repair';
import type { ProcessRepair, RepairListFilter } from '#model/shop';
import type { Worker } from '#model/worker';
import type { WorkflowStepConfig, WorkflowStepState } from '#model/workflow';
import { workerTable } from '../frame/access.ts';
import { Store } from '../frame/store.ts';
import { timeZoneAt, todayAt } from '../rules/shop-day.ts';
import { startOfDay } from '../rules/time-zones.ts';
import { seed } from '../seed/seed.ts';
import { settings } from '../settings.ts';
import { chatTable } from '../tables/chat.ts';
import { ownerTable } from '../tables/owner.ts';
import { repairTable, type StoredRepair } from '../tables/repair.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { startTestServer } from '../testing.ts';

const DAY = 86_400_000;
const folder = mkdtempSync(join(tmpdir(), 'korvex-floor-'));
let server: Awaited<ReturnType<typeof startTestServer>>;
let grace: Awaited<ReturnType<typeof server.signIn>>;
/**
 * The id of a technician from the seed, who stands for any worker other than the one signed in.
 */
let other: number;

/** Cars that no other of the shop is mistaken for, by the last letter of their number. */
beforeAll(async () => {
  const data = join(folder, 'shop.db');
  const store = new Store(data);
  await seed(store, settings.demoPasscode);
  const workers = store.open(workerTable);
  const me = workers.first({ nameFirst: 'Grace' })!;
  other = workers.first({ role: 'TECHNICIAN' })!.id;
  // A seeded owner serves as the pattern for new ones, so the fields that don't matter here have
  // valid values.
  const [{ shopId, ...person }] = store.open(ownerTable).query('shopId IS NOT NULL AND id >= 100');
  // Creates an owner and a car of theirs, and gives the id of the car. What is passed in replaces
  // the fields of the seeded patterns.
  const carOf = (nameLast: string, phone: string, car: object, others = {}) => {
    const owner = store.open(ownerTable).insert({ ...person, ...others, id: null, shopId, nameLast, phone });
    const [{ id: _id, ...other }] = store.open(vehicleTable).find({ shopId });
    return store.open(vehicleTable).insert({ ...other, ...car, ownerId: owner.id }).id;
  };
  const octavia = { modelYear: 2015, modelMake: 'Škoda', modelName: 'Octavia', licensePlate: '9ZZ 901' };
  const firm = { companyName: 'Tenvan', otherPhone: '310 555 0144' };
  const zuniga = carOf('Zúñiga', '13105550199', octavia, firm);
  // This phone is a placeholder with digits in it: a search for 4711 must not find the car.
  const zumwalt = carOf('Zumwalt', 'T-4711', {
    modelYear: 1915,
    modelMake: 'Stutz',
    modelName: 'Bearcat',
    licensePlate: '9ZZ902',
  });
  // The part of the shop's day that has passed, 0.25 at six in the morning. Half of it ago is thus
  // today at any hour, while today + 0.001 lies some 86 seconds before midnight, which is
  // yesterday. Those seconds also make up for the time that passes until the repairs are written.
  const today = (Date.now() - startOfDay(timeZoneAt(store, shopId), todayAt(store, shopId))) / DAY;
  // Each entry has the car, how many days ago the work began, and the fields that differ from the
  // pattern. The seventh, a maintenance correction, must not appear in any list: it is missing
  // even where everything is asked for.
  const cars: [number, number, Partial<StoredRepair>][] = [
    [zuniga, today / 2, { status: 'I', workerId: me.id }],
    [zuniga, today + 0.001, { status: 'O', workerId: null }],
    [zumwalt, 3, { status: 'Q', workerId: other }],
    [zumwalt, 8, { status: 'P', workerId: other }],
    [zumwalt, 9, { status: 'F', workerId: me.id, totalAmount: 100, amountPaid: 40 }],
    [zuniga, 40, { status: 'F', workerId: me.id, totalAmount: 100, amountPaid: 100 }],
    [zuniga, 2, { status: 'I', workerId: me.id, maintenanceCorrection: true }],
  ];
  const [{ id: _id, ...repair }] = store.open(repairTable).query("shopId IS NOT NULL AND status = 'I'");
  // The place in the list gives the number: the first repair is 990001 and the seventh 990007. The
  // tests know the repairs by that last digit.
  for (const [place, [vehicleId, days, fields]] of cars.entries()) {
    const timeStarted = Date.now() - days * DAY;
    store.open(repairTable).insert({ ...repair, vehicleId, timeStarted, invoice: 990_001 + place, ...fields });
  }
  const [order] = store.open(repairTable).find({ invoice: 990_002 });
  const message = { repairId: order.id, message: 'Hello', mediaType: 'KVX_MSG' as const, subject: null, image: null };
  const times = { timeSend: 1, timeDone: null, shopId };
  const chats = store.open(chatTable);
  // Of these three messages the first alone counts as unread: the second has been read, and the
  // third went to the owner instead of the shop.
  chats.insert({ ...message, ...times, direction: 'TO_MECH', status: 'RN', timeRead: null });
  chats.insert({ ...message, ...times, direction: 'TO_MECH', status: 'RC', timeRead: 2 });
  chats.insert({ ...message, ...times, direction: 'TO_OWNER', status: 'RN', timeRead: null });
  // The store is closed before the server opens the same file.
  store.close();
  server = await startTestServer({ data });
  grace = await server.signIn();
});
afterAll(async () => {
  await server.stop();
  rmSync(folder, { recursive: true });
});

/**
 * Leaves out the repairs of the seed, whose number isn't above 990000, and those without a number,
 * as Number(null) is 0.
 */
async function find(filter: Partial<RepairListFilter>): Promise<ProcessRepair[]> {
  const { body } = await grace.send<ProcessRepair[]>('POST', '/shop/100/process/repairs', filter);
  return body.filter(({ invoice }) => Number(invoice) > 990_000);
}

// The last column has the final digits of the numbers expected, in the order of the answer. '!F'
// gives 124: repair 3 is a quote, 5 and 6 are finished. The rows with startedTimeTo count from the
// shop's midnight, so 1 finds repair 1 but not repair 2, which began just before it. The plate
// 9-zz9 finds both cars, one written with a blank and one without.
it.each<[string, Partial<RepairListFilter>, string]>([
  ['not finished, the newest first', { repairStatus: '!F' }, '124'],
  ['everything', { repairStatus: 'A' }, '123456'],
  ['quotes', { repairStatus: 'Q' }, '3'],
  ['finished, but not all paid', { repairStatus: 'FNP' }, '5'],
  ['one status', { repairStatus: 'F' }, '56'],
  ['mine', { repairWorker: 'A', repairStatus: 'A' }, '156'],
  ['mine or nobody’s', { repairWorker: 'B', repairStatus: 'A' }, '1256'],
  ['nobody’s', { repairWorker: 'C', repairStatus: 'A' }, '2'],
  ['anybody’s', { repairWorker: 'D', repairStatus: 'A' }, '123456'],
  ['today', { startedTimeTo: 1, repairStatus: 'A' }, '1'],
  ['the last week', { startedTimeTo: 7, repairStatus: 'A' }, '123'],
  ['older than a week, not finished', { startedTimeFrom: 7, repairStatus: '!F' }, '4'],
  ['last name without accents', { ownerNameLast: 'zun', repairStatus: 'A' }, '126'],
  ['company', { ownerNameLast: 'tenvan', repairStatus: 'A' }, '126'],
  ['phone', { ownerPhone: '5550199', repairStatus: 'A' }, '126'],
  ['other phone', { ownerPhone: '(310) 555-0144', repairStatus: 'A' }, '126'],
  ['no phone is not found by its placeholder', { ownerPhone: '4711', repairStatus: 'A' }, ''],
  ['make', { vehicleModelMake: 'skoda', repairStatus: 'A' }, '126'],
  ['year and model', { vehicleModelYear: '1915', vehicleModelName: 'bear', repairStatus: 'A' }, '345'],
  ['plate, however it is written', { vehicleLicensePlate: '9-zz9', repairStatus: 'A' }, '123456'],
  ['number', { invoice: '99000', repairStatus: 'A' }, '123456'],
  [
    'all together',
    {
      ownerNameLast: 'Z',
      ownerPhone: '310',
      vehicleModelMake: 'Š',
      vehicleModelYear: '2015',
      vehicleLicensePlate: '901',
      invoice: '990',
      startedTimeTo: 30,
      repairWorker: 'B',
      repairStatus: '!F',
    },
    '12',
  ],
])('finds %s', async (_, filter, expected) => {
  const found = await find(filter);
  // Comparing one joined text checks the order as well as which repairs were found.
  expect(found.map(({ invoice }) => String(invoice).slice(-1)).join('')).toBe(expected);
});

it('finds the cars of one worker, and counts what their customers wrote', async () => {
  const found = await find({ repairWorker: String(other), repairStatus: 'A' });
  // The newer one comes first: 990003 is three days old and 990004 eight.
  expect(found.map(({ invoice }) => invoice)).toEqual([990_003, 990_004]);
  const [order] = await find({ repairStatus: 'O' });
  expect(order).toMatchObject({ lastName: 'Zúñiga', license: '9ZZ 901', unreadChatsCount: 1 });
});

it('shows a worker on the board the car whose present step was given to them, until it moves on', async () => {
  const [{ repairId }] = await find({ invoice: '990002', repairStatus: 'O' });
  // Asks for the unfinished cars of the technician. 990004 is theirs from the start and stays on
  // the board throughout; 990002 belongs to nobody and comes and goes with its present step.
  const board = async () => {
    const filter = { repairWorker: String(other), repairStatus: '!F', invoice: '99000' };
    const { body } = await grace.send<ProcessRepair[]>('POST', '/shop/100/process/repairs/workflow', filter);
    return body.map(({ invoice }) => invoice);
  };
  const { body: steps } = await grace.get<WorkflowStepState[]>(`/repair/${repairId}/workflow`);
  // PART_DELIVERY is the step that a repair with status O stands at, so the car appears as soon as
  // this step has a worker.
  await grace.send('PUT', '/workflow', { id: steps.find(({ step }) => step === 'PART_DELIVERY')!.id, workerId: other });
  expect(await board()).toEqual([990_002, 990_004]);
  // With status P the car moves on to the labor, which hasn't been given to the technician, and
  // leaves their board.
  await grace.send('PUT', '/repair', { id: repairId, status: 'P' });
  expect(await board()).toEqual([990_004]);

  const { body: configs } = await grace.get<WorkflowStepConfig[]>('/shop/100/workflow/config');
  const labor = configs.find(({ stepName }) => stepName === 'LABOR')!;
  // No worker was named for this step of the car itself, so the default of the settings decides.
  await grace.send('PUT', '/workflow/config', { ...labor, defaultWorker: other });
  expect(await board()).toEqual([990_002, 990_004]);
  // As the step before, which is theirs, too.
  await grace.send('PUT', '/workflow/config', { ...labor, defaultWorker: -1 });
  expect(await board()).toEqual([990_004]);
  // The step before the labor has so far been somebody else's, which is why the car was gone a
  // moment ago. Once that step is given to the technician, the -1 leads to them and the car is
  // back.
  await grace.send('PUT', '/workflow', {
    id: steps.find(({ step }) => step === 'WAIT_TECHNICIAN')!.id,
    workerId: other,
  });
  expect(await board()).toEqual([990_002, 990_004]);
});

it('lists the open cars of somebody who has left as nobody’s', async () => {
  const nora = { nameFirst: 'Nora', email: 'nora@northside.example', role: 'TECHNICIAN' };
  const { id: workerId } = (await grace.send<Worker>('POST', '/auth/worker/signup', nora)).body;
  const { vehicleId } = await grace.addCar();
  // Three repairs of one car, in the order of the array: one for Nora that stays open, one for
  // Grace, and one for Nora that is finished before she leaves.
  const [open, given, done] = await Promise.all(
    [workerId, grace.worker.id, workerId].map(
      async (workerId) => (await grace.send<Repair>('POST', '/repair', { vehicleId, workerId })).body.id,
    ),
  );
  const [first] = (await grace.get<WorkflowStepState[]>(`/repair/${given}/workflow`)).body;
  // The second repair remains Grace's, but its first step is now Nora's. That makes the list and
  // the board differ below.
  await grace.send('PUT', '/workflow', { id: first.id, workerId });
  await grace.send('PUT', '/repair', { id: done, status: 'F' });
  expect((await grace.send('DELETE', `/worker/${workerId}`)).status).toBe(200);
  // The letter C asks for nobody's cars, and B for one's own as well as nobody's. The answer is
  // cut down to the three repairs of this test, so other cars in the shop don't matter.
  const nobodys = async (path = '', repairWorker = 'C') => {
    const filter = { repairWorker, repairStatus: 'A' };
    const { body } = await grace.send<ProcessRepair[]>('POST', `/shop/100/process/repairs${path}`, filter);
    return body.map(({ repairId }) => repairId).filter((id) => [open, given, done].includes(id));
  };
  // The list goes by the worker of the repair and has the open one alone; the board goes by the
  // present step and has the given one, too. The finished repair is in neither. Where there are
  // two, both sides are sorted, as their order isn't tested.
  expect([await nobodys(), (await nobodys('/workflow')).toSorted()]).toEqual([[open], [open, given].toSorted()]);

  // Nor is a car anybody's whose present step the settings give to nobody.
  await grace.send('PUT', '/workflow', { id: first.id, workerId: grace.worker.id });
  // Status D brings the car to a step whose default worker is neither Grace nor nobody, so it is
  // missing from both boards at first.
  await grace.send('PUT', '/repair', { id: given, status: 'D', workerId: other });
  const mineToo = () => nobodys('/workflow', 'B');
  expect([await nobodys('/workflow'), await mineToo()]).toEqual([[open], [open]]);
  const [, check] = (await grace.get<WorkflowStepConfig[]>('/shop/100/workflow/config')).body;
  // A default worker of 0 means nobody: the car now shows under C and, as B includes nobody's
  // cars, under B as well.
  await grace.send('PUT', '/workflow/config', { ...check, defaultWorker: 0 });
  const both = [open, given].toSorted();
  expect([(await nobodys('/workflow')).toSorted(), (await mineToo()).toSorted()]).toEqual([both, both]);
  // Puts the setting back, since the tests below use the same server.
  await grace.send('PUT', '/workflow/config', check);
});

it('finds an invoice by whom it was for, with their plate, though the car has another owner', async () => {
  const [{ vehicleId }, { ownerId }] = [
    await grace.addCar({ nameLast: 'Qadir', phone: '13105550170' }),
    await grace.addCar({ nameLast: 'Qvist' }),
  ];
  const ids: number[] = [];
  // The first repair is finished while the car is still Qadir's; the second stays in work when the
  // car changes hands.
  for (const status of ['F', 'I']) {
    const { id } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
    await grace.send('PUT', '/repair', { id, status });
    ids.push(id);
  }
  // The plate is changed after the invoice was finished but before the sale. The invoice is
  // expected to show this one, the last that the car had with its former owner.
  await grace.send('PUT', '/vehicle', { id: vehicleId, licensePlate: 'SELLER' });
  await grace.send('PUT', '/vehicle', { id: vehicleId, ownerId, licensePlate: 'BUYER' });
  const found = async (filter: Partial<RepairListFilter>) => {
    const { body } = await grace.send<ProcessRepair[]>('POST', '/shop/100/process/repairs', filter);
    return body.map(({ repairId, license }) => [repairId, license]);
  };
  const invoice = [ids[0], 'SELLER'];
  expect(await found({ ownerNameLast: 'qad' })).toEqual([invoice]);
  expect(await found({ ownerPhone: '5550170', vehicleModelMake: 'Honda' })).toEqual([invoice]);
  // The conditions have to hold together: the phone fits the invoice, but the make doesn't fit the
  // car.
  expect(await found({ ownerPhone: '5550170', vehicleModelMake: 'Ford' })).toEqual([]);
  // The repair still in work follows the car to its new owner and shows the new plate.
  expect(await found({ ownerNameLast: 'qvist' })).toEqual([[ids[1], 'BUYER']]);
});

it('looks for the steps of a car without reading those of all others', async () => {
  // The server runs in the same process, so a spy on the prototype sees the statements that its
  // own store prepares.
  const prepare = vi.spyOn(Store.prototype, 'prepare');
  await grace.send('POST', '/shop/100/process/repairs/workflow', { repairWorker: 'A' });
  const [sql] = prepare.mock.calls.find(([sql]) => sql.includes('workflow_step AS step'))!;
  // The contexts of a spy are the objects it was called on. The first is the server's store, whose
  // database has the tables and indexes to explain the statement with.
  const [store] = prepare.mock.contexts as Store[];
  prepare.mockRestore();
  const plan = store.database.prepare(`EXPLAIN QUERY PLAN ${sql}`).all();
  // SQLite writes SEARCH with the name of an index where it looks rows up, and SCAN where it reads
  // through a whole table. The text has to match exactly, so renaming the index or the alias
  // breaks this test.
  expect(plan.map(({ detail }) => detail)).toContain('SEARCH step USING INDEX workflow_step.repairId (repairId=?)');
});

it('goes on after the last row seen, though cars were finished or deleted and another one came meanwhile', async () => {
  const page = async (rest: string) => {
    const path = `/shop/100/process/repairs?${rest}`;
    return (await grace.send<(ProcessRepair & PageEnd)[]>('POST', path, { repairStatus: '!F' })).body;
  };
  // The whole list before the changes, to compare the second page with.
  const before = await page('');
  const [first, , third] = await page('pageSize=3');
  const { vehicleId } = (await grace.get<Repair>(`/repair/${first.repairId}`)).body;
  // Two of the three rows seen go and a new one comes, which moves the rest up by one. Counting
  // off three rows would then skip the fourth of the old list. The third is the very row that the
  // next page starts after, so its place must still serve once it is deleted.
  for (const [method, path, body] of [
    ['PUT', '/repair', { id: first.repairId, status: 'F' }],
    // Work on it hasn't begun.
    ['PUT', '/repair', { id: third.repairId, status: 'I' }],
    ['DELETE', `/repair/${third.repairId}`],
    ['POST', '/repair', { vehicleId, description: 'Just came' }],
  ] as const) {
    // The method is compared along with the status so that a failure tells which request it was.
    expect([method, (await grace.send(method, path, body)).status]).toEqual([method, 200]);
  }
  // The place comes from the row as it was read before its deletion, and is encoded because it
  // travels in the query.
  const second = await page(`pageSize=3&page=1&after=${encodeURIComponent(third.place!)}`);
  // Rows four to six of the old list, none skipped and none shown twice.
  expect(second.map(({ repairId }) => repairId)).toEqual(before.slice(3, 6).map(({ repairId }) => repairId));
});
