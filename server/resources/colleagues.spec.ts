/*
 * Lets two workers signed in to the same server change the same records in turn, and checks which
 * change is kept, joined or refused. A request can carry, through seeing, the values that its
 * sender had on the screen; the server compares them with what is stored, and answers
 * CHANGED_MEANWHILE where somebody else has changed the very same field in between. A change sent
 * without them is stored without that comparison, which is how Grace prepares the conflicts that
 * Marcus then runs into.
 */
import { afterAll, expect, it } from 'vitest';
import type { ApiError } from '#model/api-error';
import type { Appointment, AppointmentWeek } from '#model/appointment';
import type { BodyDamage } from '#model/inspection';
import type { Repair, RepairItem } from '#model/repair';
import { brief } from '#model/seen';
import type { DayCode, ShopTimetable } from '#model/shop';
import { STOCK_VEHICLE_ID, TEMPLATE_VEHICLE_ID } from '#model/vehicle';
import type { Worker } from '#model/worker';
import type { WorkflowStepConfig, WorkflowStepState } from '#model/workflow';
import { startTestServer } from '../testing.ts';

// Grace has changed something, and Marcus acts on a screen that was drawn before.

const server = await startTestServer();
afterAll(() => server.stop());
const [grace, marcus] = [await server.signIn(), await server.signIn('Marcus')];
const { ownerId, vehicleId } = await grace.addCar({ nameLast: 'Quinn', phone: '9165550177' });
const repair = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
await grace.send('PUT', '/repair', { id: repair.id, status: 'C' });
const post = async <T>(path: string, body: object) => (await grace.send<T>('POST', path, body)).body;
const addLine = () => post<RepairItem>('/repairItem', { repairId: repair.id, type: 'L', workDescription: 'Brakes' });

/** As the client tells it: in a few characters a field. */
const seeing = (record: object) => {
  // The id becomes the key and the other fields its value: a record with id 7 and a phone gives an
  // object whose entry "7" holds the phone in the short form of brief. The result is handed to
  // send as its fourth argument.
  const { id, ...fields } = record as Record<string, unknown>;
  const seen = Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, brief(value)]));
  return { seen: JSON.stringify({ [String(id)]: seen }) };
};

/**
 * Each entry names the path, how to get a record, the field that Grace changes and the field that
 * Marcus changes. The two fields have to differ, or the first part of the test would be a conflict
 * rather than two changes that fit together.
 */
const records: Record<string, [path: string, read: () => Promise<object>, theirs: object, own: object]> = {
  customer: [
    '/owner',
    async () => (await grace.get<object>(`/owner/${ownerId}`)).body,
    { phone: '9165550188' },
    { addressCity: 'Napa' },
  ],
  damage: [
    '/vehicle/bodydamage',
    () => post<BodyDamage>('/vehicle/bodydamage', { vehicleId, side: 'TOP', pointType: 'CR' }),
    { description: 'From the hail in May' },
    { severity: 'RED' },
  ],
  worker: [
    '/worker',
    async () => (await grace.get<object>(`/worker/${marcus.worker.id}`)).body,
    { nameLast: 'Fox' },
    { language: 'ES' },
  ],
  step: [
    '/workflow',
    async () => (await grace.get<WorkflowStepState[]>(`/repair/${repair.id}/workflow`)).body[0],
    { durationExpected: 30 },
    { workerId: marcus.worker.id },
  ],
};

it.each(Object.keys(records))(
  'keeps what both have changed on a %s, and tells what one has written over',
  async (kind) => {
    const [path, read, theirs, own] = records[kind];
    const record = await read();
    const { id } = record as { id: number };
    await grace.send('PUT', path, { ...theirs, id });
    // Many screens send the whole record back.
    expect((await marcus.send('PUT', path, { ...record, ...own }, seeing(record))).status).toBe(200);
    const [name] = Object.keys(theirs);
    // The 45 is neither what Marcus saw nor what Grace wrote: for the customer 9165550177 was
    // seen, 9165550188 is stored, and 45 is refused. Sent again by one who has seen the stored
    // number, the same request goes through.
    const typed = { [name]: '45', id };
    const refused = await marcus.send('PUT', path, typed, seeing(record));
    // stored shows both earlier changes side by side: the whole record that Marcus sent back
    // contained the old value of Grace's field, and it didn't undo hers.
    expect(refused.body).toMatchObject({ code: 'CHANGED_MEANWHILE', theirs, stored: { ...theirs, ...own } });
    expect((await marcus.send('PUT', path, typed, seeing({ ...record, ...theirs }))).status).toBe(200);
  },
);

