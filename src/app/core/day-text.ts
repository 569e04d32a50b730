import { inject } from '@angular/core';
import type { DayForm } from '#model/days';
import { dayText, type Moment } from './day-form';
import { LocalStorageService } from './storage/local-storage.service';

/** Writes days in the order of the shop's country. */
export function injectDayText(): (time: Moment, form?: DayForm) => string {
  const storage = inject(LocalStorageService);
  return (time, form) => dayText(time, storage.getCountry(), form);
}
