import { hashed } from '../frame/access.ts';
import type { Store } from '../frame/store.ts';
import { seedCustomers } from './customers.ts';
import { seedShop } from './shop.ts';

/** Fills an empty database with the demonstration shop; an existing one is left alone. */
export async function seed(store: Store, passcode: string): Promise<void> {
  const { user_version: version } = store.database.prepare('PRAGMA user_version').get()!;
  if (version !== 0) return;
  const secret = await hashed(passcode);
  // A start that is broken off leaves nothing behind.
  store.transaction(() => {
    seedCustomers(store, seedShop(store, secret));
    store.database.exec('PRAGMA user_version = 1');
  });
}
