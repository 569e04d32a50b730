import { afterAll, expect, it } from 'vitest';
import { startTestServer } from '../testing.ts';

const server = await startTestServer();
afterAll(() => server.stop());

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
