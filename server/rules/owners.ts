import type { VehicleInspection } from '#model/inspection';
import { type Owner, PLACEHOLDER_OWNER_ID } from '#model/owner';
import { readRecord } from '../frame/fields.ts';
import type { OfShop } from '../frame/resource.ts';
import type { HasId, Store } from '../frame/store.ts';
import { connectionFields, connectionTable, ownerTable } from '../tables/owner.ts';
import { priceCalcTable } from '../tables/price-calc.ts';
import { IS_ORDINARY, repairTable, type StoredRepair } from '../tables/repair.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { visitOf } from './inspections.ts';

/** The shop's own calculation, which its customers start with. */
export function defaultPriceCalc(store: Store, shopId: number): number | null {
  return store.open(priceCalcTable).first({ shopId, relatedTo: 'D' })?.id ?? null;
}

/** Whom a repair is for. */
export function customerOf(
  store: Store,
  { ownerId, vehicleId }: Pick<StoredRepair, 'ownerId' | 'vehicleId'>,
): OfShop<Owner> | undefined {
  const id = ownerId ?? store.open(vehicleTable).get(vehicleId)?.ownerId;
  return id && id !== PLACEHOLDER_OWNER_ID ? store.open(ownerTable).get(id) : undefined;
}

/** What is for them, the newest first: quotes, too. */
export const repairsFor = (store: Store, ownerId: number): StoredRepair[] =>
  store.open(repairTable).query(
    `(ownerId = ? OR (ownerId IS NULL AND vehicleId IN (SELECT id FROM vehicle WHERE ownerId = ?)))
     AND ${IS_ORDINARY} ORDER BY timeStarted DESC, id DESC`,
    [ownerId, ownerId],
  );

/** Whom an inspection was for. */
export function inspectedFor(
  store: Store,
  inspection: Pick<VehicleInspection, 'repairItemId' | 'vehicleId'>,
): OfShop<Owner> | undefined {
  return customerOf(store, visitOf(store, inspection) ?? inspection);
}

/** A number that nobody has holds the place of one. */
export const withoutPhone = ({ id }: HasId): Pick<Owner, 'phone'> => ({ phone: `T-${id}` });

/** A new customer of the shop. */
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
  return owners.merge({ id, ...(phone ? {} : withoutPhone({ id })) });
}
