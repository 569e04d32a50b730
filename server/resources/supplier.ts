import type { SupplierStore } from '#model/supplier';
import { storesOf } from '../catalogue/offers.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { READ_SUPPLIERS } from '../frame/rights.ts';
import { fold } from '../frame/texts.ts';
import { suppliers } from '../rules/suppliers.ts';
import { shopSupplierTable } from '../tables/supplier.ts';

/** Those one can buy from, by any part of their names. */
function suppliersNamed(call: Call) {
  const typed = fold(call.params.name ?? '');
  return suppliers.filter(
    ({ parentId, status, nameFull }) => parentId !== 'ROOT' && status === 'ON' && fold(nameFull).includes(typed),
  );
}

const resource: Resource = ({ get, store }) => {
  const accounts = store.open(shopSupplierTable);

  get('/parts/supplier/all', 'ANY_WORKER', () => suppliers);
  get('/parts/supplier/nameshort', 'ANY_WORKER', suppliersNamed);
  get('/parts/supplier/nameshort/:name', 'ANY_WORKER', suppliersNamed);
  // An order may hold the code of an account in place of a supplier's.
  get('/parts/supplier/:id', 'ANY_WORKER', (call) => suppliers.find(({ id }) => id === call.params.id));
  get('/parts/nearestShops/:id', READ_SUPPLIERS, (call): SupplierStore[] => storesOf(call.params.id));

  get('/shopSupplier/:shopId/findByShop', READ_SUPPLIERS, (call) => accounts.find({ shopId: call.ownShop() }));
};
export default resource;
