import { Directive, ElementRef, inject, input } from '@angular/core';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { maskPhone, showText, skipSigns } from './phone-mask';

/** Shows the digits of a plain phone field as a phone number. A bound form keeps the text as it was typed. */
@Directive({
  selector: '[kvxPhoneMask]',
  host: {
    '(focus)': 'format()',
    '(blur)': 'format()',
    '(keyup)': 'format()',
    '(keydown.delete)': 'skipSigns(field)',
  },
})
export class PhoneMaskDirective {
  readonly mask = input<string>();
  /** Used with a mask. */
  readonly phoneCode = input<string>();
  readonly phoneLength = input<string | number>('200');
  protected readonly skipSigns = skipSigns;
  protected readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  private readonly country = inject(LocalStorageService).getOwnCountry();

  protected format(): void {
    // A plus sign names the country: what follows is no number of this one, also while a digit is missing.
    if (!this.field.value || this.field.value.trim().startsWith('+')) return;
    const format = {
      mask: this.mask(),
      phoneCode: this.phoneCode(),
      phoneLength: this.phoneLength(),
      country: this.country,
    };
    showText(this.field, maskPhone(this.field.value, format));
  }
}
