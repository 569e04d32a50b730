import { DialogRef } from '@angular/cdk/dialog';
import { Component, type ElementRef, inject, output, signal, viewChild } from '@angular/core';
import { isOffered, loadScript } from '#core/outside-scripts';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';

/** As much of PayPal's own script as is used here. */
interface Paypal {
  Buttons: (handlers: {
    createOrder: () => unknown;
    onApprove: (data: { payerID: string }, actions: { order: { capture: () => Promise<unknown> } }) => Promise<void>;
  }) => { render: (container: HTMLElement) => Promise<void> };
}

/** PayPal's own buttons for one payment. It tells who has paid once the money is there. */
@Component({
  selector: 'kvx-paypal-modal',
  imports: [DialogFrameComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame title="LBL.PAYPAL.PURCHASE" icon="payments" (crossed)="end(null)">
      <div #container id="paypal-button-container"></div>
      @if (!isThere()) {
        <p role="status">{{ 'LBL.PAYPAL.NOT_OFFERED' | translate }}</p>
      }
      <button type="button" dialogFooter class="text" (click)="end(null)">
        {{ 'LBL.DIALOGS.CANCEL' | translate }}
      </button>
    </kvx-dialog-frame>
  `,
})
export class PaypalModalComponent {
  /** The payer's id; null when nothing was paid. */
  readonly onPaid = output<string | null>();
  protected readonly isThere = signal(true);
  private readonly dialog = inject<DialogRef<string | null>>(DialogRef);
  private readonly container = viewChild.required<ElementRef<HTMLElement>>('container');
  private readonly task = injectTask();

  async showPaypalModal(payment: unknown): Promise<void> {
    const paypal = await this.task.run(() => this.load());
    this.isThere.set(!!paypal);
    await paypal
      ?.Buttons({
        createOrder: () => payment,
        onApprove: async ({ payerID }, { order }) => {
          // Until then nothing is paid.
          const isCaptured = await this.task.run(() => order.capture().then(() => true));
          this.end(isCaptured ? payerID : null);
        },
      })
      .render(this.container().nativeElement);
  }

  private async load(): Promise<Paypal | undefined> {
    const page = window as { paypal?: Paypal };
    if (!page.paypal && isOffered('paypal')) await loadScript('paypal');
    return page.paypal;
  }

  protected end(payer: string | null): void {
    this.onPaid.emit(payer);
    this.dialog.close(payer);
  }
}
