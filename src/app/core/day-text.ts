import { inject } from '@angular/core';
import { type DayForm, dayText } from '#model/days';
import { LocalStorageService } from './storage/local-storage.service';

/** Writes days in the order of the shop's country. */
export function injectDayText(): (time: Date | number | string, form?: DayForm) => string {
  const storage = inject(LocalStorageService);
  return (time, form) => dayText(time, storage.getCountry(), form);
}
