/*
 * Two pages of the part search, each behind a dynamic import that keeps its code out of the
 * initial bundle.
 */
import type { Routes } from '@angular/router';

export const partSearchRoutes: Routes = [
  {
    path: 'partSelection',
    loadComponent: () => import('./selection/autopart-pickup.component').then((m) => m.AutopartPickupComponent),
  },
  {
    path: 'partRepairItem',
    loadComponent: () => import('./results/result.component').then((m) => m.ResultComponent),
  },
];
