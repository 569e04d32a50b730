import type { Routes } from '@angular/router';

/** Open to everybody: customers come here by a link. */
export const publicRoutes: Routes = [];
