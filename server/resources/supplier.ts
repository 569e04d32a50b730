import type { Resource } from '../frame/resource.ts';
import { READ_SUPPLIERS } from '../frame/rights.ts';
import { suppliers } from '../rules/suppliers.ts';
import { shopSupplierTable } from '../tables/supplier.ts';

const resource: Resource = ({ get, store }) => {
  const accounts = store.open(shopSupplierTable);

  get('/parts/supplier/all', 'ANY_WORKER', () => suppliers);
  // An order may hold the code of an account in place of a supplier's.
  get('/parts/supplier/:id', 'ANY_WORKER', (call) => suppliers.find(({ id }) => id === call.params.id));

  get('/shopSupplier/:shopId/findByShop', READ_SUPPLIERS, (call) => accounts.find({ shopId: call.ownShop() }));
};
export default resource;