it('deletes no line that somebody else has just changed', async () => {
  const line = await addLine();
  await grace.send('PUT', '/repairItem', { id: line.id, workPrice: 250 });
  const remove = (seen: object) => marcus.send('DELETE', `/repairItem/${line.id}`, undefined, seeing(seen));
  expect((await remove(line)).body).toMatchObject({ code: 'CHANGED_MEANWHILE', theirs: { workPrice: 250 } });
  // The text 250.00 has to count as the number 250 that is stored, or a screen that shows prices
  // with two decimals could not delete the line.
  expect((await remove({ ...line, workPrice: '250.00' })).status).toBe(200);
});

it('tells nobody of a colleague where an order and its lines have followed their own work', async () => {
  const { id } = await post<Repair>('/repair', { vehicleId });
  const check = await post<RepairItem>('/repairItem', { repairId: id, type: 'LD', workDescription: 'Check' });
  const lead = (who: typeof grace, status: string, saw: string) =>
    who.send('PUT', '/repair', { id, status }, seeing({ id, status: saw }));
  await lead(grace, 'D', 'I');
  await grace.send('PUT', '/repairItem', { id: check.id, status: 'CM' });
  // The server has led it on: no screen knows of that yet.
  expect((await lead(marcus, 'P', 'D')).body).toMatchObject({ theirs: { status: 'C' } });
  // The same outdated D as from Marcus, but here it was Grace's own change to the check that led
  // the order on, so she isn't told of a colleague.
  expect((await lead(grace, 'P', 'D')).status).toBe(200);
  const line = await post<RepairItem>('/repairItem', { repairId: id, type: 'L', workDescription: 'Brakes' });
  for (const status of ['F', 'C']) await grace.send('PUT', '/repair', { id, status });
  expect((await grace.send('PUT', '/repairItem', { id: line.id, status: 'RJ' }, seeing(line))).status).toBe(200);

  // A discount is kept without its minus, and corrected on a slow line before anybody knows.
  const discount = await post<RepairItem>('/repairItem', { repairId: id, type: 'DISCOUNT_L', workPrice: 5 });
  const take = async (workPrice: number, saw: number) =>
    (await grace.send('PUT', '/repairItem', { id: discount.id, workPrice }, seeing({ ...discount, workPrice: saw })))
      .status;
  // After the first call 7 is stored while the screen still has -7. Seen as -7, the second change
  // has to pass, though the stored number differs by its sign.
  expect([await take(-7, 5), await take(-75, -7)]).toEqual([200, 200]);
});

it('refuses a choice that is gone, and leaves what stood there', async () => {
  const worker = { nameFirst: 'Al', email: 'al@mail.example' };
  const { id: workerId } = await post<{ id: number }>('/auth/worker/signup', worker);
  const line = await addLine();
  await grace.send('DELETE', `/worker/${workerId}`);
  const template = await post<{ id: number }>('/vehicle/inspection', { title: 'Short' });
  await grace.send('DELETE', `/vehicle/inspection/${template.id}`);
  const requests = [
    await marcus.send('PUT', '/repairItem', { id: line.id, workerId, notes: 'Today' }),
    await marcus.send('POST', '/repairItem', { repairId: repair.id, type: 'LD', inspectionId: template.id }),
  ];
  for (const { body } of requests) expect(body).toMatchObject({ code: 'CHOICE_GONE' });
  // The note came in the same request as the worker who is gone; the request is refused as a
  // whole, so the note isn't kept either.
  expect((await grace.get(`/repairItem/${line.id}`)).body).toMatchObject({
    workerId: line.workerId,
    notes: line.notes,
  });
});

