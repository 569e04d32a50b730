import type { Owner } from '#model/owner';
import { readRecord } from '../frame/fields.ts';
import type { OfShop } from '../frame/resource.ts';
import type { Store } from '../frame/store.ts';
import { connectionFields, connectionTable, ownerTable } from '../tables/owner.ts';
import { priceCalcTable } from '../tables/price-calc.ts';

/** The shop's own calculation, which its customers start with. */
export function defaultPriceCalc(store: Store, shopId: number): number | null {
  return store.open(priceCalcTable).first({ shopId, relatedTo: 'D' })?.id ?? null;
}

/** A new customer of the shop. Without a phone number, one that nobody has holds its place. */
export function addOwner(store: Store, shopId: number, owner: Omit<Owner, 'id'>): OfShop<Owner> {
  const owners = store.open(ownerTable);
  const { id, phone } = owners.insert({ ...owner, shopId });
  store.open(connectionTable).insert({
    ...readRecord(connectionFields, {
      dateInit: new Date().toISOString(),
      pricecalcId: defaultPriceCalc(store, shopId),
    }),
    ownerId: id,
    shopId,
  });
  return owners.merge({ id, phone: phone || `T-${id}` });
}
