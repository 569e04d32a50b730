import { effect, inject, untracked } from '@angular/core';
import { ActivatedRoute, type Params, Router } from '@angular/router';
import { SAME_SCREEN } from './same-screen';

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
      const current = router.currentNavigation();
      if (current && current.extras.info !== SAME_SCREEN) return;
      void router.navigate([], { relativeTo: route, queryParams, replaceUrl: true, info: SAME_SCREEN });
    });
  });
  return route.snapshot.queryParams;
}
