import type { Routes } from '@angular/router';

const loadSetup = () => import('./supplier-config.component').then((m) => m.SupplierConfigComponent);

export const supplierRoutes: Routes = [
  {
    path: 'shop-suppliers',
    loadComponent: () => import('./supplier-list.component').then((m) => m.SupplierListComponent),
  },
  // Without an id it is a new account, which the list has prepared.
  { path: 'shop-supplier', pathMatch: 'full', loadComponent: loadSetup },
  { path: 'shop-supplier/:id', loadComponent: loadSetup },
];
