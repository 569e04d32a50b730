import type { Appointment } from '#model/appointment';
import type { Concern } from '#model/concern';
import { headAlone } from '#model/headings';
import type { MediaRecordTable } from '#model/media';
import { personName, vehicleName } from '#model/names';
import { PLACEHOLDER_OWNER_ID } from '#model/owner';
import { isFinished } from '#model/repair-status';
import type { Vehicle } from '#model/vehicle';
import { type Deletable, type HasId, type Store, type Table, tables } from '../frame/store.ts';
import { appointmentTable } from '../tables/appointment.ts';
import { deletedContentTable, deletedTable, type LooseEnd, type Row, rowsOf } from '../tables/bin.ts';
import { chatTable } from '../tables/chat.ts';
import { concernTable } from '../tables/concern.ts';
import { readingTable } from '../tables/diagnostic.ts';
import { damageTable, inspectionTable } from '../tables/inspection.ts';
import { loyaltyPointsTable, reviewTable } from '../tables/loyalty.ts';
import { mediaTable, type StoredMedia } from '../tables/media.ts';
import { connectionTable, ownerTable, publicKeyTable } from '../tables/owner.ts';
import { partOrderTable } from '../tables/part-order.ts';
import { priceCalcTable, shopRateTable } from '../tables/price-calc.ts';
import {
  IS_OPEN_ORDER,
  IS_ORDINARY,
  linesOf,
  repairItemTable,
  repairTable,
  type StoredItem,
  type StoredRepair,
} from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { isAsFound, otherInspection, otherReading } from './findings.ts';
import { lineAbove, linesBetween } from './group-places.ts';
import { hideFiles } from './media.ts';
import { copyForRepairs } from './order-concerns.ts';
import { defaultPriceCalc } from './owners.ts';
import { Stock } from './stock.ts';
import { WorkedHours } from './worked-hours.ts';

/** Records that name another one. */
interface Tie {
  table: Table<HasId>;
  field: string;
  only?: { recordTable: MediaRecordTable };
  /** Another record that takes the named one's place. Without it, a finding that nobody has looked after goes, too. */
  heir?(store: Store, record: HasId): number | undefined;
}
const by = <T extends HasId>(table: Table<T>, field: keyof T & string): Tie => ({ table, field });
const media = (recordTable: MediaRecordTable): Tie => ({ ...by(mediaTable, 'recordId'), only: { recordTable } });

/** What goes with a record, by the name of its table. Whatever names it as its parent does so, too. */
const parts: Record<string, Tie[]> = {
  [ownerTable.name]: [
    by(vehicleTable, 'ownerId'),
    by(appointmentTable, 'ownerId'),
    by(connectionTable, 'ownerId'),
    by(publicKeyTable, 'id'),
    by(loyaltyPointsTable, 'customerId'),
    by(reviewTable, 'ownerId'),
    by(repairTable, 'ownerId'),
  ],
  [vehicleTable.name]: [by(repairTable, 'vehicleId'), media('vehicle')],
  // Its customer has the points again that it has cost.
  [repairTable.name]: [by(chatTable, 'repairId'), by(loyaltyPointsTable, 'repairId'), by(mediaTable, 'keptBy')],
  [repairItemTable.name]: [by(inspectionTable, 'repairItemId'), by(repairItemTable, 'discountedId')],
  [concernTable.name]: [media('request')],
  [chatTable.name]: [media('chat')],
  [damageTable.name]: [media('bodydamage')],
};
const childrenOf = (name: string) =>
  [...tables.values()].flatMap((table): Tie[] =>
    table.parent?.table.name === name ? [{ table, field: table.parent.field }] : [],
  );
export const tiesTo = (name: string): Tie[] => [...(parts[name] ?? []), ...childrenOf(name)];

/** What stays, and only lets go of it: a car's complaints wait for the next visit. */
const others: Record<string, Tie[]> = {
  [repairTable.name]: [by(concernTable, 'repairId')],
  [concernTable.name]: [by(repairItemTable, 'concernId')],
  [inspectionTable.name]: [{ ...by(concernTable, 'inspectionId'), heir: otherInspection }],
  [readingTable.name]: [{ ...by(concernTable, 'diagnosticId'), heir: otherReading }],
  [shopRateTable.name]: [by(connectionTable, 'shopRateId')],
  // Customers go back to the shop's own prices. So do orders, which may be many, without a change: see `rangesFor`.
  [priceCalcTable.name]: [
    {
      ...by(connectionTable, 'pricecalcId'),
      heir: (store, record) => defaultPriceCalc(store, (record as AnyRecord).shopId as number) ?? undefined,
    },
  ],
};

