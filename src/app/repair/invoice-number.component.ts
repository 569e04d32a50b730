import { Component, computed, type ElementRef, inject, output, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { NumberOnlyDirective } from '#shared/controls/number-only.directive';
import { StartsSelectedDirective } from '#shared/controls/starts-selected.directive';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { injectAskFirst } from '#shared/leaving/ask-first';
import { RepairStore } from '#shared/repair/repair-store';

/** The number of a repair order, while it is written anew. */
@Component({
  selector: 'kvx-invoice-number',
  imports: [IconButtonComponent, NumberOnlyDirective, StartsSelectedDirective, TranslatePipe],
  template: `
    <form (submit)="saveTitle($event, field.value)">
      #<input
        #field
        kvxStartsSelected
        onlyNumbersAllowed
        class="number"
        type="text"
        inputmode="numeric"
        autocomplete="off"
        [onlyNumber]="true"
        [value]="number()"
        [attr.aria-label]="'LBL.REPAIR.RO' | translate"
        (keydown.escape)="ended.emit()"
      />
      <button
        kvx-icon-button
        type="submit"
        class="sm"
        icon="check"
        label="LBL.DIALOGS.OK"
        [disabled]="isBusy()"
      ></button>
    </form>
  `,
  styles: `
    form {
      display: inline-flex;
      align-items: center;
      gap: 4px;
      padding: 1px;
    }
    /* The header has room for this much above whose car it is. */
    input {
      height: 30px;
    }
    button {
      margin-block: -7px;
    }
  `,
})
export class InvoiceNumberComponent {
  readonly ended = output();
  private readonly store = inject(RepairStore);
  protected readonly number = computed(() => this.store.repair()?.invoice ?? '');
  protected readonly isBusy = signal(false);
  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');

  constructor() {
    injectAskFirst('invoice number', () => this.field().nativeElement.value !== String(this.number()));
  }

  protected async saveTitle(event: Event, typed: string): Promise<void> {
    event.preventDefault();
    if (!this.store.mayUpdate()) return;
    this.isBusy.set(true);
    const invoice = Number(typed.replace(/\D/g, '')) || null;
    if (invoice !== this.store.repair()!.invoice) await this.store.change({ invoice });
    this.ended.emit();
  }
}
