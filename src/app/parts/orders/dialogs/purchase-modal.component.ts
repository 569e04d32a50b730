import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';

export interface PurchaseStep {
  title: string;
  /** The supplier's own words, with simple markup. */
  text: string;
  /** Null where the purchase goes on at once. */
  labelBtn: string | null;
}

/** The supplier has changed an order: does the user still want it? */
@Component({
  selector: 'kvx-purchase-modal',
  imports: [DialogFrameComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame icon="info" iconClass="info" [title]="dataPurchase().title">
      <div class="words" [innerHTML]="dataPurchase().text"></div>
      <button type="button" dialogFooter class="text" (click)="dialog.close(false)">
        {{ 'LBL.MAIN.CANCEL_BTN' | translate }}
      </button>
      <button type="button" dialogFooter data-aimed class="filled" cdkFocusInitial (click)="dialog.close(true)">
        {{ dataPurchase().labelBtn ?? 'LBL.AUTOPART.PURCHASE' | translate }}
      </button>
    </kvx-dialog-frame>
  `,
  styles: `
    .words ::ng-deep p + p {
      margin-top: 8px;
    }
  `,
})
export class PurchaseModalComponent {
  readonly dataPurchase = input.required<PurchaseStep>();
  protected readonly dialog = inject<DialogRef<boolean>>(DialogRef);
}
