import type { Routes } from '@angular/router';
import { publicRoutes } from './public/routes';

const marketing = () => import('./marketing.component').then((m) => m.MarketingComponent);

export const marketingRoutes: Routes = [
  { path: 'marketing', loadComponent: marketing },
  { path: 'marketing/:page', loadComponent: marketing },
];

/** Open to everybody. */
export const marketingPublicRoutes: Routes = publicRoutes;
