/*
 * Maps both maintenance paths to the same component, whose code is fetched only when a route needs
 * it.
 */
import type { Routes } from '@angular/router';

const maintenance = () => import('./maintenance.component').then((module) => module.MaintenanceComponent);

/** Also open without the layout. */
export const maintenanceRoutes: Routes = [
  { path: 'maintenance', loadComponent: maintenance },
  { path: 'maintenance/:vehicleId/:repairId', loadComponent: maintenance },
];
