import { DestroyRef, inject, type Signal, signal } from '@angular/core';
import { injectShopTime } from './shop-time';

/**
 * The shop's present day, wherever the device is. A screen that stays open overnight doesn't go on showing yesterday as
 * today.
 */
export function injectNewDay(): Signal<Date> {
  const shop = injectShopTime();
  const startOfToday = () => {
    const day = shop.dateOf(Date.now());
    day.setHours(0, 0, 0, 0);
    return day;
  };
  const day = signal(startOfToday(), { equal: (one, other) => one.getTime() === other.getTime() });
  const timer = setInterval(() => day.set(startOfToday()), 30_000);
  inject(DestroyRef).onDestroy(() => clearInterval(timer));
  return day.asReadonly();
}
