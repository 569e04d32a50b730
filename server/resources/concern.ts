import type { Concern } from '#model/concern';
import type { Call, Resource } from '../frame/resource.ts';
import { READ_CUSTOMERS, UPDATE_REPAIRS } from '../frame/rights.ts';
import { openOf } from '../rules/concerns.ts';
import { concernsOn } from '../rules/order-concerns.ts';
import { removeConcern } from '../rules/removal.ts';
import { demandOpen, demandWork, workAbout } from '../rules/whose-work.ts';
import { concernFields, concernTable } from '../tables/concern.ts';
import { repairTable } from '../tables/repair.ts';
import { vehicleTable } from '../tables/vehicle.ts';

/** What is wrong with a car, or falls due on it. */
const resource: Resource = ({ get, post, put, delete: remove, store }) => {
  const concerns = store.open(concernTable);

  const vehicleOf = (call: Call) => call.own(vehicleTable, call.id()).id;

  function own(call: Call, id: unknown) {
    demandOpen(call, store, (kept) => kept.concern.id === Number(id));
    const concern = call.own(concernTable, id);
    demandWork(call, workAbout(store, concern));
    return concern;
  }

  get('/vehicle/:id/incompleteConcerns', READ_CUSTOMERS, (call) => openOf(store, vehicleOf(call)));
  get('/vehicle/:id/doneConcerns', READ_CUSTOMERS, (call) => {
    const [vehicleId, repair] = [vehicleOf(call), store.ofShop(call.shopId, repairTable, call.query.repairId)];
    if (repair?.vehicleId !== vehicleId) return [];
    return concernsOn(store, repair).map(({ photos: _photos, ...concern }) => concern);
  });

  post('/schedule', UPDATE_REPAIRS, (call) => {
    const body = call.body<Partial<Concern>>();
    const vehicleId = call.own(vehicleTable, body.vehicleId).id;
    const repairId = body.repairId ? call.own(repairTable, body.repairId, 'myUpdate').id : null;
    return concerns.insert({ ...call.record(concernFields), vehicleId, repairId });
  });

  put('/schedule', UPDATE_REPAIRS, (call) => {
    const former = own(call, call.body<Partial<Concern>>().id);
    const { id, vehicleId, issueDescription } = former;
    // An empty one may be left of a former visit: it is raised where its first words are written.
    const repair = issueDescription.trim() ? undefined : store.ofShop(call.shopId, repairTable, call.query.repairId);
    const repairId = repair?.vehicleId === vehicleId ? repair.id : former.repairId;
    return concerns.merge({ ...call.changes(concernFields, former), id, repairId, isEdited: true });
  });

  remove('/schedule/:id', UPDATE_REPAIRS, (call) => {
    const { id } = own(call, call.id());
    removeConcern(store, id);
    return true;
  });
};
export default resource;
