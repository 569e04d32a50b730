import { inject, Injectable } from '@angular/core';
import type { MessagePlaceholder } from '#model/chat';
import { ChatService } from './chat.service';

/** The placeholders that the settings of the message templates offer. */
@Injectable({ providedIn: 'root' })
export class AutoCommunicationService {
  private readonly chatService = inject(ChatService);

  getPhrases(): MessagePlaceholder[] {
    return this.chatService.getPhrases();
  }
}
