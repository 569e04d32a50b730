import { join } from 'node:path';
import { shopSettings } from '#model/shop-config';
import { hashed } from '../frame/access.ts';
import { defaultsOf } from '../frame/modules.ts';
import type { Store } from '../frame/store.ts';
import { configTable } from '../rules/shop-configs.ts';
import { keepAll } from '../rules/order-concerns.ts';
import { WorkedHours } from '../rules/worked-hours.ts';
import { seedCustomers } from './customers.ts';
import { tidyShelves } from './leftovers.ts';
import { seedShop } from './shop.ts';

/** A file in areas/ exports one of these by default and is found by itself; customers, cars and repairs are there. */
export type Seed = (store: Store, shopId: number) => void;

/** Fills an empty database with the demonstration shop; one from before is brought up to date. */
export async function seed(store: Store, passcode: string): Promise<void> {
  const isNew = versionOf(store) === 0;
  if (isNew) await fill(store, passcode);
  for (let version = versionOf(store); version <= steps.length; version++) {
    store.transaction(() => {
      steps[version - 1](store, isNew);
      store.database.exec(`PRAGMA user_version = ${version + 1}`);
    });
  }
}

const versionOf = (store: Store) => Number(store.database.prepare('PRAGMA user_version').get()!.user_version);

/** What brings a file from before up to date, the oldest change first. */
const steps: readonly ((store: Store, isNew: boolean) => void)[] = [
  // Whose hours were worked stood on the lines themselves.
  (store) => new WorkedHours(store).takeInAll(),
  // Parts that nobody had picked up stayed in stock when their cars left.
  (store, isNew) => {
    if (!isNew) tidyShelves(store);
  },
  // Quotes lived for a day where nobody had chosen anything.
  (store) => {
    const configs = store.open(configTable);
    const chosen = { appArea: 'QUOTA_REPAIR', paramName: 'TIME_TO_LIVE', paramValue: '86400000' };
    const paramValue = String(shopSettings.QUOTA_REPAIR.TIME_TO_LIVE);
    for (const { id } of configs.find(chosen)) configs.merge({ id, paramValue });
  },
  // Finished repairs followed what became of their concerns, and of the photos of damage.
  (store) => keepAll(store),
];

async function fill(store: Store, passcode: string): Promise<void> {
  const secret = await hashed(passcode);
  const areas = await defaultsOf<Seed>(join(import.meta.dirname, 'areas'));
  // A start that is broken off leaves nothing behind.
  store.transaction(() => {
    const shopId = seedShop(store, secret);
    seedCustomers(store, shopId);
    for (const seedArea of areas) seedArea(store, shopId);
    store.database.exec('PRAGMA user_version = 1');
  });
}
