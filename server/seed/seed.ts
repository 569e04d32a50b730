import type { Store } from '../frame/store.ts';
import { seedCustomers } from './customers.ts';
import { seedShop, shopTable } from './shop.ts';

/** Fills an empty database with the demonstration shop; an existing one is left alone. */
export async function seed(store: Store, passcode: string): Promise<void> {
  const { user_version: version } = store.database.prepare('PRAGMA user_version').get()!;
  if (version !== 0) return;
  await seedShop(store, passcode);
  const [{ id: shopId }] = store.open(shopTable).find({});
  store.transaction(() => seedCustomers(store, shopId));
  store.database.exec('PRAGMA user_version = 1');
}
