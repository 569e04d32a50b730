import { afterAll, expect, it } from 'vitest';
import type { LoyaltyPoints } from '#model/loyalty';
import type { FoundOwner, Owner, OwnerConnection, Removable } from '#model/owner';
import type { Repair, RepairItem } from '#model/repair';
import type { ProcessRepair } from '#model/shop';
import { FIRST_ID } from '../frame/store.ts';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const grace = await server.signIn();

/** The customers, the list of all repairs, and one of them in full. */
async function everything(repairId: number): Promise<unknown> {
  const owners = await grace.send('POST', '/owner/ownerVehicles', {});
  const repairs = await grace.send('POST', '/shop/100/process/repairs', { repairStatus: 'A' });
  return { owners, repairs, repair: await grace.get(`/repair/${repairId}`) };
}

it('refuses what the rights, the shop or the records forbid, and leaves everything as it was', async () => {
  const [noor, dan, eve] = [await server.signInHelper(), await server.signIn('Dan'), await server.signInElsewhere()];
  const [{ repairId: id }] = (
    await grace.send<ProcessRepair[]>('POST', '/shop/100/process/repairs', { repairStatus: 'P' })
  ).body;
  const repair = (await grace.get<Repair>(`/repair/${id}`)).body;
  const { vehicle, owner, vehicleId, items } = repair as Required<Repair>;
  const ownerId = owner!.id;
  const before = await everything(id);

  const cases: [
    who: ReturnType<typeof server.as>,
    method: string,
    path: string,
    body: object | undefined,
    status: number,
    code?: string,
  ][] = [
    [noor, 'POST', '/owner?', { nameLast: 'New' }, 403],
    [noor, 'PUT', '/owner', { id: ownerId, nameLast: 'New' }, 403],
    [noor, 'PUT', '/vehicle', { id: vehicleId, odometer: 1 }, 403],
    [noor, 'PUT', '/connection', { ownerId, shopRateId: null }, 403],
    [noor, 'POST', '/repair', { vehicleId }, 403],
    [noor, 'PUT', '/repair', { id, notes: 'New' }, 403],
    [noor, 'POST', '/repairItem/', { repairId: id, workDescription: 'New' }, 403],
    [noor, 'POST', '/partialPayment', { repairId: id, amount: 5 }, 403],
    [noor, 'GET', `/repair/${id}`, undefined, 403],
    [noor, 'GET', `/repair/${id}/workflow`, undefined, 403],
    [noor, 'GET', `/repair/maintenanceRepairs/${vehicleId}`, undefined, 403],
    [noor, 'GET', '/shop/config/findByAppArea?appArea=CREADER.1', undefined, 403],
    [noor, 'POST', '/shop/config/findByAppsAreaAndParams', { 'CREADER.1': ['SQUARE'] }, 403],
    [noor, 'GET', '/shop/100/process/repairs', undefined, 403],
    [noor, 'GET', `/owner/invoice?repairId=${id}`, undefined, 403],
    [noor, 'GET', `/auth/owner/${id}/login`, undefined, 403],
    [noor, 'POST', '/chat', { repairId: id, message: 'Draft' }, 403],
    [noor, 'POST', `/chat/repair/${id}/markread?ids=100`, undefined, 403],
    [dan, 'DELETE', `/owner/${ownerId}`, undefined, 403],
    [dan, 'DELETE', `/repairItem/${items[0].id}`, undefined, 403],

    [eve, 'GET', `/owner/${ownerId}`, undefined, 404],
    [eve, 'PUT', '/owner', { id: ownerId, nameLast: 'New' }, 404],
    [eve, 'GET', `/owner?phone=19165550110`, undefined, 404, 'NOT_CONNECTED'],
    [eve, 'PUT', '/vehicle', { id: vehicleId, odometer: 1 }, 404],
    [eve, 'DELETE', `/vehicle/${vehicleId}/`, undefined, 404],
    [eve, 'POST', '/repair', { vehicleId }, 404],
    [eve, 'GET', `/repair/${id}//workflow/`, undefined, 404],
    [eve, 'PUT', '/repair', { id, notes: 'New' }, 404],
    [eve, 'PUT', '/repairItem', { id: items[0].id, workPrice: 1 }, 404],
    [eve, 'PUT', '/repairItem/rearrangeLineNo', [{ id: items[0].id, lineNo: 9 }], 404],
    [eve, 'POST', '/chat', { repairId: id, message: 'Hi', timeSend: 1 }, 404],
    [eve, 'GET', '/shop/100/pricecalcs', undefined, 404],

    [grace, 'POST', '/vehicle', { ownerId, vin: vehicle!.vin.toLowerCase() }, 409, 'VIN_DUPLICATE'],
    [grace, 'POST', '/owner?', { phone: '+1 (916) 555-0110' }, 409, 'PHONE_DUPLICATE'],
    [grace, 'PUT', '/owner', { id: 1, nameLast: 'New' }, 404],
    [grace, 'GET', `/owner/${ownerId}/removable`, undefined, 409, 'OPEN_REPAIR'],
    [grace, 'DELETE', `/owner/${ownerId}`, undefined, 409, 'OPEN_REPAIR'],
    [grace, 'DELETE', `/vehicle/${vehicleId}/`, undefined, 409, 'OPEN_REPAIR'],
    [grace, 'DELETE', `/repair/${id}`, undefined, 409, 'WORK_BEGUN'],
    [grace, 'PUT', '/repair', { id, notes: 'New', amountPaid: 'ten' }, 400],
    [grace, 'POST', '/repairItem/items', [{ repairId: id }, { repairId: 1 }], 404],
  ];
  for (const [place, [who, method, path, body, status, code]] of cases.entries()) {
    const answer = await who.send<{ code: string }>(method, path, body);
    expect([place, answer.status, code && answer.body.code]).toEqual([place, status, code]);
  }
  expect(await everything(id)).toEqual(before);

  const visits = (await noor.get<Repair[]>(`/vehicle/${vehicleId}/repairs`)).body;
  expect(visits.find((visit) => visit.id === id)?.description).toBe(repair.description);
  expect(JSON.stringify(visits)).not.toMatch(/notes|total|amount/i);
});

