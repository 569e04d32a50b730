/*
 * Asks the app's routes for the first records of the demonstration shop, as a stranger, as another
 * shop's manager, as a worker without rights and as the shop's first worker, and compares what
 * each could see or change. The routes are collected while the app is built, so a new route is
 * tested without being listed here. Records carry a text that names their table, which betrays
 * them in an answer, and triggers write down changes in the table touched. reach() brings both
 * together by route. The set-up has to run in this order: subscribe, seed, create the app, mark
 * the records.
 */
import { subscribe } from 'node:diagnostics_channel';
import type { FastifyInstance, InjectOptions } from 'fastify';
import { afterAll, expect, it } from 'vitest';
import type { Repair } from '#model/repair';
import { TEMPLATE_VEHICLE_ID } from '#model/vehicle';
import { PermissionAction, type Worker } from '#model/worker';
import { Access, permissionTable, workerTable } from '../frame/access.ts';
import { createApp } from '../frame/app.ts';
import { FIRST_ID, Store, tables as definitions } from '../frame/store.ts';
import { seed } from '../seed/seed.ts';
import { settings } from '../settings.ts';
import { repairItemTable, repairTable } from '../tables/repair.ts';

const routes: { method: string; url: string }[] = [];
// Must stand before createApp: the hook hears only of routes that are added after it.
subscribe('fastify.initialization', (message) =>
  (message as { fastify: FastifyInstance }).fastify.addHook('onRoute', ({ method, url }) => {
    // Answers to HEAD have no body in which anything could show.
    if (method !== 'HEAD') routes.push({ method: String(method), url });
  }),
);
const store = new Store(':memory:');
await seed(store, settings.demoPasscode);
const app = await createApp(store, { ...settings, data: ':memory:', client: 'none' }, { notifyShop: () => undefined });
afterAll(() => app.close());
/**
 * Works on the same store as the app, so a token made here is valid there and callers need no
 * password.
 */
const access = new Access(store);

/**
 * Reads the column called name, so each query has to give its result that name.
 */
const ask = (sql: string) =>
  store.database
    .prepare(sql)
    .all()
    .map(({ name }) => String(name));
/**
 * The tables that keep their records as JSON in a data column. The table touched is created later
 * and isn't among them.
 */
const tables = ask("SELECT name FROM sqlite_master WHERE type = 'table' AND sql LIKE '%data TEXT%'");

// The first record of every table is the demonstration shop's. It tells wherever it is shown, changed or referred to.
const idNames = tables.flatMap((name) =>
  ask(`SELECT DISTINCT field.key AS name FROM "${name}", json_each(data) AS field WHERE field.key GLOB '*Id'`),
);
/**
 * Points each id field found in the data at the first record, so that a request refers to the
 * demonstration shop in whatever field a route reads.
 */
const ids = Object.fromEntries(['id', 'keyId', 'templateId', ...idNames].map((name) => [name, FIRST_ID]));
store.database.exec('CREATE TABLE touched (name TEXT)');
for (const name of tables) {
  const records = store.open(definitions.get(name)!);
  // A table left empty by the seed gets a record too, or its routes would have nothing to betray.
  // The null replaces the id that ids brings along.
  if (!records.get(FIRST_ID)) records.insert({ ...ids, id: null });
  // These fields are overwritten only where they exist, for answers that pass on single fields and
  // not the mark.
  const texts = ['nameLast', 'modelName', 'workDescription', 'message'].map((field) => `'$.${field}', 'of ${name}.'`);
  const note = `BEGIN INSERT INTO touched VALUES ('${name} changed'); END`;
  // The marking comes before the triggers, so it isn't noted as a change itself. Updates and
  // removals look at the old data, so a change that drops the mark is still noticed. New records
  // have no mark and are noted if one of their id fields refers to a first record.
  store.database.exec(`
    UPDATE "${name}" SET data = json_replace(json_set(data, '$.mark', 'of ${name}.'), ${texts.join(', ')})
      WHERE id >= ${FIRST_ID};
    CREATE TRIGGER "${name} changed" AFTER UPDATE ON "${name}" WHEN old.data ->> '$.mark' > '' ${note};
    CREATE TRIGGER "${name} removed" AFTER DELETE ON "${name}" WHEN old.data ->> '$.mark' > '' ${note};
    CREATE TRIGGER "${name} added" AFTER INSERT ON "${name}"
      WHEN EXISTS (SELECT 1 FROM json_each(new.data) WHERE key GLOB '*Id' AND value = ${FIRST_ID}) ${note}`);
}

function send(caller: Worker | undefined, method: string, url: string, payload?: object) {
  // A new sign-in for each request, so that a route which ends it, such as the logout, doesn't
  // spoil the following ones.
  const pubtoken = caller && access.signIn(caller, 'tablet');
  // After the sign-in, whose own writes must not count as the route's.
  store.database.exec('DELETE FROM touched');
  const headers = { cookie: 'XSRF-TOKEN=x; DEVICE=tablet', 'x-xsrf-token': 'x', ...(pubtoken ? { pubtoken } : {}) };
  return app.inject({ method: method as InjectOptions['method'], url, headers, payload });
}

