import { inject } from '@angular/core';
import { TranslateService } from '#core/translate/translate.service';
import { PLACEHOLDER_OWNER_ID, wayTo } from '#model/owner';
import type { RepairItem } from '#model/repair';
import { MessageModalService } from '../message/message-modal.service';
import { RepairStore } from './repair-store';

const ID = 'repairItemsCompleted';

/** One notice of all that came with finishing a repair. Its user may ask not to hear of it, but for a customer who doesn't know. */
export function injectFinishNotice() {
  const store = inject(RepairStore);
  const messages = inject(MessageModalService);
  const translate = inject(TranslateService);
  const text = (key: string) => translate.translateRef(key);

  /** `before`: the lines as they were. */
  const news = (before: readonly RepairItem[]) => {
    const owner = store.owner();
    const hasCustomer = !!owner && owner.id !== PLACEHOLDER_OWNER_ID;
    const isMissed = hasCustomer && !wayTo(owner);
    if (!isMissed && messages.dontShowDialog(ID)) return { isMissed, body: '' };
    const isMoved = ({ id, status }: RepairItem) => before.some((item) => item.id === id && item.status !== status);
    const told = isMissed
      ? text('LBL.COMMC_COMP.NOT_TOLD')
      : `${text('LBL.REPAIR.CUSTOMER_NOTIF')}: <b>${text('NOTIFICATION.TYPE.REPAIR_FINISHED')}</b>`;
    const paragraphs = [
      ...(hasCustomer ? [told] : []),
      ...(store.items().some(isMoved) ? [`${text('LBL.REPAIR.CHANGED_COMPLETE')}.`] : []),
    ];
    return { isMissed, body: paragraphs.map((paragraph) => `<p>${paragraph}</p>`).join('') };
  };
  const tell = (before: readonly RepairItem[]): void => {
    const { isMissed, body } = news(before);
    if (isMissed) messages.warning(text('LBL.MAIN.INFO'), body);
    else if (body) messages.info(text('LBL.MAIN.INFO'), body, ID, true);
  };
  return { news, tell };
}
