import { type Owner, type OwnerConnection, PLACEHOLDER_OWNER_ID } from '#model/owner';
import { AppSection } from '#model/worker';
import { Failure } from '../frame/failure.ts';
import { type Fields, number, optionalText, readFields, readRecord, reference, text, value } from '../frame/fields.ts';
import type { Call, OfShop, Resource } from '../frame/resource.ts';
import { type HasId, type Store, table } from '../frame/store.ts';
import { openOrders } from '../rules/repairs.ts';
import { publicKeyTable } from './chat.ts';
import { defaultPriceCalc, priceCalcTable, shopRateTable } from './price-calc.ts';
import { ShopConfigs } from './shop-config.ts';
import { removeVehicle, vehicleTable } from './vehicle.ts';
import { digitsOf } from './worker.ts';

export const ownerTable = table<OfShop<Owner>>('owner', ['shopId', 'phone', 'email']);
export const connectionTable = table<OwnerConnection & HasId>('owner_connection', [
  'ownerId',
  'pricecalcId',
  'shopRateId',
]);

/** The customer app's code is not among them: the client makes one that is easily guessed. */
export const ownerFields: Fields<Omit<Owner, 'id' | 'phone' | 'code' | 'vehicles'>> = {
  nameFirst: text,
  nameLast: text,
  email: text,
  emailUse: optionalText,
  phoneOs: optionalText,
  appId: optionalText,
  birthday: value,
  companyName: text,
  language: text,
  otherName: optionalText,
  otherPhone: optionalText,
  addressStreet: text,
  addressCity: text,
  addressState: text,
  addressZip: text,
  addressCountry: optionalText,
  shopLink: optionalText,
};
const connectionFields: Fields<Omit<OwnerConnection, 'id' | 'ownerId' | 'shopId'>> = {
  dateInit: optionalText,
  feedback: optionalText,
  numberVisits: number,
  pricecalcId: reference,
  rate: optionalText,
  shopRateId: reference,
  status: optionalText,
};

const unknownOwner = () => new Failure(404, 'MAIN.ERROR', 'NOT_FOUND', 'There is no such customer.');
const notConnected = () =>
  new Failure(404, 'OWNER.ERROR', 'NOT_CONNECTED', 'This customer is known, but not connected with your shop.');
const phoneTaken = () =>
  new Failure(409, 'OWNER.ERROR', 'PHONE_DUPLICATE', 'Another customer already has this phone number.');
const hasOpenOrder = (number: number) =>
  new Failure(409, 'OWNER.ERROR', 'OPEN_REPAIR', `Repair order ${number} is not finished. Finish or delete it first.`);

/** A new customer of the shop. Without a phone number, one that nobody has holds its place. */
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
  return owners.merge({ id, phone: phone || `T-${id}` });
}

const resource: Resource = ({ get, post, put, delete: remove, store, secrets }) => {
  const configs = new ShopConfigs(store, secrets);
  const owners = store.open(ownerTable);
  const connections = store.open(connectionTable);
  const vehicles = store.open(vehicleTable);
  const { CUSTOMERS_AND_VEHICLES } = AppSection;

  if (!owners.get(PLACEHOLDER_OWNER_ID)) {
    owners.insert({ ...readRecord(ownerFields, {}), id: PLACEHOLDER_OWNER_ID, phone: 'T-1', shopId: 0 });
  }

  get('/owner/:id', (call) =>
    call.id() === PLACEHOLDER_OWNER_ID ? owners.get(PLACEHOLDER_OWNER_ID) : call.own(owners, call.id()),
  );

  get('/owner', (call) => {
    const phone = digitsOf(call.query.phone);
    const email = call.query.email?.trim();
    const found = phone ? owners.find({ phone }) : email ? owners.query('fold(email) = fold(?)', [email]) : [];
    const own = found.find((owner) => owner.shopId === call.shopId) ?? withoutCountryCode(call, phone);
    if (own) return own;
    throw found.length ? notConnected() : unknownOwner();
  });

  /** The number may come without its country's code. */
  function withoutCountryCode(call: Call, phone: string): OfShop<Owner> | undefined {
    if (phone.length < 7) return undefined;
    const ending = "shopId = ? AND phone NOT LIKE 'T%' AND substr(phone, -?) = ?";
    const found = owners.query(ending, [call.shopId, phone.length, phone]);
    return found.length === 1 ? found[0] : undefined;
  }

  function freePhone(shopId: number, typed: unknown, ownerId?: number): string {
    const phone = digitsOf(typed);
    if (phone && owners.find({ shopId, phone }).some((owner) => owner.id !== ownerId)) throw phoneTaken();
    return phone;
  }

  post('/owner', { right: [CUSTOMERS_AND_VEHICLES, 'myCreate'] }, (call) => {
    const body = call.body<Partial<Owner>>();
    const phone = freePhone(call.shopId, body.phone);
    const owner = readRecord(ownerFields, body);
    const preferred = configs.get(call.shopId, 'CUSTOMIZATION', 'PREFERRED_LANGUAGE')?.paramValue;
    const language = owner.language || preferred || 'EN';
    return store.transaction(() => addOwner(store, call.shopId, { ...owner, language, phone }));
  });

  put('/owner', { right: [CUSTOMERS_AND_VEHICLES, 'myUpdate'] }, (call) => {
    const body = call.body<Partial<Owner>>();
    const { id, phone } = call.own(owners, body.id);
    // What stands for no phone comes back unchanged, and an empty number erases none.
    const isTyped = !String(body.phone ?? '').startsWith('T');
    const typed = isTyped ? freePhone(call.shopId, body.phone, id) : '';
    return owners.merge({ ...readFields(ownerFields, body), id, phone: typed || phone });
  });

  // The tie to the shop

  get('/owner/:id/connection', (call) => connections.first({ ownerId: call.own(owners, call.id()).id }));

  put('/connection', { right: [CUSTOMERS_AND_VEHICLES, 'myUpdate'] }, (call) => {
    const body = call.body<Partial<OwnerConnection>>();
    const ownerId = call.own(owners, body.ownerId).id;
    const changes = readFields(connectionFields, body);
    if (changes.pricecalcId) call.own(store.open(priceCalcTable), changes.pricecalcId);
    if (changes.shopRateId) call.own(store.open(shopRateTable), changes.shopRateId);
    return connections.merge({ ...changes, id: connections.first({ ownerId })!.id });
  });

  // Leaving

  function checkRemovable(call: Call): OfShop<Owner> {
    const owner = call.own(owners, call.id());
    const [order] = vehicles.find({ ownerId: owner.id }).flatMap((vehicle) => openOrders(store, vehicle.id));
    if (order) throw hasOpenOrder(order.invoice || order.id);
    return owner;
  }

  get('/owner/:id/removable', { right: [CUSTOMERS_AND_VEHICLES, 'myDelete'] }, (call) => !!checkRemovable(call));

  remove('/owner/:id', { right: [CUSTOMERS_AND_VEHICLES, 'myDelete'] }, (call) => {
    const { id } = checkRemovable(call);
    store.transaction(() => {
      for (const vehicle of vehicles.find({ ownerId: id })) removeVehicle(store, vehicle.id);
      for (const connection of connections.find({ ownerId: id })) connections.remove(connection.id);
      store.open(publicKeyTable).remove(id);
      owners.remove(id);
    });
    return true;
  });
};
export default resource;
