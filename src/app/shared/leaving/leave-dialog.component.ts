import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { DialogFrameComponent } from '../dialog/dialog-frame.component';

@Component({
  selector: 'kvx-leave-dialog',
  imports: [DialogFrameComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame title="LBL.SHARED.NOT_SAVED" icon="warning" iconClass="warn">
      <p>{{ 'LBL.SHARED.LEAVE_UNSAVED' | translate }}</p>
      <button type="button" dialogFooter data-aimed class="text danger" (click)="dialog.close(true)">
        {{ 'LBL.SHARED.LEAVE' | translate }}
      </button>
      <button type="button" dialogFooter class="filled" cdkFocusInitial (click)="dialog.close(false)">
        {{ 'LBL.SHARED.STAY' | translate }}
      </button>
    </kvx-dialog-frame>
  `,
})
export class LeaveDialogComponent {
  protected readonly dialog = inject<DialogRef<boolean>>(DialogRef);
}
