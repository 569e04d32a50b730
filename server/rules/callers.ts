import type { Condition } from '../frame/conditions.ts';
import { contains } from '../frame/conditions.ts';
import type { Store } from '../frame/store.ts';
import { hasPhone, OTHER_PHONE, ownerTable, PHONE } from '../tables/owner.ts';

/** Customers that are looked up one by one. */
const FEW = 1000;

/** Customers by any digits of their phones. Most have the area's code: these are told one by one, in whatever order they are read. */
export function ofPhone(store: Store, shopId: number, digits: string): Condition {
  const [sql] = contains(PHONE, digits);
  store.open(ownerTable);
  const found = digits && store.prepare(`SELECT 1 FROM owner WHERE shopId = ? AND ${sql} LIMIT ${FEW + 1}`);
  if (!found || found.all(shopId, digits).length <= FEW) return hasPhone(shopId, digits);
  return [`(instr(${PHONE}, ?) > 0 OR instr(${OTHER_PHONE}, ?) > 0)`, digits, digits];
}
