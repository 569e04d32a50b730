import type { Routes } from '@angular/router';
import { only } from '#core/permission/permission.guard';
import { AppSection } from '#model/worker';

/** Loaded on first use. */
export const reportRoutes: Routes = [
  {
    path: '',
    loadComponent: () => import('./data-and-analytics.component').then((m) => m.DataAndAnalyticsComponent),
    children: [
      { path: 'graph', loadComponent: () => import('./graph/graph.component').then((m) => m.GraphComponent) },
      {
        path: 'table',
        loadComponent: () => import('./table/report-table.component').then((m) => m.ReportTableComponent),
      },
      {
        path: 'export',
        ...only(AppSection.EXPORT_AND_IMPORT),
        loadComponent: () => import('./export/export.component').then((m) => m.ExportComponent),
      },
    ],
  },
];
