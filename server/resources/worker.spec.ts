/*
 * Drives the worker routes over HTTP against one server, started once before the tests and stopped
 * after the last. Each test signs in as a member of the shop or speaks as nobody, then checks
 * statuses and bodies, and reads codes and passcodes from the outbox page as their receiver would.
 * Nothing here puts back what a test changed, so names, phones and passwords used in one test
 * matter to those after it.
 */
import { afterAll, expect, it } from 'vitest';
import type { Worker, WorkerPermission } from '#model/worker';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());

/**
 * A refused sign-in does not throw, so that a test can compare the 401. The client is of use only
 * after a 200, when the body holds a token.
 */
async function signIn(phoneNumber: string, password: string) {
  const { status, body } = await server
    .as()
    .send<{ token: string; tmp: string | null }>('POST', '/auth/worker/login', { phoneNumber, password });
  return { status, tmp: body.tmp, client: server.as(body.token) };
}

/** The code in the newest message. */
async function sentCode(): Promise<string> {
  const page = await (await fetch(`${server.address}/outbox`)).text();
  // Cutting at the first article keeps the head of the page out of the search. The code must stand
  // before a full stop or a tag, so a word in capitals amid a sentence does not match. Without a
  // message the match is null, and the test fails here.
  return /\b[A-Z2-9]{6,8}\b(?=\.|<)/.exec(page.slice(page.indexOf('<article>')))![0];
}

it("leads back in who forgot the password, and locks out nobody on a stranger's word", async () => {
  const { worker: dan } = await server.signIn('Dan');
  const [phone, old] = [dan.phone, 'northside'];
  const forget = async () => (await server.as().get(`/worker/sendPasscode?phone=${phone}&mediaType=SMS`)).status;
  await forget();
  const temporary = await sentCode();
  // With the request above these make four: the second and third pass, the fourth is refused. The
  // passcode of the first must still work below, although two more were sent after it.
  expect([await forget(), await forget(), await forget()]).toEqual([200, 200, 429]);
  expect(await signIn(phone, old)).toMatchObject({ status: 200, tmp: null });

  // The client is split off so that toEqual compares just the status and the mark of a temporary
  // passcode.
  const { client, ...answer } = await signIn(phone, temporary);
  expect(answer).toEqual({ status: 200, tmp: 't' });
  expect(await signIn(phone, old)).toMatchObject({ status: 200, tmp: null });
  // Until another is chosen it opens nothing else.
  expect((await client.get(`/worker/${dan.id}`)).body).toMatchObject({ tmp: 't' });
  // These would be open to Dan after an ordinary sign-in or give him some other answer; the 403
  // must come from the temporary one.
  const closed = ['/shop/100/workers', '/worker/100', '/owner/100', '/worker_permission/100'];
  expect(await Promise.all(closed.map(async (path) => (await client.get(path)).status))).toEqual([403, 403, 403, 403]);
  expect((await client.send('PUT', '/worker', { id: dan.id, phone: '19165550179' })).status).toBe(403);

  // A second session on the same temporary passcode, which has to end once the first session
  // chooses a password.
  const { client: elsewhere } = await signIn(phone, temporary);
  // Nobody could sign in with it.
  const long = await client.send('PUT', '/worker', { id: dan.id, passcode: 'x'.repeat(1001) });
  expect(long.body).toMatchObject({ code: 'TOO_LONG' });
  const saved = await client.send<object>('PUT', '/worker', { id: dan.id, passcode: 'my own' });
  expect(saved.body).toMatchObject({ nameFirst: 'Dan', tmp: null });
  expect(JSON.stringify(saved.body)).not.toMatch(/passcode|hash|my own/);
  // The other session is signed out, while the one that chose the password goes on with its token
  // and now reaches the list.
  expect((await elsewhere.get('/auth/worker/check')).body).toBe(false);
  expect((await client.get('/shop/100/workers')).status).toBe(200);

  // Saving a name sends no passcode, so the password chosen before must survive it.
  await client.send('PUT', '/worker', { id: dan.id, nameLast: 'Wu' });
  const tries = [temporary, old, 'my own'].map(async (password) => (await signIn(phone, password)).status);
  expect(await Promise.all(tries)).toEqual([401, 401, 200]);
});