const query = Object.entries({ ...ids, key: 'vehicle' }).map(([name, value]) => `${name}=${value}`);
/**
 * Just enough for routes that check their input, such as an end after the start, to get past that
 * to the records.
 */
const words = { title: 'X', lineNo: 1, timeStart: 1, timeEnd: 2, timeStarted: 1, concerns: [ids] };
const setting = { appArea: 'X', paramName: 'X', paramValue: 'X' };
const body = { ...words, ...setting, ...ids };

/** Asks every route for the shop's first records: what is shown and what is changed of them. */
async function reach(caller?: Worker): Promise<Record<string, string[]>> {
  const reached: Record<string, string[]> = {};
  for (const { method, url } of routes) {
    // The table's name has to be filled in first, or the general pattern would put a number there.
    const path = url.replace(':recordTable', 'vehicle').replace(/:\w+/g, String(FIRST_ID));
    // Some routes take a list, so whatever may have a body is asked twice, with one object and
    // with a list of it.
    for (const payload of method === 'GET' || method === 'DELETE' ? [undefined] : [body, [body]]) {
      const answer = await send(caller, method, `${path}?${query.join('&')}`, payload);
      // Turns "of owner." into owner. Ordinary text of the same form is dropped unless it names a
      // table.
      const shown = [...answer.body.matchAll(/of (\w+)\./g)]
        .map(([, name]) => name)
        .filter((name) => tables.includes(name));
      const found = [...shown, ...ask('SELECT name FROM touched'), ...(answer.statusCode >= 500 ? ['failed'] : [])];
      // Without duplicates and sorted, so that the comparisons don't depend on the order of
      // finding.
      if (found.length) reached[`${method} ${url.replace('/deze-ravo', '')}`] = [...new Set(found)].sort();
    }
  }
  return reached;
}

/** Whoever asks to join a shop chooses a worker to vouch for them. */
const open = { 'GET /shop/:shopId/workers/public': ['worker'] };

it("shows and changes nothing of a shop for strangers and for another shop's manager", async () => {
  expect(await reach()).toEqual(open);

  const shop = { companyName: 'Elsewhere', addressCountry: 'US' };
  const first = { workerPhoneNumber: '14155550199', passcode: 'x', nameFirst: 'Eve' };
  await send(undefined, 'POST', '/deze-ravo/shop/signupShop', { ...shop, ...first });
  const eve = access.workerByPhone(first.workerPhoneNumber)!;
  expect(await reach(eve)).toEqual(open);

  // Templates of all shops stand for the same vehicle.
  const items = store.open(repairItemTable);
  for (const { id: repairId } of store.open(repairTable).find({ vehicleId: TEMPLATE_VEHICLE_ID })) {
    // Gives the templates rejected items that Eve's new template would show if the search went by
    // vehicle alone.
    for (const { id } of items.find({ repairId })) items.merge({ id, status: 'RJ' });
  }
  const template = await send(eve, 'POST', '/deze-ravo/repair', { vehicleId: TEMPLATE_VEHICLE_ID });
  const before = `/deze-ravo/repair/${template.json<Repair>().id}/previous/rejectedItems`;
  expect((await send(eve, 'GET', before)).json()).toEqual([]);
});

it('shows a worker without rights what all work needs, and lets them change nothing', async () => {
  const worker = store.open(workerTable).get(FIRST_ID + 1)!;
  const none = Object.fromEntries(Object.values(PermissionAction).map((action) => [action, 'n']));
  const permissions = store.open(permissionTable);
  // Sets each right to n in the stored records, while their ids stay.
  for (const { id } of permissions.find({ workerId: worker.id })) permissions.merge({ ...none, id });

  const people = ['device', 'worker', 'worker_permission'];
  const prices = ['loyalty_config', 'price_calc', 'price_calc_matrix', 'shop_rate'];
  const everyday = ['shop', 'shop_bay', 'timetable', 'vehicle', 'vehicle_config', ...people, ...prices];
  // Changes appear as "shop changed", which isn't in the list, so a change to an everyday table is
  // reported too.
  const others = Object.entries(await reach(worker)).filter(([, names]) =>
    names.some((name) => !everyday.includes(name)),
  );
  // Of messages only the templates.
  expect(Object.fromEntries(others)).toEqual({ 'GET /chat/all': ['chat'] });

  // Whoever may do all of it is seen doing it.
  const reached = await reach(store.open(workerTable).get(FIRST_ID));
  // This run really changes records, so it has to stay behind those that expect them untouched.
  expect(reached).toMatchObject({ 'GET /owner/:id': ['owner'], 'PUT /owner': ['owner', 'owner changed'] });
  expect(Object.entries(reached).filter(([, names]) => names.includes('failed'))).toEqual([]);
});
