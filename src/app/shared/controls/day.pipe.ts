import { Pipe, type PipeTransform } from '@angular/core';
import { format } from 'date-fns/format';

/** A time as the shop writes its days. The framework's own date pipe would weigh on the first page. */
@Pipe({ name: 'day' })
export class DayPipe implements PipeTransform {
  transform(time: Date | number | string | null | undefined, pattern = 'MM/dd/yyyy'): string {
    return time ? format(time, pattern) : '';
  }
}
