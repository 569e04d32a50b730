import { Location } from '@angular/common';
import { DestroyRef, inject } from '@angular/core';
import { Router } from '@angular/router';

/** One step back, after something was saved. Whoever has gone on meanwhile, or is about to, is not taken there. */
export function injectWayBack(): () => void {
  const [location, router, screen] = [inject(Location), inject(Router), inject(DestroyRef)];
  return () => {
    if (!screen.destroyed && !router.currentNavigation()) location.back();
  };
}
