import { Pipe, type PipeTransform } from '@angular/core';
import { injectDayText } from '#core/day-text';
import type { DayForm } from '#model/days';

/** The day of a moment, or its day and time. The framework's own date pipe would weigh on the first page. */
@Pipe({ name: 'day' })
export class DayPipe implements PipeTransform {
  private readonly write = injectDayText();

  transform(time: Date | number | string | null | undefined, form?: DayForm): string {
    return time ? this.write(time, form) : '';
  }
}
