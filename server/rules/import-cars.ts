import { customerName } from '#model/names';
import { PLACEHOLDER_OWNER_ID } from '#model/owner';
import type { Vehicle } from '#model/vehicle';
import { readRecord } from '../frame/fields.ts';
import type { OfShop } from '../frame/resource.ts';
import { importNoteTables } from '../tables/import-note.ts';
import { ownerTable } from '../tables/owner.ts';
import { repairTable } from '../tables/repair.ts';
import { vehicleFields, vehicleTable } from '../tables/vehicle.ts';
import { LineFault } from './import-cells.ts';
import type { Values } from './import-columns.ts';
import { follow } from './import-notes.ts';
import type { ImportingShop } from './import-shop.ts';
import { joinVehicles } from './vehicles.ts';

/** By the columns that they come from. */
const columns = {
  ...{ vin: 'vin', licensePlate: 'licenseplate', licenseState: 'platestate', modelYear: 'year', modelMake: 'make' },
  ...{ modelName: 'model', modelTrim: 'trim', odometer: 'odometer' },
} as const;
const fields = Object.keys(columns) as (keyof typeof columns)[];
type Line = Pick<Vehicle, (typeof fields)[number] | 'ownerId'>;
const written = (car: Omit<Line, 'ownerId'>) => Object.fromEntries(fields.map((field) => [field, car[field]]));

const othersCar = (shop: ImportingShop, { ownerId }: Vehicle) =>
  new LineFault('IMP-21', customerName(shop.store.open(ownerTable).get(ownerId ?? 0)));

export function takeCar(shop: ImportingShop, [line]: Values[]): void {
  const { vin, licenseplate, platestate, year, make, model, trim, odometer } = line;
  if (!vin && !licenseplate) throw new LineFault('IMP-08');
  const { cells, met, store } = shop;
  const [phone = ''] = shop.orElse([], () => cells.phones('customerphone', line.customerphone));
  const customer = shop.customer(phone, line);
  const record = readRecord(vehicleFields, {
    ...{ vin, licensePlate: licenseplate, licenseState: platestate, modelMake: make, modelName: model },
    modelTrim: trim,
    modelYear: shop.orElse(null, () => cells.year(year)),
    odometer: shop.orElse(null, () => cells.distance(odometer)),
  });
  const vehicles = store.open(vehicleTable);
  const own = vehicles.get(shop.written.ofLine(met)?.recordId ?? 0);
  const alike = own ? [own] : shop.carsLike(record);
  const known = alike.find(({ ownerId }) => ownerId === customer.id) ?? alike[0];
  // A plate alone doesn't make a stranger's car of one whose VIN is known.
  const isSurely = !!known && (!!own || known.ownerId === customer.id || !record.vin || !!known.vin);
  if (isSurely && known.ownerId !== PLACEHOLDER_OWNER_ID) {
    const isAgain = met.has(known.id);
    met.add(known.id);
    return correct(shop, known, { ...record, ownerId: customer.id }, isAgain);
  }
  const car = vehicles.insert({ ...record, odometerDate: null, ownerId: customer.id, shopId: shop.id });
  met.add(car.id);
  shop.written.add(car.id, { ...written(car), ownerId: customer.id });
  // Its last owner was deleted, or its quote has no customer yet.
  if (known?.ownerId === PLACEHOLDER_OWNER_ID) joinVehicles(store, known, car);
}

function correct(shop: ImportingShop, known: OfShop<Vehicle>, line: Line, isAgain: boolean): void {
  const note = isAgain ? undefined : shop.written.on(known.id);
  const isOthers = known.ownerId !== line.ownerId;
  if (!note) {
    if (isOthers) throw othersCar(shop, known);
    // Typed at the counter, or by an import that has left no note: it gets what it lacks.
    const lacking = isAgain ? [] : fields.filter((field) => line[field] && !known[field]);
    return change(shop, known, Object.fromEntries(lacking.map((field) => [field, line[field]])), []);
  }
  const wanted = { ...written(line), ownerId: line.ownerId };
  const { changes, kept, isWhole } = follow(known, note, wanted, note.line === shop.written.line);
  if (isOthers && (!changes.ownerId || isWorkedOn(shop, known))) throw othersCar(shop, known);
  shop.written.renew(note, changes, isWhole);
  change(
    shop,
    known,
    changes,
    kept.flatMap((field) => columns[field as keyof typeof columns] ?? []),
  );
}

/** Here, for its present owner: who that is isn't the file's to say any more. */
const isWorkedOn = ({ store }: ImportingShop, { id }: OfShop<Vehicle>) =>
  store
    .open(repairTable)
    .find({ vehicleId: id })
    .some(({ id, isImported }) => !isImported && !store.open(importNoteTables.REPAIR_ITEM).first({ recordId: id }));

function change(shop: ImportingShop, { id }: OfShop<Vehicle>, changes: Partial<Vehicle>, different: string[]): void {
  const fault = different.length ? new LineFault('IMP-20', '', different) : new LineFault('IMP-02');
  if (!Object.keys(changes).length) throw fault;
  shop.store.open(vehicleTable).merge({ ...changes, id });
  shop.isCompleted = true;
  if (different.length) shop.notes.push(fault);
}