it('leaves the hours that somebody else has changed, and tells whose day was to be written over', async () => {
  const path = '/shop/100/timetable';
  // Read once before anybody saves. Each save claims to have seen this first state, so the later
  // ones work from an outdated week.
  const { workHours: week } = (await marcus.get<ShopTimetable>(path)).body;
  const save = (who: typeof grace, dayCode: DayCode, times: object) => {
    const day = week.find((other) => other.dayCode === dayCode)!;
    return who.send<ShopTimetable>('PUT', path, { workHours: [{ dayCode, ...times }] }, seeing(day));
  };
  await save(grace, 'SA', { openTime: '10:00', closeTime: '16:00' });
  await save(grace, 'MO', { openTime: '07:30' });
  // Marcus changes only the closing time, and Grace's opening time of 07:30 stays. Saturday is the
  // other day that closes at 16:00.
  const { workHours } = (await save(marcus, 'MO', { closeTime: '16:00' })).body;
  expect(workHours.filter(({ closeTime }) => closeTime === '16:00').map(({ openTime }) => openTime)).toEqual([
    '07:30',
    '10:00',
  ]);
  // Now Marcus sets the very field that Grace has changed, still on the first week. The refusal
  // tells the whole day as it stands, 07:30 from her and 16:00 from him.
  const refused = (await save(marcus, 'MO', { openTime: '09:00' })).body;
  expect(refused).toMatchObject({ code: 'CHANGED_MEANWHILE', theirs: { MO: '07:30–16:00' }, stored: { workHours } });
});

it('adds the same work once for two who choose it at the same moment, and again once it is gone', async () => {
  const { id } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
  const [template] = (await grace.get<Repair[]>('/shop/100/repairTemplates')).body;
  const choose = () => grace.send('GET', `/repair/${id}/addRepairTemplate?templateId=${template.id}&last=0`);
  const due = [{ repairId: id, type: 'L', workDescription: 'Change oil', workHours: '0.5', maintenanceId: 1 }];
  const serve = () => marcus.send<RepairItem[]>('POST', '/repairItem/items?last=0', due);
  const linesOf = async () => (await grace.get<Required<Repair>>(`/repair/${id}`)).body.items;
  // Four requests at once: the template twice from Grace and the due work twice from Marcus, both
  // with last=0. The lines of the template and one due line are left, not twice as many.
  await Promise.all([choose(), choose(), serve(), serve()]);
  const lines = await linesOf();
  expect(lines).toHaveLength(template.items!.length + 1);

  await grace.send('PUT', '/repair', { id, maintenanceMileage: '30000' });
  await grace.send('DELETE', `/repairItem/${lines.find(({ maintenanceId }) => maintenanceId)!.id}`);
  expect((await grace.get(`/repair/${id}`)).body).toMatchObject({ maintenanceMileage: null });
  const [deleted] = (await grace.send<{ id: number }[]>('POST', '/recovery/filter', { tableName: 'repairItem' })).body;
  await grace.get(`/recovery/${deleted.id}/recover`);
  expect((await grace.get(`/repair/${id}`)).body).toMatchObject({ maintenanceMileage: '30000' });
});

it('tells a customer once of each time that the repair is finished, but finishes none with a total below zero', async () => {
  const { id } = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
  const gift = { repairId: id, type: 'DISCOUNT_L', workDescription: 'Gift', workPrice: 20 };
  const { id: giftId } = (await grace.send<RepairItem>('POST', '/repairItem', gift)).body;
  const refused = await grace.send<ApiError>('PUT', '/repair', { id, status: 'F' });
  expect([refused.status, refused.body.code]).toEqual([409, 'BELOW_ZERO']);
  await grace.send('DELETE', `/repairItem/${giftId}`);
  // A colleague has added work that nobody here has seen.
  const work = { repairId: id, type: 'L', workDescription: 'Align the wheels', workPrice: 90 };
  const { id: added } = (await marcus.send<RepairItem>('POST', '/repairItem', work)).body;
  // last is the newest line that the sender's screen knows. With giftId the line from Marcus is
  // newer and the repair isn't finished; with added it passes, because the one line after that is
  // Grace's own.
  const finish = (last: number) => grace.send<ApiError>('PUT', `/repair?last=${last}`, { id, status: 'F' });
  expect((await finish(giftId)).body.code).toBe('NOT_APPROVED');
  await grace.send('POST', '/repairItem', { ...work, workDescription: 'Typed in a dead spot just before' });
  expect((await finish(added)).status).toBe(200);
  await grace.send('PUT', '/repair', { id, status: 'C' });
  // One message exists from the finish above. Each round finishes twice, by Grace and by Marcus,
  // and adds only one, so the count goes to 2 and then to 3.
  for (const times of [2, 3]) {
    for (const who of [grace, marcus]) await who.send('PUT', '/repair', { id, status: 'F' });
    const { chats } = (await grace.get<Required<Repair>>(`/repair/${id}`)).body;
    expect(chats.map(({ message }) => message)).toEqual(
      Array(times).fill('Your vehicle is ready. The repair is finished.\n2015 Honda Civic'),
    );
    await grace.send('PUT', '/repair', { id, status: 'C' });
  }
});

