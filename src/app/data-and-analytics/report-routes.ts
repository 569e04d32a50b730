import type { Routes } from '@angular/router';

/** Loaded on first use. */
export const reportRoutes: Routes = [];
