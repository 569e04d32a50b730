import { DialogRef } from '@angular/cdk/dialog';
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { RepairStatus } from '#model/repair';
import { isUnapproved, isWithoutPrice } from '#model/status-moves';
import type { RepairStore } from '#shared/repair/repair-store';
import { DialogFrameComponent } from '../../dialog/dialog-frame.component';
import { LabelEditComponent } from '../../label-edit/label-edit.component';

/** Approves what holds a repair back from its next status, which follows it to the server, and names what has no price. */
@Component({
  selector: 'kvx-repair-item-status',
  imports: [DialogFrameComponent, LabelEditComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame
      [title]="suggested().length ? 'LBL.FORCE_APPROVE_DIALOG.TITLE' : 'LBL.REPAIR.PRICE_MISSING'"
      icon="check"
    >
      @if (suggested().length) {
        <p>
          <kvx-label-edit ref="LBL.FORCE_APPROVE_DIALOG.TEXT_1" />&ngsp;
          <strong><kvx-label-edit [ref]="'REPAIR.STATUS.' + newStatusName()" /></strong>&ngsp;
          <kvx-label-edit ref="LBL.FORCE_APPROVE_DIALOG.TEXT_2" />
        </p>
      }
      @if (withoutPrice().length) {
        <p><kvx-label-edit ref="LBL.REPAIR.WITHOUT_PRICE" /></p>
        <ul>
          @for (part of withoutPrice(); track part.id) {
            <li>{{ part.workDescription }}</li>
          }
        </ul>
      }
      <p>
        <kvx-label-edit
          [ref]="suggested().length ? 'LBL.FORCE_APPROVE_DIALOG.TEXT_3' : 'LBL.REPAIR.FINISH_WITHOUT_PRICE'"
        />
      </p>
      <button type="button" dialogFooter class="text" (click)="dialog.close(false)">
        {{ 'LBL.MAIN.CANCEL_BTN' | translate }}
      </button>
      <button type="button" dialogFooter class="filled" cdkFocusInitial (click)="onConfirm()">
        {{ (suggested().length ? 'LBL.FORCE_APPROVE_DIALOG.FORCE' : 'LBL.DIALOGS.OK') | translate }}
      </button>
    </kvx-dialog-frame>
  `,
  styles: `
    * + p,
    ul {
      margin-top: 8px;
    }
  `,
})
export class RepairItemStatusComponent {
  /** The status that the user has chosen. */
  readonly newStatusName = input.required<RepairStatus>();
  readonly repair = input.required<RepairStore>();
  protected readonly dialog = inject<DialogRef<boolean>>(DialogRef);
  protected readonly suggested = computed(() => this.repair().items().filter(isUnapproved));
  protected readonly withoutPrice = computed(() => this.repair().items().filter(isWithoutPrice));

  /** What is refused is told, and suggested again. */
  protected onConfirm(): void {
    const repair = this.repair();
    for (const line of this.suggested()) void repair.changeItem(line, { status: 'AP' });
    this.dialog.close(true);
  }
}
