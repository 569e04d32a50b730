import type { Routes } from '@angular/router';

const laborEstimate = () => import('./labor-estimate.component').then((module) => module.LaborEstimateComponent);

export const laborEstimateRoutes: Routes = [
  { path: 'laborEstimate/:repairId/:vehicleId', loadComponent: laborEstimate },
  { path: 'laborEstimate', loadComponent: laborEstimate },
];
