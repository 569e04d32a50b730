/*
 * Lets a shop look up, add, correct, connect and delete its customers. The routes share the tables
 * opened at the top: owners holds the person, connections the tie to the shop with its rate and
 * price rule. A new or changed phone number goes through freePhone before the customer's own
 * record is written. A correction then runs on to invitations, links and open repair orders.
 * Asking whether a customer can go and deleting them both start with checkRemovable, so the two
 * refuse for the same unfinished order.
 */
import { customerName } from '#model/names';
import {
  type CorrectedOwner,
  type FoundOwner,
  type Owner,
  type OwnerConnection,
  PLACEHOLDER_OWNER_ID,
  realPhone,
  type Removable,
  wayTo,
} from '#model/owner';
import { isFinished } from '#model/repair-status';
import { folded } from '../frame/conditions.ts';
import { Failure, withDetails } from '../frame/failure.ts';
import { phoneNumber, readRecord } from '../frame/fields.ts';
import type { Call, OfShop, Resource } from '../frame/resource.ts';
import {
  CREATE_CUSTOMERS,
  DELETE_CUSTOMERS,
  FIND_CUSTOMERS,
  READ_CUSTOMERS,
  UPDATE_CUSTOMERS,
} from '../frame/rights.ts';
import { digitsOf, fold, phoneOf } from '../frame/texts.ts';
import { callersFrom, namesakesOf } from '../rules/callers.ts';
import { endLinks } from '../rules/customer-keys.ts';
import { Invitations } from '../rules/invitations.ts';
import { followGroup } from '../rules/labor-rates.ts';
import { homeAt } from '../rules/places.ts';
import { addOwner, repairsFor, withoutPhone } from '../rules/owners.ts';
import { finishedAlong } from '../rules/removable.ts';
import { openOrdersOf, removeOwner } from '../rules/removal.ts';
import { Repairs } from '../rules/repairs.ts';
import { followRule } from '../rules/sell-prices.ts';
import { ShopConfigs } from '../rules/shop-configs.ts';
import { connectionFields, connectionTable, ownerFields, ownerTable } from '../tables/owner.ts';
import { shopTable } from '../tables/shop.ts';
import { vehicleTable } from '../tables/vehicle.ts';

const unknownOwner = () => new Failure(404, 'MAIN.ERROR', 'NOT_FOUND', 'There is no such customer.');
/**
 * Differs from the plain 404 in that the phone or email did find a record, but none that the
 * asking shop may be given.
 */
const notConnected = () =>
  new Failure(404, 'OWNER.ERROR', 'NOT_CONNECTED', 'This customer is known, but not connected with your shop.');
/**
 * Thrown by freePhone for a holder within the same shop. Sending takesPhone=true moves the number
 * instead.
 */
const phoneTaken = () =>
  new Failure(409, 'OWNER.ERROR', 'PHONE_DUPLICATE', 'Another customer already has this phone number.');
/**
 * A question rather than a final refusal: the same request with isNew=true skips the check and
 * adds the customer.
 */
const phoneKnown = () => new Failure(409, 'OWNER.ERROR', 'PHONE_KNOWN', 'This number is on file for a customer.');
const nameKnown = () => new Failure(409, 'OWNER.ERROR', 'NAME_KNOWN', 'There is a customer with this name.');
/** The shop says whether one of them is meant. */
const orAnother = (failure: Failure, known: Owner[]) =>
  withDetails(failure, { theirs: { holder: customerName(known[0]) }, known });
/**
 * The number shown is the invoice number, or the order's id while it has no invoice.
 */
const hasOpenOrder = (number: number) =>
  new Failure(409, 'OWNER.ERROR', 'OPEN_REPAIR', `Repair order ${number} is not finished. Finish or delete it first.`);

