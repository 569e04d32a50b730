import { PLACEHOLDER_OWNER_ID } from '#model/owner';
import type { Repair } from '#model/repair';
import { isFinished } from '#model/repair-status';
import { type Vehicle, type VehicleBodyScheme, vehicleBodySchemes } from '#model/vehicle';
import type { CarConfiguration } from '../cars/cars.ts';
import { Failure, withDetails } from '../frame/failure.ts';
import { readFields } from '../frame/fields.ts';
import { distance } from '../frame/formats.ts';
import type { OfShop } from '../frame/resource.ts';
import { type HasId, type Store, type Table, tables } from '../frame/store.ts';
import { appointmentTable } from '../tables/appointment.ts';
import { deletedContentTable, type Row } from '../tables/bin.ts';
import { chatTable } from '../tables/chat.ts';
import { loyaltyPointsTable } from '../tables/loyalty.ts';
import { mediaTable, type StoredMedia } from '../tables/media.ts';
import { repairTable, type StoredRepair } from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';
import { vehicleConfigTable, vehicleFields, vehicleTable } from '../tables/vehicle.ts';
import { openOf } from './concerns.ts';
import { isAsFound } from './findings.ts';
import { removeConcern, removeMessage, removeRepair } from './removal.ts';
import { todayAt } from './shop-day.ts';

/** What all the cars have in common; the rest is left to the user. */
export function vehicleOf(cars: CarConfiguration[]): Partial<Vehicle> {
  const [first, ...others] = cars;
  const shared = Object.entries(first).filter(
    ([field, value]) => field !== 'id' && others.every((car) => car[field as keyof CarConfiguration] === value),
  );
  const vehicle = readFields(vehicleFields, Object.fromEntries(shared));
  return { ...vehicle, submodelImage: pictureOf(vehicle.submodel) };
}

/** The pictures are named like the bodies. */
function pictureOf(submodel = ''): VehicleBodyScheme {
  const name = submodel.toLowerCase().replace(' ', '-');
  return vehicleBodySchemes.find((scheme) => scheme === name) ?? 'other';
}

/** Stands for the odometer of a car whose own nobody has typed. */
const NOT_TYPED = 10;

/** What a car showed last, for an order without a reading of its own. */
export function readingOf(vehicle: Pick<Vehicle, 'odometer'> | undefined): number | null {
  const { odometer = null } = vehicle ?? {};
  return odometer === NOT_TYPED ? null : odometer;
}

/** A car that leaves with less than it came with was mistyped. */
const shownIn = ({ odometer, odometerOut }: Pick<Repair, 'odometer' | 'odometerOut'>) =>
  Math.max(odometer ?? 0, odometerOut ?? 0);

const readLess = ({ id, odometer, odometerOut }: StoredRepair, before: string) =>
  withDetails(new Failure(409, 'REPAIR.ERROR', 'READ_LESS', 'The vehicle has shown more before.'), {
    theirs: { before },
    first: { path: '/repair?isLess=true', body: { id, odometer, odometerOut } },
  });

/** The last visit tells what a car shows. Whoever reads less than before is asked once whether that is so. */
export function readOdometer(store: Store, repair: StoredRepair, former: StoredRepair, isSure: boolean): void {
  const { id, vehicleId, shopId, timeStarted } = repair;
  const [vehicles, repairs] = [store.open(vehicleTable), store.open(repairTable)];
  const vehicle = vehicles.get(vehicleId);
  const [odometer, mistyped] = [repair, former].map(shownIn);
  if (!vehicle || odometer === mistyped) return;
  const isOwn = !!mistyped && vehicle.odometer === mistyped;
  const isLater = (other: StoredRepair) => (other.timeStarted ?? 0) > (timeStarted ?? 0) && shownIn(other) > 0;
  const later = repairs.find({ vehicleId }).filter(isLater);
  // An order may be older than the visit that it was written for.
  const isOfToday = !mistyped && !isFinished(former) && !former.firstEnded && odometer > (vehicle.odometer ?? 0);
  if (!isOfToday && later.some((other) => !isOwn || shownIn(other) >= mistyped)) return;
  const shown = { odometer: vehicle.odometer, odometerDate: vehicle.odometerDate ?? null };
  const shownBefore = (isOwn && repair.shownBefore) || shown;
  const before = shownBefore.odometer ?? 0;
  const isLess = !!odometer && odometer < before;
  if (isLess && !isSure)
    throw readLess(repair, distance(before, { metric: store.open(shopTable).get(shopId)!.metric }));
  // What was mistyped before tells nothing any more.
  repairs.merge({ id, shownBefore: isLess ? { odometer: null, odometerDate: null } : shownBefore });
  vehicles.merge({ id: vehicleId, ...(odometer ? { odometer, odometerDate: todayAt(store, shopId) } : shownBefore) });
}

