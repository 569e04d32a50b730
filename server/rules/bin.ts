/*
 * Lists what a shop has deleted, puts it back among the live records, or removes it for good. Each
 * deletion is kept under one id in two tables: a row with shop, kind and date, and a content with
 * the records themselves, of which the first is the one deleted and the others went with it.
 * Restoring first refuses whatever would clash or lack its parent, then inserts, settles who owns
 * the cars, ties loose ends and recounts stock and sums. The deletion is forgotten last, so a
 * refused restore leaves it in place.
 */
import { isLoyalty } from '#model/line-kinds';
import { personName, vehicleName } from '#model/names';
import { PLACEHOLDER_OWNER_ID } from '#model/owner';
import type { PageEnd } from '#model/page';
import { isBought } from '#model/part-order';
import type { PartialPayment } from '#model/payment';
import { isFinished } from '#model/repair-status';
import type { Vehicle } from '#model/vehicle';
import { Failure, notFound, withDetails } from '../frame/failure.ts';
import { type Fields, text } from '../frame/fields.ts';
import { phone } from '../frame/formats.ts';
import { type Order, pageOf } from '../frame/pages.ts';
import type { Api, Call } from '../frame/resource.ts';
import { FIRST_ID, type HasId, type Store, type Table, tables } from '../frame/store.ts';
import { fold } from '../frame/texts.ts';
import { type Deleted, deletedContentTable, deletedTable, type LooseEnd, type Row, rowsOf } from '../tables/bin.ts';
import { inspectionTable } from '../tables/inspection.ts';
import { inventoryTable } from '../tables/inventory.ts';
import { loyaltyPointsTable } from '../tables/loyalty.ts';
import { mediaTable } from '../tables/media.ts';
import { ownerTable } from '../tables/owner.ts';
import { partOrderTable } from '../tables/part-order.ts';
import {
  partialPaymentTable,
  repairItemTable,
  repairTable,
  type StoredItem,
  type StoredRepair,
} from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { closeAround, putBelow } from './group-places.ts';
import { spendAgain } from './loyalty-discount.ts';
import { removeHiddenFiles, showFiles } from './media.ts';
import { withoutPhone } from './owners.ts';
import { Payments } from './payments.ts';
import { type AnyRecord, tiesTo } from './removal.ts';
import { Repairs } from './repairs.ts';
import { startOfLast } from './shop-day.ts';
import { Stock } from './stock.ts';
import { Supply } from './supply.ts';
import { lackedBy, sell, withNobodys } from './vehicles.ts';
import { WorkedHours } from './worked-hours.ts';

/** A kind of record, and how many of them can be brought back. */
interface DeletedKind {
  /**
   * The `tableName` of the deleted rows, which `listDeleted` takes as a filter.
   */
  value: string;
  count: number;
}

/** In what is shown of the record, not in the names of its fields. */
const HOLDS = "EXISTS (SELECT 1 FROM json_each(data ->> '$.description') WHERE instr(fold(value), ?) > 0)";
/**
 * Records deleted at the same moment are told apart by id, so pages neither repeat nor skip them.
 */
const NEWEST_FIRST: Order = ['deleteDate DESC', 'id DESC'];

const belongsToDeleted = () =>
  new Failure(
    409,
    'RECOVERY.ERROR',
    'BELONGS_TO_DELETED',
    'This belongs to a record that is deleted too. Restore that one first.',
  );
/**
 * Unlike a taken phone number or VIN, this offers no request to make first.
 */
const placeTaken = (holder: string) =>
  withDetails(new Failure(409, 'RECOVERY.ERROR', 'PLACE_TAKEN', 'Another record has this part number now.'), {
    theirs: { holder },
  });

/**
 * `first` names the request that clears the way: for id 42 it is /recovery/42/withoutTaken.
 */
const numberTaken = (id: number, holder: string) =>
  withDetails(new Failure(409, 'RECOVERY.ERROR', 'NUMBER_TAKEN', 'Another record has this phone number or VIN now.'), {
    theirs: { holder },
    first: { path: `/recovery/${id}/withoutTaken`, body: {} },
  });

/** What the shop has deleted, by kind: first the kind that was deleted from last. */
export function deletedKinds(store: Store, shopId: number): DeletedKind[] {
  store.open(deletedTable);
  // A kind with nothing deleted has no group, so it is missing from the result and doesn't appear
  // with a count of 0.
  const kinds = `SELECT tableName AS value, count(*) AS count FROM "deleted" WHERE shopId = ?
                 GROUP BY tableName ORDER BY max(deleteDate) DESC`;
  return store.prepare(kinds).all(shopId) as unknown as DeletedKind[];
}

