import { type ShopSupplier, type ShopSupplierStatus, type SupplierCredentialField } from '#model/supplier';
import { nameIn } from '../catalogue/names.ts';
import { invalid } from '../frame/failure.ts';
import { type Fields, oneOf, optionalText, text } from '../frame/fields.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { DELETE_SETTINGS, READ_SUPPLIERS, UPDATE_SETTINGS } from '../frame/rights.ts';
import { fold } from '../frame/texts.ts';
import { nearestStores, SupplierAccounts } from '../rules/supplier-accounts.ts';
import { SupplierBaskets } from '../rules/supplier-baskets.ts';
import { suppliers } from '../rules/suppliers.ts';
import { shopSupplierTable, type StoredAccount } from '../tables/supplier.ts';

const statuses: ShopSupplierStatus[] = ['submit', 'link', 'off', 'on'];
const accountFields: Fields<Omit<ShopSupplier, 'id' | 'shopId' | 'password' | 'credentials'>> = {
  supplierId: text,
  preference: optionalText,
  username: optionalText,
  subscriptionLevel: optionalText,
  subscriptionCode: optionalText,
  entryId: optionalText,
  locationId: optionalText,
  status: oneOf(statuses, 'submit'),
};

/** Those one can buy from, by any part of their names. */
function suppliersNamed(call: Call) {
  const typed = fold(call.params.name ?? '');
  return suppliers.filter(
    ({ parentId, status, nameFull }) => parentId !== 'ROOT' && status === 'ON' && fold(nameFull).includes(typed),
  );
}

/** The password, and what else the supplier has asked for. */
function loginIn(call: Call) {
  const { password, credentials } = call.body<Partial<ShopSupplier>>();
  const fields = credentials ? call.list<SupplierCredentialField>(credentials) : undefined;
  return {
    password: optionalText.read(password ?? '', 'password'),
    credentials: fields?.map(({ label, type, value }) => ({
      label: text.read(label, 'label'),
      type: text.read(type, 'type'),
      value: optionalText.read(value ?? '', 'value'),
    })),
  };
}

const resource: Resource = ({ get, post, put, delete: remove, store, secrets, settings }) => {
  const accounts = new SupplierAccounts({ store, secrets, settings });
  const baskets = new SupplierBaskets({ store, secrets });

  get('/parts/supplier/all', 'ANY_WORKER', ({ worker }) =>
    suppliers.map((supplier) => ({ ...supplier, nameFull: nameIn(worker.language, supplier.nameFull) })),
  );
  get('/parts/supplier/nameshort', 'ANY_WORKER', suppliersNamed);
  get('/parts/supplier/nameshort/:name', 'ANY_WORKER', suppliersNamed);
  // An order may hold the code of an account in place of a supplier's.
  get('/parts/supplier/:id', 'ANY_WORKER', (call) => suppliers.find(({ id }) => id === call.params.id));
  get('/parts/nearestShops/:id', READ_SUPPLIERS, (call) => nearestStores(call.params.id));

  // The shop's accounts

  get('/shopSupplier/:shopId/findByShop', READ_SUPPLIERS, (call) => accounts.all(call.ownShop()));

  function change(call: Call, former: StoredAccount): ShopSupplier {
    const { supplierId, ...changes } = call.changes(accountFields, former);
    if (supplierId && supplierId !== former.supplierId) throw invalid('An account stays with its supplier.');
    return accounts.save({ ...former, ...changes }, loginIn(call));
  }

  post('/shopSupplier', UPDATE_SETTINGS, (call) => {
    const account = call.record(accountFields);
    if (!suppliers.some(({ id }) => id === account.supplierId)) throw invalid('There is no such supplier.');
    // Two devices may both find it missing.
    const former = accounts.sameAs(call.shopId, account.supplierId);
    if (former) return change(call, former);
    return accounts.save({ ...account, shopId: call.shopId, password: null, credentials: null }, loginIn(call));
  });

  put('/shopSupplier', UPDATE_SETTINGS, (call) =>
    change(call, call.own(shopSupplierTable, call.body<Partial<ShopSupplier>>().id)),
  );

  remove('/shopSupplier/:id', DELETE_SETTINGS, (call) => {
    const account = call.own(shopSupplierTable, call.id());
    baskets.close(account);
    store.open(shopSupplierTable).remove(account.id);
    return true;
  });
};
export default resource;
