import type { DeletedRecord, RecoveryFilter } from '#model/recovery';
import { notFound } from '../frame/failure.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { deletedKinds, deleteForGood, lastDeleted, letGoOfTaken, listDeleted, restore } from '../rules/bin.ts';
import { sectionOf } from '../rules/removal.ts';
import { deletedTable } from '../tables/bin.ts';

/** What was deleted by mistake. */
const resource: Resource = ({ get, getAndChange, post, put, delete: remove, store, secrets, access }) => {
  const maySee = ({ worker }: Call, kind = '') => {
    const section = sectionOf(kind);
    return !!section && access.can(worker, section, 'myGet');
  };

  get('/recovery/filter/options/recordType', 'ANY_WORKER', (call) =>
    deletedKinds(store, call.shopId).filter(({ value }) => maySee(call, value)),
  );

  post('/recovery/filter', 'ANY_WORKER', (call): DeletedRecord[] => {
    const { tableName } = call.body<Partial<RecoveryFilter>>();
    return maySee(call, String(tableName ?? '')) ? listDeleted(store, call) : [];
  });

  /** Whoever may delete such a record may also take it back. */
  function wanted(call: Call, deleted = store.ofShop(call.shopId, deletedTable, call.id())): number {
    if (!deleted) throw notFound();
    call.demand(sectionOf(deleted.tableName)!, 'myDelete');
    return deleted.id;
  }

  getAndChange('/recovery/:id/recover', 'BY_RECORD', (call) => {
    restore({ store, secrets }, call.shopId, wanted(call));
    return true;
  });

  /** By the number that the record itself had. */
  post('/recovery/latest', 'BY_RECORD', (call) => {
    const { tableName, id } = call.body<{ tableName?: string; id?: number }>();
    const deleted = lastDeleted(store, call.shopId, String(tableName), Number(id));
    restore({ store, secrets }, call.shopId, wanted(call, deleted));
    return true;
  });

  put('/recovery/:id/withoutTaken', 'BY_RECORD', (call) => {
    letGoOfTaken(store, call.shopId, wanted(call));
    return true;
  });

  remove('/recovery/:id/deleteForever', 'BY_RECORD', (call) => {
    deleteForGood(store, call.shopId, wanted(call));
    return true;
  });
};
export default resource;