export type AnyRecord = HasId & Record<string, unknown>;

const tiedTo = (store: Store, { table, field, only }: Tie, id: number): HasId[] =>
  store.open(table as Table<AnyRecord>).find({ ...only, [field]: id });

/** Records without a shop of their own belong to that of the record above them. */
function shopOf(store: Store, { parent }: Table<HasId>, record: AnyRecord): number {
  if (!parent) return record.shopId as number;
  return shopOf(store, parent.table, store.open(parent.table as Table<AnyRecord>).get(record[parent.field] as number)!);
}

type Gone = [table: Table<HasId>, record: HasId];

/** What goes with a record. */
function partsOf(store: Store, [{ name }, { id }]: Gone): Gone[] {
  const own = name === vehicleTable.name ? buyersPart(store, store.open(vehicleTable).get(id)!) : undefined;
  return own ?? tiesTo(name).flatMap((tie) => tiedTo(store, tie, id).map((part): Gone => [tie.table, part]));
}

/**
 * Of a car that was sold before. What its former owners have invoices for, and still owe, stays and keeps the car.
 * Nothing for any other car, which goes whole.
 */
function buyersPart(store: Store, { id: vehicleId, ownerId }: Vehicle & HasId): Gone[] | undefined {
  const repairs = store.open(repairTable).find({ vehicleId });
  const others = repairs.filter((repair) => repair.ownerId && repair.ownerId !== ownerId).map(({ id }) => id);
  if (!others.length) return undefined;
  const lines = others.flatMap((repairId) => store.open(repairItemTable).find({ repairId }));
  const isOthers = ({ id, repairId }: Concern & HasId) =>
    others.includes(repairId!) || lines.some(({ concernId }) => concernId === id);
  const concerns = store.open(concernTable).find({ vehicleId });
  return [
    ...repairs.filter(({ id }) => !others.includes(id)).map((repair): Gone => [repairTable, repair]),
    ...concerns.filter((concern) => !isOthers(concern)).map((concern): Gone => [concernTable, concern]),
  ];
}

/** Colleagues may have deleted so many records meanwhile. */
const LATEST = 20;

/** Whose rights a kind of deleted record falls under. */
export const sectionOf = (kind: string) => [...tables.values()].find(({ bin }) => bin?.kind === kind)?.bin?.section;

/**
 * The record and all that belongs to it. A repair may be found through its car and its customer. What belongs to the
 * records of the table `last` is left out.
 */
export function withParts<T extends HasId>(store: Store, table: Table<T>, record: T, last?: { name: string }): Gone[] {
  const found: Gone[] = [[table, record]];
  // The list grows while it is walked through.
  for (const one of found) if (one[0].name !== last?.name) found.push(...partsOf(store, one));
  return [...new Map(found.map((one) => [`${one[0].name} ${one[1].id}`, one])).values()];
}

interface Removal {
  /** The line that it stands below. */
  above?: number | null;
  /** A text that only it gave a meaning. */
  head?: StoredItem;
  /** Its car waits for its part. */
  isAwaited?: boolean;
  /** What was found for it is still wrong with the car: nobody has taken that back. */
  isFoundKept?: boolean;
  /** It was another car's: what was complained about on it goes along, and so did what this has changed on the car. */
  ofOtherCar?: LooseEnd[];
}

