import type { Shop } from '#model/shop';
import type { ShopSupplier, SupplierRegistrationField } from '#model/supplier';
import { exampleNote } from '../catalogue/example.ts';
import { Failure, invalid } from '../frame/failure.ts';
import { optionalText } from '../frame/fields.ts';
import type { Call, Resource, Sent } from '../frame/resource.ts';
import { READ_SUPPLIERS, UPDATE_SETTINGS } from '../frame/rights.ts';
import { nearestStores, SupplierAccounts } from '../rules/supplier-accounts.ts';
import { shopTable } from '../tables/shop.ts';

type Field = SupplierRegistrationField;

const ADVANCE = '/parts/supplier/ADVN_DIR/request';
const LONGEST = 200;

const formFor = ({ companyName, phones, addressStreet, addressCity, addressZip }: Shop, email: string): Field[] =>
  Object.entries({
    companyName,
    contact: '',
    phone: phones[0] ?? '',
    email,
    address: [addressStreet, addressCity, addressZip].filter(Boolean).join(', '),
    taxNumber: '',
    nearestStoreDistance: '1.8 mi',
  }).map(([internalName, value]) => ({
    internalName,
    value,
    label: `LBL.SUPPLIER_FORM.${internalName.toUpperCase()}`,
  }));

/** What can't be done without is an error, what only looks odd a warning. */
function verdictOn({ internalName, value }: Sent<Field>): Pick<Field, 'status' | 'statusLabel'> {
  const text = String(value ?? '').trim();
  if (!text || text.length > LONGEST) return { status: 'ERROR', statusLabel: 'LBL.SUPPLIER_FORM.MISSING' };
  if (internalName === 'email' && !/^\S+@\S+\.\S+$/.test(text)) {
    return { status: 'ERROR', statusLabel: 'LBL.SUPPLIER_FORM.WRONG_EMAIL' };
  }
  if (internalName === 'phone' && text.replace(/\D/g, '').length < 10) {
    return { status: 'WARN', statusLabel: 'LBL.SUPPLIER_FORM.SHORT_PHONE' };
  }
  return { status: 'OK', statusLabel: null };
}

/** The suppliers' own systems, where a shop registers and signs in. */
const resource: Resource = ({ get, post, store, secrets, settings, outbox }) => {
  const accounts = new SupplierAccounts({ store, secrets, settings });
  const shopOf = ({ shopId }: Call) => store.open(shopTable).get(shopId)!;
  const write = (to: string, subject: string, text: string) =>
    outbox.send({ mediaType: 'EMAIL', to, subject, text: `${text}\n\n${exampleNote()}` });

  post('/nexpart/validate/account', UPDATE_SETTINGS, (call) => {
    const { username, password } = call.body<ShopSupplier>();
    return accounts.isRight(username, password);
  });

  post('/napa/validateCredentials', UPDATE_SETTINGS, (call) => {
    const { storeId, password } = call.body<{ storeId?: string; password?: string }>();
    const isKnown = nearestStores('NAPA').some((store) => store.storeId === String(storeId ?? '').trim());
    if (!isKnown || !accounts.isRight(storeId, password)) {
      throw new Failure(409, 'NAPA.ERROR', 'WRONG_LOGIN', 'NAPA does not accept this shop ID and password.');
    }
    return true;
  });

  // Advance Auto Parts

  const validated = (call: Call): Sent<Field>[] => {
    const fields = call.list<Field>();
    if (!fields.length) throw invalid('The form is empty.');
    return fields.map((field) => ({ ...field, ...verdictOn(field) }));
  };

  get(`${ADVANCE}/form`, READ_SUPPLIERS, (call) => formFor(shopOf(call), call.worker.email));
  post(`${ADVANCE}/validate`, UPDATE_SETTINGS, validated);
  post(ADVANCE, UPDATE_SETTINGS, (call) => {
    const fields = validated(call);
    if (fields.some(({ status }) => status === 'ERROR')) throw invalid('The form is not complete.');
    const email = fields.find(({ internalName }) => internalName === 'email')?.value;
    write(
      String(email),
      'Your Advance Auto Parts account',
      `Welcome! Your user name is shop-${call.shopId}. Your password is the one of Korvex's demonstration.`,
    );
    return true;
  });

  // PartsTech

  post('/partstech/ssu/signUp', UPDATE_SETTINGS, (call) => {
    const { userName, password, ein } = call.body<Record<string, unknown>>();
    const texts = [userName, password, ein].map((value) => (typeof value === 'string' ? value.trim() : ''));
    if (texts.some((value) => !value || value.length > LONGEST)) throw invalid('The form is not complete.');
    accounts.openPartsTech(texts[0], String(password));
    write(texts[0], 'Your PartsTech account', 'Welcome! Your account is active.');
    return true;
  });

  post('/partstech/ssu/findSuppliers', READ_SUPPLIERS, (call) =>
    accounts.synchronize(call.shopId, optionalText.read(call.body<{ password: string }>().password ?? '', 'password')),
  );

  post('/partstech/ssu/availableLocations', READ_SUPPLIERS, (call) =>
    nearestStores(String(call.body<ShopSupplier>().supplierId ?? '')),
  );

  post('/partstech/ssu/newSupplierRequest', UPDATE_SETTINGS, (call) => {
    const { request } = call.body<{ request?: unknown }>();
    if (typeof request !== 'string' || !request) throw invalid('A text was expected.');
    write('suppliers@partstech.example', `A supplier for ${shopOf(call).companyName}`, request.slice(0, 1000));
    return 'OK';
  });
};
export default resource;
