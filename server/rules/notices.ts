import { type NoticeKey } from '#model/chat';
import { vehicleName } from '#model/names';
import { wayTo } from '#model/owner';
import type { Worker } from '#model/worker';
import { labels } from '../frame/labels.ts';
import type { Api } from '../frame/resource.ts';
import { chatTable, type StoredChat } from '../tables/chat.ts';
import type { StoredRepair } from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { customerOf } from './owners.ts';
import { wordingIn } from './shop-texts.ts';

/** In milliseconds: so long after the server a page may tell the same. */
const TOLD_AGAIN = 600_000;

/** What the customer of a repair is told without anybody writing to them. */
export class Notices {
  private readonly api: Pick<Api, 'store' | 'outbox' | 'notifier'>;

  constructor(api: Pick<Api, 'store' | 'outbox' | 'notifier'>) {
    this.api = api;
  }

  /**
   * In the customer's language, with the shop's own wording, and which car it is about: some have several. It goes out
   * with what it tells of, however soon the worker leaves. `link`: what the customer is to open.
   */
  tell(repair: StoredRepair, key: NoticeKey, worker: Pick<Worker, 'id' | 'language'>, link?: string): void {
    const { store, outbox, notifier } = this.api;
    const { id: repairId, shopId } = repair;
    const owner = customerOf(store, repair);
    const way = owner && wayTo(owner);
    if (!way) return;
    const vehicle = store.open(vehicleTable).get(repair.vehicleId);
    const { licensePlate } = repair.plate ?? vehicle ?? {};
    const car = [vehicleName(vehicle), licensePlate].filter(Boolean).join(', ');
    const words = wordingIn(store, shopId, owner.language || worker.language).text(key);
    const message = [words, car].filter(Boolean).join('\n');
    const { mediaType } = way;
    const subject = mediaType === 'EMAIL' ? store.open(shopTable).get(shopId)!.companyName : null;
    store.open(chatTable).insert({
      ...({ mediaType, direction: 'TO_OWNER', status: 'NN', subject, image: null } as const),
      ...{ shopId, repairId, workerId: worker.id, message, timeSend: Date.now(), timeRead: null, timeDone: null },
      notice: key,
    });
    outbox.send({ ...way, subject: subject ?? undefined, text: link ? `${message}\n${link}` : message });
    notifier.notifyShop(shopId, { type: 'CHAT', payload: { repairId } });
  }

  /** Pages that were opened before the server told customers by itself still do it, too, in their workers' languages. */
  alreadyTold({ shopId, repairId, message }: Omit<StoredChat, 'id'>): StoredChat | undefined {
    const { store } = this.api;
    const isSaid = (key: NoticeKey) =>
      Object.keys(labels).some((language) => wordingIn(store, shopId, language).text(key) === message);
    return store
      .open(chatTable)
      .find({ repairId })
      .find(({ notice, timeSend }) => notice && Date.now() - timeSend! < TOLD_AGAIN && isSaid(notice));
  }
}
