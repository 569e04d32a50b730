import { type NoticeKey } from '#model/chat';
import { personName } from '#model/names';
import { realPhone } from '#model/owner';
import type { Worker } from '#model/worker';
import { translator } from '../frame/labels.ts';
import type { Api } from '../frame/resource.ts';
import { chatTable } from '../tables/chat.ts';
import type { StoredRepair } from '../tables/repair.ts';
import { customerOf } from './owners.ts';
import { rewordedAt } from './shop-texts.ts';

/** What the customer of a repair is told without anybody writing to them. */
export class Notices {
  private readonly api: Pick<Api, 'store' | 'outbox' | 'notifier'>;

  constructor(api: Pick<Api, 'store' | 'outbox' | 'notifier'>) {
    this.api = api;
  }

  /** In the customer's language, with the shop's own wording. Of a customer without one nobody knows better. */
  textOf(repair: StoredRepair, key: NoticeKey, otherwise?: string): string | undefined {
    const { store } = this.api;
    const language = (customerOf(store, repair)?.language || otherwise)?.toUpperCase();
    return language && translator(language, rewordedAt(store, repair.shopId, language))(key);
  }

  /** Goes out with what it tells of, however soon the worker leaves. */
  tell(repair: StoredRepair, key: NoticeKey, worker: Pick<Worker, 'id' | 'language'>): void {
    const { store, outbox, notifier } = this.api;
    const { id: repairId, shopId } = repair;
    const owner = customerOf(store, repair);
    if (!owner) return;
    const message = this.textOf(repair, key, worker.language)!;
    store.open(chatTable).insert({
      ...({ mediaType: 'PUSH_NTF', direction: 'TO_OWNER', status: 'NN', subject: null, image: null } as const),
      ...{ shopId, repairId, workerId: worker.id, message, timeSend: Date.now(), timeRead: null, timeDone: null },
    });
    outbox.send({ mediaType: 'PUSH_NTF', to: realPhone(owner.phone) || personName(owner), text: message });
    notifier.notifyShop(shopId, { type: 'CHAT', payload: { repairId } });
  }
}