/** Takes a record away with all that belongs to it, and keeps that until it is deleted for good. */
export function remove<T extends HasId>(
  store: Store,
  table: Deletable<T>,
  id: number,
  { isFoundKept = false, ofOtherCar, head, ...place }: Removal = {},
): void {
  const { bin } = table;
  const record = store.open(table).get(id)!;
  const shopId = shopOf(store, table, record as unknown as AnyRecord);
  const complaints = ofOtherCar ? store.open(concernTable).find({ repairId: id }) : [];
  const gone = [
    ...withParts(store, table, record),
    ...(head ? [[repairItemTable, head] satisfies Gone] : []),
    ...complaints.flatMap((concern) => withParts(store, concernTable, concern)),
  ];
  const [vehicles, repairs] = [store.open(vehicleTable), store.open(repairTable)];
  const lines = gone.filter(([{ name }]) => name === repairItemTable.name).map(([, line]) => line as StoredItem);
  new WorkedHours(store).count(lines);
  const papers = gone.filter(([{ name }]) => name === repairTable.name).map(([, { id }]) => id);
  for (const [{ name }, item] of [...gone])
    if (name === mediaTable.name) copyForRepairs(store, item as StoredMedia, papers);
  // Whatever has a car goes before it.
  for (const [table, { id }] of gone.toReversed()) {
    const isKept = table.name === vehicleTable.name && !!repairs.first({ vehicleId: id });
    if (isKept) vehicles.merge({ id, ownerId: PLACEHOLDER_OWNER_ID });
    else store.open(table).remove(id);
  }

  const loose = [...(ofOtherCar ?? [])];
  // What was found by mistake joins the list while it is walked through.
  for (const [{ name }, { id: value }] of gone) {
    for (const tie of others[name] ?? []) {
      for (const record of tiedTo(store, tie, value)) {
        const { id } = record;
        // On a finished order it still says for what it was.
        if (name === concernTable.name && isFinished(repairs.get((record as StoredItem).repairId))) continue;
        const left = tie.heir?.(store, record) ?? null;
        if (tie.heir && !left && !isFoundKept && isAsFound(store, record)) {
          store.open(tie.table).remove(id);
          gone.push([tie.table, record]);
          continue;
        }
        store.open(tie.table as Table<AnyRecord>).merge({ id, [tie.field]: left });
        loose.push({ table: tie.table.name, id, field: tie.field, value, left });
      }
    }
  }
  loose.push(...endService(store, lines));
  const rows = gone.map(([{ name }, record]): Row => [name, record]);
  const carIds = new Set(rowsOf(rows, repairTable).map(({ vehicleId }) => vehicleId));
  for (const car of rowsOf(rows, vehicleTable)) carIds.delete(car.id);
  const cars = [...carIds].flatMap((id) => vehicles.get(id) ?? []).map((car): Row => [vehicleTable.name, car]);
  for (const item of rowsOf(rows, mediaTable)) hideFiles(store, item);
  const stock = new Stock(store);
  // Those of an order for the wrong car leave with the one that is made for the right car.
  if (!ofOtherCar) stock.keepFitted(rowsOf(rows, repairItemTable), rowsOf(rows, repairTable));
  for (const [former, order] of stock.release(rowsOf(rows, repairItemTable))) {
    const changed = (['status', 'qty', 'qtyContainer', 'priceCost'] as const).filter(
      (field) => order[field] !== former[field],
    );
    const { id } = order;
    loose.push(
      ...changed.map((field) => ({ table: partOrderTable.name, id, field, value: former[field], left: order[field] })),
    );
  }
  const known = bin.fields
    .map((field) => [field, record[field as keyof T]])
    .filter(([, value]) => (value ?? '') !== '');
  const [file] = rowsOf(rows.slice(0, 1), mediaTable);
  const about = file ? aboutFile(store, file) : aboutRepair(store, record);
  const description = JSON.stringify({
    ...{ customer: bookedFor(record), ...Object.fromEntries(known), ...about },
  });
  const deleted = { shopId, tableName: bin.kind, deleteDate: store.now, description };
  const { id: deletedId } = store.open(deletedTable).insert(deleted);
  const currency = store.open(shopTable).get(shopId)?.metricCurrency;
  store.open(deletedContentTable).insert({ id: deletedId, rows, loose, cars, currency, ...place });
}

/** Once nothing of the maintenance is left on an order, what was due there can be added again. */
function endService(store: Store, lines: StoredItem[]): LooseEnd[] {
  const line = lines.find(({ maintenanceId }) => maintenanceId);
  const repair = line && store.open(repairTable).get(line.repairId);
  const value = repair?.maintenanceMileage;
  const isLeft = ({ maintenanceId }: StoredItem) => !!maintenanceId;
  if (!value || store.open(repairItemTable).find({ repairId: repair.id }).some(isLeft)) return [];
  store.open(repairTable).merge({ id: repair.id, maintenanceMileage: null });
  return [{ table: repairTable.name, id: repair.id, field: 'maintenanceMileage', value, left: null }];
}