/** A page of what the request's filter asks for. */
export function listDeleted(store: Store, call: Call): (Deleted & PageEnd)[] {
  const { shopId } = call;
  const { tableName, deleteTimeTo, description } = call.record(filterFields);
  // Blank text and text that is no number both give 0, which sets no limit of days.
  const days = Number(deleteTimeTo) || 0;
  // The sign chooses the side: 7 asks for what was deleted since the start of the last 7 days, -30
  // for what was deleted before the start of the last 30.
  return pageOf(call, store.open(deletedTable), {
    where: [
      ['shopId = ?', shopId],
      ['tableName = ?', tableName],
      [days < 0 ? 'deleteDate < ?' : 'deleteDate >= ?', days ? startOfLast(Math.abs(days), store, shopId) : ''],
      [HOLDS, fold(description).trim()],
    ],
    order: NEWEST_FIRST,
  });
}

const filterFields: Fields<Record<'tableName' | 'deleteTimeTo' | 'description', string>> = {
  tableName: text,
  deleteTimeTo: text,
  description: text,
};

const isNobodys = ({ ownerId }: Vehicle) => ownerId === PLACEHOLDER_OWNER_ID;
/**
 * A blank VIN has no holder; looked up, it would match cars that merely have none either. A car of
 * the placeholder owner doesn't count as held.
 */
const holderOf = (store: Store, shopId: number, vin: string) =>
  vin
    ? store
        .open(vehicleTable)
        .find({ shopId, vin })
        .find((car) => !isNobodys(car))
    : undefined;

/** Who has the number of a deleted customer or car by now, and what that one is without it. */
function takenOf(store: Store, shopId: number, row: Row): { holder: string; without: object } | undefined {
  // One row is of one table, so at most one of the two is set, and the other half of the function
  // falls through.
  const [[owner], [car]] = [rowsOf([row], ownerTable), rowsOf([row], vehicleTable)];
  const other = owner?.phone && store.open(ownerTable).first({ shopId, phone: owner.phone });
  if (other) {
    const number = phone(owner.phone, store.open(shopTable).get(shopId)!);
    return { holder: `${personName(other)} ${number}`, without: withoutPhone(owner) };
  }
  // The same id is the same car, still on record, perhaps with another owner. That is no clash:
  // `restore` settles the owner.
  const same = car && holderOf(store, shopId, car.vin);
  return same && same.id !== car.id ? { holder: `${vehicleName(same)} ${car.vin}`, without: { vin: '' } } : undefined;
}

