import type { Routes } from '@angular/router';

export const recoveryRoutes: Routes = [
  {
    path: 'recovery',
    loadComponent: () => import('./recovery/recovery-page.component').then((m) => m.RecoveryPageComponent),
  },
];
