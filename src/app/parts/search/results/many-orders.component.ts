import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, input, type Signal } from '@angular/core';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { MANY_ORDERS } from './choice';

/** Says that a part comes from several purchases, and stays until all its lines are written. */
@Component({
  selector: 'kvx-many-orders',
  imports: [DialogFrameComponent, LabelEditComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame title="LBL.AUTOPART.SEVERAL_ORDERS" icon="info" iconClass="info">
      <p>{{ 'LBL.REPAIR.ADD_PARTS_FROM_ORDER' | translate }}</p>
      <label dialogFooter class="check">
        <input type="checkbox" [checked]="msgSkip" (change)="dontShowClick($any($event.target).checked)" />
        <kvx-label-edit ref="LBL.DIALOGS.DO_NOT_SHOW" />
      </label>
      <span dialogFooter class="grow"></span>
      <button type="button" dialogFooter class="text" (click)="dialog.close()">
        <kvx-label-edit ref="LBL.DIALOGS.CANCEL" />
      </button>
      <button type="button" dialogFooter class="filled" cdkFocusInitial [disabled]="isSending()()" (click)="ok()">
        <kvx-label-edit ref="LBL.DIALOGS.OK" />
      </button>
    </kvx-dialog-frame>
  `,
})
export class ManyOrdersComponent {
  /** False when something failed, which is told. */
  readonly confirm = input.required<() => Promise<boolean>>();
  readonly isSending = input.required<Signal<boolean>>();
  protected readonly dialog = inject(DialogRef);
  private readonly storage = inject(LocalStorageService);
  protected readonly msgSkip = !!this.storage.getDontShowDialog()[MANY_ORDERS];

  protected dontShowClick(isChecked: boolean): void {
    this.storage.setDontShowDialog({ ...this.storage.getDontShowDialog(), [MANY_ORDERS]: isChecked });
  }

  protected async ok(): Promise<void> {
    if (await this.confirm()()) this.dialog.close();
  }
}
