/*
 * Sends requests that have to be refused and checks two things for each: the status and code of
 * the answer, and that the shop reads the same afterwards as before. Callers are looked up by
 * name, and what the other shop and the device need is set up once before the table runs. All rows
 * share one server and one shop, so a refusal that changed something would also disturb the rows
 * after it. The last test is about a request that is allowed without signing in, but only a few
 * times and with a cleaned name.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { settings } from '../settings.ts';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());

const [grace, marcus, dan] = [await server.signIn('Grace'), await server.signIn('Marcus'), await server.signIn('Dan')];
const [GRACE, MARCUS, DAN] = [grace, marcus, dan].map(({ worker }) => worker.id);
const SHOP = grace.worker.shopId;

/**
 * `otherShop` is absent here because its token exists only after `beforeAll`. The table names
 * callers by key, so the lookup happens while a row runs, when all four are there.
 */
const callers: Record<string, ReturnType<typeof server.as>> = {
  nobody: server.as(),
  manager: grace,
  technician: dan,
};
let deviceId = 0;

// The order counts: the second shop must exist before its worker can log in. Its phone number and
// email come back in the rows for `PHONE_ELSEWHERE` and `EMAIL_ELSEWHERE`, so they have to change
// together.
beforeAll(async () => {
  const first = { workerPhoneNumber: '525555550100', passcode: 'secret', nameFirst: 'Eva', email: 'eva@east.example' };
  await server.as().send('POST', '/shop/signupShop', { ...first, companyName: 'East', addressCountry: 'MX' });
  const signIn = { phoneNumber: first.workerPhoneNumber, password: first.passcode };
  const { body } = await server.as().send<{ token: string }>('POST', '/auth/worker/login', signIn);
  callers.otherShop = server.as(body.token);
  deviceId = (await grace.send<{ id: number }>('POST', '/device', { platform: 'Linux' })).body.id;
});

/**
 * Reads everything as the manager, whatever caller a row uses. A row that could touch another kind
 * of record needs its path here, or a change would go unnoticed.
 */
async function state(): Promise<unknown[]> {
  const paths = [`/shop/${SHOP}`, `/shop/${SHOP}/workers`, `/shop/${SHOP}/timetable`, `/worker_permission/${DAN}`];
  const answers = await Promise.all(
    [...paths, '/shop/config/findByAppArea?appArea=INVOICE'].map((path) => grace.get(path)),
  );
  return [...answers, await grace.send('POST', '/device/search', {})].map(({ body }) => body);
}

const endless = 'x'.repeat(60_000);
const setting = { appArea: 'INVOICE', paramName: 'X', paramValue: 1 };
const allRights = { workerId: DAN, appSection: 'CONFIGURATIONS', myUpdate: 'y' };