it('finds a caller by each phone on record, and makes a second one only of who is said to be new', async () => {
  const add = (fields: object, query = '') =>
    grace.send<Owner & { code: string; known?: Owner[] }>('POST', `/owner${query}`, fields);
  const firm = { nameFirst: 'Marta', nameLast: 'Ruiz', companyName: 'Tenvan', phone: '19165557001' };
  const driver = { nameFirst: 'Pedro', nameLast: 'Paz', phone: '19165557002' };
  const tenvan = (await add({ ...firm, otherPhone: '(916) 555-7002 driver' })).body.id;
  const wife = (await add({ nameLast: 'Lee', phone: '19165557003', otherPhone: '916/555-7002 555 7004' })).body.id;

  const find = async (query: string) => {
    const { status, body } = await grace.get<FoundOwner>(`/owner?phone=${query}`);
    return status === 200 ? [body.id, ...(body.others?.map(({ id }) => id) ?? ['sure'])] : [status];
  };
  expect(
    await Promise.all(['19165557001', '5557004', '9165557002', '557002'].map((phone) => find(`${phone}&several=true`))),
  ).toEqual([[tenvan, 'sure'], [wife], [tenvan, wife], [404]]);
  // Who can't choose gets nobody in their place.
  expect([await find('9165557002'), await find('5557004')]).toEqual([[404], [wife, 'sure']]);

  const refused = await add(driver);
  expect([refused.body.code, refused.body.known!.map(({ id }) => id)]).toEqual(['PHONE_KNOWN', [tenvan, wife]]);
  const { id } = (await add(driver, '?isNew=true')).body;
  expect(await find('19165557002&several=true')).toEqual([id, tenvan, wife]);

  const old = (await add({ nameLast: 'Old', phone: '9165557009' })).body;
  expect(old.phone).toBe('9165557009');
  expect((await add({ phone: '19165557009' })).body.known).toMatchObject([{ id: old.id }]);

  const again = { ...driver, nameLast: 'PÁZ ', phone: '19165557005' };
  expect((await add(again, '?byName=true')).body).toMatchObject({ code: 'NAME_KNOWN', known: [{ id }] });
  expect((await add(again)).status).toBe(200);
});

