import type { Routes } from '@angular/router';
import { only } from '#core/permission/permission.guard';
import { AppSection } from '#model/worker';

const lookup = {
  ...only(AppSection.AUTO_PARTS_SPECIFICATION),
  loadComponent: () => import('./lookup/spec-list.component').then((module) => module.SpecListComponent),
};

export const partPageRoutes: Routes = [
  {
    path: 'partSpec/:partNumber/:manufacturer',
    loadComponent: () => import('./spec/spec.component').then((module) => module.SpecComponent),
  },
  { path: 'partSpecHistory', ...lookup },
  { path: 'partSpecHistory/:number/:manufacturer', ...lookup },
];