it('sends no password to a worker who has no phone to sign in with, and another one once it is corrected', async () => {
  const grace = await server.signIn('Grace');
  const email = 'nora@new.example';
  const { body } = await grace.send<Worker>('POST', '/auth/worker/signup', { nameFirst: 'Nora', email, role: 'OTHER' });
  // The address is known, but without a phone a passcode would be of no use, hence a conflict and
  // not a missing worker.
  expect((await server.as().get(`/worker/sendPasscode?email=${email}&mediaType=EMAIL`)).status).toBe(409);
  // Nora still carries the temporary mark from the sign-up, so her first phone sets off a message
  // with a passcode.
  await grace.send('PUT', '/worker', { id: body.id, phone: '19165550176' });
  const strangers = await sentCode();
  const { client: stranger, ...answer } = await signIn('19165550176', strangers);
  expect(answer).toEqual({ status: 200, tmp: 't' });

  // That number was wrong: somebody else has got it.
  await grace.send('PUT', '/worker', { id: body.id, phone: '19165550177' });
  // Correcting the number ends both the stranger's session and the stranger's passcode; a fresh
  // one goes to the new phone.
  expect((await stranger.get('/auth/worker/check')).body).toBe(false);
  expect((await signIn('19165550177', strangers)).status).toBe(401);
  const { client } = await signIn('19165550177', await sentCode());
  await client.send('PUT', '/worker', { id: body.id, passcode: 'my own' });
  // Once she has a password of her own, a change of phone leaves it as it is.
  await grace.send('PUT', '/worker', { id: body.id, phone: '19165550178' });
  expect(await signIn('19165550178', 'my own')).toMatchObject({ status: 200, tmp: null });
});

it('keeps what two managers change of the same rights', async () => {
  const [grace, marcus] = [await server.signIn('Grace'), await server.signIn('Marcus')];
  const { id: workerId } = (await server.signIn('Priya')).worker;
  const entry = { workerId, appSection: 'REPORTS' };
  // Each manager sends a single flag. If the route replaced whole entries, the second save would
  // wipe out the first; myUpdate, sent by neither, has to stay 'n'.
  await grace.send('PUT', '/worker_permission/list', [{ ...entry, myGet: 'y' }]);
  await marcus.send('PUT', '/worker_permission/list', [{ ...entry, notmyGet: 'y' }]);
  const rights = (await grace.get<WorkerPermission[]>(`/worker_permission/${workerId}`)).body;
  const reports = rights.find(({ appSection }) => appSection === 'REPORTS');
  expect(reports).toMatchObject({ myGet: 'y', notmyGet: 'y', myUpdate: 'n' });
});

it('lets a new worker join only with the code of one who is there, once, for the phone it was asked for', async () => {
  const nobody = server.as();
  const { id: workerId } = (await server.signIn('Marcus')).worker;
  const worker = { shopId: 100, phone: '19165550177', nameFirst: 'Lee', email: 'lee@new.example', passcode: 'secret' };
  // The name arrives as "<b>Lee" and is sent on as "b Lee", since signs other than letters,
  // apostrophes, spaces and hyphens turn into spaces.
  const ask = () =>
    nobody.get(
      `/worker/sendRequest?workerId=${workerId}&mediaType=SMS&phoneNumber=${worker.phone}&newWorkerName=%3Cb%3ELee`,
    );
  const confirm = async (code: string) =>
    (await nobody.get(`/worker/confirmPermissionCode?workerId=${workerId}&code=${code}`)).body;
  const join = async (phone = worker.phone) =>
    (await nobody.send('POST', '/worker/confirmPermissionCode', { ...worker, phone })).status;

  await ask();
  const guessed = await sentCode();
  // Every wrong guess raises the tries of the open code by one. After five it is at the limit, so
  // even the right code is refused next.
  for (let guess = 0; guess < 5; guess++) expect(await confirm('WRONG')).toBe(false);
  expect(await confirm(guessed)).toBe(false);

  // Asking again for the same phone replaces the spent code with one that has no tries against it.
  await ask();
  const code = await sentCode();
  // The code has been sent but not confirmed yet, which is not enough to join.
  expect(await join()).toBe(400);
  expect(await confirm(code)).toBe(true);
  // The confirmed code belongs to the phone it was asked for. This refusal does not use it up, so
  // the next join succeeds and removes it, and the one after that fails.
  expect(await join('19165550178')).toBe(400);
  expect(await join()).toBe(200);
  expect(await join()).toBe(400);
  expect((await signIn(worker.phone, worker.passcode)).status).toBe(200);
});

