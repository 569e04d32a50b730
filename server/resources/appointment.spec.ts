import { afterAll, expect, it } from 'vitest';
import type { Appointment, AppointmentWeek } from '#model/appointment';
import type { ShopBay } from '#model/shop-bay';
import type { Worker } from '#model/worker';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const grace = await server.signIn();

const dates = [14, 15, 16, 17, 18, 19, 20].map((day) => `2032-03-${day}`);
const names = ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat'];
const query = names.map((name, place) => `${name}=${dates[place]}`).join('&');
const at = (text: string) => Date.parse(`2032-03-${text}Z`);

/** The days on which each column of the week shows the appointment. */
async function shownOn({ id }: Appointment, kind: 'workers' | 'bays' = 'workers') {
  const { workerWeek, shopBayWeek } = (await grace.get<AppointmentWeek>(`/appointment/week/${kind}?${query}`)).body;
  return (workerWeek ?? shopBayWeek)!.flatMap(({ date, data }) =>
    data
      .filter(({ appointments }) => appointments.some((other) => other.id === id))
      .map(({ worker, shopBay }) => [date, (worker ?? shopBay)!.id]),
  );
}

it('files an appointment under its technician, its bay and each of its days', async () => {
  const [bay] = (await grace.get<ShopBay[]>(`/shop/${grace.worker.shopId}/bays/sorted`)).body;
  const workerId = grace.worker.id;
  const { ownerId } = await grace.addCar();
  const sent = { workerId, bayId: bay.id, ownerId, timeStart: at('15T22:00'), timeEnd: at('16T00:00'), status: 'CO' };
  const { body: stored } = await grace.send<Appointment>('POST', '/appointment', sent);
  expect(stored).toMatchObject({ ...sent, status: 'AG' });
  expect(await shownOn(stored)).toEqual([['2032-03-15', workerId]]);
  expect(await shownOn(stored, 'bays')).toEqual([['2032-03-15', bay.id]]);

  // The customer and the bay are taken off.
  const { ownerId: _owner, bayId: _bay, ...rest } = { ...stored, timeEnd: at('17T09:00') };
  await grace.send('PUT', '/appointment', rest);
  expect(await shownOn(stored)).toEqual(['15', '16', '17'].map((day) => [`2032-03-${day}`, workerId]));
  expect(await shownOn(stored, 'bays')).toEqual([]);

  const elsewhere = await server.signInElsewhere();
  expect((await elsewhere.send('DELETE', `/appointment/${stored.id}`)).status).toBe(404);
  await grace.send('DELETE', `/appointment/${stored.id}`);
  expect(await shownOn(stored)).toEqual([]);
});

it('has the present name of its customer, and goes with them, but not with their second record', async () => {
  const { ownerId, vehicleId } = await grace.addCar();
  const booking = { workerId: grace.worker.id, ownerId, timeStart: at('15T10:00'), timeEnd: at('15T11:00') };
  const { body: stored } = await grace.send<Appointment>('POST', '/appointment', booking);
  await grace.send('PUT', '/owner', { id: ownerId, nameLast: 'Married' });
  const { workerWeek } = (await grace.get<AppointmentWeek>(`/appointment/week/workers?${query}`)).body;
  const [shown] = workerWeek!.flatMap(({ data }) => data.flatMap(({ appointments }) => appointments));
  expect(shown).toMatchObject({ id: stored.id, ownerNameLast: 'Married' });
  const seen = { seen: JSON.stringify({ [shown.id]: { ownerNameLast: 'Married', status: 'AG' } }) };
  expect((await grace.send('PUT', '/appointment', { ...shown, status: 'CO' }, seen)).status).toBe(200);
  const { ownerId: known } = await grace.addCar();
  await grace.send('PUT', '/vehicle?isSamePerson=true', { id: vehicleId, ownerId: known });
  await grace.send('DELETE', `/owner/${ownerId}`);
  expect(await shownOn(stored)).toHaveLength(1);
  await grace.send('DELETE', `/owner/${known}`);
  expect(await shownOn(stored)).toEqual([]);
});

it('takes place on its new day, although a colleague has called off the former one meanwhile', async () => {
  const booking = { workerId: grace.worker.id, timeStart: at('15T10:00'), timeEnd: at('15T11:00') };
  const { body: stored } = await grace.send<Appointment>('POST', '/appointment', booking);
  const seen = { seen: JSON.stringify({ [stored.id]: { status: 'AG' } }) };
  await grace.send('PUT', '/appointment', { ...stored, status: 'NE' });
  const change = async (fields: Partial<Appointment>) =>
    (await grace.send<Appointment>('PUT', '/appointment', { ...stored, ...fields }, seen)).body.status;
  expect(await change({ workDesc: 'Brakes' })).toBe('NE');
  expect(await change({ timeStart: at('17T10:00'), timeEnd: at('17T11:00') })).toBe('AG');
});

it('stays with a technician who has left, and takes other changes', async () => {
  const staff = (await grace.get<Worker[]>(`/shop/${grace.worker.shopId}/workers`)).body;
  const workerId = staff.find(({ id }) => id !== grace.worker.id)!.id;
  const booking = { workerId, calendarId: workerId, timeStart: at('15T10:00'), timeEnd: at('15T11:00') };
  const { body: stored } = await grace.send<Appointment>('POST', '/appointment', booking);
  await grace.send('DELETE', `/worker/${workerId}`);
  const { body: changed } = await grace.send<Appointment>('PUT', '/appointment', { ...stored, status: 'CA' });
  expect(changed).toEqual({ ...stored, status: 'CA' });
  expect((await grace.send('POST', '/appointment', booking)).status).toBe(409);
});

it.each([
  ['no technician', { workerId: null }],
  ['an end before the start', { timeEnd: at('15T09:00') }],
])('refuses %s', async (_case, fields) => {
  const booking = { workerId: grace.worker.id, timeStart: at('15T10:00'), timeEnd: at('15T11:00'), ...fields };
  expect((await grace.send('POST', '/appointment', booking)).status).toBe(400);
});
