import { afterAll, expect, it, vi } from 'vitest';
import type { Owner } from '#model/owner';
import type { Repair } from '#model/repair';
import type { ProcessRepair } from '#model/shop';
import type { Vehicle } from '#model/vehicle';
import { chatTable } from '../tables/chat.ts';
import { openTestShop } from '../testing.ts';

const DAY = 86_400_000;
vi.useFakeTimers({ toFake: ['Date'], now: Date.UTC(2027, 6, 15, 19) });
afterAll(() => vi.useRealTimers());
const shop = await openTestShop();
afterAll(() => shop.close());
const send = async <T>(...request: Parameters<typeof shop.send>) => (await shop.send<T>(...request)).body;
const pass = (days: number) => vi.setSystemTime(Date.now() + days * DAY);

async function addRepair(status: Repair['status']) {
  const { id: ownerId } = await send<Owner>('POST', '/owner', { nameLast: 'Berg' });
  const { id: vehicleId } = await send<Vehicle>('POST', '/vehicle', { ownerId, modelYear: 2015, modelMake: 'Honda' });
  const { id } = await send<Repair>('POST', status === 'Q' ? '/repair/quota' : '/repair', { vehicleId });
  if (status === 'F') await send('PUT', '/repair', { id, status });
  return id;
}

/** As its customer does on their page. */
const write = (repairId: number) =>
  shop.store.open(chatTable).insert({
    ...{ repairId, shopId: shop.worker.shopId, message: 'The noise is back', subject: null, image: null },
    ...{ mediaType: 'KVX_MSG', direction: 'TO_MECH', status: 'RN' },
    ...{ timeSend: Date.now(), timeRead: null, timeDone: null },
  }).id;

it('lists first where a customer waits for an answer, finished or not, until it was read or is a month old', async () => {
  const [finished, open, quote] = [await addRepair('F'), await addRepair('I'), await addRepair('Q')];
  pass(3);
  await addRepair('I');
  await addRepair('Q');
  const top = async (repairStatus: string, path = '', startedTimeFrom = 0) => {
    const address = `/shop/${shop.worker.shopId}/process/repairs${path}?pageSize=2`;
    const rows = await send<ProcessRepair[]>('POST', address, { repairStatus, startedTimeFrom });
    return rows.map(({ repairId }) => [finished, open, quote].indexOf(repairId));
  };
  const tops = async () => [await top('!F'), await top('!F', '/workflow'), await top('Q')];
  const newest = await tops();
  const messages = [finished, open, quote].map((id) => [id, write(id)]);
  const waiting = [
    [1, 0],
    [1, 0],
    [2, expect.any(Number)],
  ];
  expect(await tops()).toEqual(waiting);
  // Whoever asks for what has been open for long means just that.
  expect(await top('!F', '', 2)).not.toContain(0);
  for (const [id, message] of messages) await send('POST', `/chat/repair/${id}/markread?ids=${message}`);
  expect(await tops()).toEqual(newest);

  for (const id of [finished, open, quote]) write(id);
  pass(29);
  expect((await tops())[0]).toEqual([1, 0]);
  pass(2);
  expect((await tops())[0]).not.toContain(0);
});
