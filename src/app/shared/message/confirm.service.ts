import { inject, Injectable } from '@angular/core';
import { TranslateService } from '#core/translate/translate.service';
import { DialogService } from '../dialog/dialog.service';
import type { ConfirmModalComponent } from './confirm-modal.component';

@Injectable({ providedIn: 'root' })
export class ConfirmService {
  private readonly dialogs = inject(DialogService);
  private readonly translate = inject(TranslateService);

  /** True for OK, false for Close, null when the dialog was closed without an answer. */
  confirm(title: string, body: string): Promise<boolean | null> {
    return this.ask(title, body);
  }

  /** What can't be taken back: the question starts on its way out. */
  async confirmDeletion(title: string, body: string): Promise<boolean> {
    return !!(await this.ask(title, body, 'LBL.MAIN.DEL_BTN'));
  }

  private async ask(title: string, body: string, deletion?: string): Promise<boolean | null> {
    const answer = await this.dialogs.open<ConfirmModalComponent, boolean | null>(
      () => import('./confirm-modal.component').then((module) => module.ConfirmModalComponent),
      {
        size: 'modal-sm',
        subject: title + body,
        init: (dialog) => dialog.showConfirmationModal(title, this.translate.translateMessage(body), deletion),
      },
    );
    return answer ?? null;
  }
}
