import type { Routes } from '@angular/router';
import { PermissionGuard } from '#core/permission/permission.guard';
import { configPages } from './config-menu';

/** Loaded on first use. */
export const configRoutes: Routes = [
  {
    path: '',
    loadComponent: () => import('./config.component').then((m) => m.ConfigComponent),
    canActivateChild: [PermissionGuard],
    children: configPages,
  },
];
