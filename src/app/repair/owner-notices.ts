import { inject, Injectable } from '@angular/core';
import { Moment } from '#core/moment';
import { TranslateService } from '#core/translate/translate.service';
import type { ChatMessage, NoticeKey } from '#model/chat';
import { MessageModalService } from '#shared/message/message-modal.service';
import { Subject } from 'rxjs';

/** What the customer hears of open work without anybody writing to them. The server tells that it is finished. */
@Injectable()
export class OwnerNotices {
  private readonly messages = inject(MessageModalService);
  private readonly translate = inject(TranslateService);
  private readonly moment = inject(Moment);

  /** The chat of the page sends each as a push notification. */
  readonly sendPushNotification = new Subject<Pick<ChatMessage, 'message' | 'notice'>>();

  /** The worker is told so too, unless they have asked not to be. */
  async tell(notice: NoticeKey, dialogId: string): Promise<void> {
    // A customer without a chat hears nothing.
    if (!this.sendPushNotification.observed) return;
    const text = this.translate.translateRef(notice);
    this.sendPushNotification.next({ message: text, notice });
    if (this.messages.dontShowDialog(dialogId) || !(await this.moment.pause())) return;
    this.messages.info(this.translate.translateRef('LBL.REPAIR.CUSTOMER_NOTIF'), text, dialogId, true);
  }
}