it('names the open order of a car before it makes a second one', async () => {
  const { body: car } = await grace.send<{ id: number }>('POST', '/vehicle', { modelMake: 'Ford' });
  const make = async (query = '') =>
    (await grace.send<Repair & { known?: Repair[] }>('POST', `/repair${query}`, { vehicleId: car.id })).body;
  const first = await make('?isOnly=true');
  expect(await make('?isOnly=true')).toMatchObject({ code: 'HAS_OPEN_ORDER', known: [{ id: first.id }] });
  const second = await make();
  for (const { id } of [first, second]) await grace.send('PUT', '/repair', { id, status: 'F' });
  expect((await make('?isOnly=true')).status).toBe('I');
});

it('takes no record of another shop into its own', async () => {
  const eve = await server.signInElsewhere();
  const vehicleId = (await eve.send<{ id: number }>('POST', '/vehicle', { modelMake: 'Ford' })).body.id;
  const others = grace.worker.id;
  expect((await eve.send('POST', '/repair', { vehicleId, workerId: others })).status).toBe(409);
  const repairId = (await eve.send<Repair>('POST', '/repair', { vehicleId })).body.id;
  const line = { repairId, concernId: FIRST_ID, workerId: others, inspectionId: FIRST_ID };
  const { id } = (await eve.send<RepairItem>('POST', '/repairItem', { ...line, inspectionId: null })).body;
  expect((await eve.send('PUT', '/repairItem', { id, ...line })).status).toBe(409);
  const { items } = (await eve.get<Required<Repair>>(`/repair/${repairId}`)).body;
  expect(items).toMatchObject([{ repairId, concernId: null, workerId: null, inspectionId: null }]);
});

it.each(['technician', 'helper'])('opens the main menu and the customer screen to a %s', async (role) => {
  const worker = await (role === 'helper' ? server.signInHelper() : server.signIn('Dan'));
  const { id } = worker.worker;
  const phone = `1916555${id}9`;
  const { ownerId, vehicleId } = await grace.addCar({ phone });
  const settings = ['CST.APP', 'CUSTOMIZATION', 'MANAGE_REPAIR'];
  const paths = [
    ...settings.map((area) => `/shop/config/findByAppArea?appArea=${area}`),
    ...['/shop/100', `/worker/${id}`, `/worker_permission/${id}`, '/shop/100/pricecalcs', '/shop/100/laborRates'],
    ...[`/owner/${ownerId}`, `/owner/${ownerId}/connection`, `/owner/${ownerId}/vehicles`, `/owner?phone=${phone}`],
    ...['/owner/1', '/owner/1/connection', '/owner/1/vehicles'],
    ...[
      `/vehicle/${vehicleId}`,
      `/vehicle/${vehicleId}/repairs`,
      '/vehicle/1HGCM82633A004352/findByVin',
      '/refVehicle/makes',
    ],
  ];
  const refused = await Promise.all(paths.map(async (path) => ((await worker.get(path)).status === 200 ? [] : path)));
  expect(refused.flat()).toEqual([]);
});

it('keeps what a change leaves out, and never loses a phone to an empty field', async () => {
  const { ownerId: id } = await grace.addCar({ nameLast: 'Quinn', phone: '19165550191' });
  const { body: owner } = await grace.get<Owner>(`/owner/${id}`);
  const { body: changed } = await grace.send<Owner>('PUT', '/owner', { id, phone: '', addressZip: '95816' });
  expect(changed).toEqual({ ...owner, addressZip: '95816' });
});

