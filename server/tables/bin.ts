import { type HasId, type Table, table } from '../frame/store.ts';

/** By the name of the table: what the kind of record is called, and by which fields people tell such records apart, best first. */
const kinds: Record<string, [name: string, fields: string[]]> = {
  appointment: ['appointment', ['timeStart', 'timeEnd', 'workDesc']],
  body_damage: ['damage', ['description', 'timeCreated']],
  chat: ['message', ['subject', 'message', 'timeSend']],
  concern: ['concern', ['issueDescription']],
  inventory: ['inventory', ['partNumber', 'manufacturer', 'description', 'priceCost', 'priceList']],
  media_attachment: ['media', ['descTitle', 'descNote', 'mediaType', 'fileCreated']],
  owner: ['owner', ['nameLast', 'nameFirst', 'companyName', 'phone', 'email', 'addressStreet', 'addressCity']],
  part_order: ['order', ['poNumber', 'partNumber', 'manufacturer', 'description', 'supplier', 'qty', 'priceCost']],
  partial_payment: ['payment', ['amount', 'paymentMethod', 'payerName', 'notes', 'paymentTime']],
  repair: ['repair', ['invoice', 'timeStarted', 'odometer', 'description', 'totalAmount', 'amountPaid']],
  repair_item: ['repairItem', ['workDescription', 'partNumber', 'manufacturer', 'qty', 'workHours', 'workPrice']],
  vehicle: ['vehicle', ['licensePlate', 'vin', 'modelYear', 'modelMake', 'modelName', 'odometer']],
  vehicle_inspection: ['inspection', ['title', 'price']],
};

/** How a deleted record is listed. */
export function describe([table, record]: Row): Pick<Deleted, 'tableName' | 'description'> {
  const [tableName, fields] = kinds[table] ?? [table, []];
  const values = fields.map((field) => [field, (record as HasId & Record<string, unknown>)[field]] as const);
  const isKnown = ([, value]: readonly [string, unknown]) => value !== null && value !== undefined && value !== '';
  return { tableName, description: JSON.stringify(Object.fromEntries(values.filter(isKnown))) };
}

/** What somebody has deleted, as it is looked for. */
export interface Deleted extends HasId {
  shopId: number;
  /** The kind of record. */
  tableName: string;
  deleteDate: number;
  /** JSON text: by what people tell the record from others. */
  description: string;
}
export const deletedTable = table<Deleted>('deleted', [], { lists: [['shopId', 'tableName', 'deleteDate']] });

export type Row = [table: string, record: HasId];
/** A record that stayed, and no longer names one that is gone. */
export interface LooseEnd {
  table: string;
  id: number;
  field: string;
  value: number;
}
/** Filed under the same id: the record itself, then all that went with it. */
interface DeletedContent extends HasId {
  rows: Row[];
  loose: LooseEnd[];
}
export const deletedContentTable = table<DeletedContent>('deleted_content');

export const rowsOf = <T extends HasId>(rows: Row[], { name }: Table<T>): T[] =>
  rows.filter(([table]) => table === name).map(([, record]) => record as T);
