import { afterAll, expect, it } from 'vitest';
import type { Concern } from '#model/concern';
import type { Repair } from '#model/repair';
import { FIRST_ID } from '../frame/store.ts';
import { seed } from '../seed/seed.ts';
import { keptConcernTable } from '../tables/kept-concern.ts';
import { openTestShop } from '../testing.ts';

const { store, send, close } = await openTestShop();
afterAll(close);

it('lets orders from an older file keep what they show on the day of the update', async () => {
  const { id: repairId } = (await send<Repair>('POST', '/repair', { vehicleId: FIRST_ID })).body;
  const complaint = { vehicleId: FIRST_ID, repairId, issueDescription: 'Hums' };
  const { id } = (await send<Concern>('POST', '/schedule', complaint)).body;
  await send('PUT', '/repair', { id: repairId, status: 'F' });
  store.open(keptConcernTable).removeAll({});
  store.database.exec('PRAGMA user_version = 4');
  await seed(store, '');
  await send('DELETE', `/schedule/${id}`);
  const { body } = await send<Concern[]>('GET', `/vehicle/${FIRST_ID}/doneConcerns?repairId=${repairId}`);
  expect(body).toMatchObject([{ id, issueDescription: 'Hums' }]);
});
