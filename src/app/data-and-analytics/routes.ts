import type { Routes } from '@angular/router';

export const recoveryRoutes: Routes = [];
