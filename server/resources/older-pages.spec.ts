/*
 * Checks how the server treats pages that are older than the client it serves, or closed by now.
 * It runs on a folder whose index page names the version "new", and the requests claim a version
 * in a header. The tests then compare the error codes that come back, where undefined means that
 * the request was accepted.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, it } from 'vitest';
import type { PartOrder } from '#model/part-order';
import { startTestServer } from '../testing.ts';

// Pages that were opened before the client was updated, or are closed by now.

const client = mkdtempSync(join(tmpdir(), 'korvex-client-'));
writeFileSync(join(client, 'index.html'), '<meta name="version" content="new">');
const server = await startTestServer({ client });
const grace = await server.signIn();
// The server stops first, as it serves from the folder that is then removed.
afterAll(async () => {
  await server.stop();
  rmSync(client, { recursive: true });
});

const codeOf = async (path: string, body: object, version?: string, others = {}) => {
  // Without a version the header is left out altogether, as on a page that doesn't know of it.
  const headers = { ...(version && { 'client-version': version }), ...others };
  return (await grace.send<{ code?: string }>('POST', path, body, headers)).body.code;
};

it('tells an older page to load anew, instead of asking it for ever', async () => {
  const part = { partNumber: 'KT-4471C', manufacturer: 'Corvane', transactionDate: Date.now(), priceUnit: 20 };
  const order = { ...part, priceCost: 21, supplierCode: 'ADVN_DIR' };
  const { id } = (await grace.send<PartOrder>('POST', '/parts/order', order)).body;
  const buy = (version?: string) => codeOf('/parts/order/prepareOrder', { id }, version);
  // The first request of the old page passes, and the same one repeated gets the code. The current
  // page and one that names no version are not told so, even after that.
  expect([await buy('old'), await buy('old'), await buy('new'), await buy()]).toEqual([
    ...[undefined, 'PAGE_OUTDATED', undefined, undefined],
  ]);
});

it('takes a new customer from a page that could not say who is meant', async () => {
  await grace.send('POST', '/owner', { nameLast: 'Ruiz', phone: '19165557301', otherPhone: '(916) 555-7302 driver' });
  await grace.send('POST', '/owner', { nameLast: 'Lee', phone: '19165557303', otherPhone: '(916) 555-7304' });
  const [driver, wife] = ['19165557302', '19165557304'].map((phone) => ({ nameLast: 'Paz', phone }));
  // The driver's number is known only as Ruiz's other phone, written differently and with a word
  // behind it. The current page is told so, while the old one has its customer accepted.
  expect([await codeOf('/owner', driver, 'new'), await codeOf('/owner', driver, 'old')]).toEqual([
    ...['PHONE_KNOWN', undefined],
  ]);
  // The version is current here, but the page is closed and can't ask anybody, so the known number
  // is no obstacle.
  expect(await codeOf('/owner', wife, 'new', { 'page-closed': 'true' })).toBeUndefined();
});
