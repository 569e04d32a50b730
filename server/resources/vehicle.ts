/*
 * Registers the routes for a shop's vehicles: listing, creating, changing, joining and deleting
 * them, looking them up by VIN or plate, and saving chosen configurations. The handlers share the
 * table handles opened once at the top. Creating may take over a stored vehicle that has no
 * customer instead of inserting a second one. When a vehicle gets another owner, sell, goWith or
 * joinVehicles runs first, and follow then reprices the orders on it that name no owner and adds
 * them up again.
 */
import { PLACEHOLDER_OWNER_ID } from '#model/owner';
import { type Vehicle, type VehicleConfig, VIN_NOT_FOUND } from '#model/vehicle';
import { decodeVin, isAlike } from '../cars/cars.ts';
import { Failure, invalid } from '../frame/failure.ts';
import { readFields, readRecord } from '../frame/fields.ts';
import { pageOf } from '../frame/pages.ts';
import { type Call, type Resource, type Sent, UPLOAD } from '../frame/resource.ts';
import { CREATE_REPAIRS, DELETE_CUSTOMERS, READ_CUSTOMERS, UPDATE_CUSTOMERS } from '../frame/rights.ts';
import { plateKey } from '../frame/texts.ts';
import { followGroup } from '../rules/labor-rates.ts';
import { openOrders, removeVehicle } from '../rules/removal.ts';
import { Repairs } from '../rules/repairs.ts';
import { followRule } from '../rules/sell-prices.ts';
import { todayAt } from '../rules/shop-day.ts';
import { vehicleBySpecification } from '../rules/specifications.ts';
import { goWith, joinVehicles, lackedBy, nobodysLike, sell, vehicleOf, withNobodys } from '../rules/vehicles.ts';
import { connectionTable, ownerTable } from '../tables/owner.ts';
import { IS_ORDINARY, IS_QUOTE, repairTable, type StoredRepair } from '../tables/repair.ts';
import {
  PLATE,
  plateTable,
  vehicleConfigFields,
  vehicleConfigTable,
  vehicleFields,
  vehicleTable,
} from '../tables/vehicle.ts';

const vinTaken = () => new Failure(409, 'VEHICLE.ERROR', 'VIN_DUPLICATE', 'Another vehicle already has this VIN.');

const hasOpenOrder = (number: number) =>
  new Failure(
    409,
    'VEHICLE.ERROR',
    'OPEN_REPAIR',
    `Repair order ${number} is not finished. Finish or delete it first.`,
  );

