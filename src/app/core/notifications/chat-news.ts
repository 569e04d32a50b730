import { DestroyRef, inject } from '@angular/core';
import { LocalStorageService } from '../storage/local-storage.service';
import { WsService } from './ws.service';

/** In milliseconds: so far back the server tells a channel that has just opened. */
const TOLD_AGAIN = 50_000;

/**
 * Tells, as long as the screen is open, which repair has new messages; when the live channel was lost for a while none in
 * particular, since nobody knows what came meanwhile.
 */
export function injectChatNews(tell: (repairId?: number) => void): void {
  const channel = inject(WsService);
  const news = channel.subscribe(({ type, payload }) => {
    if (type === 'CHAT') tell(payload.repairId);
  });
  let readAt = performance.now();
  const openings = channel.subscribeOpening(() => {
    if (performance.now() - readAt > TOLD_AGAIN) tell();
    readAt = -Infinity;
  });
  inject(DestroyRef).onDestroy(() => {
    news.unsubscribe();
    openings.unsubscribe();
    channel.disconnect();
  });
  void channel.createSocket('shop', inject(LocalStorageService).getShopId());
}
