import type { Routes } from '@angular/router';

/** Open to everybody: customers come here by a link, and outside services lead back here. */
export const publicRoutes: Routes = [
  {
    path: 'marketing-public',
    loadComponent: () => import('./marketing-public-page.component').then((m) => m.MarketingPublicPageComponent),
  },
  { path: 'review-page', loadComponent: () => import('./review-page.component').then((m) => m.ReviewPageComponent) },
  {
    path: 'success/:service',
    loadComponent: () => import('./success-page.component').then((m) => m.SuccessPageComponent),
  },
];
