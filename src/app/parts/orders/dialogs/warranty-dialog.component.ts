import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';

/** What a warranty says; true when it is the one for this order. */
@Component({
  selector: 'kvx-warranty-dialog',
  imports: [DialogFrameComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame title="LBL.LBL.WARRANTY_DIALOG.SELECT" icon="check">
      <div class="text" [innerHTML]="text()"></div>
      <button type="button" dialogFooter class="text" (click)="dialog.close()">
        {{ 'LBL.MAIN.CANCEL_BTN' | translate }}
      </button>
      <button type="button" dialogFooter class="filled" cdkFocusInitial (click)="dialog.close(true)">
        {{ 'LBL.MAIN.SELECT_BTN' | translate }}
      </button>
    </kvx-dialog-frame>
  `,
  styles: `
    div.text {
      max-height: 300px;
      overflow: auto;
    }
  `,
})
export class WarrantyDialogComponent {
  readonly text = input.required<string>();
  protected readonly dialog = inject<DialogRef<boolean>>(DialogRef);
}
