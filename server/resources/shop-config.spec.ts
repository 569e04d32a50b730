/*
 * Tests the shop's settings against a real server on a database file in a temporary folder. The
 * second test stops that server and starts another on the same file, so the tests share the
 * variable and have to run in order.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, it } from 'vitest';
import type { ShopConfig } from '#model/shop-config';
import { startTestServer } from '../testing.ts';

const folder = mkdtempSync(join(tmpdir(), 'korvex-'));
const data = join(folder, 'korvex.db');
let server = await startTestServer({ data });
afterAll(async () => {
  await server.stop();
  rmSync(folder, { recursive: true });
});

it('keeps one text a setting, also when several devices create it at once', async () => {
  const grace = await server.signIn('Grace');
  const save = (method: string, paramValue: unknown) =>
    grace.send<ShopConfig>(method, '/shop/config', { appArea: 'REPAIR', paramName: 'NEWRO', paramValue });
  // Started without waiting for one another, by both methods and with values of several types,
  // null included. Whichever comes last, one record has to remain, as the list with a single entry
  // below shows.
  await Promise.all([save('POST', 1), save('POST', null), save('PUT', 'x'), save('POST', 0.5)]);
  const { body: last } = await save('POST', true);
  expect(last.paramValue).toBe('true');
  expect((await grace.get('/shop/config/findByAppArea?appArea=REPAIR')).body).toEqual([last]);
});

it("keeps the keys to the shop's money unreadable on the disk, and reads them back after a restart", async () => {
  const square = { appArea: 'CREADER.1', paramName: 'SQUARE', paramValue: '{"access_token":"EAAA-very-secret"}' };
  await (await server.signIn('Grace')).send('PUT', '/shop/config', square);
  await server.stop();
  // latin1 turns each byte into one character, so binary files can be searched as text.
  const files = readdirSync(folder).map((name) => readFileSync(join(folder, name), 'latin1'));
  expect(files.join()).toContain('CREADER.1');
  expect(files.join()).not.toContain('very-secret');
  // The mask drops the bits for the kind of file and leaves the permissions: reading and writing
  // for the owner alone.
  expect(statSync(`${data}.key`).mode & 0o777).toBe(0o600);

  server = await startTestServer({ data });
  const { body } = await (await server.signIn('Grace')).get('/shop/config/findByAppArea?appArea=CREADER.1');
  expect(body).toContainEqual(expect.objectContaining(square));
});
