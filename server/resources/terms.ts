import type { Call, Resource } from '../frame/resource.ts';
import { UPDATE_SETTINGS } from '../frame/rights.ts';
import { correctTerms, isOnInvoices, noteFirstTerms, type ShopName } from '../rules/terms.ts';
import { shopFields, shopTable } from '../tables/shop.ts';

const { companyName, addressStreet, addressCity, addressState, addressZip, registrationNumber } = shopFields;
const nameFields = { companyName, addressStreet, addressCity, addressState, addressZip, registrationNumber };

/** What stands on invoices stays, unless it was wrong then. */
const resource: Resource = ({ post, store }) => {
  for (const { id } of store.open(shopTable).find({})) noteFirstTerms(store, id);

  const namesIn = (call: Call): ShopName => call.changes(nameFields, {});

  post('/shop/terms/isOnInvoices', UPDATE_SETTINGS, (call) => isOnInvoices(store, call.shopId, namesIn(call)));

  post('/shop/terms', UPDATE_SETTINGS, (call) => {
    correctTerms(store, call.shopId, namesIn(call));
    return true;
  });
};
export default resource;
