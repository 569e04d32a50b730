import type { Shop, ShopTimetable } from '#model/shop';
import { type HasId, table } from '../frame/store.ts';

export const shopTable = table<Shop>('shop', ['subdomain'], { kept: true });
/** Filed under the shop's id. */
export const timetableTable = table<ShopTimetable & HasId>('timetable');
