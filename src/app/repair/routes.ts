import type { Routes } from '@angular/router';

export const repairRoutes: Routes = [
  // A record from elsewhere has no number here.
  { path: '', pathMatch: 'full', redirectTo: '0' },
  { path: ':repairId', loadComponent: () => import('./repair.component').then((module) => module.RepairComponent) },
];
