import { inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';

/** In milliseconds: so long after a screen has come, the second half of a double tap may still follow. */
const LATE = 500;

/** Whoever taps twice means the first screen, and nothing that stands in the same place on the next one. */
export function ignoreSecondTaps(): void {
  let shownAt = -Infinity;
  inject(Router).events.subscribe((event) => {
    if (event instanceof NavigationEnd) shownAt = performance.now();
  });
  const ignore = (event: MouseEvent) => {
    if (event.detail < 2 || event.timeStamp - shownAt > LATE) return;
    event.preventDefault();
    event.stopPropagation();
  };
  addEventListener('click', ignore, { capture: true });
}
