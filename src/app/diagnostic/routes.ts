import type { Routes } from '@angular/router';

/** Loaded on first use. */
export const diagnosticRoutes: Routes = [];
