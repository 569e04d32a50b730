import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, input } from '@angular/core';
import type { Worker } from '#model/worker';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';

/** Asks whether the right one goes. Ends with true. */
@Component({
  selector: 'kvx-remove-worker',
  imports: [DialogFrameComponent, LabelEditComponent],
  template: `
    <kvx-dialog-frame title="LBL.REMOVE_WORKER_DIALOG.TITLE" icon="delete" iconClass="bad">
      <p><kvx-label-edit ref="LBL.REMOVE_WORKER_DIALOG.FIRST_NAME" /> {{ worker().nameFirst }}</p>
      <p><kvx-label-edit ref="LBL.REMOVE_WORKER_DIALOG.LAST_NAME" /> {{ worker().nameLast }}</p>
      <p><kvx-label-edit ref="LBL.REMOVE_WORKER_DIALOG.PHONE" /> {{ worker().phone }}</p>
      <p><kvx-label-edit ref="LBL.REMOVE_WORKER_DIALOG.EMAIL" /> {{ worker().email }}</p>
      <button type="button" dialogFooter class="text" cdkFocusInitial (click)="dialog.close()">
        <kvx-label-edit ref="LBL.MAIN.CANCEL_BTN" />
      </button>
      <button type="button" dialogFooter class="filled danger" (click)="dialog.close(true)">
        <kvx-label-edit ref="LBL.MAIN.REMOVE_BTN" />
      </button>
    </kvx-dialog-frame>
  `,
})
export class RemoveWorkerComponent {
  readonly worker = input.required<Worker>();
  protected readonly dialog = inject<DialogRef<boolean>>(DialogRef);
}
