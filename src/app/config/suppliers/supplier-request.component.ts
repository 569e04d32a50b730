import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject } from '@angular/core';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';

/** Asks which supplier is missing; ends with its name. */
@Component({
  selector: 'kvx-supplier-request',
  imports: [DialogFrameComponent, LabelEditComponent],
  template: `
    <kvx-dialog-frame title="LBL.AUTOPART.NEW_SUPPLER_REQUEST" icon="info" iconClass="info">
      <form id="supplier-request" class="field" (submit)="$event.preventDefault(); dialog.close(name.value)">
        <label for="requestSupplier"><kvx-label-edit ref="LBL.AUTOPART.WHICH_SUPPLIER" /></label>
        <input #name id="requestSupplier" type="text" maxlength="200" autocomplete="off" cdkFocusInitial />
      </form>
      <button type="submit" form="supplier-request" dialogFooter class="filled">
        <kvx-label-edit ref="LBL.CONF_SUBSCR.CHANGE_PLAN.BTN_SEND_REQ" />
      </button>
    </kvx-dialog-frame>
  `,
})
export class SupplierRequestComponent {
  protected readonly dialog = inject<DialogRef<string>>(DialogRef);
}
