import { inject, Injector } from '@angular/core';
import { type ActivatedRouteSnapshot, BaseRouteReuseStrategy, Router } from '@angular/router';
import { SAME_SCREEN } from '#core/same-screen';

/** A screen is made anew for another address of its own, so that none has to tell old state from new. */
export class LeafReuse extends BaseRouteReuseStrategy {
  /** The router itself needs this strategy first. */
  private readonly injector = inject(Injector);

  override shouldReuseRoute(future: ActivatedRouteSnapshot, current: ActivatedRouteSnapshot): boolean {
    if (future.routeConfig !== current.routeConfig) return false;
    const isLeaf = !future.firstChild && !current.firstChild;
    if (!isLeaf || addressOf(future) === addressOf(current)) return true;
    return this.injector.get(Router).currentNavigation()?.extras.info === SAME_SCREEN;
  }
}

function addressOf({ params, queryParams }: ActivatedRouteSnapshot): string {
  return JSON.stringify([params, queryParams]);
}
