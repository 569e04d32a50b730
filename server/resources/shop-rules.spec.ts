/*
 * These tests run against one live server and check how settings saved under `/shop/config` change
 * the lines of a repair. Each test signs in, adds a car and builds up earlier repairs through
 * requests, then saves settings part-way, so that what was done before shows the behaviour without
 * them. The last steps read the repair back and compare texts, statuses or hours. The order of
 * requests is therefore part of what is tested: moving a setting earlier changes the expected
 * lines.
 */
import { afterAll, expect, it } from 'vitest';
import type { Concern } from '#model/concern';
import type { Repair, RepairItem } from '#model/repair';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());

it('lets the rules of the settings decide what a new repair begins with', async () => {
  const grace = await server.signIn();
  // Hands back the body alone, so a refused request shows up only through a later expectation.
  const post = async <T>(path: string, body: unknown) => (await grace.send<T>('POST', path, body)).body;
  const set = (appArea: string, paramName: string, paramValue: string) =>
    post('/shop/config', { appArea, paramName, paramValue });
  const { vehicleId } = await grace.addCar();
  // Reads the repair anew by its id, so that the comparison is with what the server kept and not
  // with the answer to the creation.
  const linesOf = async ({ id }: Repair) => (await grace.get<Repair>(`/repair/${id}`)).body.items!;
  const raise = (repair: Repair, issueDescription: string) =>
    post<Concern>('/schedule', { vehicleId, repairId: repair.id, issueDescription });

  const first = await post<Repair>('/repair', { vehicleId });
  const done = await raise(first, 'It squeaks');
  const open = await raise(first, 'It drifts');
  const add = (repair: Repair, line: Partial<RepairItem>) => post('/repairItem', { repairId: repair.id, ...line });
  // This labour line isn't refused, which settles 'It squeaks': it is missing from the texts
  // expected at the end.
  await add(first, { type: 'L', workDescription: 'Oil it', concernId: done.id });
  // Its cause was found, or it got a title of its own, but the work was refused.
  const checked = await raise(first, 'It pulls');
  await add(first, { type: 'LD', workDescription: 'Look why', concernId: checked.id });
  await add(first, { type: 'L', workDescription: 'Align it', concernId: checked.id, status: 'RJ' });
  await add(first, { type: 'P', workDescription: 'Its rod', concernId: checked.id });
  const grouped = await raise(first, 'It smokes');
  // The refused line carries no concern of its own; it belongs to 'It smokes' by standing between
  // the start and the end of the group, so these three have to be added in this order.
  await add(first, { type: 'GH_START', concernId: grouped.id });
  await add(first, { type: 'L', workDescription: 'Seal it', status: 'RJ' });
  await add(first, { type: 'GH_END', concernId: grouped.id });
  await grace.send('PUT', '/repair', { id: first.id, status: 'F' });
  // The same open complaints are there already, but the setting isn't saved yet, so the new repair
  // starts empty.
  expect(await linesOf(await post<Repair>('/repair', { vehicleId }))).toEqual([]);

  // What is being worked on isn't offered twice.
  const current = await post<Repair>('/repair', { vehicleId, status: 'P' });
  const worked = await raise(current, 'It hums');
  await post('/repairItem', { repairId: current.id, type: 'L', workDescription: 'Tune it', concernId: worked.id });

  // A quote that came to nothing leaves its complaint, and the maker's plan is no complaint.
  const quote = await post<Repair>('/repair/quota', { vehicleId });
  await raise(quote, 'It rattles');
  await grace.send('DELETE', `/repair/${quote.id}`);
  await post('/schedule', { vehicleId, issueDescription: 'Rotate tires', sourceType: 'R' });
  // 400 days ahead is more than a year, so the belt isn't due yet and is missing from the list
  // below.
  const nextYear = Date.now() + 400 * 86_400_000;
  await post('/schedule', { vehicleId, issueDescription: 'Change the belt', sourceType: 'C', dueDate: nextYear });

  await set('MANAGE_REPAIR', 'COPY_NOT_CLOSED_CONCERN', 'AUTO_COPY');
  await set('NOTES_PRINT', 'REP_ITEM', 'T');
  const next = await post<Repair>('/repair', { vehicleId });
  // The first line is looked at in full, the others by their text, in the order in which the
  // complaints were raised.
  const [line, ...others] = await linesOf(next);
  const texts = others.map(({ workDescription }) => workDescription);
  expect(texts).toEqual(['It pulls', 'It smokes', 'It rattles']);
  expect(line).toMatchObject({ type: 'L', workDescription: 'It drifts', concernId: open.id, status: 'SG' });
  expect([95, 140]).toContain(line.workPrice);

  // With null the line takes the 'T' saved for REP_ITEM, while an explicit 'F' is kept.
  const print = (notesPrint: 'F' | null) =>
    post<RepairItem>('/repairItem', { repairId: next.id, type: 'L', notesPrint });
  expect([(await print(null)).notesPrint, (await print('F')).notesPrint]).toEqual(['T', 'F']);
});

