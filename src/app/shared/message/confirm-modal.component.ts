import { DialogRef } from '@angular/cdk/dialog';
import { Component, computed, inject, output, signal } from '@angular/core';
import { DialogFrameComponent } from '../dialog/dialog-frame.component';
import { LabelEditComponent } from '../label-edit/label-edit.component';

/** Labels of what one can answer. `deletion`: the command that can't be taken back. */
export interface AnswerWords {
  yes?: string;
  no?: string;
  /** For neither. */
  stay?: string;
  deletion?: string;
  /** "Yes" gives away what is somebody else's. */
  isNoFirst?: boolean;
}

/** A question to be answered with OK or Close, if not in other words. Callers mostly ask it through `ConfirmService`. */
@Component({
  selector: 'kvx-confirm-modal',
  imports: [DialogFrameComponent, LabelEditComponent],
  template: `
    @if (active()) {
      <form novalidate (submit)="onConfirm($event)">
        <kvx-dialog-frame
          [title]="title()"
          [icon]="deletion() ? 'delete' : 'check'"
          [iconClass]="deletion() ? 'bad' : ''"
          (crossed)="hideConfirmationModal()"
        >
          <div [innerHTML]="body()"></div>
          @if (words().stay; as stay) {
            <button type="button" dialogFooter class="text" (click)="hideConfirmationModal()">
              <kvx-label-edit [ref]="stay" />
            </button>
          }
          <!-- A second Enter deletes nothing, and gives nothing away. -->
          <button
            type="button"
            dialogFooter
            class="text"
            [attr.data-aimed]="words().stay ? '' : null"
            [attr.cdkFocusInitial]="isNoFirst() ? '' : null"
            (click)="onCancel()"
          >
            <kvx-label-edit [ref]="words().no || 'LBL.DIALOGS.CLOSE'" />
          </button>
          <button
            type="submit"
            dialogFooter
            data-aimed
            class="filled"
            [class.danger]="deletion()"
            [attr.cdkFocusInitial]="isNoFirst() ? null : ''"
          >
            <kvx-label-edit [ref]="deletion() || words().yes || 'LBL.DIALOGS.OK'" />
          </button>
        </kvx-dialog-frame>
      </form>
    }
  `,
})
export class ConfirmModalComponent {
  /** True for OK, false for Close, null for the cross; told before the dialog goes. */
  readonly onClose = output<boolean | null>();
  protected readonly active = signal(false);
  protected readonly title = signal('');
  /** Simple markup. */
  protected readonly body = signal('');
  protected readonly words = signal<AnswerWords>({});
  protected readonly deletion = computed(() => this.words().deletion);
  protected readonly isNoFirst = computed(() => !!this.deletion() || this.words().isNoFirst);
  private readonly dialog = inject<DialogRef<boolean | null>>(DialogRef);

  showConfirmationModal(title: string, body: string, words: AnswerWords = {}): void {
    this.title.set(title);
    this.words.set(words);
    this.body.set(body);
    this.active.set(true);
  }

  protected onConfirm(event: Event): void {
    event.preventDefault();
    this.answer(true);
  }

  protected onCancel(): void {
    this.answer(false);
  }

  protected hideConfirmationModal(): void {
    this.answer(null);
  }

  private answer(value: boolean | null): void {
    if (!this.active()) return;
    this.active.set(false);
    this.onClose.emit(value);
    this.dialog.close(value);
  }
}
