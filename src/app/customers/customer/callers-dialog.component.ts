import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, input } from '@angular/core';
import { injectPhoneText } from '#core/phone/phone-text';
import { customerName } from '#model/names';
import { type Owner, realPhone } from '#model/owner';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';

/** A number stands on records of others than whoever may be calling: closes with the one who is meant, or with 'new'. */
@Component({
  selector: 'kvx-callers-dialog',
  imports: [DialogFrameComponent, LabelEditComponent],
  template: `
    <kvx-dialog-frame title="LBL.OWNER_VEHICLE.WHO_CALLS" icon="person">
      <p><kvx-label-edit ref="LBL.OWNER_VEHICLE.NUMBER_STANDS_ON" /></p>
      @for (owner of owners(); track owner.id) {
        <button type="button" class="outlined" (click)="dialog.close(owner)">
          <strong>{{ customerName(owner) || phoneOf(owner) }}</strong>
          <span class="mute">{{ customerName(owner) ? phoneOf(owner) : '' }}</span>
        </button>
      }
      @if (mayBeNew()) {
        <button type="button" dialogFooter class="text" (click)="dialog.close('new')">
          <kvx-label-edit ref="LBL.OWNER_VEHICLE.SOMEBODY_NEW" />
        </button>
      }
    </kvx-dialog-frame>
  `,
  styles: `
    .outlined {
      justify-content: space-between;
      gap: 4px 16px;
      flex-wrap: wrap;
      width: 100%;
      margin-top: 8px;
      padding-block: 6px;
      text-align: left;
    }
  `,
})
export class CallersDialogComponent {
  readonly owners = input.required<Owner[]>();
  readonly mayBeNew = input(false);
  protected readonly dialog = inject<DialogRef<Owner | 'new'>>(DialogRef);
  protected readonly customerName = customerName;
  private readonly phoneText = injectPhoneText();
  protected readonly phoneOf = ({ phone }: Owner) => this.phoneText(realPhone(phone));
}
