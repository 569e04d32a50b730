import { afterAll, expect, it } from 'vitest';
import type { PartOrder } from '#model/part-order';
import type { Repair, RepairItem } from '#model/repair';
import { dayCodes, type ProcessRepair } from '#model/shop';
import type { WorkflowStepConfig, WorkflowStepState } from '#model/workflow';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());
const grace = await server.signIn();

const MINUTE = 60_000;
const get = async <T>(path: string) => (await grace.get<T>(path)).body;
const stepsOf = ({ id }: Repair) => get<WorkflowStepState[]>(`/repair/${id}/workflow`);
const { vehicleId } = await grace.addCar();

const open = (hoursOf: (day: number) => (string | null)[]) =>
  grace.send('PUT', '/shop/100/timetable', {
    workHours: dayCodes.map((dayCode, day) => {
      const [openTime, closeTime] = hoursOf(day);
      return { dayCode, openTime, closeTime };
    }),
  });
// So that the time of the test doesn't matter.
const atAnyHour = () => open(() => ['00:00', '24:00']);
await atAnyHour();

it('plans what lies ahead of a car, and takes no plan for a fact', async () => {
  const configs = await get<WorkflowStepConfig[]>('/shop/100/workflow/config');
  const set = (stepName: string, changes: Partial<WorkflowStepConfig>) =>
    grace.send('PUT', '/workflow/config', { ...configs.find((config) => config.stepName === stepName), ...changes });
  const technician = (await get<{ id: number; role: string }[]>('/shop/100/workers')).find(
    ({ role }) => role === 'TECHNICIAN',
  )!.id;
  await set('CHECK', { defaultWorker: technician });
  await set('WAIT_APPROVAL', { defaultWorker: '-1' });
  await set('PART_DELIVERY', { active: 'N', defaultWorker: 0 });

  const { body: repair } = await grace.send<Repair>('POST', '/repair', { vehicleId });
  await grace.send('PUT', '/repair', { id: repair.id, status: 'D' });
  const steps = await stepsOf(repair);
  expect(steps.map(({ status }) => status).join(' ')).toBe(`DONE_IN_TIME PROCESS${' NOT_YET'.repeat(5)}`);
  const [first, check, approval, delivery, waiting, labor, finished] = steps;
  expect([first, check, approval, delivery].map(({ workerId }) => workerId)).toEqual([
    repair.workerId,
    technician,
    technician,
    null,
  ]);
  expect(check.timeExpected! - check.timeStart!).toBe(45 * MINUTE);
  expect([delivery.timeStart, delivery.timeExpected]).toEqual([null, null]);
  const planned = [approval, waiting, labor, finished].map(({ timeStart }) => timeStart);
  expect(planned).toEqual([check, approval, waiting, labor].map(({ timeExpected }) => timeExpected));

  // Screens send the whole step back.
  await grace.send('PUT', '/workflow', { ...labor, workerId: technician });
  expect((await stepsOf(repair))[5]).toMatchObject({ status: 'NOT_YET', workerId: technician, durationSpend: null });
});

it('corrects a step by its times or by its minutes, and refuses an end before the start', async () => {
  const { body: repair } = await grace.send<Repair>('POST', '/repair', { vehicleId });
  await grace.send('PUT', '/repair', { id: repair.id, status: 'C' });
  const [step] = await stepsOf(repair);
  const save = (changes: object) => grace.send('PUT', '/workflow', { ...step, ...changes });
  // From a Friday evening to the Monday after.
  const [timeStart, timeDone] = ['2027-01-08T16:30', '2027-01-11T08:00'].map((time) => new Date(time).getTime());
  await save({ timeStart, timeDone });
  const corrected = (await stepsOf(repair))[0];
  expect(corrected).toMatchObject({ timeStart, timeDone, durationSpend: 63.5 * 60, status: 'DONE_OVERDUE' });
  await grace.send('PUT', '/workflow', { ...corrected, durationSpend: 90 });
  expect((await stepsOf(repair))[0]).toMatchObject({ timeDone: timeStart + 90 * MINUTE, status: 'DONE_IN_TIME' });
  expect((await save({ timeStart, timeDone: timeStart - 1 })).status).toBe(400);
});

