/*
 * Finds the open orders that a change of the shop's taxes would affect, and what would change in
 * each. newTaxes decides for a single order, and ordersToTax uses it as a filter and describes
 * those that remain. Nothing is written here. The shop's row must already hold the new taxes,
 * while the former ones are passed in.
 */
import { personName, vehicleName } from '#model/names';
import type { OrderToTax, ShopTaxes } from '#model/shop';
import type { Store } from '../frame/store.ts';
import { ownerTable } from '../tables/owner.ts';
import { repairTable, type StoredRepair, UNFINISHED } from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { isRelied } from './relied.ts';

/**
 * A missing rate counts like zero.
 */
const isUntaxed = ({ taxPrcLabor, taxPrcParts }: Pick<StoredRepair, 'taxPrcLabor' | 'taxPrcParts'>) =>
  !taxPrcLabor && !taxPrcParts;

/**
 * What an open order would take over of the shop's new taxes: what was still the former one, or all where it has none.
 * Nothing once its customer has approved or paid something.
 */
export function newTaxes(store: Store, order: StoredRepair, former: ShopTaxes): Partial<StoredRepair> | undefined {
  const { taxLabor, taxParts } = store.open(shopTable).get(order.shopId!)!;
  const isNew = isUntaxed(order);
  // Labor and parts are judged apart: with former rates of 8 and 8, an order with 8 and 5 takes
  // over the new labor rate and keeps its 5.
  const changes = {
    ...((isNew || order.taxPrcLabor === (former.taxLabor ?? 0)) && { taxPrcLabor: taxLabor ?? 0 }),
    ...((isNew || order.taxPrcParts === (former.taxParts ?? 0)) && { taxPrcParts: taxParts ?? 0 }),
  };
  const { taxPrcLabor, taxPrcParts } = { ...order, ...changes };
  const isSame = taxPrcLabor === order.taxPrcLabor && taxPrcParts === order.taxPrcParts;
  // Undefined rather than an empty object, since ordersToTax filters by whether there is a result.
  return isSame || isRelied(store, order) ? undefined : changes;
}

export function ordersToTax(store: Store, shopId: number, former: ShopTaxes): OrderToTax[] {
  const orders = store.open(repairTable).query(`${UNFINISHED} AND invoice > 0`, [shopId]);
  return orders
    .filter((order) => newTaxes(store, order, former))
    .map((order) => {
      const car = store.open(vehicleTable).get(order.vehicleId);
      const owner = car && store.open(ownerTable).get(car.ownerId ?? 0);
      const customer = personName(owner) || owner?.companyName || '';
      const { id, invoice } = order;
      // Tells whether the order has no tax at present, before any change is applied.
      return { id, invoice, customer, vehicle: vehicleName(car), isUntaxed: isUntaxed(order) };
    });
}
