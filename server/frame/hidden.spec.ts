import { afterAll, beforeAll, expect, it } from 'vitest';
import type { Repair } from '#model/repair';
import { openTestShop } from '../testing.ts';
import { tables } from './store.ts';

let shop: Awaited<ReturnType<typeof openTestShop>>;
beforeAll(async () => (shop = await openTestShop()));
afterAll(() => shop.close());

/** The fields of an answer and of all that stands in it, by the way that leads there. */
const fieldsOf = (answer: unknown, place = ''): string[] =>
  typeof answer === 'object' && answer !== null
    ? Object.entries(answer).flatMap(([name, part]) => {
        const way = Array.isArray(answer) ? place : `${place}.${name}`;
        return [way, ...fieldsOf(part, way)];
      })
    : [];

it('sends no field that only the server needs, also of records within others, of lists and of refusals', async () => {
  const { send, store } = shop;
  const repairs = store.open(tables.get('repair')!);
  const lines = store.open(tables.get('repair_item')!);
  const vehicleId = (await send<{ id: number }>('POST', '/vehicle', { modelMake: 'Honda' })).body.id;
  const { id } = (await send<Repair>('POST', '/repair', { vehicleId })).body;
  const line = (await send<{ id: number }>('POST', '/repairItem', { repairId: id, workDescription: 'Oil' })).body;
  lines.follow({ id: line.id, isAwaited: true } as { id: number });
  expect(repairs.get(id)).toHaveProperty('lastUsed');

  const answers = [
    await send('GET', `/repair/${id}`),
    await send('GET', `/repair/itemsStatus/${id}`),
    await send('GET', `/vehicle/${vehicleId}/repairs`),
    await send('POST', '/repair?isOnly=true', { vehicleId }),
  ];
  expect(answers.map(({ status }) => status)).toEqual([200, 200, 200, 409]);
  const sent = answers.flatMap(({ body }) => fieldsOf(body));
  expect(sent).toEqual(expect.arrayContaining(['.items.workDescription', '.known.vehicleId']));
  expect(sent.filter((way) => /\.(lastUsed|taxBeforeDiscount|isAwaited|isRepairWorkers|followed)$/.test(way))).toEqual(
    [],
  );
  // The server itself goes on with all of it.
  expect(lines.get(line.id)).toMatchObject({ isAwaited: true, followed: {} });
});
