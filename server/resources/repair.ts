import type { Repair, RepairStatus } from '#model/repair';
import { STOCK_VEHICLE_ID, TEMPLATE_VEHICLE_ID } from '#model/vehicle';
import { AppSection, type PermissionAction } from '#model/worker';
import { Access } from '../frame/access.ts';
import { Failure } from '../frame/failure.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { table } from '../frame/store.ts';
import { IS_ORDINARY, removeRepair, Repairs, repairItemTable, repairTable } from '../rules/repairs.ts';
import { readOdometer, vehicleTable } from './vehicle.ts';

/** What other shops reported about a car; each has the status 'CF'. */
export const outsideHistoryTable = table<Repair>('outside_history', ['vehicleId']);

const removableStatuses: RepairStatus[] = ['Q', 'I', 'D', 'C'];
const workBegun = () =>
  new Failure(409, 'REPAIR.ERROR', 'WORK_BEGUN', 'Work on this repair order has begun. It can no longer be deleted.');

/** Templates belong to the settings, what leaves the stock to the inventory. */
export function sectionOf({ vehicleId }: Pick<Repair, 'vehicleId'>): AppSection {
  if (vehicleId === TEMPLATE_VEHICLE_ID) return AppSection.CONFIGURATIONS;
  return vehicleId === STOCK_VEHICLE_ID ? AppSection.ORDER_AND_INVENTORY : AppSection.QUOTAS_AND_REPAIRS;
}

const timeOf = ({ timeStarted, timeEnded }: Repair) => timeStarted ?? timeEnded ?? 0;

const resource: Resource = ({ get, post, put, delete: remove, store, secrets }) => {
  const access = new Access(store);
  const repairs = new Repairs({ store, secrets });
  const records = store.open(repairTable);
  const vehicles = store.open(vehicleTable);

  const own = (call: Call, id: unknown = call.id()) => call.own(records, id);
  /** The repair is the record of the worker responsible for it. */
  const demand = (call: Call, action: PermissionAction, repair: Pick<Repair, 'vehicleId'> & Partial<Repair>) =>
    access.demand(call.worker, sectionOf(repair), action, repair.workerId);

  function create(call: Call, status: RepairStatus) {
    const body = call.body<Partial<Repair>>();
    const wanted = Number(body.vehicleId);
    const isSpecial = wanted === TEMPLATE_VEHICLE_ID || wanted === STOCK_VEHICLE_ID;
    const vehicleId = isSpecial ? wanted : call.own(vehicles, body.vehicleId).id;
    demand(call, 'myCreate', { vehicleId, workerId: Number(body.workerId) });
    const workerId = body.workerId || call.worker.id;
    return store.transaction(() =>
      repairs.whole(repairs.create(call.shopId, vehicleId, { ...body, invoice: undefined, workerId, status })),
    );
  }

  post('/repair', (call) => create(call, 'I'));
  post('/repair/quota', (call) => create(call, 'Q'));

  put('/repair', (call) => {
    const body = call.body<Partial<Repair>>();
    const former = own(call, body.id);
    demand(call, 'myUpdate', former);
    return store.transaction(() => {
      const repair = repairs.update(former, body);
      const readingOf = ({ odometer, odometerOut }: Repair) => odometerOut || odometer;
      readOdometer(store, repair.vehicleId, readingOf(repair), readingOf(former));
      return repairs.whole(repair);
    });
  });

  remove('/repair/:id', (call) => {
    const repair = own(call);
    access.demand(call.worker, sectionOf(repair), 'myDelete');
    if (!removableStatuses.includes(repair.status)) throw workBegun();
    store.transaction(() => removeRepair(store, repair.id));
    return true;
  });

  get('/repair/:id', (call) => repairs.whole(own(call)));
  get('/repair/:id/withVehicleAndOwner', (call) => repairs.whole(own(call)));
  get('/repair/recalculateRepair/:id', (call) => repairs.whole(repairs.recalculate(own(call).id)));
  get('/repair/itemsStatus/:id', (call) => repairs.itemsOf(own(call).id));

  get('/repair/invoice', (call) => {
    const isLike = `shopId = ? AND instr(invoice, ?) = 1 AND ${IS_ORDINARY} ORDER BY invoice LIMIT 20`;
    return records.query(isLike, [call.shopId, call.query.invoice ?? '']).map(({ invoice }) => String(invoice));
  });

  get('/repair/getByOrderId', (call) =>
    store
      .open(repairItemTable)
      .find({ orderId: Number(call.query.orderId) })
      .flatMap(({ repairId }) => records.get(repairId) ?? [])
      .filter(({ shopId }) => shopId === call.shopId),
  );

  // What the customer turned down the last time

  get('/repair/:id/previous/rejectedItems', (call) => repairs.rejectedBefore(own(call)));

  post('/repair/:id/previous/copyRejectedItems', (call) => {
    const repair = own(call);
    demand(call, 'myUpdate', repair);
    return store.transaction(() => repairs.copyRejected(repair));
  });

  get('/vehicle/:id/repairs', (call) => {
    const { id } = call.own(vehicles, call.id());
    const outside = call.query.carFax === 'true' ? store.open(outsideHistoryTable).find({ vehicleId: id }) : [];
    const history = [...records.query(`vehicleId = ? AND ${IS_ORDINARY}`, [id]), ...outside];
    return history.sort((one, other) => timeOf(other) - timeOf(one));
  });
};
export default resource;
