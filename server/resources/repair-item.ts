import { type RepairItem, type RepairItemPosition, repairItemStatuses, repairItemTypes } from '#model/repair';
import type { RepairItemWithConcerns } from '#model/concern';
import type { PermissionAction } from '#model/worker';
import { Access } from '../frame/access.ts';
import { notFound } from '../frame/failure.ts';
import {
  type Fields,
  number,
  oneOf,
  optionalText,
  readFields,
  readRecord,
  reference,
  text,
  value,
} from '../frame/fields.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { removeItem, Repairs, repairItemTable, repairTable } from '../rules/repairs.ts';
import { concernTable } from './concern.ts';
import { sectionOf } from './repair.ts';
import { vehicleTable } from './vehicle.ts';

export const itemFields: Fields<Omit<RepairItem, 'id' | 'repairId' | 'lineNo' | 'repairItemType' | 'name'>> = {
  type: oneOf(repairItemTypes, 'L'),
  workDescription: text,
  workHours: number,
  workPrice: number,
  qty: number,
  qtyUom: optionalText,
  workTax: number,
  notes: optionalText,
  notesPrint: oneOf(['T', 'F'], 'F'),
  status: oneOf(repairItemStatuses, 'SG'),
  workerId: reference,
  timeDone: number,
  concernId: reference,
  orderId: reference,
  partNumber: optionalText,
  manufacturer: optionalText,
  inspectionId: reference,
  laborId: value,
  maintenanceId: reference,
};

const resource: Resource = ({ get, post, put, delete: remove, store, secrets }) => {
  const access = new Access(store);
  const repairs = new Repairs({ store, secrets });
  const items = store.open(repairItemTable);

  /** A line of the shop's own repairs, which the worker may treat so. */
  function own(call: Call, id: unknown, action?: PermissionAction): RepairItem {
    const item = items.get(Number(id));
    const repair = call.own(store.open(repairTable), item?.repairId);
    if (action) access.demand(call.worker, sectionOf(repair), action);
    return item!;
  }

  function add(call: Call, lines: Partial<RepairItem>[]): RepairItem[] {
    return store.transaction(() =>
      lines.flatMap((line) => {
        const repair = call.own(store.open(repairTable), line.repairId);
        access.demand(call.worker, sectionOf(repair), 'myCreate');
        return repairs.addItems(repair.id, [readRecord(itemFields, line)]);
      }),
    );
  }

  get('/repairItem/:id', (call) => own(call, call.id()));

  post('/repairItem', (call) => add(call, [call.body()])[0]);

  post('/repairItem/items', (call) =>
    add(
      call,
      call.list<RepairItem>().toSorted((one, other) => Number(one.lineNo) - Number(other.lineNo)),
    ),
  );

  /** The group's title, and a line of labor for everything in it. */
  post('/repairItem/items/concern', (call) => {
    const { concerns, ...title } = call.body<RepairItemWithConcerns>();
    const lines = (Array.isArray(concerns) ? concerns : []).map(({ id }) => {
      const concern = store.open(concernTable).get(Number(id));
      call.own(store.open(vehicleTable), concern?.vehicleId);
      return { ...title, type: 'L' as const, workDescription: concern!.issueDescription, concernId: concern!.id };
    });
    return add(call, [title, ...lines]);
  });

  put('/repairItem', (call) => {
    const body = call.body<Partial<RepairItem>>();
    const { id, repairId, status } = own(call, body.id, 'myUpdate');
    return store.transaction(() => {
      const item = items.merge({ ...readFields(itemFields, body), id });
      repairs.recalculate(repairId);
      if (item.status === 'CM' && status !== 'CM' && /^(LD|OD)$/.test(item.type)) repairs.endInspection(repairId);
      return item;
    });
  });

  put('/repairItem/rearrangeLineNo', (call) => {
    const positions = call.list<RepairItemPosition>();
    store.transaction(() => {
      for (const { id, lineNo } of positions) {
        if (!Number.isInteger(lineNo)) throw notFound();
        items.merge({ id: own(call, id, 'myUpdate').id, lineNo });
      }
    });
    return true;
  });

  remove('/repairItem/:id', (call) => {
    const { id, repairId, type } = own(call, call.id());
    // Texts and groups come and go with a change of the list.
    own(call, id, type.startsWith('GH') ? 'myUpdate' : 'myDelete');
    store.transaction(() => {
      removeItem(store, id);
      repairs.recalculate(repairId);
    });
    return true;
  });
};
export default resource;
