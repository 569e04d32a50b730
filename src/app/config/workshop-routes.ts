import type { Routes } from '@angular/router';
import { supplierRoutes } from './suppliers/routes';

/** How the shop works and what it charges. */
export const workshopRoutes: Routes = [
  ...supplierRoutes,
  {
    path: 'invoice-config',
    loadComponent: () => import('./invoice/invoice.component').then((m) => m.InvoiceComponent),
  },
  {
    path: 'labor-estimate',
    loadComponent: () =>
      import('./labor-estimate/labor-estimate-config.component').then((m) => m.LaborEstimateConfigComponent),
  },
  {
    path: 'parts-price-algorithm',
    loadComponent: () => import('./part-price/part-price.component').then((m) => m.PartPriceComponent),
  },
  {
    path: 'cust-price-algorithm',
    loadComponent: () => import('./rate/rate.component').then((m) => m.RateComponent),
  },
  {
    path: 'card-reader',
    loadComponent: () => import('./client-payment/client-payment.component').then((m) => m.ClientPaymentComponent),
  },
  {
    path: 'carfax-config',
    loadComponent: () => import('./carfax/carfax.component').then((m) => m.CarfaxComponent),
  },
  {
    path: 'diagnostic-config',
    loadComponent: () => import('./obd/obd-config.component').then((m) => m.ObdConfigComponent),
  },
  {
    path: 'bays-config',
    loadComponent: () => import('./bays/bays.component').then((m) => m.BaysComponent),
  },
  {
    path: 'workflow',
    loadComponent: () => import('./workflow/workflow-config.component').then((m) => m.WorkflowConfigComponent),
  },
  {
    path: 'techdoc-config',
    loadComponent: () => import('./techinfo/tech-info.component').then((m) => m.TechInfoComponent),
  },
  {
    path: 'template-message',
    loadComponent: () =>
      import('./template-messages/template-messages.component').then((m) => m.TemplateMessagesComponent),
  },
  {
    path: 'template-inspection',
    loadComponent: () =>
      import('./templates/template-inspections.component').then((m) => m.TemplateInspectionsComponent),
  },
  {
    path: 'template-repair',
    loadComponent: () => import('./templates/template-repair.component').then((m) => m.TemplateRepairComponent),
  },
];
