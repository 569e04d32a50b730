import type { Routes } from '@angular/router';
import { publicRoutes } from './public/routes';

export const marketingRoutes: Routes = [
  {
    path: 'marketing',
    loadComponent: () => import('./marketing.component').then((m) => m.MarketingComponent),
  },
];

/** Open to everybody. */
export const marketingPublicRoutes: Routes = publicRoutes;
