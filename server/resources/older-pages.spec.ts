import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, it } from 'vitest';
import type { PartOrder } from '#model/part-order';
import { startTestServer } from '../testing.ts';

// Pages that were opened before the client was updated.

const client = mkdtempSync(join(tmpdir(), 'korvex-client-'));
writeFileSync(join(client, 'index.html'), '<meta name="version" content="new">');
const server = await startTestServer({ client });
const grace = await server.signIn();
afterAll(async () => {
  await server.stop();
  rmSync(client, { recursive: true });
});

const refusals = async (path: string, body: object, versions: (string | undefined)[]) => {
  const codes = [];
  for (const version of versions) {
    const headers = version && { 'client-version': version };
    codes.push((await grace.send<{ code?: string }>('POST', path, body, headers)).body.code);
  }
  return codes;
};

it('tells an older page to load anew, instead of asking it for ever', async () => {
  const part = { partNumber: 'KT-4471C', manufacturer: 'Corvane', transactionDate: Date.now(), priceUnit: 20 };
  const order = { ...part, priceCost: 21, supplierCode: 'ADVN_DIR' };
  const { id } = (await grace.send<PartOrder>('POST', '/parts/order', order)).body;
  expect(await refusals('/parts/order/prepareOrder', { id }, ['old', 'old', 'new', undefined])).toEqual([
    ...[undefined, 'PAGE_OUTDATED', undefined, undefined],
  ]);
});

it('takes a new customer from a page that could not say who is meant', async () => {
  await grace.send('POST', '/owner', { nameLast: 'Ruiz', phone: '19165557301', otherPhone: '(916) 555-7302 driver' });
  const driver = { nameLast: 'Paz', phone: '19165557302' };
  expect(await refusals('/owner', driver, ['new', 'old'])).toEqual(['PHONE_KNOWN', undefined]);
});
