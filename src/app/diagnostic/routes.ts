import type { Routes } from '@angular/router';

const reading = ':repairId/:vehicleId/:repairItemId';

/** Loaded on first use. The line id 0 is that of a reading to be taken. */
export const diagnosticRoutes: Routes = [
  {
    path: 'history-list/:vehicleId',
    loadComponent: () => import('./history-list/history-list.component').then((m) => m.HistoryListComponent),
  },
  {
    path: `snapshot/${reading}`,
    loadComponent: () => import('./values/snapshot.component').then((m) => m.SnapshotComponent),
  },
  {
    path: `freeze/${reading}`,
    loadComponent: () => import('./values/freeze.component').then((m) => m.FreezeComponent),
  },
  { path: `dtc/${reading}`, loadComponent: () => import('./dtc/dtc.component').then((m) => m.DtcComponent) },
  {
    path: `smog-check/${reading}`,
    loadComponent: () => import('./smog-check/smog-check.component').then((m) => m.SmogCheckComponent),
  },
  {
    path: `live-data/${reading}`,
    loadComponent: () => import('./live-data/live-data.component').then((m) => m.LiveDataComponent),
  },
];
