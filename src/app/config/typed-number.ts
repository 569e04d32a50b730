import { Directive, ElementRef, inject, input } from '@angular/core';
import { type SchemaPath, validate } from '@angular/forms/signals';
import { isTaxPercent } from '#model/amounts';
import { SteadyTextDirective } from '#shared/controls/steady-text.directive';
import { readNumber } from '#shared/lines/rules/line-numbers';

const NUMBER = /^-?(\d+|\d{1,3}(,\d{3})+)?([.,]\d*)?$/;

/** The number that was typed, also as 45,50 and 1,234.50; null when any of it can't be read. */
export function typedNumber(text: string, isAmount = true): number | null {
  const typed = text.trim();
  return /\d/.test(typed) && NUMBER.test(typed) ? readNumber(typed, isAmount) : null;
}

export function moneyText(amount: number | null | undefined): string {
  return amount === null || amount === undefined ? '' : amount.toFixed(2);
}

export function numberText(number: number | null | undefined): string {
  return number === null || number === undefined ? '' : String(number);
}

/** Rule of a field that holds a number as typed. Nothing is a price of its own: it must not become 0 unseen. */
export function readable(path: SchemaPath<string>, isOptional = false): void {
  validate(path, ({ value }) =>
    (isOptional && !value().trim()) || typedNumber(value()) !== null
      ? undefined
      : { kind: 'number', message: 'LBL.CONF_PRICE.NOT_A_NUMBER' },
  );
}

export function taxPercent(path: SchemaPath<string>): void {
  validate(path, ({ value }) =>
    isTaxPercent(typedNumber(value(), false) ?? 0)
      ? undefined
      : { kind: 'percent', message: 'REPAIR_ITEM.ERROR.WORK_TAX_EXCEEDS' },
  );
}

/** A number that is typed over. An amount of money gets its cents once it is done. */
@Directive({
  selector: 'input[kvxTypedNumber]',
  host: {
    class: 'num',
    inputmode: 'decimal',
    autocomplete: 'off',
    '(focus)': 'field.select()',
    '(beforeinput)': 'filter($event)',
    '(blur)': 'format()',
  },
})
export class TypedNumberDirective {
  readonly kvxTypedNumber = input<'money' | ''>('');
  private readonly text = inject(SteadyTextDirective, { self: true });
  protected readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;

  protected filter(event: InputEvent): void {
    // What is pasted stays to be read, and mended.
    if (event.inputType === 'insertText' && /^[^\d.,/-]$/.test(event.data ?? '')) event.preventDefault();
  }

  protected format(): void {
    const number = this.kvxTypedNumber() === 'money' ? typedNumber(this.text.value()) : null;
    const text = moneyText(number);
    if (!text || text === this.field.value) return;
    this.field.value = text;
    this.field.dispatchEvent(new Event('input', { bubbles: true }));
  }
}
