import type { Routes } from '@angular/router';

export const orderRoutes: Routes = [];
