import type { Routes } from '@angular/router';

export const partPageRoutes: Routes = [];
