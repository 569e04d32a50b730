import type { Routes } from '@angular/router';

const loadComponent = () => import('./order.component').then((module) => module.OrderComponent);

export const orderRoutes: Routes = [
  { path: 'order', loadComponent },
  { path: 'order/:id', loadComponent },
];
