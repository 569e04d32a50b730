import { inject } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';

/** However far the one before was scrolled. A list that is come back to finds its place itself, once its rows are there. */
export function beginAtTop(): void {
  const router = inject(Router);
  let shown: unknown;
  router.events.subscribe((event) => {
    if (!(event instanceof NavigationEnd)) return;
    let { root: screen } = router.routerState.snapshot;
    while (screen.firstChild) screen = screen.firstChild;
    // The same one may only have changed its address.
    if (screen.component !== shown) scrollTo(0, 0);
    shown = screen.component;
  });
}
