import { repairOrderStatuses } from '#model/repair';
import type { ProcessRepair, RepairListFilter } from '#model/shop';
import { AppSection } from '#model/worker';
import { all, beginsWith, type Condition, contains } from '../frame/conditions.ts';
import type { Call, Resource, RouteOptions } from '../frame/resource.ts';
import { IS_ORDINARY, Repairs, repairTable, type StoredRepair } from '../rules/repairs.ts';
import { Workflow } from '../rules/workflow.ts';
import { chatTable } from './chat.ts';
import { ownerTable } from './owner.ts';
import { PHONE, PLATE } from './owner-search.ts';
import { plateKey, vehicleTable } from './vehicle.ts';
import { digitsOf } from './worker.ts';

const DAY = 86_400_000;
const WORKER = "data ->> '$.workerId'";
const STARTED = "data ->> '$.timeStarted'";

function ofStatus(wanted: string | undefined): string {
  if (wanted === '!F') return " AND status NOT IN ('Q', 'F')";
  if (wanted === 'FNP') return " AND status = 'F' AND data ->> '$.amountPaid' < data ->> '$.totalAmount'";
  const status = ['Q', ...repairOrderStatuses].find((status) => status === wanted);
  return status ? ` AND status = '${status}'` : '';
}

/** Assigned to me, to me or nobody, to nobody, or to the worker of that id. */
function ofWorker(wanted: string | undefined, me: number): Condition {
  if (wanted === 'A') return [`${WORKER} = ?`, me];
  if (wanted === 'B') return [`(${WORKER} IS NULL OR ${WORKER} = ?)`, me];
  if (wanted === 'C') return [`${WORKER} IS NULL AND ?`, 1];
  return [`${WORKER} = ?`, Number(wanted) || ''];
}

const resource: Resource = ({ get, post, store, secrets }) => {
  const repairs = new Repairs({ store, secrets });
  const workflow = new Workflow(store);
  const records = store.open(repairTable);
  const mayRead: RouteOptions = { right: [AppSection.QUOTAS_AND_REPAIRS, 'myGet'] };

  /** The newest first. Templates and what left the stock have no car, and so no place here. */
  function find(call: Call, filter: Partial<RepairListFilter>, limit: number, offset: number): StoredRepair[] {
    const now = Date.now();
    const { startedTimeFrom, startedTimeTo } = filter;
    const repair = all([
      beginsWith('invoice', filter.invoice),
      ofWorker(filter.repairWorker, call.worker.id),
      [`${STARTED} < ?`, startedTimeFrom ? now - startedTimeFrom * DAY : ''],
      [`${STARTED} >= ?`, startedTimeTo ? now - startedTimeTo * DAY : ''],
    ]);
    const vehicle = all([
      beginsWith("fold(data ->> '$.modelMake')", filter.vehicleModelMake),
      beginsWith("fold(data ->> '$.modelName')", filter.vehicleModelName),
      beginsWith("data ->> '$.modelYear'", filter.vehicleModelYear),
      contains(PLATE, plateKey(filter.vehicleLicensePlate)),
    ]);
    const owner = all([
      beginsWith("fold(data ->> '$.nameLast')", filter.ownerNameLast),
      contains(PHONE, digitsOf(filter.ownerPhone)),
    ]);
    const ofOwner = owner.sql && ` AND ownerId IN (SELECT id FROM owner WHERE TRUE${owner.sql})`;
    return records.query(
      `shopId = ? AND ${IS_ORDINARY}${ofStatus(filter.repairStatus)}${repair.sql}
       AND vehicleId IN (SELECT id FROM vehicle WHERE shopId = ?${vehicle.sql}${ofOwner})
       ORDER BY ${STARTED} DESC, id DESC LIMIT ? OFFSET ?`,
      [call.shopId, ...repair.values, call.shopId, ...vehicle.values, ...owner.values, limit, offset],
    );
  }

  function row(repair: StoredRepair): ProcessRepair {
    const vehicle = store.open(vehicleTable).get(repair.vehicleId)!;
    const owner = store.open(ownerTable).get(vehicle.ownerId!);
    const received = store.open(chatTable).find({ repairId: repair.id, direction: 'TO_MECH' });
    return {
      repairId: repair.id,
      status: repair.status,
      invoice: repair.invoice,
      timeStarted: repair.timeStarted,
      firstName: owner?.nameFirst,
      lastName: owner?.nameLast,
      phone: owner?.phone,
      license: vehicle.licensePlate,
      modelYear: vehicle.modelYear,
      modelMake: vehicle.modelMake,
      modelName: vehicle.modelName,
      amountPaid: Number(repair.amountPaid),
      totalAmount: repair.totalAmount,
      unreadChatsCount: received.filter(({ timeRead }) => !timeRead).length,
      workerId: repair.workerId,
    };
  }

  function boardRow(repair: StoredRepair): ProcessRepair {
    const repairItems = repairs.itemsOf(repair.id);
    return { ...row(repair), workflowList: workflow.stepsOf(repair, repairItems), repairItems };
  }

  /** Without a page size, every row. */
  function page(call: Call): StoredRepair[] {
    call.ownShop();
    const size = Number(call.query.pageSize) || -1;
    const offset = call.query.page ? Number(call.query.page) * size : Number(call.query.offset);
    return find(call, call.body(), size, Math.max(0, offset || 0));
  }

  post('/shop/:shopId/process/repairs', mayRead, (call) => page(call).map(row));
  post('/shop/:shopId/process/repairs/workflow', mayRead, (call) => page(call).map(boardRow));

  get('/shop/:shopId/process/repairs', (call) => {
    call.ownShop();
    const { limit, offset, period } = call.query;
    const filter: Partial<RepairListFilter> = { repairStatus: '!F', startedTimeTo: Number(period) || 0 };
    return find(call, filter, Number(limit) || -1, Number(offset) || 0).map(row);
  });
};
export default resource;
