import { TestBed } from '@angular/core/testing';
import { RepairItemService } from '#core/clients/repair-item.service';
import { RepairService } from '#core/clients/repair.service';
import { VehicleService } from '#core/clients/vehicle.service';
import { PermissionService } from '#core/permission/permission.service';
import { ToastService } from '#core/toast/toast.service';
import type { ChatMessage } from '#model/chat';
import type { Concern } from '#model/concern';
import type { Owner } from '#model/owner';
import type { Repair, RepairItem } from '#model/repair';
import { MessageModalService } from '../message/message-modal.service';
import { type RepairEvent, RepairStore } from './repair-store';

const line = (id: number, fields: Partial<RepairItem> = {}) => ({ id, lineNo: id, type: 'L', status: 'SG', ...fields });
const refused = { status: 'ERROR', type: 'REPAIR', code: 'NO', message: '' };

describe('RepairStore', () => {
  let store: RepairStore;
  /** What the server holds, and the requests it got. */
  let server: Repair;
  let sent: unknown[];
  let failure: unknown;
  /** Of the next change. */
  let answer: Promise<void> | undefined;
  let concerns: Concern[] | undefined;
  const events: RepairEvent[] = [];
  const warnings: string[] = [];

  beforeEach(() => {
    server = { id: 5, status: 'I', notes: 'old', odometer: 10, totalAmount: 0, items: [line(1), line(2)] } as Repair;
    sent = [];
    failure = answer = undefined;
    events.length = 0;
    const write = async (changes: Partial<Repair>) => {
      sent.push(changes);
      await Promise.resolve();
      if (failure) throw failure;
      server = { ...server, ...changes };
      const now = structuredClone(server);
      const arrival = answer;
      answer = undefined;
      await arrival;
      return now;
    };
    const writeItem = async (changes: Partial<RepairItem>) => {
      sent.push(changes);
      if (failure) throw failure;
      const items = server.items!.map((item) => (item.id === changes.id ? { ...item, ...changes } : item));
      server = { ...server, items, totalAmount: server.totalAmount + 1 };
      return items.find(({ id }) => id === changes.id)!;
    };
    const recalculateRepair = async () => {
      sent.push('count');
      return structuredClone(server);
    };
    TestBed.configureTestingModule({
      providers: [
        RepairStore,
        {
          provide: VehicleService,
          useValue: { getIncompleteConcern: async () => concerns ?? Promise.reject(failure) },
        },
        { provide: RepairItemService, useValue: { updateRepairItem: writeItem } },
        {
          provide: RepairService,
          useValue: { updateRepair: write, recalculateRepair, getRepairById: async () => structuredClone(server) },
        },
        { provide: PermissionService, useValue: { canUpdate: () => true, canCreate: () => true, has: () => true } },
        { provide: ToastService, useValue: { errorPopupApi: () => undefined } },
        { provide: MessageModalService, useValue: { warning: (_: string, text: string) => warnings.push(text) } },
      ],
    });
    store = TestBed.inject(RepairStore);
    store.events.subscribe((event) => events.push(event));
    store.show(structuredClone(server));
  });

  it('shows changes at once, sends only them, and keeps what others changed meanwhile', async () => {
    server = { ...server, odometer: 99 };
    const both = [store.change({ notes: 'a' }), store.change({ notes: 'ab' })];
    expect(store.repair()).toMatchObject({ notes: 'ab', odometer: 10 });
    expect(await Promise.all(both)).toEqual([true, true]);
    expect(sent).toEqual([
      { id: 5, notes: 'a' },
      { id: 5, notes: 'ab' },
    ]);
    expect(store.repair()).toMatchObject({ notes: 'ab', odometer: 99 });
  });

  it('shows the last change though an earlier one is answered after it', async () => {
    let arrive!: () => void;
    answer = new Promise((resolve) => (arrive = resolve));
    const first = store.change({ notes: 'a' });
    await store.change({ notes: 'ab' });
    arrive();
    await first;
    expect(store.repair()!.notes).toBe('ab');
  });

  it('knows no total as long as a tax is on its way', async () => {
    let arrive!: () => void;
    answer = new Promise((resolve) => (arrive = resolve));
    vi.useFakeTimers();
    const change = store.change({ taxPrcLabor: 0 });
    const isKnown = store.isTotalKnown();
    await vi.runAllTimersAsync();
    expect(await isKnown).toBe(false);
    vi.useRealTimers();
    arrive();
    await change;
    expect(await store.isTotalKnown()).toBe(true);
  });

  it('takes back what is refused', async () => {
    failure = refused;
    expect(await store.change({ status: 'P', notes: 'mine' })).toBe(false);
    expect(store.repair()).toMatchObject({ status: 'I', notes: 'old' });
  });

  it('approves another charge only with its tax', async () => {
    const charge = line(1, { type: 'OT', workTax: null }) as RepairItem;
    expect(await store.changeItem(charge, { status: 'AP' })).toBeUndefined();
    expect([sent, warnings]).toEqual([[], ['LBL.LINES.TAX_MISSING']]);
    expect(await store.changeItem(charge, { status: 'AP', workTax: 0 })).toMatchObject({ status: 'AP' });
  });

  it('neither shows nor changes a repair under the address of a template', async () => {
    store.show({ ...server, id: 6 });
    expect(await store.open(5, true)).toBe(false);
    expect([store.repair()!.id, sent]).toEqual([6, ['count']]);
  });

  it('shows no totals from before a change', async () => {
    void store.recalculate();
    await Promise.resolve();
    void store.changeItem(store.items()[0], { status: 'AP' });
    await store.saveChanges();
    expect([store.repair()!.totalAmount, store.isOutdated()]).toEqual([1, false]);
  });

  it('counts once after several changes of lines, and draws only the changed ones anew', async () => {
    const [first, second] = store.items();
    await Promise.all([store.changeItem(first, { status: 'AP' }), store.changeItem(first, { status: 'CM' })]);
    await store.saveChanges();
    expect(sent).toEqual([{ id: 1, status: 'AP' }, { id: 1, status: 'CM' }, 'count']);
    expect(store.repair()!.totalAmount).toBe(2);
    expect(store.items()[0].status).toBe('CM');
    expect(store.items()[1]).toBe(second);
  });

  it('tells of added lines and of a status that the server moved', async () => {
    await store.add(
      async () => (server = { ...server, status: 'C', items: [...server.items!, line(3) as RepairItem] }),
    );
    expect(events).toEqual([{ kind: 'STATUS_MOVED', from: 'I', to: 'C', isTold: false }, { kind: 'LINES_ADDED' }]);
    expect(store.items()).toHaveLength(3);
  });

  it('leaves a line its link, though another order has settled the concern since', async () => {
    const concern = (id: number) => ({ id }) as Concern;
    const links = () => server.items!.map(({ concernId }) => concernId);
    server.items = [line(1, { concernId: 7 }), line(2, { concernId: 8 })] as RepairItem[];
    concerns = [concern(7)];
    await store.reload();
    await store.saveChanges();
    expect(links()).toEqual([7, 8]);

    // A colleague has added one with its line, and deleted one whose text is being changed here.
    store.concerns.isTyped = (id) => id === 7;
    store.concerns.all.set([concern(6), concern(7)]);
    concerns = [concern(6), concern(10)];
    server = { ...server, items: [...server.items!, line(3, { concernId: 10 }) as RepairItem] };
    await store.recalculate();
    await vi.waitFor(() => expect(store.concerns.all()).toEqual([6, 7, 10].map(concern)));
    await store.saveChanges();
    expect(links()).toEqual([7, 8, 10]);
  });

  it('says as long as concerns could not be read that there may be more', async () => {
    concerns = undefined;
    await store.reload();
    expect(store.concerns.hasFailed()).toBe(true);
    concerns = [];
    await store.concerns.read();
    expect(store.concerns.hasFailed()).toBe(false);
  });

  it("shows a car's buyer and what they pay at once", async () => {
    server = { ...server, owner: { id: 2 } as Owner, totalAmount: 280 };
    await store.readChats();
    await store.saveChanges();
    expect(store.repair()).toMatchObject({ owner: { id: 2 }, totalAmount: 280 });
  });

  it('knows what somebody else has finished and told the customer meanwhile', async () => {
    const chats = [{ id: 9, status: 'NN' }] as ChatMessage[];
    await store.add(
      async () => (server = { ...server, status: 'F', chats, items: [...server.items!, line(3) as RepairItem] }),
    );
    expect(events).toEqual([{ kind: 'STATUS_MOVED', from: 'I', to: 'F', isTold: true }, { kind: 'LINES_ADDED' }]);
  });
});
