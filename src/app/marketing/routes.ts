import type { Routes } from '@angular/router';

export const marketingRoutes: Routes = [];

/** Open to everybody. */
export const marketingPublicRoutes: Routes = [];
