import type { RepairItemWithConcerns } from '#model/concern';
import type { RepairItem, RepairItemPosition } from '#model/repair';
import type { PermissionAction } from '#model/worker';
import { invalid } from '../frame/failure.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { removeItem } from '../rules/removal.ts';
import { Repairs, sectionOf } from '../rules/repairs.ts';
import { concernTable } from '../tables/concern.ts';
import { itemFields, repairItemTable, repairTable } from '../tables/repair.ts';

const resource: Resource = ({ get, post, put, delete: remove, store, secrets }) => {
  const repairs = new Repairs({ store, secrets });
  const items = store.open(repairItemTable);

  /** A line, when the worker may treat its repair so. */
  function own(call: Call, id: unknown, action: PermissionAction): RepairItem {
    const item = call.own(repairItemTable, id);
    call.demand(sectionOf(call.own(repairTable, item.repairId)), action);
    return item;
  }

  function add(call: Call, lines: Partial<RepairItem>[]): RepairItem[] {
    return store.transaction(() =>
      lines.flatMap((line) => {
        const repair = call.own(repairTable, line.repairId);
        call.demand(sectionOf(repair), 'myCreate');
        return repairs.addItems(repair.id, [call.record(itemFields, line)]);
      }),
    );
  }

  get('/repairItem/:id', 'BY_RECORD', (call) => own(call, call.id(), 'myGet'));

  post('/repairItem', 'BY_RECORD', (call) => add(call, [call.body()])[0]);

  post('/repairItem/items', 'BY_RECORD', (call) =>
    add(
      call,
      call.list<RepairItem>().toSorted((one, other) => Number(one.lineNo) - Number(other.lineNo)),
    ),
  );

  /** The group's title, and a line of labor for everything in it. */
  post('/repairItem/items/concern', 'BY_RECORD', (call) => {
    const { concerns, ...title } = call.body<RepairItemWithConcerns>();
    const lines = call.list<{ id: number }>(concerns).map(({ id }) => {
      const concern = call.own(concernTable, id);
      return { ...title, type: 'L' as const, workDescription: concern.issueDescription, concernId: concern.id };
    });
    return add(call, [title, ...lines]);
  });

  put('/repairItem', 'BY_RECORD', (call) => {
    const former = own(call, call.body<Partial<RepairItem>>().id, 'myUpdate');
    return store.transaction(() => {
      const item = items.merge({ ...call.changes(itemFields, former), id: former.id });
      repairs.recalculate(former.repairId);
      return item;
    });
  });

  put('/repairItem/rearrangeLineNo', 'BY_RECORD', (call) => {
    const positions = call.list<RepairItemPosition>();
    store.transaction(() => {
      for (const { id, lineNo } of positions) {
        if (!Number.isInteger(lineNo)) throw invalid('A line needs a whole number.');
        items.merge({ id: own(call, id, 'myUpdate').id, lineNo });
      }
    });
    return true;
  });

  remove('/repairItem/:id', 'BY_RECORD', (call) => {
    const { type } = call.own(repairItemTable, call.id());
    // Texts and groups come and go with a change of the list.
    const { id, repairId } = own(call, call.id(), type.startsWith('GH') ? 'myUpdate' : 'myDelete');
    store.transaction(() => {
      removeItem(store, id);
      repairs.recalculate(repairId);
    });
    return true;
  });
};
export default resource;
