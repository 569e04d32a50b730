import { computed, effect, inject, untracked } from '@angular/core';
import { ActivatedRoute, type Params, Router } from '@angular/router';
import { SAME_SCREEN } from './same-screen';

/**
 * Keeps what is chosen on a screen in its address, where a reload, the way back and whoever gets the link find it.
 * Gives what stands there.
 */
export function injectPlace(chosen: () => Params): Params {
  const [router, route] = [inject(Router), inject(ActivatedRoute)];
  const isLeaving = computed(() => {
    const current = router.currentNavigation();
    return !!current && current.extras.info !== SAME_SCREEN;
  });
  effect(() => {
    const queryParams = chosen();
    // Nobody is held up. Whoever stays after all has it noted then.
    if (isLeaving()) return;
    untracked(() => void router.navigate([], { relativeTo: route, queryParams, replaceUrl: true, info: SAME_SCREEN }));
  });
  return route.snapshot.queryParams;
}
