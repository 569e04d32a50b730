import type { Shop } from '#model/shop';
import { table } from '../frame/store.ts';

export const shopTable = table<Shop>('shop', ['subdomain']);