/** Whose an appointment was. */
function bookedFor(record: Partial<Appointment>): string | undefined {
  return personName({ nameFirst: record.ownerNameFirst, nameLast: record.ownerNameLast }) || undefined;
}

/** A file says little without its car. */
function aboutFile(store: Store, { recordTable, recordId, keyId }: StoredMedia): object {
  const concern = recordTable === 'request' ? store.open(concernTable).get(recordId) : undefined;
  const repairId = recordTable === 'chat' ? keyId : concern?.repairId;
  if (repairId) return aboutRepair(store, { repairId });
  return { vehicle: vehicleName(store.open(vehicleTable).get(concern?.vehicleId ?? keyId)) || undefined };
}

/** A line or a payment says little without its repair. */
function aboutRepair(store: Store, record: object): object {
  const repair = store.open(repairTable).get(Number((record as AnyRecord).repairId));
  if (!repair) return {};
  const { invoice, timeStarted, vehicleId } = repair;
  const vehicle = vehicleName(store.open(vehicleTable).get(vehicleId)) || undefined;
  return { invoice: invoice || undefined, vehicle, timeStarted: timeStarted ?? undefined };
}

const IS_OPEN = `${IS_OPEN_ORDER} AND ${IS_ORDINARY}`;

/** Unfinished repair orders: a car in the shop can't be forgotten. */
export const openOrders = (store: Store, vehicleId: number): StoredRepair[] =>
  store.open(repairTable).query(`vehicleId = ? AND ${IS_OPEN}`, [vehicleId]);

/** Also of a car that was sold while its invoice was taken up again, or after they had paid on it. */
export function openOrdersOf(store: Store, ownerId: number): StoredRepair[] {
  const onCars = store
    .open(vehicleTable)
    .find({ ownerId })
    .flatMap(({ id }) => openOrders(store, id));
  // One question for both would look through all orders.
  const onSold = ['ownerId', 'pointsFrom'].flatMap((field) =>
    store.open(repairTable).query(`${field} = ? AND ${IS_OPEN}`, [ownerId]),
  );
  return [...new Map([...onCars, ...onSold].map((order) => [order.id, order])).values()];
}

export const removeConcern = (store: Store, id: number) => remove(store, concernTable, id);
export const removeDamage = (store: Store, id: number) => remove(store, damageTable, id);
export const removeRepair = (store: Store, id: number, how?: Removal) => remove(store, repairTable, id, how);
export const removeVehicle = (store: Store, id: number) => remove(store, vehicleTable, id);
export const removeOwner = (store: Store, id: number) => remove(store, ownerTable, id);

/** The end of a group is deleted after its beginning, and kept with it. Alone it is nothing to keep. */
export function removeItem(store: Store, id: number): void {
  const line = store.open(repairItemTable).get(id)!;
  if (!line.type.startsWith('GH_END')) {
    const isAwaited = store.open(repairTable).get(line.repairId)!.status === 'O' && new Stock(store).isMissing(line);
    const head = headAlone(linesOf(store, line.repairId), line);
    return remove(store, repairItemTable, id, { above: lineAbove(store, line), head, isAwaited });
  }
  const contents = store.open(deletedContentTable);
  const isBeginning = ({ rows }: { rows: Row[] }) => {
    const [first, ...others] = rowsOf(rows, repairItemTable);
    return first?.repairId === line.repairId && first.type.startsWith('GH_START') && !others.length;
  };
  const group = contents.query(`TRUE ORDER BY id DESC LIMIT ${LATEST}`).find(isBeginning);
  if (group) {
    const [start] = rowsOf(group.rows, repairItemTable);
    const grouped = linesBetween(store, start, line);
    contents.merge({ id: group.id, rows: [...group.rows, [repairItemTable.name, line]], grouped });
  }
  store.open(repairItemTable).remove(id);
}

/** Every visit to the message screen leaves a draft: one that nobody has begun is nothing to keep. */
export function removeMessage(store: Store, id: number): void {
  const { message, subject } = store.open(chatTable).get(id)!;
  const isBegun = message || subject || tiedTo(store, media('chat'), id).length;
  if (isBegun) remove(store, chatTable, id);
  else store.open(chatTable).remove(id);
}
