import { inject, Injectable } from '@angular/core';
import { PlatformService } from '#core/device/platform.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { MessageModalService } from '../message/message-modal.service';
import { OutsidePages } from '../outside-window/outside-pages.service';
import { TutorialService } from '../tutorial/tutorial.service';

const NOT_ON_IOS = 'This feature is not available on iOS at this moment. Please, use android or web/Chrome.';

/** The catalog of a supplier behind Nexpart, where a basket is filled. */
@Injectable({ providedIn: 'root' })
export class NexpartCatalog {
  private readonly platform = inject(PlatformService);
  private readonly messages = inject(MessageModalService);
  private readonly tutorials = inject(TutorialService);
  private readonly pages = inject(OutsidePages);
  private readonly storage = inject(LocalStorageService);

  /** What the basket is then fetched with, once the catalog is closed; nothing where it wasn't open, which is told. */
  async visit(address: string): Promise<string | true | undefined> {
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
    const visit = this.pages.visit(address).finally(() => removeEventListener('beforeunload', askFirst));
    const { isBlocked, status } = await visit;
    if (isBlocked) return undefined;
    this.storage.setNexPartSynced(status);
    return status;
  }
}
