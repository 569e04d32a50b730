import { Directive, ElementRef, inject, input } from '@angular/core';
import { SteadyTextDirective } from '../controls/steady-text.directive';
import { formatNumber, readNumber } from './rules/line-numbers';

/** A number that is typed over, and shown as all others are once it is done. */
@Directive({
  selector: 'input[kvxNumber]',
  host: {
    class: 'num',
    inputmode: 'decimal',
    autocomplete: 'off',
    '(focus)': 'field.select()',
    '(change)': 'format()',
  },
})
export class NumberFieldDirective {
  readonly kvxNumber = input<'amount' | ''>('');
  private readonly text = inject(SteadyTextDirective, { self: true });
  protected readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;

  /** A text without a number stays, to be mended. */
  protected format(): void {
    const { field } = this;
    const number = readNumber(this.text.value(), this.kvxNumber() === 'amount');
    field.ariaInvalid = String(number === null && field.value.trim() !== '');
    if (number === null) return;
    field.value = formatNumber(number);
    field.dispatchEvent(new Event('input', { bubbles: true }));
  }
}