// Caller, method, path, body, status and code. The table is built before `beforeAll` has run, when
// `deviceId` is still 0, so bodies that need it are functions.
it.each<[string, string, string, unknown, number, string]>([
  ['nobody', 'GET', `/shop/${SHOP}`, undefined, 401, 'SESSION_EXPIRED'],
  ['nobody', 'PUT', '/worker', { id: GRACE, nameFirst: 'X' }, 401, 'SESSION_EXPIRED'],
  ['nobody', 'POST', '/worker/confirmPermissionCode', { shopId: SHOP, phone: '1', passcode: 'x' }, 400, 'WRONG_CODE'],
  ['otherShop', 'GET', `/shop/${SHOP}`, undefined, 404, 'NOT_FOUND'],
  ['otherShop', 'PUT', '/shop', { id: SHOP, companyName: 'X' }, 404, 'NOT_FOUND'],
  ['otherShop', 'GET', `/worker/${GRACE}`, undefined, 404, 'NOT_FOUND'],
  ['otherShop', 'PUT', '/worker', { id: GRACE, passcode: 'x' }, 404, 'NOT_FOUND'],
  ['otherShop', 'DELETE', `/worker/${MARCUS}`, undefined, 404, 'NOT_FOUND'],
  ['otherShop', 'PUT', '/worker_permission/list', [allRights], 404, 'NOT_FOUND'],
  ['otherShop', 'PUT', '/device', () => ({ id: deviceId, platform: 'X' }), 404, 'NOT_FOUND'],
  ['technician', 'PUT', '/device', () => ({ id: deviceId, platform: 'X' }), 403, 'ACCESS_VIOLATION'],
  ['technician', 'PUT', '/shop', { id: SHOP, companyName: 'X' }, 403, 'ACCESS_VIOLATION'],
  ['technician', 'POST', '/shop/config', setting, 403, 'ACCESS_VIOLATION'],
  ['technician', 'PUT', '/worker', { id: MARCUS, nameFirst: 'X' }, 403, 'ACCESS_VIOLATION'],
  ['technician', 'PUT', '/worker', { id: DAN, role: 'ADMIN' }, 403, 'ACCESS_VIOLATION'],
  ['technician', 'PUT', '/worker_permission/list', [allRights], 403, 'ACCESS_VIOLATION'],
  ['technician', 'DELETE', `/worker/${MARCUS}`, undefined, 403, 'ACCESS_VIOLATION'],
  ['manager', 'PUT', '/worker', { id: DAN, phone: '1 (916) 555-0102' }, 409, 'PHONE_TAKEN'],
  ['manager', 'POST', '/auth/worker/signup', { nameFirst: 'Eva', email: 'eva@east.example' }, 409, 'EMAIL_ELSEWHERE'],
  ['manager', 'PUT', '/worker', { id: DAN, phone: '525555550100' }, 409, 'PHONE_ELSEWHERE'],
  ['manager', 'POST', '/shop/logo', [], 400, 'INVALID_REQUEST'],
  ['manager', 'POST', '/shop/config', { ...setting, paramValue: endless }, 400, 'TOO_LONG'],
  ['manager', 'POST', '/owner/ownerVehicles', { ownerPhone: endless }, 400, 'TOO_LONG'],
  ['manager', 'PUT', '/worker_permission/list', [{ ...allRights, myUpdate: 'all' }], 400, 'INVALID_REQUEST'],
  ['manager', 'PUT', '/shop', { id: SHOP, companyName: 'X', taxParts: 'much' }, 400, 'INVALID_REQUEST'],
  ['manager', 'PUT', '/shop', { id: SHOP, companyName: 'X', taxParts: -8 }, 400, 'INVALID_REQUEST'],
  ['manager', 'PUT', '/shop', { id: SHOP, companyName: 'X', taxLabor: 900 }, 400, 'INVALID_REQUEST'],
  ['manager', 'PUT', '/shop', [], 400, 'INVALID_REQUEST'],
  [
    'manager',
    'PUT',
    `/shop/${SHOP}/timetable`,
    { workHours: [{ dayCode: 'SU', openTime: '9:00' }] },
    400,
    'SPECIFY_BOTH_HOURS',
  ],
  ['manager', 'GET', '/worker/999', undefined, 404, 'NOT_FOUND'],
])('refuses %s: %s %s', async (caller, method, path, body, status, code) => {
  // Taken anew for each row, so that a row is compared with what it found and not with a state
  // from the start.
  const before = await state();
  const answer = await callers[caller].send(method, path, typeof body === 'function' ? body() : body);
  // Further fields in the answer are allowed, and the message may have any wording: callers can
  // rely on the code alone.
  expect(answer).toMatchObject({ status, body: { status: expect.any(String), code, message: expect.any(String) } });
  expect(await state()).toEqual(before);
});

// Every request has another phone number, so the limit can't be one per number: five pass, the
// sixth and seventh get 429.
it('tells a worker no more of a stranger than a name, and only a few times', async () => {
  const ask = async (place: number) => {
    const query = { workerId: String(MARCUS), mediaType: 'SMS', phoneNumber: `1555555010${place}` };
    const name = 'Eve www.evil.example/?a=1';
    return server.as().get(`/worker/sendRequest?${new URLSearchParams({ ...query, newWorkerName: name }).toString()}`);
  };
  const statuses: number[] = [];
  // One after the other, as the expected list depends on which requests come first.
  for (let place = 0; place < 7; place++) statuses.push((await ask(place)).status);
  expect(statuses).toEqual([200, 200, 200, 200, 200, 429, 429]);
  const outbox = await (await fetch(`${server.address}/outbox?key=${settings.outboxKey}`)).text();
  // The fifth request, `place` 4, is the last one let through, hence the number ending in 0104.
  // The dots and the `/?` of the name have become spaces and `=1` is gone, so the text holds no
  // link.
  expect(outbox).toContain('Eve www evil example a (15555550104)');
});
