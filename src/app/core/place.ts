import { effect, inject, untracked } from '@angular/core';
import { ActivatedRoute, type Params, Router } from '@angular/router';

/** Marks a way that leads no further: only the address of the screen changes. */
export const SAME_SCREEN = 'same screen';

/**
 * Keeps what is chosen on a screen in its address, where a reload, the way back and whoever gets the link find it.
 * Gives what stands there.
 */
export function injectPlace(chosen: () => Params): Params {
  const [router, route] = [inject(Router), inject(ActivatedRoute)];
  effect(() => {
    const queryParams = chosen();
    untracked(() => {
      // Whoever is leaving isn't held up.
      if ((router.currentNavigation()?.extras.info ?? SAME_SCREEN) !== SAME_SCREEN) return;
      void router.navigate([], { relativeTo: route, queryParams, replaceUrl: true, info: SAME_SCREEN });
    });
  });
  return route.snapshot.queryParams;
}
