import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, input, signal } from '@angular/core';
import { toApiError } from '#core/http/api-error';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';

/** Takes the code that was sent to an e-mail address. Closes with it once it was accepted. */
@Component({
  selector: 'kvx-mailchimp-confirm-email-modal',
  imports: [DialogFrameComponent, LabelEditComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame title="LBL.MAILCHIMP.EMAIL_CONFIRMATION" icon="mail" iconClass="info">
      <p>
        {{ 'LBL.MAILCHIMP.CHECK_YOUR_EMAIL' | translate }} ({{ email() }}) – {{ 'LBL.MAILCHIMP.WE_SENT' | translate }}:
      </p>
      <form class="controls" novalidate (submit)="ok($event)">
        <input
          #field
          type="text"
          inputmode="numeric"
          autocomplete="one-time-code"
          cdkFocusInitial
          [placeholder]="'LBL.MAILCHIMP.CONFIRMATION_CODE' | translate"
          [attr.aria-label]="'LBL.MAILCHIMP.CONFIRMATION_CODE' | translate"
          [attr.aria-invalid]="isError()"
          (input)="code.set(field.value); isError.set(false)"
        />
        <button type="submit" class="filled" [disabled]="task.loading()">
          <kvx-label-edit ref="LBL.MAIN.CONFIRM_BTN" />
        </button>
      </form>
      @if (isError()) {
        <p class="error" role="alert">{{ 'MARKETING.ERROR.WRONG_CODE' | translate }}</p>
      }
      <p class="mute">
        {{ 'LBL.MAILCHIMP.IF_YOU_CANNOT' | translate }}
        <button type="button" class="link" [disabled]="task.loading()" (click)="resend()">
          {{ 'LBL.MAILCHIMP.CLICK_HERE' | translate }}</button>.
        @if (isResent()) {
          <span role="status">{{ 'LBL.MARKETING.CODE_RESENT' | translate }}</span>
        }
      </p>
      <button type="button" dialogFooter class="text" (click)="dialog.close('')">
        <kvx-label-edit ref="LBL.DIALOGS.CLOSE" />
      </button>
    </kvx-dialog-frame>
  `,
  styles: `
    .controls {
      margin: 12px 0;
    }
    input {
      width: 180px;
    }
    .error {
      margin-bottom: 12px;
      color: var(--bad);
    }
    .link {
      display: inline;
      min-height: 0;
      padding: 0;
      color: var(--p);
      font-weight: 400;
      text-decoration: underline;
    }
  `,
})
export class MailchimpConfirmEmailModalComponent {
  protected readonly dialog = inject<DialogRef<string>>(DialogRef);
  protected readonly task = injectTask();

  readonly email = input.required<string>();
  /** Fails when the code is refused. */
  readonly onCheckCode = input.required<(code: string) => Promise<unknown>>();
  readonly onResendEmail = input.required<() => Promise<unknown>>();

  protected readonly code = signal('');
  protected readonly isError = signal(false);
  protected readonly isResent = signal(false);

  protected async ok(event: Event): Promise<void> {
    event.preventDefault();
    const code = this.code().trim();
    if (!code || this.task.loading()) return;
    await this.task.run(async () => {
      try {
        await this.onCheckCode()(code);
        this.dialog.close(code);
      } catch (error) {
        if (toApiError(error).code !== 'WRONG_CODE') throw error;
        this.isError.set(true);
      }
    });
  }

  protected async resend(): Promise<void> {
    this.isResent.set(false);
    const isSent = await this.task.run(async () => {
      await this.onResendEmail()();
      return true;
    });
    this.isResent.set(!!isSent);
  }
}
