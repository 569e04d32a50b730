import type { Concern } from '#model/concern';
import type { Call, Resource } from '../frame/resource.ts';
import { READ_CUSTOMERS, UPDATE_REPAIRS } from '../frame/rights.ts';
import { removeConcern } from '../rules/removal.ts';
import { concernFields, concernTable } from '../tables/concern.ts';
import { repairItemTable, repairTable } from '../tables/repair.ts';
import { vehicleTable } from '../tables/vehicle.ts';

/** What is wrong with a car, or falls due on it. */
const resource: Resource = ({ get, post, put, delete: remove, store }) => {
  const concerns = store.open(concernTable);
  const repairs = store.open(repairTable);
  const items = store.open(repairItemTable);

  /** The finished repair whose work has settled it. */
  const settledBy = ({ id }: Concern): number | undefined =>
    items
      .find({ concernId: id })
      .find(({ status, repairId }) => status !== 'RJ' && repairs.get(repairId)?.status === 'F')?.repairId;

  const of = (call: Call) => concerns.find({ vehicleId: call.own(vehicleTable, call.id()).id });

  get('/vehicle/:id/incompleteConcerns', READ_CUSTOMERS, (call) => of(call).filter((concern) => !settledBy(concern)));
  // What the customer came with stays on the order, also when no line was linked to it.
  get('/vehicle/:id/doneConcerns', READ_CUSTOMERS, (call) =>
    of(call).filter((concern) => [settledBy(concern), concern.repairId].includes(Number(call.query.repairId))),
  );

  post('/schedule', UPDATE_REPAIRS, (call) => {
    const body = call.body<Partial<Concern>>();
    const vehicleId = call.own(vehicleTable, body.vehicleId).id;
    const repairId = body.repairId ? call.own(repairTable, body.repairId).id : null;
    return concerns.insert({ ...call.record(concernFields), vehicleId, repairId });
  });

  put('/schedule', UPDATE_REPAIRS, (call) => {
    const former = call.own(concernTable, call.body<Partial<Concern>>().id);
    return concerns.merge({ ...call.changes(concernFields, former), id: former.id });
  });

  remove('/schedule/:id', UPDATE_REPAIRS, (call) => {
    const { id } = call.own(concernTable, call.id());
    removeConcern(store, id);
    return true;
  });
};
export default resource;
