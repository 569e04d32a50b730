import type { Routes } from '@angular/router';

export const partSearchRoutes: Routes = [];
