import type { Integration } from '#model/integration';
import type { OfShop } from '../frame/resource.ts';
import { table } from '../frame/store.ts';

export type StoredLink = OfShop<Integration & { service: string; packageName: string }>;

/** The shop's links to outside services, one a package. */
export const integrationTable = table<StoredLink>('integration', ['shopId', 'service']);
