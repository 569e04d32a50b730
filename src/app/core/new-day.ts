import { DestroyRef, inject, type Signal, signal } from '@angular/core';

const startOfToday = () => new Date().setHours(0, 0, 0, 0);
const day = signal(startOfToday());

/** When the present day began. A screen that stays open overnight doesn't go on showing yesterday as today. */
export function injectNewDay(): Signal<number> {
  const look = () => day.set(startOfToday());
  look();
  const timer = setInterval(look, 30_000);
  inject(DestroyRef).onDestroy(() => clearInterval(timer));
  return day.asReadonly();
}
