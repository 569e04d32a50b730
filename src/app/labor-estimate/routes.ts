import type { Routes } from '@angular/router';

export const laborEstimateRoutes: Routes = [];
