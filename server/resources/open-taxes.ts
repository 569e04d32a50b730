/*
 * Lists the open orders that a change of the shop's taxes concerns, and then brings the chosen
 * ones up to date. The client reads the list first and sends back the orders it wants changed,
 * together with the former taxes, against which newTaxes works out the changes of each.
 */
import type { ShopTaxes } from '#model/shop';
import type { Resource } from '../frame/resource.ts';
import { UPDATE_SETTINGS } from '../frame/rights.ts';
import { newTaxes, ordersToTax } from '../rules/open-taxes.ts';
import { Repairs } from '../rules/repairs.ts';
import { repairTable } from '../tables/repair.ts';

/** What becomes of the open orders when a shop's taxes change. */
const resource: Resource = ({ get, put, store, secrets }) => {
  const repairs = new Repairs({ store, secrets });
  // Takes a query, whose values are text, as well as a body: "8.25" becomes 8.25, and what is
  // missing or no number becomes 0.
  const taxesOf = (sent: unknown): ShopTaxes => {
    const { taxLabor, taxParts } = (sent ?? {}) as Partial<Record<keyof ShopTaxes, unknown>>;
    return { taxLabor: Number(taxLabor) || 0, taxParts: Number(taxParts) || 0 };
  };

  get('/shop/ordersToTax', UPDATE_SETTINGS, ({ shopId, query }) => ordersToTax(store, shopId, taxesOf(query)));

  put('/shop/ordersToTax', UPDATE_SETTINGS, (call) => {
    const { orders, former } = call.body<{ orders: { id: number }[]; former: ShopTaxes }>();
    for (const { id } of call.list<{ id: number }>(orders)) {
      // It may be gone since the list was read, or approved.
      const order = store.ofShop(call.shopId, repairTable, id);
      const changes = order && newTaxes(store, order, taxesOf(former));
      if (changes) repairs.update(order, changes);
    }
    return true;
  });
};
export default resource;
