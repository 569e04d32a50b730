import { computed, type Signal } from '@angular/core';
import { injectMediaList } from '../media/media-list';

/** Those messages of a repair that have files. A new one may bring some, hence the count; without any there are none. */
export function injectChatMedia(repairId: () => number, countOfMessages: () => number): Signal<ReadonlySet<number>> {
  const record = () => {
    if (!countOfMessages()) return undefined;
    return { recordTable: 'chat' as const, recordId: repairId(), key: 'repair' as const, keyId: repairId() };
  };
  const list = injectMediaList(record, () => false);
  return computed(() => new Set(list.all().map(({ recordId }) => recordId)));
}
