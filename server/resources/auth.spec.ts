/*
 * Sends right and wrong passwords to a running test server to pin down when signing in is refused,
 * by sender address, by worker and by known device. signInFrom does what the plain test client
 * isn't used for here: it picks the local address and hands a device cookie on. All tests share
 * one server, whose counts of wrong tries live on from test to test, so a new test needs a phone
 * number and an address with room left in their counts.
 */
import { once } from 'node:events';
import { type IncomingMessage, request } from 'node:http';
import type { SignInRequest } from '#model/worker';
import { afterAll, expect, it } from 'vitest';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());

it('refuses nobody who knows the password, however many come at once, but whoever goes on guessing', async () => {
  const [phoneNumber, password] = ['19165550106', 'northside'];
  const signIn = async (password: string) =>
    (await server.as().send('POST', '/auth/worker/login', { phoneNumber, password })).status;
  // Fifteen is more than the ten wrong tries allowed, so this fails if right passwords are counted
  // even for a moment while others wait.
  expect(await Promise.all(Array.from({ length: 15 }, () => signIn(password)))).toEqual(Array(15).fill(200));
  const guesses = await Promise.all(Array.from({ length: 15 }, () => signIn('guess')));
  // Promise.all keeps the order of the requests: the first ten guesses are judged and the other
  // five turned away.
  expect(guesses).toEqual([...Array(10).fill(401), ...Array(5).fill(429)]);

  // The guessing keeps out nobody who is elsewhere.
  expect(await signInFrom('127.0.0.9', { phoneNumber, password })).toMatchObject({ status: 200 });
});

/** The whole of 127.0.0.0/8 is this machine. */
async function signInFrom(localAddress: string, credentials: SignInRequest, device = '') {
  // The token in the cookie and the one in the header have to agree, hence the same x in both.
  const headers = { cookie: `XSRF-TOKEN=x; ${device}`, 'x-xsrf-token': 'x', 'content-type': 'application/json' };
  // node:http can bind the outgoing connection to a chosen local address, which makes one machine
  // look like many senders.
  const elsewhere = request(`${server.address}/deze-ravo/auth/worker/login`, { method: 'POST', headers, localAddress });
  elsewhere.end(JSON.stringify(credentials));
  const [answer] = (await once(elsewhere, 'response')) as [IncomingMessage];
  // Discards the body. Unread, it would keep the connection busy.
  answer.resume();
  // Cuts off attributes such as the path, so that name and value can be sent back as a cookie.
  const signs = answer.headers['set-cookie']?.map((cookie) => cookie.split(';')[0]);
  return { status: answer.statusCode!, device: signs?.find((sign) => sign.startsWith('DEVICE=')) };
}

it('lets nobody guess from ever other addresses, and the worker in on a known device or with a sent password', async () => {
  const [phoneNumber, password] = ['19165550104', 'northside'];
  const { device } = await signInFrom('127.0.1.1', { phoneNumber, password });
  const guesses = Array.from({ length: 22 }, (_, place) =>
    signInFrom(`127.0.2.${place + 1}`, { phoneNumber, password: 'guess' }),
  );
  // Each guess has its own address, so no limit by sender is reached. The limit of 20 for one
  // worker on unknown devices is: 22 guesses leave 2 refused. The sign-in before them took its own
  // count back.
  expect((await Promise.all(guesses)).filter(({ status }) => status === 429)).toHaveLength(2);
  // Whoever shares the worker's address is no better off.
  expect(await signInFrom('127.0.1.1', { phoneNumber, password })).toMatchObject({ status: 429 });
  // The address is new, but the device cookie is from the first sign-in, and known devices are
  // exempt from that limit.
  expect(await signInFrom('127.0.3.1', { phoneNumber, password }, device)).toMatchObject({ status: 200 });

  await server.as().get(`/worker/sendPasscode?phone=${phoneNumber}&mediaType=SMS`);
  const page = await (await fetch(`${server.address}/outbox`)).text();
  const sent = /\b[A-Z2-9]{8}\b/.exec(page)![0];
  // In small letters and with a space behind it, as somebody may type it. It has to work without
  // the device cookie.
  const typed = { phoneNumber, password: `${sent.toLowerCase()} ` };
  expect(await signInFrom('127.0.3.1', typed)).toMatchObject({ status: 200 });
});

it('signs in, keeps the sign-in until it is ended, and tells a wrong password from an ended sign-in', async () => {
  const grace = await server.signIn('Grace');
  expect((await grace.get('/auth/worker/check')).body).toBe(true);
  await grace.get('/auth/worker/logout');
  expect((await grace.get('/auth/worker/check')).body).toBe(false);
  // Signing out needs a sign-in, so the second time fails with its own code, unlike the check,
  // which answers anybody with true or false.
  expect(await grace.get('/auth/worker/logout')).toMatchObject({ status: 401, body: { code: 'SESSION_EXPIRED' } });

  const wrong = { phoneNumber: '19165550101', password: 'nope' };
  const refused = await server.as().send('POST', '/auth/worker/login', wrong);
  expect(refused).toMatchObject({ status: 401, body: { status: 'ERROR', code: 'WRONG_CREDENTIALS' } });
});

it('stops whoever guesses at one address for many workers, or for one, and lets in who is known there', async () => {
  const [phoneNumber, password, address] = ['19165550101', 'northside', '127.0.4.1'];
  // A page that was signed in before devices had signs gets one with its next answer.
  const { token } = await server.signIn();
  // Sends the token but no cookie, so the server has to hand out a new device sign.
  const { headers } = await fetch(`${server.address}/deze-ravo/auth/worker/check`, { headers: { pubtoken: token! } });
  const device = headers
    .getSetCookie()
    .find((cookie) => cookie.startsWith('DEVICE='))!
    .split(';')[0];

  const guess = (phoneNumber: string) => signInFrom(address, { phoneNumber, password: 'guess' });
  const guesses = await Promise.all(Array.from({ length: 11 }, () => guess(phoneNumber)));
  expect(guesses.map(({ status }) => status)).toEqual([...Array<number>(10).fill(401), 429]);
  const numbers = Array.from({ length: 41 }, (_, place) => String(15555550100 + place));
  // Ten tries from this address are counted already, as the eleventh was refused uncounted. Forty
  // more numbers make 50, the limit for one address, and the 41st is refused.
  expect((await Promise.all(numbers.map(guess))).at(-1)).toMatchObject({ status: 429 });
  expect(await signInFrom(address, { phoneNumber, password }, device)).toMatchObject({ status: 200 });
});
