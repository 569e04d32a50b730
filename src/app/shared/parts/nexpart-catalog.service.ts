import { inject, Injectable } from '@angular/core';
import { PartsService } from '#core/clients/parts.service';
import { PlatformService } from '#core/device/platform.service';
import { isGone, toApiError } from '#core/http/api-error';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { ToastService } from '#core/toast/toast.service';
import type { NexpartBasketRequest } from '#model/part';
import type { PartOrder } from '#model/part-order';
import { MessageModalService } from '../message/message-modal.service';
import { OutsidePages } from '../outside-window/outside-pages.service';
import { TutorialService } from '../tutorial/tutorial.service';

const NOT_ON_IOS = 'This feature is not available on iOS at this moment. Please, use android or web/Chrome.';

/** What a basket is for, and with which account. */
type Basket = Omit<NexpartBasketRequest, 'pageTransaction'>;

/** As the device remembers it. */
interface OpenBasket {
  basket: Basket;
  opened: number;
}

/** Nobody buys there later, in milliseconds. */
const LONGEST_VISIT = 86_400_000;

/** The catalog of a supplier behind Nexpart, where a basket is filled. */
@Injectable({ providedIn: 'root' })
export class NexpartCatalog {
  private readonly platform = inject(PlatformService);
  private readonly messages = inject(MessageModalService);
  private readonly tutorials = inject(TutorialService);
  private readonly pages = inject(OutsidePages);
  private readonly storage = inject(LocalStorageService);
  private readonly parts = inject(PartsService);
  private readonly toast = inject(ToastService);

  /** Where the device remembers what is open. */
  private readonly openKey = `basket ${this.storage.getWorker()?.id} `;
  private readonly keyOf = (basket: Basket) =>
    this.openKey + [basket.shopSupplierId, basket.repairId, basket.orderId].join('/');
  /** Opened by an earlier page. */
  private readonly left = new Set<string>();

  /** What the basket is then fetched with, once the catalog is closed; nothing where it wasn't open, which is told. */
  async visit(address: string, basket: Basket): Promise<string | true | undefined> {
    if (this.platform.isIos()) {
      this.messages.warning('LBL.REPAIR.WARNING', NOT_ON_IOS);
      return undefined;
    }
    await this.tutorials.show('NEXPART');
    this.storage.setNexPartSynced(false);
    // Only this page hears that the catalog is closed, and fetches the basket for whoever has filled it.
    const token = this.storage.getToken();
    const askFirst = (event: Event) => {
      if (this.storage.getToken() === token) event.preventDefault();
    };
    addEventListener('beforeunload', askFirst);
    this.storage.save(this.keyOf(basket), { basket, opened: Date.now() } satisfies OpenBasket);
    this.left.delete(this.keyOf(basket));
    const visit = this.pages.visit(address).finally(() => removeEventListener('beforeunload', askFirst));
    const { isBlocked, status } = await visit;
    if (isBlocked) {
      this.storage.remove(this.keyOf(basket));
      return undefined;
    }
    this.storage.setNexPartSynced(status);
    return status;
  }

  /** The basket as orders. */
  async fetch(basket: Basket, pageTransaction: string | true): Promise<PartOrder> {
    try {
      return await this.parts.syncNexPart({ ...basket, pageTransaction });
    } finally {
      this.storage.remove(this.keyOf(basket));
    }
  }

  /**
   * Of catalogs that an earlier page has opened: what is bought there comes at the start, or once the user is back from
   * there. Their windows may still be open, so the rest stays in the basket.
   */
  resume(): void {
    for (const key of this.storage.keys(this.openKey)) this.left.add(key);
    if (!this.left.size) return;
    const ended = new AbortController();
    const look = async () => {
      for (const key of this.left) if (await this.fetchBought(key)) this.left.delete(key);
      if (!this.left.size) ended.abort();
    };
    addEventListener('focus', () => void look(), { signal: ended.signal });
    void look();
  }

  /** False as long as something may still be bought there. */
  private async fetchBought(key: string): Promise<boolean> {
    const open = this.storage.get(key) as OpenBasket | null;
    if (!open) return true;
    try {
      await this.parts.syncNexPart({ ...open.basket, pageTransaction: true, isBought: true });
      this.toast.successPopup('LBL.AUTOPART.ORDER_CREATED');
    } catch (failure) {
      const isOver = isGone(toApiError(failure)) || Date.now() - open.opened > LONGEST_VISIT;
      if (!isOver) return false;
    }
    this.storage.remove(key);
    return true;
  }
}
