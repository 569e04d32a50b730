import type { ChatMessage, NoticeKey } from '#model/chat';
import { AppSection } from '#model/worker';
import type { Stored } from '../frame/hidden.ts';
import type { OfShop } from '../frame/resource.ts';
import { type HasId, table } from '../frame/store.ts';

/** Messages about repairs; those of none are templates. */
export type StoredChat = Stored<
  OfShop<ChatMessage & HasId>,
  {
    /** Who wrote and got it, when the car has been sold since: its buyer doesn't read it. */
    formerOwnerId?: number;
    /** The form that the customer wrote it in, which may arrive twice. */
    formId?: string;
    /** What the server has told by itself. */
    notice?: NoticeKey;
  }
>;
export const chatTable = table<StoredChat>('chat', ['shopId', 'repairId'], {
  // What customers have written, and nobody has read.
  lists: [['shopId', 'direction', 'timeRead', 'timeSend']],
  hidden: { formerOwnerId: true, formId: true, notice: true },
  bin: { kind: 'message', fields: ['subject', 'message', 'timeSend'], section: AppSection.QUOTAS_AND_REPAIRS },
});
