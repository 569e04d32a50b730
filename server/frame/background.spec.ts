import { afterAll, expect, it, vi } from 'vitest';
import { accountingLinkTable } from '../tables/accounting.ts';
import { openTestShop } from '../testing.ts';

const shop = await openTestShop();
afterAll(() => shop.close());

it('says that nothing can be saved while the disk is full, and goes on when there is room', async () => {
  const { store, worker, send } = shop;
  store.open(accountingLinkTable).insert({ shopId: worker.shopId, isConnected: true, lastRun: 0 });
  const log = vi.spyOn(console, 'error').mockReturnValue();
  // Whoever comes back after days still reads.
  const daysAgo = Date.now() - 3 * 86_400_000;
  store.database.exec(`UPDATE session SET data = json_set(data, '$.lastUsed', ${daysAgo}); PRAGMA query_only = ON`);
  expect((await send('GET', `/worker/${worker.id}`)).status).toBe(200);
  store.database.exec('PRAGMA query_only = OFF');

  const pages = store.database.prepare('PRAGMA page_count').get()!.page_count as number;
  const setRoom = (pages: number) => store.database.exec(`PRAGMA max_page_count = ${pages}`);
  setRoom(pages);
  const setting = { appArea: 'NOTES', paramName: 'LONG', paramValue: 'x'.repeat(50_000) };
  const full = { status: 507, body: { code: 'CANNOT_SAVE' } };
  expect(await send('POST', '/shop/config', setting)).toMatchObject(full);
  log.mockClear();
  await send('GET', '/qbo/synchronize');
  await vi.waitFor(() => expect(log).toHaveBeenCalled());
  expect((await send('GET', '/qbo/checkSynchronization')).body).toBe(false);

  setRoom(2 * pages);
  log.mockRestore();
  await send('GET', '/qbo/synchronize');
  await expect.poll(async () => (await send('GET', '/qbo/checkSynchronization')).body, { timeout: 20_000 }).toBe(true);
});