const resource: Resource = ({ get, post, put, delete: remove, store, secrets, notifier }) => {
  const vehicles = store.open(vehicleTable);
  const repairs = new Repairs({ store, secrets });
  const configs = store.open(vehicleConfigTable);
  const plates = store.open(plateTable);

  // A missing, empty or zero id means the placeholder, and so does the placeholder's own id.
  // Another id must get past call.own before it is used.
  const ownerIdOf = (call: Call, id: unknown) =>
    !id || Number(id) === PLACEHOLDER_OWNER_ID ? PLACEHOLDER_OWNER_ID : call.own(ownerTable, id).id;

  /** What was quoted before anybody knew for whom costs what it costs them. */
  function follow(quoted: StoredRepair[], formerId: number | null, ownerId: number | null): void {
    // Both lists below keep this order, the former owner's terms first and the new one's second.
    // An owner without an id or a connection leaves undefined in its place.
    const terms = [formerId, ownerId].map((id) =>
      id ? store.open(connectionTable).first({ ownerId: id }) : undefined,
    );
    const rates = terms.map((connection) => connection?.shopRateId);
    const rules = terms.map((connection) => connection?.pricecalcId);
    // The array is built in full before the loop starts, so labor rates and price rules have both
    // been followed by the time the first order is added up.
    for (const { id } of [...followGroup(store, quoted, rates), ...followRule(store, quoted, rules)]) repairs.addUp(id);
  }

  // Orders that already name an owner are left out, so follow doesn't touch their prices.
  const ordersOn = (vehicleId: number) => store.open(repairTable).find({ vehicleId, ownerId: null });

  // An empty VIN passes. So does one that is stored for the vehicle with the given id or for a car
  // of the placeholder, which lets a quoted car share its VIN with a customer's. Without an id, as
  // on creating, a customer's vehicle with this VIN is enough to refuse.
  function checkVin(shopId: number, vin: string | undefined, id?: number): void {
    const isOthers = (vehicle: Vehicle) => vehicle.id !== id && vehicle.ownerId !== PLACEHOLDER_OWNER_ID;
    if (vin && vehicles.find({ shopId, vin }).some(isOthers)) throw vinTaken();
  }

  // A customer's vehicles

  get('/owner/:id/vehicles', READ_CUSTOMERS, (call) => {
    const { shopId } = call;
    // Without this, ownerIdOf would turn 0 into the placeholder and the answer would list the cars
    // of quotes.
    if (call.id() === 0) return [];
    const ownerId = ownerIdOf(call, call.id());
    // One row is enough to know that there is an order, hence the limit. A vehicle that has
    // nothing but quotes gets hasRepairs false.
    const isOrder = `vehicleId = ? AND NOT ${IS_QUOTE} AND ${IS_ORDINARY} ORDER BY id LIMIT 1`;
    return pageOf(call, vehicles, {
      where: [
        ['shopId = ?', shopId],
        ['ownerId = ?', ownerId],
      ],
      order: ['id'],
      toRow: (vehicle) => ({ ...vehicle, hasRepairs: !!store.open(repairTable).query(isOrder, [vehicle.id])[0] }),
    });
  });

  // Parts, labor times and documents are looked up for a car, so every worker may see one.
  get('/vehicle/:id', 'ANY_WORKER', (call) => call.own(vehicleTable, call.id()));

  // Looks for a stored vehicle without a customer that matches what was typed. If there is none,
  // the typed one is inserted; otherwise the stored row is filled in and keeps its id, so that
  // whatever refers to it still finds it.
  function create(call: Call, body: Sent<Vehicle>) {
    const vehicle = call.record(vehicleFields, body);
    checkVin(call.shopId, vehicle.vin);
    // A reading that is missing or 0 gets no date.
    const odometerDate = vehicle.odometer ? todayAt(store, call.shopId) : null;
    const { shopId } = call;
    // The owner and the shop come last, so they replace whatever the typed record holds under
    // these names.
    const typed = { ...vehicle, odometerDate, ownerId: ownerIdOf(call, body.ownerId), shopId };
    const known = nobodysLike(store, typed);
    if (!known) return vehicles.insert(typed);
    // This runs before the merge below writes the new owner. In that merge, what lackedBy returns
    // wins over the typed fields, and the id of the stored vehicle wins over both.
    sell(store, known, typed.ownerId);
    // The page of its quote may be open.
    const added = vehicles.merge({ ...typed, ...lackedBy(typed, known), id: known.id });
    follow(ordersOn(known.id), known.ownerId, added.ownerId);
    return added;
  }

  post('/vehicle', UPDATE_CUSTOMERS, (call) => create(call, call.body()));

  /** For a quote that has no customer yet. */
  post('/vehicle/quota', CREATE_REPAIRS, (call) =>
    create(call, { ...call.body<Partial<Vehicle>>(), ownerId: PLACEHOLDER_OWNER_ID }),
  );

  put('/vehicle', UPDATE_CUSTOMERS, (call) => {
    const body = call.body<Partial<Vehicle>>();
    const former = call.own(vehicleTable, body.id);
    const changes = call.changes(vehicleFields, former);
    // The vehicle's own id is passed so that it doesn't count as a duplicate of itself.
    checkVin(call.shopId, changes.vin, former.id);
    // Unlike on creating, a missing owner here means that the owner stays, not that the
    // placeholder takes over.
    const ownerId = body.ownerId ? ownerIdOf(call, body.ownerId) : former.ownerId;
    if (ownerId !== former.ownerId) {
      // Both get the vehicle as it was before the change, so they have to run before the merge
      // below.
      if (call.query.isSamePerson === 'true') goWith(store, former, ownerId);
      else sell(store, former, ownerId);
      // Open pages write to the new owner from now on.
      for (const { id } of openOrders(store, former.id)) {
        notifier.notifyShop(call.shopId, { type: 'CHAT', payload: { repairId: id } });
      }
    }
    forgetChosen(former.id, changes);
    // The date moves only with a new reading: sending 50000 again for a car that stands at 50000
    // keeps the former date.
    const isRead = changes.odometer !== undefined && changes.odometer !== former.odometer;
    const vehicle = withNobodys(
      store,
      vehicles.merge({
        ...changes,
        ...(isRead ? { odometerDate: todayAt(store, call.shopId) } : {}),
        id: former.id,
        ownerId,
      }),
    );
    if (ownerId === former.ownerId) return vehicle;
    // Prices follow the new owner's terms first, then the open orders are added up. The other way
    // round, their totals would still rest on the former prices.
    follow(ordersOn(vehicle.id), former.ownerId, ownerId);
    // The buyer has other points.
    for (const { id } of openOrders(store, vehicle.id)) repairs.addUp(id);
    return vehicle;
  });

  put('/vehicle/:id/join/:vehicleId', UPDATE_CUSTOMERS, (call) => {
    const former = call.own(vehicleTable, call.id());
    const known = call.own(vehicleTable, call.id('vehicleId'));
    const isQuoted = ({ ownerId }: Vehicle) => ownerId === PLACEHOLDER_OWNER_ID;
    // The direction matters: the vehicle named first in the path is the quoted one, the second is
    // the customer's that it joins.
    if (!isQuoted(former) || isQuoted(known)) throw invalid('Only a vehicle without an owner joins one that has one.');
    const changes = call.changes(vehicleFields, former);
    // If the customer's vehicle has a VIN, typing that same VIN would make this check find the
    // very car to be joined and refuse it.
    if (!known.vin) checkVin(call.shopId, changes.vin, former.id);
    const quoted = { ...former, ...changes };
    // Read off the car for the quote: it may have got another one since its last visit.
    const plate = quoted.licensePlate ? { licensePlate: '', licenseState: '' } : {};
    // Read before the join, while the orders can still be found under the quoted vehicle's id.
    const orders = ordersOn(former.id);
    const vehicle = joinVehicles(store, quoted, { ...known, ...plate });
    follow(orders, former.ownerId, vehicle.ownerId);
    return vehicle;
  });

  remove('/vehicle/:id', DELETE_CUSTOMERS, (call) => {
    const { id } = call.own(vehicleTable, call.id());
    const [order] = openOrders(store, id);
    // Names the order by its invoice number, or by its id while it has none. Throwing here keeps
    // removeVehicle from starting.
    if (order) throw hasOpenOrder(order.invoice || order.id);
    removeVehicle(store, id);
    return true;
  });

  // Looking up

  /** The placeholder is no owner to whoever looks a car up. */
  const found = (vehicle: Vehicle): Vehicle => ({
    ...vehicle,
    ownerId: vehicle.ownerId === PLACEHOLDER_OWNER_ID ? null : vehicle.ownerId,
  });
  // Has the fields of a stored vehicle, but the null id tells the caller that there is no row
  // behind it.
  const unsaved = (vehicle: Partial<Vehicle>) => ({ ...readRecord(vehicleFields, vehicle), id: null, ownerId: null });

  function findByVin(shopId: number, vin: string) {
    // An empty VIN skips the query, which would otherwise match stored vehicles whose VIN is
    // empty.
    const known = vin ? vehicles.find({ shopId, vin }) : [];
    if (known.length) return known.map(found);
    const cars = decodeVin(vin);
    // The VIN asked for is set after the decoded fields and so wins over one among them.
    return [unsaved(cars.length ? { ...vehicleOf(cars), vin } : { vin: VIN_NOT_FOUND })];
  }

  get('/vehicle/:vin/findByVin', 'ANY_WORKER', (call) =>
    findByVin(call.shopId, call.params.vin.replace(/\s/g, '').toUpperCase()),
  );

  get('/vehicle/findVehicleByPlate', 'ANY_WORKER', (call) => {
    const [plate, state] = [plateKey(call.query.plate), plateKey(call.query.state)];
    // The plate asked for has gone through plateKey, and PLATE is what it is compared with. The
    // newest vehicle comes first.
    const known = plate ? vehicles.query(`shopId = ? AND ${PLATE} = ? ORDER BY id DESC`, [call.shopId, plate]) : [];
    // A state rules a vehicle out only if both sides name one: asking for CA keeps cars with CA or
    // no state and drops those with NV.
    const own = known.filter(({ licenseState }) => !state || !licenseState || licenseState === state);
    if (own.length) return own.map(found);
    const registered = call.query.onlyDb === 'true' ? undefined : plates.first({ plate, state });
    // Without a registered plate the VIN is empty, so no stored vehicle is searched for. With one,
    // plate and state are laid over the answer but not saved.
    return findByVin(call.shopId, registered?.vin ?? '').map((vehicle) =>
      registered ? { ...vehicle, licensePlate: plate, licenseState: state } : vehicle,
    );
  });

  // Nothing here can read a photo.
  post('/vehicle/findVehicleByLPR', 'ANY_WORKER', () => [unsaved({ vin: VIN_NOT_FOUND })], UPLOAD);

  // Body picture

  get('/vehicle/:id/submodelImage', 'ANY_WORKER', (call) => {
    const { submodelImage } = call.own(vehicleTable, call.id());
    return { submodelImage: submodelImage ?? '' };
  });

  put('/vehicle/:id/submodelImage', UPDATE_CUSTOMERS, (call) => {
    // The picture comes from the query, not from the body.
    const { submodelImage } = readFields({ submodelImage: vehicleFields.submodelImage }, call.query);
    return { submodelImage: vehicles.merge({ id: call.own(vehicleTable, call.id()).id, submodelImage }).submodelImage };
  });

  // Chosen configurations: one for each system, and the vehicle takes over what nobody knew of it

  function saveConfig(call: Call, body: Sent<VehicleConfig>): VehicleConfig {
    const vehicle = call.own(vehicleTable, body.vehicleId);
    const { system, configuration } = call.record(vehicleConfigFields, body);
    // A row found for this system is updated below instead of joined by a second one, so posting
    // the same system twice changes the choice.
    const former = configs.first({ vehicleId: vehicle.id, system });
    // Its user may have seen another choice, or none.
    const chosenBefore = { id: body.id, configuration: former?.configuration };
    call.changes({ configuration: vehicleConfigFields.configuration }, chosenBefore, body);
    // What the vehicle has from the former choice goes with it.
    const before: Record<string, unknown> =
      former?.told ?? (former ? vehicleBySpecification(vehicle, system, former.configuration) : {});
    const implied = Object.entries(vehicleBySpecification(vehicle, system, configuration));
    const known = vehicle as unknown as Record<string, unknown>;
    // A field may be overwritten if it is empty or still holds what the former choice put there.
    const isOpen = ([field]: [string, unknown]) => !known[field] || isAlike(known[field], before[field]);
    // Half of one configuration and half of another would be no car.
    const isFitting = implied.every((entry) => isOpen(entry) || isAlike(entry[1], known[entry[0]]));
    // It is all or nothing: if one implied value contradicts a field that isn't open, the vehicle
    // stays as it is, though the choice itself is still saved.
    if (isFitting) vehicles.merge({ ...Object.fromEntries(implied), id: vehicle.id });
    // Notes just the fields this choice may claim. If the body type was typed by hand and merely
    // agrees with the configuration, it isn't noted, so correcting it later doesn't remove the
    // choice. A choice that doesn't fit keeps the former note.
    const chosen = { configuration, told: isFitting ? Object.fromEntries(implied.filter(isOpen)) : before };
    return former
      ? configs.merge({ id: former.id, ...chosen })
      : configs.insert({ vehicleId: vehicle.id, system, ...chosen });
  }

  /** Whoever corrects what a chosen configuration told of the car says that it has another one. */
  function forgetChosen(vehicleId: number, changes: Partial<Vehicle>): void {
    const corrected = Object.entries(changes);
    for (const { id, told = {} } of configs.find({ vehicleId })) {
      // A row without a note survives any change, and so does one whose noted value is sent again
      // in a form that isAlike accepts.
      if (corrected.some(([field, value]) => field in told && !isAlike(told[field], value))) configs.remove(id);
    }
  }

  get('/vehicle/config/findByVehicleId', 'ANY_WORKER', (call) =>
    configs.find({ vehicleId: call.own(vehicleTable, call.query.vehicleId).id }),
  );
  post('/vehicle/config', UPDATE_CUSTOMERS, (call) => saveConfig(call, call.body()));
  put('/vehicle/config', UPDATE_CUSTOMERS, (call) => saveConfig(call, call.body()));
  // Saved one after the other, and saveConfig loads the vehicle anew for each, so a later
  // configuration is held against what an earlier one has just told of the car.
  post('/vehicle/config/items', UPDATE_CUSTOMERS, (call) =>
    call.list<VehicleConfig>().map((config) => saveConfig(call, config)),
  );
};
export default resource;
