import type { Routes } from '@angular/router';

const specification = () => import('./vehicle-spec/vehicle-spec.component').then((m) => m.VehicleSpecComponent);

/** Also open without the layout. */
export const techdocRoutes: Routes = [
  { path: 'techdoc', loadComponent: () => import('./hub/tech-doc.component').then((m) => m.TechDocComponent) },
  { path: 'repairdoc', loadComponent: () => import('./search/repair-doc.component').then((m) => m.RepairDocComponent) },
  { path: 'obdcode/:obdcode', loadComponent: () => import('./code/obdcode.component').then((m) => m.ObdcodeComponent) },
  {
    path: 'component-location/:applicationId',
    loadComponent: () => import('./locations/component-location.component').then((m) => m.ComponentLocationComponent),
  },
  {
    path: 'repair-manuals/:id',
    loadComponent: () => import('./manuals/repair-manuals.component').then((m) => m.RepairManualsComponent),
  },
  {
    path: 'wiring-diagram',
    loadComponent: () => import('./wiring/wiring-diagram-page.component').then((m) => m.WiringDiagramPageComponent),
  },
  {
    path: 'wiring-diagram/:id',
    loadComponent: () => import('./wiring/wiring-diagram.component').then((m) => m.WiringDiagramComponent),
  },
  {
    path: 'repair-specification',
    loadComponent: () => import('./repair-specification/specification.component').then((m) => m.SpecificationComponent),
  },
  { path: 'fluids', loadComponent: () => import('./fluids/fluid.component').then((m) => m.FluidComponent) },
  { path: 'specification', loadComponent: specification },
  { path: 'specification/:vehicleId', loadComponent: specification },
];
