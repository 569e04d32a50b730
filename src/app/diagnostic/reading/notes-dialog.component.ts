import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, input, type WritableSignal } from '@angular/core';
import { DiagnosticService } from '#core/obd/diagnostic.service';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { NO_NOTE } from '#model/diagnostic';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';

/** Answers the note as it was saved, or false when it is to be as it was; it stays open when that fails. */
@Component({
  selector: 'kvx-reading-notes',
  imports: [DialogFrameComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame title="LBL.LINES.EDIT_NOTES" icon="edit">
      <textarea
        #text
        rows="3"
        [attr.aria-label]="'LBL.LINES.NOTES' | translate"
        [value]="typed()()"
        (input)="typed().set(text.value)"
      ></textarea>
      <button type="button" dialogFooter class="text" (click)="dialog.close(false)">
        {{ 'LBL.MAIN.CANCEL_BTN' | translate }}
      </button>
      <button type="button" dialogFooter class="filled" [disabled]="task.loading()" (click)="save(typed()().trim())">
        {{ 'LBL.MAIN.SAVE_BTN' | translate }}
      </button>
    </kvx-dialog-frame>
  `,
})
export class NotesDialogComponent {
  readonly id = input.required<number>();
  /** The opener's own: a touch beside the dialog leaves in it what was typed here. */
  readonly typed = input.required<WritableSignal<string>>();
  protected readonly dialog = inject<DialogRef<string | false>>(DialogRef);
  private readonly diagnostics = inject(DiagnosticService);
  protected readonly task = injectTask();

  protected async save(text: string): Promise<void> {
    const description = text || NO_NOTE;
    const isSaved = await this.task.run(async () => {
      await this.diagnostics.updateDescription({ id: this.id(), description });
      return true;
    });
    if (isSaved) this.dialog.close(description);
  }
}
