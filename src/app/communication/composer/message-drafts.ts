import { inject, Injectable } from '@angular/core';
import { ChatService } from '#core/clients/chat.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TypedTexts } from '#core/storage/typed-texts';
import { MessageDraft } from './message-draft';

/** One draft a repair, also between two visits: a save of the first may still be on its way. */
@Injectable({ providedIn: 'root' })
export class MessageDrafts {
  private readonly chats = inject(ChatService);
  private readonly typedTexts = inject(TypedTexts);
  private readonly storage = inject(LocalStorageService);
  private readonly drafts = new Map<number, MessageDraft>();

  of(repairId: number): MessageDraft {
    const known = this.drafts.get(repairId);
    if (known) return known;
    const draft = new MessageDraft(repairId, this.storage.getWorker()?.id, this.chats, this.typedTexts);
    this.drafts.set(repairId, draft);
    return draft;
  }
}
