import type { Deletable, HasId, Store, Table } from '../frame/store.ts';
import { invalid } from '../frame/failure.ts';
import type { Fields } from '../frame/fields.ts';
import type { Api, OfShop } from '../frame/resource.ts';
import { CREATE_SETTINGS, DELETE_SETTINGS, UPDATE_SETTINGS } from '../frame/rights.ts';
import { remove as removeRecord } from '../rules/removal.ts';

type SettingsList<T extends OfShop<HasId>, F> = {
  /** What the shop's records are asked for by. */
  all: string;
  /** What one of them is written to. */
  one: string;
  fields: Fields<F>;
} & (
  | { table: Deletable<T>; remove?: undefined }
  /** A deleted record doesn't go into the bin. */
  | { table: Table<T>; remove: (store: Store, record: T) => void }
);

/** Records that a page of the settings lists and edits. Every worker reads them. */
export function serveList<F extends object, T extends F & OfShop<HasId>>(
  { get, post, put, delete: remove, store }: Api,
  list: SettingsList<T, F>,
): void {
  const { all, one, table, fields } = list;
  // Clients may keep the list until they are told of a change: without it they never show what was saved.
  if (!table.kept) throw new Error(`The table ${table.name} has to say that it is kept.`);
  const records = store.open(table);

  get(all, 'ANY_WORKER', (call) => records.find({ shopId: call.ownShop() } as Partial<T>));

  post(one, CREATE_SETTINGS, (call) => {
    const record = call.record(fields);
    const missing = (Object.keys(fields) as (keyof F & string)[]).find((name) => fields[name].needed && !record[name]);
    if (missing) throw invalid(`It needs a ${missing}.`);
    return records.insert({ ...record, shopId: call.shopId } as unknown as T);
  });

  put(one, UPDATE_SETTINGS, (call) => {
    const former = call.own(table, call.body<HasId>().id);
    return records.merge({ ...call.changes(fields, former), id: former.id } as Partial<T> & HasId);
  });

  remove(`${one}/:id`, DELETE_SETTINGS, (call) => {
    const record = call.own(table, call.id());
    if (list.remove) list.remove(store, record);
    else removeRecord(store, list.table, record.id);
    return true;
  });
}
