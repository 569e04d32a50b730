import { type ActivatedRouteSnapshot, BaseRouteReuseStrategy } from '@angular/router';

/** A screen is made anew for another address of its own, so that none has to tell old state from new. */
export class LeafReuse extends BaseRouteReuseStrategy {
  override shouldReuseRoute(future: ActivatedRouteSnapshot, current: ActivatedRouteSnapshot): boolean {
    if (future.routeConfig !== current.routeConfig) return false;
    const isLeaf = !future.firstChild && !current.firstChild;
    return !isLeaf || addressOf(future) === addressOf(current);
  }
}

function addressOf({ params, queryParams }: ActivatedRouteSnapshot): string {
  return JSON.stringify([params, queryParams]);
}
