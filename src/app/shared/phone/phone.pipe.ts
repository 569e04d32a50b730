import { Pipe, type PipeTransform } from '@angular/core';
import { injectPhoneText } from '#core/phone/phone-text';

/** A stored phone number as it is shown everywhere. */
@Pipe({ name: 'phone' })
export class PhonePipe implements PipeTransform {
  private readonly write = injectPhoneText();

  transform<T extends string | null | undefined>(value: T): T | string {
    return this.write(value);
  }
}
