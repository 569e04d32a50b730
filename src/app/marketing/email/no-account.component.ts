import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { EmptyComponent } from '#shared/controls/empty.component';
import type { AccountState } from './mail-account';

/** Stands in the place of what needs the e-mail service's account. */
@Component({
  selector: 'marketing-no-account',
  imports: [EmptyComponent, TranslatePipe],
  template: `
    @if (state() === 'UPDATING') {
      <kvx-empty class="card" [text]="updatingText()" />
    } @else {
      <kvx-empty class="card" text="LBL.MAILCHIMP.NO_ACCOUNT">
        <button type="button" class="tonal" (click)="openIntegration.emit()">
          {{ 'LBL.MARKETING.INTEGR_SET_UP' | translate }}
        </button>
      </kvx-empty>
    }
  `,
})
export class NoAccountComponent {
  readonly state = input.required<AccountState>();
  readonly updatingText = input.required<string>();
  readonly openIntegration = output();
}