it('tells what a worker and a bay leave to others, keeps their names, and books nobody with them', async () => {
  const { id: workerId } = await post<Worker>('/auth/worker/signup', { nameFirst: 'Bo', email: 'bo@mail.example' });
  const { id: bayId } = await post<{ id: number }>('/shopBay', { title: 'Lift 9' });
  const order = (await grace.send<Repair>('POST', '/repair', { vehicleId, workerId })).body;
  // Repairs of these two special vehicles name the worker as well, and must not be listed as open
  // work.
  for (const vehicleId of [TEMPLATE_VEHICLE_ID, STOCK_VEHICLE_ID]) await post('/repair', { vehicleId, workerId });
  const planned = (await grace.send<Repair>('POST', '/repair', { vehicleId })).body;
  // In this order the worker gets just one step of the workflow and isn't named when the repair is
  // made; it counts as open work all the same.
  const labor = (await grace.get<WorkflowStepState[]>(`/repair/${planned.id}/workflow`)).body[5];
  await grace.send('PUT', '/workflow', { id: labor.id, workerId });
  const timeStart = Date.now() + 86_400_000;
  const booking = { workerId, bayId, timeStart, timeEnd: timeStart + 3_600_000 };
  await grace.send('POST', '/appointment', booking);
  // The same hour once more, but canceled, so timeStart is expected just once in the bookings.
  const canceled = await post<Appointment>('/appointment', booking);
  await grace.send('PUT', '/appointment', { ...canceled, status: 'CA' });
  const { body: steps } = await grace.get<WorkflowStepConfig[]>('/shop/100/workflow/config');
  await grace.send('PUT', '/workflow/config', { id: steps[0].id, defaultWorker: workerId });

  const work = { orders: [order.invoice, planned.invoice], bookings: [timeStart], steps: ['WAIT_START'] };
  expect((await grace.get(`/worker/${workerId}/openWork`)).body).toEqual(work);
  expect((await grace.get(`/shopBay/${bayId}/openWork`)).body).toMatchObject({ bookings: [timeStart] });
  await grace.send('DELETE', `/worker/${workerId}`);
  await grace.send('DELETE', `/shopBay/${bayId}`);

  const { body: staff } = await grace.get<Worker[]>('/shop/100/workers?former=true');
  expect(staff.find(({ id }) => id === workerId)).toMatchObject({ nameFirst: 'Bo', isGone: true });
  // getUTCDay counts from 0 for Sunday, so on a Wednesday three days are taken off. The query then
  // names all seven days of the UTC week that holds the booking.
  const sunday = timeStart - new Date(timeStart).getUTCDay() * 86_400_000;
  const week = ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat'].map(
    (day, place) => `${day}=${new Date(sunday + place * 86_400_000).toISOString().slice(0, 10)}`,
  );
  const { shopBayWeek } = (await grace.get<AppointmentWeek>(`/appointment/week/bays?${week.join('&')}`)).body;
  const booked = shopBayWeek!.flatMap(({ data }) => data).filter(({ appointments }) => appointments.length);
  expect(booked.map(({ shopBay }) => shopBay!.title)).toContain('Lift 9');
  expect((await grace.get<WorkflowStepState[]>(`/repair/${order.id}/workflow`)).body[0].workerId).toBeNull();
  // Each of the two leaves one choice that is gone: first the bay with Grace as worker, then the
  // worker without a bay.
  for (const gone of [{ workerId: grace.worker.id }, { bayId: null }]) {
    expect((await grace.send('POST', '/appointment', { ...booking, ...gone })).body).toMatchObject({
      code: 'CHOICE_GONE',
    });
  }
});