/** It was written for the wrong car, which has never shown that, and about which nobody has complained. */
export function removeFromCar(store: Store, repair: StoredRepair): void {
  const vehicles = store.open(vehicleTable);
  const { id, ...mistaken } = vehicles.get(repair.vehicleId)!;
  readOdometer(store, { ...repair, odometer: null, odometerOut: null }, repair, true);
  const car = vehicles.get(id)!;
  const ofOtherCar = (['odometer', 'odometerDate'] as const).flatMap((field) => {
    const [value = null, left = null] = [mistaken[field], car[field]];
    return value === left ? [] : { table: vehicleTable.name, id, field, value, left };
  });
  removeRepair(store, repair.id, { ofOtherCar });
}

/**
 * What was finished stays with its customer when the car is sold, also while it is taken up again. What is open goes
 * along, without what the former owner and the shop have written to each other, and without their link.
 */
export function sell(
  store: Store,
  { id, ownerId, licensePlate, licenseState }: Vehicle,
  buyerId: number | null,
  sold = store.open(repairTable).find({ vehicleId: id }),
): void {
  const isNobodys = !ownerId || ownerId === PLACEHOLDER_OWNER_ID;
  const chats = store.open(chatTable);
  const repairs = store.open(repairTable);
  for (const repair of sold) {
    const isInvoice = !repair.maintenanceCorrection && (isFinished(repair) || !!repair.firstEnded);
    if (repair.ownerId || (isInvoice && !isNobodys)) {
      const customerId = repair.ownerId ?? ownerId;
      const kept = { ownerId: customerId, plate: repair.plate ?? { licensePlate, licenseState } };
      repairs.merge({ id: repair.id, ...(customerId === buyerId ? { ownerId: null, plate: null } : kept) });
      continue;
    }
    if (isNobodys) continue;
    // What was paid stays as it was reckoned, also with the seller's points.
    const giverId = Number(repair.amountPaid) ? (repair.pointsFrom ?? ownerId) : null;
    repairs.merge({ id: repair.id, customerUrl: null, pointsFrom: giverId === buyerId ? null : giverId });
    for (const chat of chats.find({ repairId: repair.id, formerOwnerId: null })) {
      if (chat.timeSend || chat.message) chats.merge({ id: chat.id, formerOwnerId: ownerId });
      // A message that nobody has begun would only be in the way of the next one.
      else removeMessage(store, chat.id);
    }
  }
}

/**
 * Two customers turn out to be the same person: what the former owner of a car has had done goes along with it, and so
 * do bookings and loyalty points, but not the link with their key.
 */
export function goWith(store: Store, { id, ownerId: formerId }: Vehicle, ownerId: number | null): void {
  const repairs = store.open(repairTable);
  for (const repair of repairs.find({ vehicleId: id, ownerId: null }))
    repairs.merge({ id: repair.id, customerUrl: null });
  const isNobody = !formerId || formerId === PLACEHOLDER_OWNER_ID;
  for (const repair of isNobody ? [] : repairs.find({ ownerId: formerId })) {
    const kept = repair.vehicleId === id ? { ownerId: null, plate: null } : { ownerId };
    repairs.merge({ id: repair.id, customerUrl: null, ...kept });
  }
  if (isNobody || !ownerId) return;
  for (const { id } of repairs.find({ pointsFrom: formerId })) repairs.merge({ id, pointsFrom: ownerId });
  const points = store.open(loyaltyPointsTable);
  for (const { id } of points.find({ customerId: formerId })) points.merge({ id, customerId: ownerId });
  const bookings = store.open(appointmentTable);
  for (const { id } of bookings.find({ ownerId: formerId })) bookings.merge({ id, ownerId });
}