/** The record and all that went with it are as they were; what was counted without them is counted anew. */
export function restore({ store, secrets }: Pick<Api, 'store' | 'secrets'>, shopId: number, id: number): void {
  const { rows, loose, cars: kept = [], grouped, above, isAwaited, currency } = contentOf(store, shopId, id);
  // The first row decides which of the later steps apply. The loop over all rows has a `name` and
  // `record` of its own.
  const [[name, record]] = rows;
  // Whose a repair was, its car tells.
  const ofCar = name === repairTable.name && !(record as StoredRepair).ownerId ? kept : [];
  // Only the first row is checked, since the others may belong to rows that are about to come back
  // with it. A repair without an owner needs its kept cars checked too, because their owner must
  // still be there.
  if (![rows[0], ...ofCar].every((row) => hasItsPlace(store, row))) throw belongsToDeleted();
  const stock = new Stock(store);
  const vehicles = store.open(vehicleTable);
  // Collected over all rows, so that one refusal names every holder.
  const taken = rows.flatMap((row) => takenOf(store, shopId, row)?.holder ?? []);
  if (taken.length) throw numberTaken(id, taken.join(', '));
  const cars = rowsOf(rows, vehicleTable);
  for (const item of rowsOf(rows, inventoryTable)) {
    const holder = stock.itemOf(item);
    if (holder) throw placeTaken(`${holder.description ?? ''} ${item.partNumber}`);
  }

  const repairs = new Repairs({ store, secrets });
  // What was finished stays in the money that it was paid in.
  const hasOther = currency !== store.open(shopTable).get(shopId)!.metricCurrency;
  // If the deletion was kept with USD and the shop now counts in EUR, a finished repair without a
  // currency gets USD. One that has its own keeps it, and an unfinished one is left as it is.
  const inMoney = (repair: StoredRepair): StoredRepair =>
    hasOther && isFinished(repair) ? { ...repair, currency: repair.currency ?? currency } : repair;
  // Rows go in with the ids they had. A car that is still on record is skipped here, as its id is
  // in use; the next loop over the cars sees to it.
  for (const [name, record] of rows) {
    if (name === repairTable.name) repairs.restore(inMoney(record as StoredRepair));
    else if (name === vehicleTable.name && vehicles.get(record.id)) continue;
    else store.open(tables.get(name)!).insert(record);
  }
  new WorkedHours(store).takeIn(rowsOf(rows, repairItemTable));
  // A car that has found a real owner meanwhile stays with them. One that is nobody's goes back to
  // its former owner, and what `lackedBy` gives is spread last, so it wins over the kept fields.
  for (const car of cars) {
    const now = vehicles.get(car.id)!;
    if (!isNobodys(now)) continue;
    sell(store, now, car.ownerId);
    vehicles.merge({ ...car, ...lackedBy(car, now) });
  }
  const keptCars = rowsOf(kept, vehicleTable);
  // A car that is gone altogether returns as nobody's, so that the next loop finds a record for
  // each kept car.
  for (const car of keptCars) {
    if (!vehicles.get(car.id)) vehicles.insert({ ...car, ownerId: PLACEHOLDER_OWNER_ID });
  }
  // Compares the owner at deletion with the one now. If car 5 was kept with owner 12 and belongs
  // to 30 now, `sell` gets 30 and the restored repairs of car 5.
  for (const car of [...cars, ...keptCars]) {
    const { ownerId } = vehicles.get(car.id)!;
    const isHere = ({ vehicleId }: StoredRepair) => vehicleId === car.id;
    // Somebody else has it by now.
    if (ownerId !== car.ownerId) sell(store, car, ownerId, rowsOf(rows, repairTable).filter(isHere));
  }
  for (const { id, vin } of [...cars, ...keptCars])
    withNobodys(store, holderOf(store, shopId, vin) ?? vehicles.get(id)!);
  const orders = store.open(partOrderTable);
  // What was bought since brings as many as it does, at its price.
  const isFact = ({ table, id, field }: LooseEnd) =>
    table === partOrderTable.name && field !== 'pricecalcId' && isBought(orders.get(id) ?? { status: 'canceled' });
  // A field is set back only if it still holds what the deletion left in it, null unless noted. If
  // 7 was replaced by null and somebody has since entered 9, the 9 stays. A record that is gone
  // gives undefined, which isn't null, so it is skipped as well. The filter runs through before
  // the first merge, so these merges can't change which orders count as bought.
  for (const { table, id, field, value, left = null } of loose.filter((end) => !isFact(end))) {
    const records = store.open(tables.get(table) as Table<AnyRecord>);
    if (records.get(id)?.[field] === left) records.merge({ id, [field]: value });
  }
  for (const item of rowsOf(rows, mediaTable)) showFiles(store, item);

  // An order may come back after the lines that had parts of it.
  const ofOrders = rowsOf(rows, partOrderTable).flatMap(({ id }) => store.open(repairItemTable).find({ orderId: id }));
  // This needs the rows inserted above: lines of a restored order are looked up in the live table,
  // whether they came back with it or were there all along.
  stock.forgetFitted([...rowsOf(rows, repairItemTable), ...ofOrders]);
  if (grouped) closeAround(store, rowsOf(rows, repairItemTable), grouped);
  else if (above !== undefined) putBelow(store, record as StoredItem, above);
  // The list may hold blanks, from lines without an order and when no order was restored.
  stock.recount([...rowsOf(rows, repairItemTable).map(({ orderId }) => orderId), rowsOf(rows, partOrderTable)[0]?.id]);
  new Supply({ store, secrets }).again(rowsOf(rows, repairItemTable));
  for (const item of rowsOf(rows, inventoryTable)) stock.recountItem(item);
  // Needed only when a line was deleted by itself: its repair stayed and was counted without it.
  if (name === repairItemTable.name) repairs.recalculate((record as StoredItem).repairId);
  // Without this line it may have waited for nothing.
  if (isAwaited) repairs.waitForPartsAgain((record as StoredItem).repairId);
  spendAgain(store, rowsOf(rows, loyaltyPointsTable));
  // Another order may have the customer's points by now.
  const withPoints = rowsOf(rows, repairItemTable).filter(isLoyalty);
  // Runs after `spendAgain`, so that the sums of unfinished repairs follow the points as they are
  // now. Finished repairs keep their sums.
  for (const { id, status } of rowsOf(rows, repairTable)) {
    if (!isFinished({ status }) && withPoints.some(({ repairId }) => repairId === id)) repairs.addUp(id);
  }
  if (name === partialPaymentTable.name) new Payments(store).addUpParts((record as PartialPayment & HasId).repairId);
  forget(store, id);
}

