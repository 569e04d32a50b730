import { once } from 'node:events';
import { type IncomingMessage, request } from 'node:http';
import { afterAll, expect, it } from 'vitest';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());

it('refuses nobody who knows the password, however many come at once, but whoever goes on guessing', async () => {
  const [phoneNumber, password] = ['19165550106', 'northside'];
  const signIn = async (password: string) =>
    (await server.as().send('POST', '/auth/worker/login', { phoneNumber, password })).status;
  expect(await Promise.all(Array.from({ length: 15 }, () => signIn(password)))).toEqual(Array(15).fill(200));
  const guesses = await Promise.all(Array.from({ length: 15 }, () => signIn('guess')));
  expect(guesses).toEqual([...Array(10).fill(401), ...Array(5).fill(429)]);

  // The guessing keeps out nobody who is elsewhere.
  const headers = { cookie: 'XSRF-TOKEN=x', 'x-xsrf-token': 'x', 'content-type': 'application/json' };
  const elsewhere = request(`${server.address}/deze-ravo/auth/worker/login`, {
    method: 'POST',
    headers,
    localAddress: '127.0.0.9',
  });
  elsewhere.end(JSON.stringify({ phoneNumber, password }));
  const [answer] = (await once(elsewhere, 'response')) as [IncomingMessage];
  answer.resume();
  expect(answer.statusCode).toBe(200);
});

it('signs in, keeps the sign-in until it is ended, and tells a wrong password from an ended sign-in', async () => {
  const grace = await server.signIn('Grace');
  expect((await grace.get('/auth/worker/check')).body).toBe(true);
  await grace.get('/auth/worker/logout');
  expect((await grace.get('/auth/worker/check')).body).toBe(false);
  expect(await grace.get('/auth/worker/logout')).toMatchObject({ status: 401, body: { code: 'SESSION_EXPIRED' } });

  const wrong = { phoneNumber: '19165550101', password: 'nope' };
  const refused = await server.as().send('POST', '/auth/worker/login', wrong);
  expect(refused).toMatchObject({ status: 401, body: { status: 'ERROR', code: 'WRONG_CREDENTIALS' } });
});

it('stops whoever guesses for many workers, and lets in who has signed in from the same address before', async () => {
  const signIn = async (phoneNumber: string, password: string) =>
    (await server.as().send('POST', '/auth/worker/login', { phoneNumber, password })).status;
  expect(await signIn('19165550101', 'northside')).toBe(200);
  const numbers = Array.from({ length: 51 }, (_, place) => String(15555550100 + place));
  expect((await Promise.all(numbers.map((number) => signIn(number, 'guess')))).at(-1)).toBe(429);
  expect(await signIn('19165550101', 'northside')).toBe(200);
});
