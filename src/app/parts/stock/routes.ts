import type { Routes } from '@angular/router';

export const stockRoutes: Routes = [];
