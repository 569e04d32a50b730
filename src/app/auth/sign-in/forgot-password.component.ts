import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, input, signal } from '@angular/core';
import { email, form, FormField, required } from '@angular/forms/signals';
import { WorkerService } from '#core/clients/worker.service';
import { phoneDigits } from '#core/phone/phone-format';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { PhoneInputComponent } from '#shared/phone/phone-input.component';
import { SendButtonComponent } from '../send-button.component';

/** Has a temporary password sent to a worker's own phone or mailbox. */
@Component({
  selector: 'kvx-forgot-password',
  imports: [DialogFrameComponent, FormField, LabelEditComponent, PhoneInputComponent, SendButtonComponent],
  template: `
    <kvx-dialog-frame title="LBL.REMINDER_DIALOG.TITLE" icon="mail">
      <p><kvx-label-edit ref="LBL.REMINDER_DIALOG.TEXT" /></p>
      <form novalidate (submit)="sendCode($event, 'EMAIL')">
        <div class="field">
          <label for="email"><kvx-label-edit ref="LBL.REMINDER_DIALOG.EMAIL" /></label>
          <input id="email" type="email" autocomplete="email" [formField]="emailForm.email" />
        </div>
        <button
          kvx-send-button
          type="submit"
          icon="mail"
          label="LBL.REMINDER_DIALOG.EMAIL"
          [loading]="loading()"
          [disabled]="loading() || emailForm().invalid()"
        ></button>
      </form>
      <form novalidate (submit)="sendCode($event, 'PHONE')">
        <div class="field">
          <label for="lostPhone"><kvx-label-edit ref="LBL.REMINDER_DIALOG.PHONE" /></label>
          <kvx-phone-input inputId="lostPhone" [workerCode]="country()" [formField]="phoneForm.phone" />
        </div>
        <button
          kvx-send-button
          type="submit"
          icon="chat_bubble"
          label="LBL.REMINDER_DIALOG.SMS"
          [loading]="loading()"
          [disabled]="loading() || phoneForm().invalid()"
        ></button>
      </form>
      <button type="button" dialogFooter class="text" (click)="dialog.close()">
        <kvx-label-edit ref="LBL.MAIN.CANCEL_BTN" />
      </button>
    </kvx-dialog-frame>
  `,
  styles: `
    form {
      display: flex;
      flex-wrap: wrap;
      align-items: end;
      gap: 8px;
      margin-top: 16px;
    }
    .field {
      flex: 1 1 230px;
    }
    button[type='submit'] {
      flex: 0 0 auto;
      min-width: 150px;
    }
  `,
})
export class ForgotPasswordComponent {
  /** Id of the one chosen for the sign-in. */
  readonly country = input<number>();
  protected readonly dialog = inject(DialogRef);
  private readonly workerService = inject(WorkerService);
  private readonly toast = inject(ToastService);
  private readonly task = injectTask();

  protected readonly loading = this.task.loading;
  protected readonly emailForm = form(signal({ email: '' }), (path) => {
    required(path.email);
    email(path.email);
  });
  protected readonly phoneForm = form(signal({ phone: '' }), (path) => required(path.phone));

  protected async sendCode(event: Event, channel: 'EMAIL' | 'PHONE'): Promise<void> {
    event.preventDefault();
    const isByEmail = channel === 'EMAIL';
    if (this.loading() || (isByEmail ? this.emailForm() : this.phoneForm()).invalid()) return;
    const address = isByEmail ? this.emailForm.email().value() : null;
    const phone = this.phoneForm.phone().value();
    await this.task.run(async () => {
      const worker = await this.workerService.isWorkerExists(address ? null : phone, address);
      if (!worker?.isShopActive) return this.toast.errorPopup('WORKER.ERROR.NOT_FOUND');
      if (address) {
        await this.workerService.sendPasscodeByEmail(address, 'EMAIL');
        this.toast.successPopup('LBL.SC.PASSWORD_REMINDER.SUCCESS_MESSAGE_EMAIL');
      } else {
        await this.workerService.sendPasscodeByPhone(phoneDigits(phone), 'SMS');
        this.toast.successPopup('LBL.SC.PASSWORD_REMINDER.SUCCESS_MESSAGE');
      }
      this.dialog.close();
    });
  }
}
