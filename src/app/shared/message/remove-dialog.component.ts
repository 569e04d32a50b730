import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { DialogFrameComponent } from '../dialog/dialog-frame.component';
import { LabelEditComponent } from '../label-edit/label-edit.component';

/** Shows once more what is about to go. It stays open when that fails, and answers true when it is gone. */
@Component({
  selector: 'kvx-remove-dialog',
  imports: [DialogFrameComponent, LabelEditComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame icon="delete" iconClass="bad" [title]="title()">
      <dl>
        @for (fact of facts(); track fact.label) {
          <dt><kvx-label-edit [ref]="fact.label" /></dt>
          <dd>{{ fact.value | translate }}</dd>
        }
      </dl>
      <button type="button" dialogFooter class="text" cdkFocusInitial (click)="dialog.close()">
        <kvx-label-edit ref="LBL.MAIN.CANCEL_BTN" />
      </button>
      <button type="button" dialogFooter data-aimed class="filled danger" [disabled]="isRunning()" (click)="confirm()">
        <kvx-label-edit ref="LBL.MAIN.REMOVE_BTN" />
      </button>
    </kvx-dialog-frame>
  `,
  styles: `
    dl {
      display: grid;
      grid-template-columns: max-content 1fr;
      gap: 6px 12px;
    }
    dt {
      font-weight: 600;
    }
    dd {
      overflow-wrap: anywhere;
    }
  `,
})
export class RemoveDialogComponent {
  readonly title = input.required<string>();
  readonly facts = input.required<{ label: string; value: string }[]>();
  /** True once it is gone. */
  readonly remove = input.required<() => Promise<boolean>>();
  protected readonly dialog = inject<DialogRef<boolean>>(DialogRef);
  protected readonly isRunning = signal(false);

  protected async confirm(): Promise<void> {
    if (this.isRunning()) return;
    this.isRunning.set(true);
    const isGone = await this.remove()();
    this.isRunning.set(false);
    if (isGone) this.dialog.close(true);
  }
}
