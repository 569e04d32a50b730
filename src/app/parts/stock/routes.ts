import type { Routes } from '@angular/router';
import { only } from '#core/permission/permission.guard';
import { AppSection } from '#model/worker';

const inventory = () => import('./item/inventory.component').then((module) => module.InventoryComponent);

const lists: Routes = [
  {
    path: 'orderHistory',
    ...only(AppSection.ORDER_AND_INVENTORY),
    loadComponent: () => import('./lists/order-list.component').then((module) => module.OrderListComponent),
  },
  {
    path: 'inventoryHistory',
    ...only(AppSection.ORDER_AND_INVENTORY),
    loadComponent: () => import('./lists/inventory-list.component').then((module) => module.InventoryListComponent),
  },
  {
    path: 'repairHistory',
    ...only(AppSection.AUTO_PARTS_IN_REPAIR),
    loadComponent: () => import('./lists/inrepair-list.component').then((module) => module.InrepairListComponent),
  },
];

export const stockRoutes: Routes = [
  {
    path: 'autoParts',
    loadComponent: () => import('./home/autopart.component').then((module) => module.AutopartComponent),
  },
  { path: 'inventory', loadComponent: inventory },
  { path: 'inventory/:id', loadComponent: inventory },
  // Each of them also for one part.
  ...lists.flatMap((list) => [list, { ...list, path: `${list.path}/:number/:manufacturer` }]),
];