/**
 * Looks only at the first row, so a record that merely went with another isn't found. The same
 * record can have been deleted more than once; the highest id is the latest.
 */
const LAST_OF = `id IN (SELECT id FROM "deleted" WHERE shopId = ? AND tableName = ?) AND data ->> '$.rows[0][1].id' = ?
  ORDER BY id DESC LIMIT 1`;

/** What was kept of this record when it was deleted. */
export function lastDeleted(store: Store, shopId: number, kind: string, recordId: number): Deleted {
  const deleted = store.open(deletedTable);
  const [content] = store.open(deletedContentTable).query(LAST_OF, [shopId, kind, recordId]);
  if (!content) throw notFound();
  return deleted.get(content.id)!;
}

/**
 * Here the inspection may stand anywhere among the rows, each of which is a pair of table name and
 * record.
 */
const HOLDS_INSPECTION = `id IN (SELECT id FROM "deleted" WHERE shopId = ? AND tableName = ?) AND EXISTS
  (SELECT 1 FROM json_each(data, '$.rows') WHERE value ->> '$[0]' = ? AND value ->> '$[1].id' = ?)`;

/** Its line was deleted while somebody looked at the car: what they have found brings both back. */
export function restoreInspected(api: Pick<Api, 'store' | 'secrets'>, shopId: number, inspectionId: number): void {
  const { store } = api;
  if (store.open(inspectionTable).get(inspectionId)) return;
  store.open(deletedTable);
  // In the order of the placeholders: the kind is that of the deleted line, the table name that of
  // the inspection within it.
  const wanted = [shopId, repairItemTable.bin.kind, inspectionTable.name, inspectionId];
  const [line] = store.open(deletedContentTable).query(HOLDS_INSPECTION, wanted);
  if (line) restore(api, shopId, line.id);
}

/** Whoever has them now keeps the numbers that the deleted ones had. */
export function letGoOfTaken(store: Store, shopId: number, id: number): void {
  const { rows } = contentOf(store, shopId, id);
  // Rows without a clash are copied unchanged, as spreading undefined adds nothing. In the others
  // the number is overwritten, so `restore` no longer finds it taken.
  const left = rows.map(([name, record]): Row => [
    name,
    { ...record, ...takenOf(store, shopId, [name, record])?.without },
  ]);
  store.open(deletedContentTable).merge({ id, rows: left });
}

export function deleteForGood(store: Store, shopId: number, id: number): void {
  // The files go first: the kept rows that name them are gone after `forget`.
  for (const item of rowsOf(contentOf(store, shopId, id).rows, mediaTable)) removeHiddenFiles(store, item);
  forget(store, id);
}

function contentOf(store: Store, shopId: number, id: number) {
  // The id of another shop's deletion is answered just like one that doesn't exist.
  if (!store.ofShop(shopId, deletedTable, id)) throw notFound();
  return store.open(deletedContentTable).get(id)!;
}

function forget(store: Store, id: number): void {
  store.open(deletedTable).remove(id);
  store.open(deletedContentTable).remove(id);
}

/** Whether the record that it was a part of is there. */
function hasItsPlace(store: Store, [name, record]: Row): boolean {
  const fields = record as AnyRecord;
  // Goes through every table that could be above and each tie to it; a single missing parent is
  // enough to fail. A tie with `only` counts just for records whose `recordTable` matches.
  return [...tables.values()].every((above) =>
    tiesTo(above.name).every(({ table, field, only }) => {
      const isPart = table.name === name && (!only || only.recordTable === fields.recordTable);
      // No parent gives 0 for null and NaN for undefined. NaN fails every comparison, so the
      // negated `>=` below lets both pass, where a plain `<` would not.
      const aboveId = Number(fields[field]);
      // Lower ids stand for what is always there.
      return !isPart || !(aboveId >= FIRST_ID) || !!store.open(above).get(aboveId);
    }),
  );
}