it('confirms an e-mail address only by the code that was sent to it', async () => {
  const client = await server.signIn('Ana');
  const { id } = client.worker;
  const save = (email: string) => client.send('PUT', '/worker', { id, email });
  expect((await save('ana@new.example')).body).toMatchObject({ confirmEmail: 'NEW' });
  await client.get(`/worker/requestEmailConfirmation/${id}`);
  const code = await sentCode();
  // The code is right but was sent to the earlier address, so it proves nothing about this one. It
  // neither counts as a wrong try nor is removed, which is why it works again once the address is
  // back.
  await save('boss@other.example');
  expect((await client.get(`/worker/confirmEmail/${code}`)).status).toBe(400);
  await save('ana@new.example');
  expect((await client.get(`/worker/confirmEmail/${code}`)).status).toBe(200);
  expect((await client.get(`/worker/${id}`)).body).toMatchObject({ confirmEmail: 'CONFIRMED' });
});

it('keeps the office phone apart from the workers', async () => {
  const grace = await server.signIn('Grace');
  // The copy has an empty e-mail, and that alone makes the sign-up route save an office phone
  // instead of a worker.
  const own = (await grace.get<object>(`/worker/${grace.worker.id}`)).body;
  // The office may be reached on the owner's own number, who still signs in with it.
  await grace.send('POST', '/auth/worker/signup', { ...own, id: undefined, phone: '19165550101', email: '' });
  // toMatchObject also compares the length of an array, so this proves that there is just one
  // office phone.
  expect((await grace.get('/shop/100/workers?type=OP')).body).toMatchObject([{ phone: '19165550101', type: 'OP' }]);
  expect((await grace.get('/shop/100')).body).toMatchObject({ phones: ['19165550101'] });
  expect(await signIn('19165550101', 'northside')).toMatchObject({ status: 200 });
});

it('leaves the shop somebody who may change the rights', async () => {
  const grace = await server.signIn('Grace');
  const { id } = grace.worker;
  const rights = (await grace.get<WorkerPermission[]>(`/worker_permission/${id}`)).body;
  const giveUp = () =>
    grace.send(
      'PUT',
      '/worker_permission/list',
      rights.map((right) => ({ ...right, myUpdate: 'n' })),
    );
  // Marcus has to go first: while he is there, Grace is not the last who may change the rights.
  const { id: other } = (await server.signIn('Marcus')).worker;
  expect((await grace.send('DELETE', `/worker/${other}`)).status).toBe(200);
  expect(await giveUp()).toMatchObject({ status: 409, body: { code: 'LAST_MANAGER' } });
  expect((await grace.send('DELETE', `/worker/${id}`)).status).toBe(409);
  expect((await grace.send('PUT', '/worker', { id, role: 'TECHNICIAN' })).status).toBe(409);
  expect((await grace.send('PUT', '/worker', { id, phone: '' })).status).toBe(409);
  // The refused calls may leave no trace, although the routes write first and check afterwards.
  expect((await grace.get(`/worker_permission/${id}`)).body).toEqual(rights);
});
