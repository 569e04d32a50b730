import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, input, type WritableSignal } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { DialogFrameComponent } from '../../dialog/dialog-frame.component';
import type { LineForm } from '../rules/line-form';
import { readersOf } from '../rules/note-readers';

export type NoteForm = Pick<LineForm, 'notes' | 'isNotePrinted'>;

/** Room for a note. Answers true when it is to be saved, false when it is to be as it was. */
@Component({
  selector: 'kvx-line-notes',
  imports: [DialogFrameComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame title="LBL.LINES.EDIT_NOTES" icon="edit">
      <textarea
        rows="5"
        [attr.aria-label]="'LBL.LINES.NOTES' | translate"
        [value]="form()().notes"
        (input)="change({ notes: $any($event.target).value })"
      ></textarea>
      @if (!isForSupplier()) {
        <small role="status">{{ readersOf(form()()) | translate }}</small>
      }
      <label class="check">
        <input
          #box
          type="checkbox"
          [checked]="form()().isNotePrinted"
          (change)="change({ isNotePrinted: box.checked })"
        />
        {{ 'LBL.LINES.NOTE_IS_PRINTED' | translate }}
      </label>
      <button type="button" dialogFooter class="text" (click)="dialog.close(false)">
        {{ 'LBL.MAIN.CANCEL_BTN' | translate }}
      </button>
      <button type="button" dialogFooter class="filled" (click)="dialog.close(true)">
        {{ 'LBL.MAIN.SAVE_BTN' | translate }}
      </button>
    </kvx-dialog-frame>
  `,
})
export class NotesComponent {
  /** The opener's own form: the cross leaves in it what was typed here. */
  readonly form = input.required<WritableSignal<NoteForm>>();
  readonly isForSupplier = input(false);
  protected readonly readersOf = readersOf;
  protected readonly dialog = inject<DialogRef<boolean>>(DialogRef);

  protected change(fields: Partial<NoteForm>): void {
    this.form().update((form) => ({ ...form, ...fields }));
  }
}
