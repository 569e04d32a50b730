import { inject, Injectable } from '@angular/core';
import { TranslateService } from '#core/translate/translate.service';
import { DialogService } from '../dialog/dialog.service';
import type { AnswerWords, ConfirmModalComponent } from './confirm-modal.component';

const load = () => import('./confirm-modal.component').then((module) => module.ConfirmModalComponent);

@Injectable({ providedIn: 'root' })
export class ConfirmService {
  private readonly dialogs = inject(DialogService);
  private readonly translate = inject(TranslateService);

  /** For a question that may come where there is no line. */
  prepare(): void {
    Promise.all([this.dialogs.prepare(), load()]).catch(() => undefined);
  }

  /** True for OK, or what stands there as `yes`, false for Close, null when the dialog was closed without an answer. */
  confirm(title: string, body: string, yes?: string): Promise<boolean | null> {
    return this.ask(title, body, { yes });
  }

  /** A question whose "No" is an answer, too: true for Yes, false for No, null when it was closed without one. */
  decide(title: string, body: string, isNoFirst = false): Promise<boolean | null> {
    return this.ask(title, body, { yes: 'LBL.DIALOGS.YES', no: 'LBL.DIALOGS.NO', isNoFirst });
  }

  /** The same in words of its own. `stay`: a button for who decides neither, which gives null, too. */
  choose(
    title: string,
    body: string,
    words: Required<Pick<AnswerWords, 'yes' | 'no'>> & Pick<AnswerWords, 'stay'>,
  ): Promise<boolean | null> {
    return this.ask(title, body, words);
  }

  /** What can't be taken back: the question starts on its way out. */
  async confirmDeletion(title: string, body: string): Promise<boolean> {
    return !!(await this.ask(title, body, { deletion: 'LBL.MAIN.DEL_BTN' }));
  }

  private async ask(title: string, body: string, words?: AnswerWords): Promise<boolean | null> {
    const answer = await this.dialogs.open<ConfirmModalComponent, boolean | null>(load, {
      size: 'modal-sm',
      subject: title + body,
      init: (dialog) => dialog.showConfirmationModal(title, this.translate.translateMessage(body), words),
    });
    return answer ?? null;
  }
}
