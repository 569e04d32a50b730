import { Directive, ElementRef, forwardRef, inject, input } from '@angular/core';
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';

/** A checkbox whose form value is one of two chosen values, such as "T" and "F". */
@Directive({
  selector: 'input[trueFalseValue]',
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => CheckboxValueAccessor), multi: true }],
  host: { '(change)': 'report(box.checked ? trueValue() : falseValue())' },
})
export class CheckboxValueAccessor implements ControlValueAccessor {
  readonly trueValue = input<unknown>(true);
  readonly falseValue = input<unknown>(false);
  protected readonly box = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  protected report: (value: unknown) => void = () => {};

  writeValue(value: unknown): void {
    this.box.checked = value === this.trueValue();
  }

  registerOnChange(report: (value: unknown) => void): void {
    this.report = report;
  }

  registerOnTouched(): void {}

  setDisabledState(isDisabled: boolean): void {
    this.box.disabled = isDisabled;
  }
}