/**
 * The car of a quote turns out to be one that its customer has: all that was kept for it goes there, with what the other
 * one lacks.
 */
export function joinVehicles(store: Store, former: OfShop<Vehicle>, vehicle: OfShop<Vehicle>): OfShop<Vehicle> {
  sell(store, former, vehicle.ownerId);
  joinFindings(store, former.id, vehicle.id);
  const isNamed = (table: Table<HasId>) => (table.keys as string[]).includes('vehicleId');
  const configs = store.open(vehicleConfigTable);
  for (const { system } of configs.find({ vehicleId: vehicle.id })) configs.removeAll({ vehicleId: former.id, system });
  for (const table of [...tables.values()].filter(isNamed)) {
    const records = store.open(table as Table<HasId & { vehicleId: number }>);
    for (const { id } of records.find({ vehicleId: former.id })) records.merge({ id, vehicleId: vehicle.id });
  }
  const media = store.open(mediaTable);
  for (const recordTable of ['vehicle', 'bodydamage'] as const) {
    for (const item of media.find({ recordTable, keyId: former.id })) media.merge(ofCar(item, former.id, vehicle.id));
  }
  followInBin(store, former.id, vehicle.id);
  store.open(vehicleTable).remove(former.id);
  return store.open(vehicleTable).merge({ ...lackedBy(vehicle, former), id: vehicle.id });
}

/** What was found on both is one complaint, also for the next order. */
function joinFindings(store: Store, formerId: number, vehicleId: number): void {
  const known = openOf(store, vehicleId).filter(({ finding }) => finding);
  for (const concern of openOf(store, formerId)) {
    const same = known.find(({ finding }) => finding === concern.finding);
    const double = same && [concern, same].find((one) => isAsFound(store, one));
    if (double) removeConcern(store, double.id);
  }
}

/** What else is known of the same car, and the mileage if it was read since. */
export function lackedBy(vehicle: Partial<Vehicle>, former: Vehicle): Partial<Vehicle> {
  const isReadSince = (former.odometer ?? 0) > (vehicle.odometer ?? 0);
  const isTaken = (name: string) => !vehicle[name as keyof Vehicle] || (isReadSince && name.startsWith('odometer'));
  return Object.fromEntries(Object.entries(former).filter(([name]) => isTaken(name)));
}

/** A picture of a car names it, and so does one of its damage. */
const ofCar = (item: StoredMedia, formerId: number, vehicleId: number): StoredMedia => ({
  ...item,
  keyId: vehicleId,
  recordId: item.recordTable === 'vehicle' && item.recordId === formerId ? vehicleId : item.recordId,
});

/** What was deleted of a car comes back to the one that it was joined with. */
function followInBin(store: Store, formerId: number, vehicleId: number): void {
  const contents = store.open(deletedContentTable);
  const follow = ([table, record]: Row): Row => {
    const item = record as StoredMedia & { vehicleId?: number };
    if (table === vehicleTable.name && item.id === formerId) return [table, { ...item, id: vehicleId }];
    if (item.vehicleId === formerId) return [table, { ...item, vehicleId } as HasId];
    const isPicture = ['vehicle', 'bodydamage'].includes(item.recordTable) && item.keyId === formerId;
    return [table, isPicture ? ofCar(item, formerId, vehicleId) : record];
  };
  for (const { id, rows, cars } of contents.query('instr(data, ?) > 0', [`:${formerId}`])) {
    contents.merge({ id, rows: rows.map(follow), cars: cars?.map(follow) });
  }
}

/** A quote had no customer yet, or the last owner was deleted: with the same VIN it is the same car. */
export function nobodysLike(
  store: Store,
  { id, shopId, vin }: Pick<OfShop<Vehicle>, 'shopId' | 'vin'> & Partial<HasId>,
): OfShop<Vehicle> | undefined {
  const nobodys = vin ? store.open(vehicleTable).find({ shopId, vin, ownerId: PLACEHOLDER_OWNER_ID }) : [];
  return nobodys.find((other) => other.id !== id);
}

export function withNobodys(store: Store, vehicle: OfShop<Vehicle>): OfShop<Vehicle> {
  const same = nobodysLike(store, vehicle);
  return same ? joinVehicles(store, same, vehicle) : vehicle;
}