it('tells which invoices would leave the reports, and gives them to the same person with the car', async () => {
  const [{ ownerId: known }, { ownerId: double, vehicleId }] = [await grace.addCar(), await grace.addCar()];
  const finish = async (workPrice: number) => {
    const { id: repairId } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
    const line = { repairId, type: 'L', workPrice, workHours: 1, workTax: 0, status: 'AP' };
    await grace.send('POST', '/repairItem', line);
    await grace.send('PUT', '/repair', { id: repairId, status: 'F' });
    return repairId;
  };
  const along = async (id: number) => {
    const { owner, vehicle } = (await grace.get<Removable>(`/owner/${id}/removable?vehicleId=${vehicleId}`)).body;
    return [owner, vehicle].map((part) => `${part!.count} ${part!.amount}`);
  };
  const sold = await finish(1200);
  expect(await along(double)).toEqual(['1 $1,200.00', '1 $1,200.00']);

  const { id: quoteId } = (await grace.send<Repair>('POST', '/repair/quota', { vehicleId, amountPaid: 50 })).body;
  expect((await grace.get<Removable>(`/owner/${double}/removable`)).body.owner.paid).toBe('$50.00');
  await grace.send('DELETE', `/repair/${quoteId}`);

  // Bought back since: the first one is the seller's, who has nothing else.
  await grace.send('PUT', '/vehicle', { id: vehicleId, ownerId: known });
  expect(await along(double)).toEqual(['1 $1,200.00', '0 ']);
  await grace.send('PUT', '/vehicle', { id: vehicleId, ownerId: double });
  await finish(34.5);
  await grace.send('POST', '/loyalty/points', { customerId: double, points: 120, recordTime: 1 });
  await grace.send('PUT', '/vehicle?isSamePerson=true', { id: vehicleId, ownerId: known });
  expect([await along(double), await along(known)]).toEqual([
    ['0 ', '2 $1,234.50'],
    ['2 $1,234.50', '2 $1,234.50'],
  ]);
  const { owner } = (await grace.get<Repair>(`/repair/${sold}`)).body;
  expect(owner?.id).toBe(known);
  const points = await grace.get<LoyaltyPoints[]>(`/loyalty/points/byCustomer?customerId=${known}`);
  expect(points.body).toMatchObject([{ points: 120 }]);
});

it('goes back to its group of rates and prices once that is restored, unless it has got another one since', async () => {
  const [one, other] = [(await grace.addCar()).ownerId, (await grace.addCar()).ownerId];
  const create = async (path: string, body: object) => (await grace.send<{ id: number }>('POST', path, body)).body.id;
  const shopRateId = await create('/shop/rate', { customerGroup: 'Taxis', rateStandard: 90 });
  const pricecalcId = await create('/pricecalc', { relatedTo: 'C', nameShort: 'Taxis' });
  await create('/pricecalc/matrix', { pricecalcId, priceFrom: 0, mackupPercentage: 10 });
  const read = async (id: number) => (await grace.get<OwnerConnection>(`/owner/${id}/connection`)).body;
  const usual = await read(one);
  const group = { shopRateId, pricecalcId };
  for (const ownerId of [one, other]) await grace.send('PUT', '/connection', { ownerId, ...group });

  await grace.send('DELETE', `/shop/rate/${shopRateId}`);
  await grace.send('DELETE', `/pricecalc/${pricecalcId}`);
  expect(await read(one)).toEqual(usual);
  await grace.send('PUT', '/connection', { ownerId: other, shopRateId: await create('/shop/rate', {}) });
  for (const tableName of ['shopRate', 'priceCalc']) {
    const [deleted] = (await grace.send<{ id: number }[]>('POST', '/recovery/filter', { tableName })).body;
    await grace.get(`/recovery/${deleted.id}/recover`);
  }
  expect(await read(one)).toMatchObject(group);
  expect((await read(other)).shopRateId).not.toBe(shopRateId);
  expect((await grace.get(`/pricecalc/${pricecalcId}/matrices`)).body).toHaveLength(1);
});

it('invites whom somebody enters to the customer app, once the address is known', async () => {
  const invite = (paramValue: boolean) =>
    grace.send('PUT', '/shop/config', { appArea: 'SH.APP-CUSTOMER', paramName: 'sendInvitation', paramValue });
  const add = async (email: string) => (await grace.send<Owner>('POST', '/owner', { nameFirst: 'Ivy', email })).body;
  const [unasked, late] = ['unasked@ivy.example', 'late@ivy.example'];
  const before = await add('');
  await invite(true);
  await add('known@ivy.example');
  const { id } = await add('');
  for (const email of [late, 'corrected@ivy.example']) await grace.send('PUT', '/owner', { id, email });
  await grace.send('PUT', '/owner', { id: before.id, email: unasked });
  await invite(false);
  await add(unasked);
  const letters = await (await fetch(`${server.address}/outbox`)).text();
  expect(letters.match(/\w+@ivy\.example/g)?.sort()).toEqual(['known@ivy.example', late]);
});
