import type { Routes } from '@angular/router';
import { only, PermissionGuard } from '#core/permission/permission.guard';
import { AppSection } from '#model/worker';
import { webOnlyImportGuard } from './web-only-import.guard';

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
      {
        path: 'import',
        canActivate: [webOnlyImportGuard, PermissionGuard],
        data: { appSection: AppSection.EXPORT_AND_IMPORT },
        loadComponent: () => import('./import/import.component').then((m) => m.ImportComponent),
      },
      { path: 'qbo', loadComponent: () => import('./accounting/qbo.component').then((m) => m.QboComponent) },
      {
        path: 'recovery',
        loadComponent: () => import('./recovery/recovery.component').then((m) => m.RecoveryComponent),
      },
    ],
  },
];
