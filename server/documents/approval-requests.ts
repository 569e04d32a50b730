import type { NoticeKey } from '#model/chat';
import type { Api, Call } from '../frame/resource.ts';
import { CustomerKeys, shortPath } from '../rules/customer-keys.ts';
import { Notices } from '../rules/notices.ts';
import { customerOf } from '../rules/owners.ts';
import { repairTable, type StoredRepair } from '../tables/repair.ts';
import { letterAddress } from './frame/links.ts';

/** A car's checks are done: its customer sees what was found, and answers. */
export class ApprovalRequests {
  private readonly store: Api['store'];
  private readonly keys: CustomerKeys;
  private readonly notices: Notices;

  constructor({ store, secrets, outbox, notifier }: Pick<Api, 'store' | 'secrets' | 'outbox' | 'notifier'>) {
    this.store = store;
    this.keys = new CustomerKeys({ store, secrets });
    this.notices = new Notices({ store, outbox, notifier });
  }

  ask(call: Call, repair: StoredRepair): void {
    this.sendLink(call, repair, 'NOTIFICATION.TYPE.INSPECTION_DONE');
  }

  sendLink(call: Call, repair: StoredRepair, notice: NoticeKey): void {
    const owner = customerOf(this.store, repair);
    if (!owner) return;
    const link = letterAddress(call.reply.request, shortPath(repair.id, this.keys.give(owner.id)));
    this.notices.tell(repair, notice, call.worker, link);
  }

  /** Asks if this change of the lines ends the checks, however soon the worker leaves. */
  after<T>(call: Call, repairId: number, change: () => T): T {
    const repairs = this.store.open(repairTable);
    const former = repairs.get(repairId)!;
    const result = change();
    const repair = repairs.get(repairId)!;
    if (former.status === 'D' && repair.status === 'C') this.ask(call, repair);
    return result;
  }
}
