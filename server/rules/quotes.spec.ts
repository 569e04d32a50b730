import { afterAll, expect, it, vi } from 'vitest';
import type { Repair } from '#model/repair';
import type { Vehicle } from '#model/vehicle';
import { Secrets } from '../frame/secrets.ts';
import { FIRST_ID } from '../frame/store.ts';
import { openTestShop } from '../testing.ts';
import { repairTable } from '../tables/repair.ts';
import { removeOldQuotes } from './quotes.ts';
import { configTable } from './shop-configs.ts';

const { store, settings, send, close } = await openTestShop();
afterAll(async () => {
  vi.useRealTimers();
  await close();
});

it('keeps a quote as long as it was to hold when it was written, or longer', async () => {
  const day = 86_400_000;
  const start = Date.parse('2027-06-01T19:00Z');
  vi.useFakeTimers({ toFake: ['Date'], now: start });
  const post = async <T>(path: string, body: object) => (await send<T>('POST', path, body)).body;
  const live = (days: number) =>
    send('PUT', '/shop/config', { appArea: 'QUOTA_REPAIR', paramName: 'TIME_TO_LIVE', paramValue: days * day });
  const write = async () => {
    const { id: vehicleId } = await post<Vehicle>('/vehicle', { modelMake: 'Honda' });
    return (await post<Repair>('/repair/quota', { vehicleId })).id;
  };
  /** Which of them are there so many days later. */
  const leftAfter = (days: number, quotes: number[]) => {
    vi.setSystemTime(start + days * day);
    removeOldQuotes({ store, secrets: new Secrets(settings) });
    return quotes.map((id) => !!store.open(repairTable).get(id));
  };

  await live(30);
  const quotes = [await write()];
  // Somebody has pressed the wrong one.
  for (const [seconds, days] of [365, 30].entries()) {
    vi.setSystemTime(start + (seconds + 1) * 1000);
    await live(days);
  }
  vi.setSystemTime(start + day);
  await live(2);
  quotes.push(await write());
  expect(leftAfter(3, quotes)).toEqual([true, true]);
  expect(leftAfter(5, quotes)).toEqual([true, false]);
  expect(leftAfter(30, quotes)).toEqual([true, false]);
  // A longer one counts for all.
  await live(60);
  expect(leftAfter(60, quotes)).toEqual([true, false]);
  expect(leftAfter(62, quotes)).toEqual([false, false]);

  // Nobody loses what they wrote in the first weeks of a new shop, in which nobody has chosen anything.
  store.open(configTable).removeAll({ shopId: FIRST_ID });
  const first = await write();
  expect(leftAfter(62 + 29, [first])).toEqual([true]);
  expect(leftAfter(62 + 32, [first])).toEqual([false]);
});
