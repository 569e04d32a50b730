/*
 * Serves the bays of a shop. Listing and editing come from serveList, with removeBay in place of
 * the usual removal; added to them is a sorted list that can include former bays.
 */
import type { ShopBay } from '#model/shop-bay';
import type { Resource } from '../frame/resource.ts';
import { formerBayTable, removeBay } from '../tables/former.ts';
import { shopBayFields, shopBayTable } from '../tables/shop-bay.ts';
import { serveList } from './settings-list.ts';

const resource: Resource = (api) => {
  const { get, store } = api;
  serveList(api, {
    all: '/shop/:shopId/bays',
    one: '/shopBay',
    table: shopBayTable,
    fields: shopBayFields,
    remove: removeBay,
  });

  /** "Lift 2" comes before "Lift 10". */
  get('/shop/:shopId/bays/sorted', 'ANY_WORKER', (call) => {
    const shopId = call.ownShop();
    const former = call.query.former ? store.open(formerBayTable).find({ shopId }) : [];
    const inOrder = (one: ShopBay, other: ShopBay) =>
      one.title.localeCompare(other.title, undefined, { numeric: true });
    // The spread makes a new array, so sorting in place leaves the lists from the store as they
    // were.
    return [...store.open(shopBayTable).find({ shopId }), ...former].sort(inOrder);
  });
};
export default resource;
