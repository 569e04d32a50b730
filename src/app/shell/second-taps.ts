import { inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { SAME_SCREEN } from '#core/same-screen';

/** In milliseconds: so long after a screen has come, the second half of a double tap may still follow. */
const LATE = 500;

/**
 * Whoever taps twice means what the first tap has hit, and nothing that stands in its place since: neither on the next
 * screen nor on the same one, where a line's button to delete it follows the one to edit it.
 */
export function ignoreSecondTaps(): void {
  let shownAt = -Infinity;
  let hit: Element | null = null;
  const router = inject(Router);
  router.events.subscribe((event) => {
    const isNew = router.currentNavigation()?.extras.info !== SAME_SCREEN;
    if (event instanceof NavigationEnd && isNew) shownAt = performance.now();
  });
  const ignore = (event: MouseEvent) => {
    const control = (event.target as Element).closest('button, a');
    if (event.detail < 2) hit = control;
    else if (control !== hit || event.timeStamp - shownAt <= LATE) {
      event.preventDefault();
      event.stopPropagation();
    }
  };
  // The focus would follow the press.
  for (const name of ['mousedown', 'click'] as const) addEventListener(name, ignore, { capture: true });
}
