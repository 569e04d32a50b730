import { Component, input } from '@angular/core';
import type { DtcCleanedFlag } from '#model/diagnostic';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';

/** Whether a code was cleared in the car, and came back. */
@Component({
  selector: 'kvx-cleaned',
  imports: [LabelEditComponent],
  template: `
    @switch (flag()) {
      @case ('C') {
        <kvx-label-edit ref="LBL.DIAGNOSTIC_CONNECT.CLEANED" />
      }
      @case ('R') {
        <kvx-label-edit ref="LBL.DIAGNOSTIC_CONNECT.CLEANED_RETURNED" />
      }
    }
  `,
  host: { class: 'mute' },
})
export class CleanedComponent {
  readonly flag = input<DtcCleanedFlag | null>();
}
