import type { Owner } from '#model/owner';
import { searchedPhone } from '#model/phone-numbers';
import { type Condition, contains } from '../frame/conditions.ts';
import type { OfShop } from '../frame/resource.ts';
import type { Store } from '../frame/store.ts';
import { fold } from '../frame/texts.ts';
import { FIRST_NAME, hasPhone, NAME, OTHER_PHONE, ownerTable, PHONE } from '../tables/owner.ts';
import { homeAt } from './places.ts';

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

/** Fewer digits are nobody's number. */
const SHORTEST = 7;

/** Whose own number that is, perhaps without the code of its country or area, and on whose records it also stands. */
export function callersFrom(store: Store, shopId: number, phone: string) {
  const owners = store.open(ownerTable);
  const own = phone ? owners.find({ shopId, phone }) : [];
  const sought = searchedPhone(phone, homeAt(store, shopId));
  if (sought.length < SHORTEST) return { own, others: [] };
  const isTheirs: Condition = ['substr(phone, -?) = ?', sought.length, sought];
  if (!own.length) own.push(...owners.search([['shopId = ?', shopId], contains(PHONE, sought), isTheirs]));
  // It stands there as people write it, perhaps with a word or another number beside it.
  const isThere = new RegExp(`${[...sought].join('[^\\da-z]*')}(?!\\d)`, 'i');
  const others = owners
    .search([['shopId = ?', shopId], contains(OTHER_PHONE, sought)])
    .filter(({ id, otherPhone }) => isThere.test(otherPhone!) && !own.some((one) => one.id === id));
  return { own, others };
}

/** Customers with the same first and last name. */
export function namesakesOf(store: Store, shopId: number, { nameFirst, nameLast }: Partial<Owner>): OfShop<Owner>[] {
  const [first, last] = [nameFirst, nameLast].map((name) => fold(name).trim());
  if (!first || !last) return [];
  return store.open(ownerTable).search([
    ['shopId = ?', shopId],
    [`${NAME} = ?`, last],
    [`${FIRST_NAME} = ?`, first],
  ]);
}
