/*
 * Stores a customer's message as an unread chat entry for the repair's shop, then notifies that
 * shop.
 */
import type { Api } from '../frame/resource.ts';
import { chatTable } from '../tables/chat.ts';
import type { StoredRepair } from '../tables/repair.ts';

/** Brings the shop what the customer of a repair has written. */
export function hearFrom(
  { store, notifier }: Pick<Api, 'store' | 'notifier'>,
  { id: repairId, shopId }: StoredRepair,
  message: string,
  formId?: string,
): void {
  store.open(chatTable).insert({
    ...({ mediaType: 'KVX_MSG', direction: 'TO_MECH', status: 'RN', subject: null, image: null } as const),
    ...{ shopId, repairId, message, timeSend: Date.now(), timeRead: null, timeDone: null, formId },
  });
  // Comes after the insert, since the notice carries only the repair's id and not the text.
  notifier.notifyShop(shopId, { type: 'CHAT', payload: { repairId } });
}