const resource: Resource = ({ get, post, put, delete: remove, store, secrets, outbox }) => {
  const configs = new ShopConfigs({ store, secrets });
  const invitations = new Invitations({ store, secrets, outbox });
  const repairs = new Repairs({ store, secrets });
  const owners = store.open(ownerTable);
  const connections = store.open(connectionTable);

  // Inserted only when missing, so a later start keeps the row that is there. Its fields come from
  // reading an empty record.
  if (!owners.get(PLACEHOLDER_OWNER_ID)) {
    owners.insert({ ...readRecord(ownerFields, {}), id: PLACEHOLDER_OWNER_ID, phone: 'T-1', shopId: 0 });
  }

  get('/owner/:id', READ_CUSTOMERS, (call) => {
    // Answered before call.own, because the placeholder's row carries shop 0 and not the shop that
    // asks.
    if (call.id() === PLACEHOLDER_OWNER_ID) return owners.get(PLACEHOLDER_OWNER_ID);
    const owner = call.own(ownerTable, call.id());
    const phone = phoneOf(realPhone(owner.phone));
    // Looks for a second customer only if the stored number changes when it is normalized. If both
    // forms are equal, the search would find this very owner and name them as the holder of their
    // own number.
    const holder = phone && phone !== owner.phone ? owners.first({ shopId: owner.shopId, phone }) : undefined;
    return holder ? { ...owner, phoneHolder: customerName(holder) } : owner;
  });

  /** Of any shop; an index has each one's together. */
  const byEmail = (email: string) =>
    store
      .open(shopTable)
      .find({})
      .flatMap(({ id }) =>
        owners.search(
          [
            ['shopId = ?', id],
            [`${folded('email')} = ?`, fold(email)],
          ],
          'id DESC',
        ),
      );

  /** `several`: whoever asks can choose among those who may be meant. */
  get('/owner', FIND_CUSTOMERS, (call): FoundOwner => {
    const { shopId, query } = call;
    const phone = phoneOf(query.phone);
    const email = query.email?.trim();
    // Searched across shops on purpose: a hit elsewhere is what turns the answer from unknown into
    // not connected. A phone number wins over an email, and with neither the list stays empty.
    const known = phone ? owners.find({ phone }) : email ? byEmail(email) : [];
    // By email the list is cut to one, the shop's newest record since byEmail sorts by falling id,
    // so there is never a choice to offer. By phone, callersFrom may return several.
    const { own, others } = phone
      ? callersFrom(store, shopId, phone)
      : { own: known.filter((owner) => owner.shopId === shopId).slice(0, 1), others: [] };
    const [first, ...rest] = [...own, ...others];
    if (!first) throw known.length ? notConnected() : unknownOwner();
    // A single clear match comes back without an others field, even if the caller sent
    // several=true.
    if (own.length === 1 && !others.length) return first;
    if (query.several === 'true') return { ...first, others: rest };
    // Whoever can't choose gets the one whose own number it is.
    if (own.length === 1 || !rest.length) return first;
    // Reached when nobody can choose and no single number decides, as with two own holders, or
    // with none and two others. Guessing would open the wrong customer, so the answer is the same
    // as for an unknown one.
    throw unknownOwner();
  });

  /** One that changes hands is taken from whoever had it. */
  function freePhone({ shopId, query }: Call, typed: unknown, ownerId?: number): string {
    const phone = phoneOf(typed, homeAt(store, shopId));
    // An empty number has no holders, so many customers can be without a phone. ownerId keeps a
    // customer from clashing with their own record.
    const holders = phone ? owners.find({ shopId, phone }).filter(({ id }) => id !== ownerId) : [];
    if (holders.length && query.takesPhone !== 'true') throw phoneTaken();
    // Each former holder loses the number first, and endLinks gets the record from before and
    // after that change.
    for (const holder of holders) endLinks(store, holder, owners.merge({ id: holder.id, ...withoutPhone(holder) }));
    return phone;
  }

  /** A driver or spouse gets a record of their own once somebody has said that they are new. `byName`: so does a namesake. */
  post('/owner', CREATE_CUSTOMERS, (call) => {
    const body = call.body<Partial<Owner>>();
    // The result replaces owner.phone when the record is added below, so the number is stored in
    // the form in which freePhone compared it.
    const phone = freePhone(call, body.phone);
    const owner = call.record(ownerFields);
    // Where nobody can say who is meant, two records are better than none.
    if (call.query.isNew !== 'true' && call.mayAsk) {
      // Old records lack the code of their country.
      const { own, others } = callersFrom(store, call.shopId, phone);
      if (own.length + others.length) throw orAnother(phoneKnown(), [...own, ...others]);
      // Reached only if the phone led to nobody, so a known number is reported before a known
      // name.
      const namesakes = call.query.byName === 'true' ? namesakesOf(store, call.shopId, owner) : [];
      if (namesakes.length) throw orAnother(nameKnown(), namesakes);
    }
    // The customer's own language comes first, then the shop's setting, then English. An empty
    // setting falls through as well.
    const preferred = configs.setting(call.shopId, 'CUSTOMIZATION', 'PREFERRED_LANGUAGE');
    const language = owner.language || preferred || 'EN';
    const added = addOwner(store, call.shopId, { ...owner, language, phone });
    invitations.begin(added);
    return added;
  });

  put('/owner', UPDATE_CUSTOMERS, (call): CorrectedOwner => {
    const body = call.body<Partial<Owner>>();
    const former = call.own(ownerTable, body.id);
    // What stands for no phone comes back unchanged, and an empty number erases none.
    const isTyped = digitsOf(realPhone(String(body.phone ?? '')));
    // Sent as undefined, the phone counts as not mentioned. A body whose phone holds no digits can
    // therefore correct a name without touching the number.
    const sent = { ...body, phone: isTyped ? body.phone : undefined };
    const changes = call.changes({ ...ownerFields, phone: phoneNumber }, former, sent);
    // Skipped for an unchanged number, so a correction of other fields isn't refused because
    // somebody else holds the same one.
    if (changes.phone !== former.phone) freePhone(call, changes.phone, former.id);
    const owner = owners.merge({ ...changes, id: former.id });
    invitations.follow(owner);
    // The search for an unfinished order runs only if endLinks reports that something ended. The
    // order's id is passed on only while wayTo still finds a way to reach the customer.
    const open =
      endLinks(store, former, owner) && repairsFor(store, owner.id).find(({ status }) => !isFinished({ status }));
    return { ...owner, newLinkTo: open && wayTo(owner) ? open.id : undefined };
  });

  // The tie to the shop

  get('/owner/:id/connection', READ_CUSTOMERS, (call): OwnerConnection | undefined =>
    call.id() === PLACEHOLDER_OWNER_ID
      ? { ...readRecord(connectionFields, {}), id: null, ownerId: PLACEHOLDER_OWNER_ID, shopId: call.shopId }
      : connections.first({ ownerId: call.own(ownerTable, call.id()).id }),
  );

  put('/connection', UPDATE_CUSTOMERS, (call) => {
    const ownerId = call.own(ownerTable, call.body<Partial<OwnerConnection>>().ownerId).id;
    // Relies on every customer having a connection row, as there is no branch for a missing one.
    const former = connections.first({ ownerId })!;
    const connection = connections.merge({ ...call.changes(connectionFields, former), id: former.id });
    const orders = repairsFor(store, ownerId);
    // Each pair is the value before and after, so the helpers can tell what to replace in the
    // customer's orders. They return the orders they changed, and just those are added up again.
    const changed = [
      ...followGroup(store, orders, [former.shopRateId, connection.shopRateId]),
      ...followRule(store, orders, [former.pricecalcId, connection.pricecalcId]),
    ];
    for (const { id } of changed) repairs.addUp(id);
    return connection;
  });

  // Leaving

  function checkRemovable(call: Call): OfShop<Owner> {
    const owner = call.own(ownerTable, call.id());
    // The first open order is enough to refuse, and its number tells the shop where to begin.
    const [order] = openOrdersOf(store, owner.id);
    if (order) throw hasOpenOrder(order.invoice || order.id);
    return owner;
  }

  get('/owner/:id/removable', DELETE_CUSTOMERS, (call): Removable => {
    const owner = checkRemovable(call);
    const shop = store.open(shopTable).get(call.shopId)!;
    // Without a vehicleId the answer has no vehicle field at all. With one, the vehicle passes
    // call.own before it is looked at.
    const { vehicleId } = call.query;
    return {
      owner: finishedAlong(store, ownerTable, owner, shop),
      ...(vehicleId && { vehicle: finishedAlong(store, vehicleTable, call.own(vehicleTable, vehicleId), shop) }),
    };
  });

  remove('/owner/:id', DELETE_CUSTOMERS, (call) => {
    const { id } = checkRemovable(call);
    removeOwner(store, id);
    return true;
  });
};
export default resource;