it('has one line for a complaint whose refused work is taken over', async () => {
  const grace = await server.signIn();
  const post = async <T>(path: string, body: unknown) => (await grace.send<T>('POST', path, body)).body;
  const { vehicleId } = await grace.addCar();
  const first = await post<Repair>('/repair', { vehicleId });
  for (const issueDescription of ['It pulls', 'It smokes']) {
    const { id: concernId } = await post<Concern>('/schedule', { vehicleId, repairId: first.id, issueDescription });
    // 'It smokes' stays without any line, so it can come back only as a complaint.
    if (issueDescription === 'It smokes') continue;
    const line = { repairId: first.id, type: 'L', workDescription: 'Align it', concernId, status: 'RJ' };
    await post('/repairItem', line);
  }
  await grace.send('PUT', '/repair', { id: first.id, status: 'F' });
  await post('/shop/config', {
    appArea: 'MANAGE_REPAIR',
    paramName: 'COPY_NOT_CLOSED_CONCERN',
    paramValue: 'AUTO_COPY',
  });
  const { id } = await post<Repair>('/repair', { vehicleId });
  // The new repair already began with the open complaints; taking over 'Align it' must replace the
  // line for 'It pulls', or that complaint would be listed twice.
  await post(`/repair/${id}/previous/copyRejectedItems`, {});
  const { items } = (await grace.get<Repair>(`/repair/${id}`)).body;
  expect(items!.map(({ workDescription }) => workDescription)).toEqual(['It smokes', 'Align it']);
});

it('charges the time to prepare once, as a line of its own where the shop wants that', async () => {
  const grace = await server.signIn();
  const post = async <T>(path: string, body: unknown) => (await grace.send<T>('POST', path, body)).body;
  const { id: repairId } = await post<Repair>('/repair', { vehicleId: (await grace.addCar()).vehicleId });
  // `lineNo` starts at 1 again with each call, yet later pairs are expected after earlier ones: it
  // orders lines within one call.
  const add = (workDescription: string) =>
    post('/repairItem/items', [
      { repairId, type: 'L', workDescription, workHours: 1, workPrice: 95, laborId: 'A-B', lineNo: 1 },
      { repairId, type: 'P', workDescription: `Its ${workDescription}`, lineNo: 2 },
    ]);
  const linesNow = async () =>
    (await grace.get<Repair>(`/repair/${repairId}`)).body.items!.map((line) => [line.workDescription, line.workHours]);

  // Added before the settings, the belt gets no line for preparing.
  await add('Belt');
  await post('/shop/config', { appArea: 'MAINTENANCE_TIME', paramName: 'ADD_METHOD', paramValue: 'EXCLUDE' });
  await post('/shop/config', { appArea: 'MAINTENANCE_TIME', paramName: 'ADD_TEXT', paramValue: 'Bring it in' });
  await add('Hose');
  await add('Pump');
  // The hose brings the extra line, placed after its part, and keeps its own 1 hour instead of
  // 1.05. The pump adds no second one.
  expect(await linesNow()).toEqual([
    ['Belt', 1],
    ['Its Belt', null],
    ['Hose', 1],
    ['Its Hose', null],
    ['Bring it in', 0.05],
    ['Pump', 1],
    ['Its Pump', null],
  ]);
});
