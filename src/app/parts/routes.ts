import type { Routes } from '@angular/router';
import { orderRoutes } from './orders/routes';
import { partPageRoutes } from './pages/routes';
import { partSearchRoutes } from './search/routes';
import { stockRoutes } from './stock/routes';

export const partRoutes: Routes = [...partSearchRoutes, ...orderRoutes, ...stockRoutes, ...partPageRoutes];
