import { Directive, effect, inject, input } from '@angular/core';
import { NgControl } from '@angular/forms';

/** Disables the form control that stands on the same element. A signal form says so in its rules instead. */
@Directive({ selector: '[kvxDisableControl]' })
export class DisableControlDirective {
  readonly kvxDisableControl = input.required<boolean>();
  private readonly control = inject(NgControl);

  constructor() {
    effect(() => {
      if (this.kvxDisableControl()) this.control.control?.disable();
      else this.control.control?.enable();
    });
  }
}
