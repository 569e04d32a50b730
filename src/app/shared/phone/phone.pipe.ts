import { Pipe, type PipeTransform } from '@angular/core';
import { formatPhone } from '#core/phone/phone-format';

/** A stored phone number as lists show it. */
@Pipe({ name: 'phone' })
export class PhonePipe implements PipeTransform {
  transform<T extends string | null | undefined>(value: T, lastTen = false): T | string {
    return formatPhone(value, lastTen);
  }
}
