import type { Routes } from '@angular/router';
import { maintenanceRoutes } from '../maintenance/routes';
import { marketingPublicRoutes } from '../marketing/routes';
import { techdocRoutes } from '../techdoc/routes';

/** Pages that open by a link, without the menu around them. */
export const openRoutes: Routes = [...techdocRoutes, ...maintenanceRoutes, ...marketingPublicRoutes];
