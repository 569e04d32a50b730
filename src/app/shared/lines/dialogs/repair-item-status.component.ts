import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { RepairStatus } from '#model/repair';
import { DialogFrameComponent } from '../../dialog/dialog-frame.component';
import { LabelEditComponent } from '../../label-edit/label-edit.component';
import type { RepairStore } from '#shared/repair/repair-store';
import { isUnapproved } from '../rules/line-status';

/** Approves what holds a repair back from its next status, which follows it to the server. */
@Component({
  selector: 'kvx-repair-item-status',
  imports: [DialogFrameComponent, LabelEditComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame title="LBL.FORCE_APPROVE_DIALOG.TITLE" icon="check">
      <p>
        <kvx-label-edit ref="LBL.FORCE_APPROVE_DIALOG.TEXT_1" />&ngsp;
        <strong><kvx-label-edit [ref]="'REPAIR.STATUS.' + newStatusName()" /></strong>&ngsp;
        <kvx-label-edit ref="LBL.FORCE_APPROVE_DIALOG.TEXT_2" />
      </p>
      <p><kvx-label-edit ref="LBL.FORCE_APPROVE_DIALOG.TEXT_3" /></p>
      <button type="button" dialogFooter class="text" (click)="dialog.close(false)">
        {{ 'LBL.MAIN.CANCEL_BTN' | translate }}
      </button>
      <button type="button" dialogFooter class="filled" (click)="onConfirm()">
        {{ 'LBL.FORCE_APPROVE_DIALOG.FORCE' | translate }}
      </button>
    </kvx-dialog-frame>
  `,
  styles: `
    p + p {
      margin-top: 8px;
    }
  `,
})
export class RepairItemStatusComponent {
  /** The status that the user has chosen. */
  readonly newStatusName = input.required<RepairStatus>();
  readonly repair = input.required<RepairStore>();
  protected readonly dialog = inject<DialogRef<boolean>>(DialogRef);

  /** What is refused is told, and suggested again. */
  protected onConfirm(): void {
    const repair = this.repair();
    for (const line of repair.items().filter(isUnapproved)) void repair.changeItem(line, { status: 'AP' });
    this.dialog.close(true);
  }
}
