import { DestroyRef, inject } from '@angular/core';
import { LocalStorageService } from '../storage/local-storage.service';
import { WsService } from './ws.service';

/**
 * Tells, as long as the screen is open, which repair has new messages; when the live channel opens none in particular,
 * since nobody knows what came before.
 */
export function injectChatNews(tell: (repairId?: number) => void): void {
  const channel = inject(WsService);
  const news = channel.subscribe(({ type, payload }) => {
    if (type === 'CHAT') tell(payload.repairId);
  });
  const openings = channel.subscribeOpening(() => tell());
  inject(DestroyRef).onDestroy(() => {
    news.unsubscribe();
    openings.unsubscribe();
    channel.disconnect();
  });
  void channel.createSocket('shop', inject(LocalStorageService).getShopId());
}
