import { AppSection, type PermissionAction } from '#model/worker';
import type { DeletedRecord, RecoveryFilter } from '#model/recovery';
import { notFound } from '../frame/failure.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { deletedKinds, deleteForGood, listDeleted, restore } from '../rules/bin.ts';
import { deletedTable } from '../tables/bin.ts';

const { APPOINTMENTS, CUSTOMERS_AND_VEHICLES, ORDER_AND_INVENTORY, QUOTAS_AND_REPAIRS } = AppSection;
/** Whose rights a kind of record falls under; all others are those of the repairs. */
const sections: Record<string, AppSection> = {
  appointment: APPOINTMENTS,
  inventory: ORDER_AND_INVENTORY,
  order: ORDER_AND_INVENTORY,
  ...{ owner: CUSTOMERS_AND_VEHICLES, vehicle: CUSTOMERS_AND_VEHICLES, damage: CUSTOMERS_AND_VEHICLES },
};
const sectionOf = (kind: string) => sections[kind] ?? QUOTAS_AND_REPAIRS;

/** What was deleted by mistake. */
const resource: Resource = ({ get, getAndChange, post, delete: remove, store, secrets, access }) => {
  const may = ({ worker }: Call, kind: string, action: PermissionAction) => access.can(worker, sectionOf(kind), action);

  get('/recovery/filter/options/recordType', 'ANY_WORKER', (call) =>
    deletedKinds(store, call.shopId).filter(({ value }) => may(call, value, 'myGet')),
  );

  post('/recovery/filter', 'ANY_WORKER', (call): DeletedRecord[] => {
    const { tableName } = call.body<Partial<RecoveryFilter>>();
    return tableName && may(call, tableName, 'myGet') ? listDeleted(store, call) : [];
  });

  /** Whoever may delete such a record may also take it back. */
  function wanted(call: Call): number {
    const deleted = store.ofShop(call.shopId, deletedTable, call.id());
    if (!deleted) throw notFound();
    call.demand(sectionOf(deleted.tableName), 'myDelete');
    return deleted.id;
  }

  getAndChange('/recovery/:id/recover', 'BY_RECORD', (call) => {
    restore({ store, secrets }, call.shopId, wanted(call));
    return true;
  });

  remove('/recovery/:id/deleteForever', 'BY_RECORD', (call) => {
    deleteForGood(store, call.shopId, wanted(call));
    return true;
  });
};
export default resource;
