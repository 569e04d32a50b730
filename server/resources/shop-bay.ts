import type { ShopBay } from '#model/shop-bay';
import type { Resource } from '../frame/resource.ts';
import { CREATE_SETTINGS, DELETE_SETTINGS, UPDATE_SETTINGS } from '../frame/rights.ts';
import { invalid } from '../frame/failure.ts';
import { formerBayTable, removeBay } from '../tables/former.ts';
import { shopBayFields, shopBayTable } from '../tables/shop-bay.ts';

const resource: Resource = ({ get, post, put, delete: remove, store }) => {
  const bays = store.open(shopBayTable);

  get('/shop/:shopId/bays', 'ANY_WORKER', (call) => bays.find({ shopId: call.ownShop() }));

  /** "Lift 2" comes before "Lift 10". */
  get('/shop/:shopId/bays/sorted', 'ANY_WORKER', (call) => {
    const shopId = call.ownShop();
    const former = call.query.former ? store.open(formerBayTable).find({ shopId }) : [];
    const inOrder = (one: ShopBay, other: ShopBay) =>
      one.title.localeCompare(other.title, undefined, { numeric: true });
    return [...bays.find({ shopId }), ...former].sort(inOrder);
  });

  post('/shopBay', CREATE_SETTINGS, (call) => {
    const bay = call.record(shopBayFields);
    if (!bay.title) throw invalid('A bay needs a name.');
    return bays.insert({ ...bay, shopId: call.shopId });
  });

  put('/shopBay', UPDATE_SETTINGS, (call) => {
    const former = call.own(shopBayTable, call.body<{ id?: number }>().id);
    return bays.merge({ ...call.changes(shopBayFields, former), id: former.id });
  });

  remove('/shopBay/:id', DELETE_SETTINGS, (call) => {
    removeBay(store, call.own(shopBayTable, call.id()));
    return true;
  });
};
export default resource;
