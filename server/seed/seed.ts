import { join } from 'node:path';
import { hashed } from '../frame/access.ts';
import { defaultsOf } from '../frame/modules.ts';
import type { Store } from '../frame/store.ts';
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
  if (versionOf(store) === HOURS_AS_LINES) {
    store.transaction(() => {
      new WorkedHours(store).takeInAll();
      store.database.exec(`PRAGMA user_version = ${PARTS_LEFT_BEHIND}`);
    });
  }
  if (versionOf(store) === PARTS_LEFT_BEHIND) {
    store.transaction(() => {
      if (!isNew) tidyShelves(store);
      store.database.exec('PRAGMA user_version = 3');
    });
  }
}

const versionOf = (store: Store) => store.database.prepare('PRAGMA user_version').get()!.user_version;
/** Whose hours were worked stood on the lines themselves. */
const HOURS_AS_LINES = 1;
/** Parts that nobody had picked up stayed in stock when their cars left. */
const PARTS_LEFT_BEHIND = 2;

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
