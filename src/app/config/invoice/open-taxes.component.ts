import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { OrderToTax } from '#model/shop';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';

/** Asks which open orders take over the shop's new taxes. Answers with those. */
@Component({
  selector: 'kvx-open-taxes',
  imports: [DialogFrameComponent, LabelEditComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame title="LBL.CONF_INVOICE.SUBTITLE_3" icon="percent">
      <p>{{ 'LBL.CONF_INVOICE.TAX_OPEN_ORDERS' | translate }}</p>
      <ul>
        @for (order of orders(); track order.id) {
          <li>
            <label>
              <input #box type="checkbox" [checked]="chosen().has(order.id)" (change)="choose(order, box.checked)" />
              <span>
                <strong>#{{ order.invoice }} {{ order.customer }}</strong>
                <small>
                  {{ order.vehicle }}
                  @if (order.isUntaxed) {
                    · {{ 'LBL.CONF_INVOICE.NO_TAX' | translate }}
                  }
                </small>
              </span>
            </label>
          </li>
        }
      </ul>
      <button type="button" dialogFooter class="text" (click)="dialog.close()">
        <kvx-label-edit ref="LBL.CONF_INVOICE.TAX_NONE" />
      </button>
      <button type="button" dialogFooter class="filled" [disabled]="!chosen().size" (click)="confirm()">
        <kvx-label-edit ref="LBL.CONF_INVOICE.TAX_CHOSEN" />
      </button>
    </kvx-dialog-frame>
  `,
  styles: `
    ul {
      display: grid;
      max-height: 50vh;
      margin: 8px 0 0;
      padding: 0;
      overflow-y: auto;
      list-style: none;
    }
    label {
      display: flex;
      align-items: center;
      gap: 10px;
      min-height: 44px;
    }
    small {
      display: block;
      color: var(--mute);
    }
  `,
})
export class OpenTaxesComponent {
  readonly orders = input.required<OrderToTax[]>();
  /** Before, the shop had none: nobody was exempt. */
  readonly isFirstTax = input.required<boolean>();
  protected readonly dialog = inject<DialogRef<OrderToTax[]>>(DialogRef);
  protected readonly chosen = linkedSignal(
    () => new Set(this.orders().flatMap(({ id, isUntaxed }) => (isUntaxed && !this.isFirstTax() ? [] : [id]))),
  );

  protected choose({ id }: OrderToTax, isChosen: boolean): void {
    this.chosen.update((chosen) => new Set(isChosen ? [...chosen, id] : [...chosen].filter((other) => other !== id)));
  }

  protected confirm(): void {
    this.dialog.close(this.orders().filter(({ id }) => this.chosen().has(id)));
  }
}