it('counts the hours of a step in which the shop was open, and by the clock what was done while it was closed', async () => {
  await open((day) => (day ? ['08:00', '17:00'] : [null, null]));
  const { body: repair } = await grace.send<Repair>('POST', '/repair', { vehicleId });
  await grace.send('PUT', '/repair', { id: repair.id, status: 'C' });
  const at = (day: number, hour: number) => Date.parse('2027-01-08T00:00-08:00') + (day * 24 + hour) * 60 * MINUTE;
  const [friday, saturday, sunday, monday, tuesday] = [0, 1, 2, 3, 4];
  for (const [timeStart, timeDone, hours, status, typed, end] of [
    [at(friday, 16), at(monday, 9), 11, 'DONE_OVERDUE', 2, at(saturday, 9)],
    [at(sunday, 10), at(sunday, 12), 2, 'DONE_IN_TIME', 3, at(sunday, 13)],
    [at(sunday, 10), at(sunday, 13), 3, 'DONE_OVERDUE', 24, at(tuesday + 1, 14)],
  ] as const) {
    const [step] = await stepsOf(repair);
    await grace.send('PUT', '/workflow', { id: step.id, timeStart, timeDone });
    const corrected = (await stepsOf(repair))[0];
    expect(corrected).toMatchObject({ durationSpend: hours * 60, status });
    await grace.send('PUT', '/workflow', { ...corrected, durationSpend: typed * 60 });
    expect((await stepsOf(repair))[0]).toMatchObject({ durationSpend: typed * 60, timeDone: end });
  }
  await atAnyHour();
});

it('sends a car on to the technician once the last of its parts is there', async () => {
  const search = { repairStatus: 'O' };
  const waiting = (await grace.send<ProcessRepair[]>('POST', '/shop/100/process/repairs/workflow', search)).body;
  const isShipped = ({ orderId, status }: RepairItem) => !!orderId && status === 'PR';
  const { repairId, repairItems } = waiting.find((repair) => repair.repairItems!.filter(isShipped).length > 1)!;
  const repair = () => get<Repair>(`/repair/${repairId}`);
  for (const { orderId } of repairItems!.filter(isShipped)) {
    expect((await repair()).status).toBe('O');
    const order = await get<PartOrder>(`/parts/order/${orderId}`);
    await grace.send('PUT', `/parts/order/${orderId}`, { ...order, status: 'received', timeDone: Date.now() });
  }
  const { status, items } = await repair();
  expect([status, items!.find(({ type, status }) => type === 'P' && status !== 'CM')]).toEqual(['T', undefined]);
});

it.each<[string, (id: number) => Promise<unknown>]>([
  ['comes from the shelf', (id) => grace.send('PUT', '/repairItem', { id, status: 'CM' })],
  ['is refused', (id) => grace.send('PUT', '/repairItem', { id, status: 'RJ' })],
  ['is deleted', (id) => grace.send('DELETE', `/repairItem/${id}`)],
])('sends it on as well when the last part %s', async (_, settle) => {
  const { body: repair } = await grace.send<Repair>('POST', '/repair', { vehicleId });
  const line = { repairId: repair.id, type: 'P', status: 'AP' };
  const parts = [
    await grace.send<RepairItem>('POST', '/repairItem', line),
    await grace.send('POST', '/repairItem', line),
  ];
  await grace.send('PUT', '/repair', { id: repair.id, status: 'O' });
  const statuses: string[] = [];
  for (const { body } of parts) {
    await settle((body as RepairItem).id);
    statuses.push((await get<Repair>(`/repair/${repair.id}`)).status);
  }
  expect(statuses).toEqual(['O', 'T']);
});

it('forgets a wrong step that is taken back at once, unless something was done meanwhile', async () => {
  const { body: repair } = await grace.send<Repair>('POST', '/repair', { vehicleId });
  const { id: repairId } = repair;
  const { body: line } = await grace.send<RepairItem>('POST', '/repairItem', { repairId, type: 'L', status: 'AP' });
  const go = (status: string) => grace.send('PUT', '/repair', { id: repairId, status });
  const times = async () => (await stepsOf(repair)).map(({ timeStart, timeDone }) => [timeStart, timeDone]);
  await go('T');
  const before = (await times()).slice(0, 5);
  for (const wrong of ['P', 'I']) {
    await go(wrong);
    await go('T');
    expect((await times()).slice(0, 5), wrong).toEqual(before);
  }
  await go('P');
  await grace.send('PUT', '/repairItem', { id: line.id, status: 'PR' });
  await go('T');
  expect((await times())[4]).not.toEqual(before[4]);
});
