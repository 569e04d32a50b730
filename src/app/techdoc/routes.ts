import type { Routes } from '@angular/router';

/** Also open without the layout. */
export const techdocRoutes: Routes = [];
