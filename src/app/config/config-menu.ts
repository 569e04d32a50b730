import type { Type } from '@angular/core';
import type { Routes } from '@angular/router';
import type { IconName } from '#shared/icon/icons';
import type { HelpItem } from '#shared/screen/help-item';

/** A page of the settings. */
interface ConfigPage {
  /** Its route below `main/configs`. */
  url: string;
  /** What stands above it, where that isn't what the menu calls it. */
  title?: string;
  page: () => Promise<Type<unknown>>;
}

export interface ConfigMenuEntry extends ConfigPage {
  icon: IconName;
  text: string;
}

export interface ConfigMenuSection {
  title: string;
  label: 'PROF_SET' | 'FINANCIAL' | 'TECHNICAL' | 'TMPL';
  icon: IconName;
  subsection: ConfigMenuEntry[];
}

export const menuSection: ConfigMenuSection[] = [
  {
    title: 'LBL.CONF.PROF_SET',
    label: 'PROF_SET',
    icon: 'storefront',
    subsection: [
      {
        url: 'my-profile',
        icon: 'account_circle',
        text: 'LBL.CONF.PROFILE',
        page: () => import('./my-profile/my-profile.component').then((m) => m.MyProfileComponent),
      },
      {
        url: 'company-profile',
        icon: 'storefront',
        text: 'LBL.CONF.PROFILE_SHOP',
        page: () => import('./company-profile/company-profile.component').then((m) => m.CompanyProfileComponent),
      },
      {
        url: 'customization',
        icon: 'image',
        text: 'LBL.CONF.CUSTOMIZATION_SHORT',
        page: () => import('./customization/customization.component').then((m) => m.CustomizationComponent),
      },
      {
        url: 'translations',
        icon: 'translate',
        text: 'LBL.CONF.TRANSLATIONS',
        page: () => import('./translations/translation.component').then((m) => m.TranslationComponent),
      },
      {
        url: 'working-hours',
        icon: 'schedule',
        text: 'LBL.CONF.HOURS',
        page: () => import('./working-hours/work-hours.component').then((m) => m.WorkHoursComponent),
      },
      {
        url: 'workers-config',
        icon: 'group',
        text: 'LBL.CONF.MANAGE_USERS',
        title: 'LBL.CONF.TECH',
        page: () => import('./workers/manage-users.component').then((m) => m.ManageUsersComponent),
      },
      {
        url: 'config-rec',
        icon: 'devices',
        text: 'LBL.AUTOPART.COMPATIBILITY',
        page: () => import('./compatibility/compatibility.component').then((m) => m.CompatibilityComponent),
      },
    ],
  },
  {
    title: 'LBL.CONF.FINANCIAL',
    label: 'FINANCIAL',
    icon: 'payments',
    subsection: [
      {
        url: 'invoice-config',
        icon: 'receipt_long',
        text: 'LBL.CONF.INVOICE_SHORT',
        title: 'LBL.CONF.INVOICE',
        page: () => import('./invoice/invoice.component').then((m) => m.InvoiceComponent),
      },
      {
        url: 'labor-estimate',
        icon: 'timer',
        text: 'LBL.CONF_INVOICE.SUBTITLE_4_SHORT',
        title: 'LBL.CONF_INVOICE.SUBTITLE_4',
        page: () =>
          import('./labor-estimate/labor-estimate-config.component').then((m) => m.LaborEstimateConfigComponent),
      },
      {
        url: 'parts-price-algorithm',
        icon: 'sell',
        text: 'LBL.CONF.PRICE',
        title: 'LBL.CONF.PARTS_PRICE_CALC',
        page: () => import('./part-price/part-price.component').then((m) => m.PartPriceComponent),
      },
      {
        url: 'cust-price-algorithm',
        icon: 'handyman',
        text: 'LBL.CONF.CUST_PRICE',
        title: 'LBL.CONF.CUST_PRICE_CALC',
        page: () => import('./rate/rate.component').then((m) => m.RateComponent),
      },
      {
        url: 'shop-suppliers',
        icon: 'local_shipping',
        text: 'LBL.CONF.SUPPLIERS_SHORT',
        title: 'LBL.CONF.SUPPLIERS',
        page: () => import('./suppliers/supplier-list.component').then((m) => m.SupplierListComponent),
      },
      {
        url: 'card-reader',
        icon: 'credit_card',
        text: 'LBL.CONF.CARD_READER_SHORT',
        title: 'LBL.CONF.CARD_READER',
        page: () => import('./client-payment/client-payment.component').then((m) => m.ClientPaymentComponent),
      },
    ],
  },
  {
    title: 'LBL.CONF.TECHNICAL',
    label: 'TECHNICAL',
    icon: 'build',
    subsection: [
      {
        url: 'diagnostic-config',
        icon: 'vital_signs',
        text: 'LBL.CONF.DIAGNOSTIC_SHORT',
        title: 'LBL.CONF.DIAGNOSTIC',
        page: () => import('./obd/obd-config.component').then((m) => m.ObdConfigComponent),
      },
      {
        url: 'bays-config',
        icon: 'car_repair',
        text: 'LBL.CONF.BAYS',
        page: () => import('./bays/bays.component').then((m) => m.BaysComponent),
      },
      {
        url: 'workflow',
        icon: 'swap_horiz',
        text: 'LBL.RACES.WORKFLOW',
        page: () => import('./workflow/workflow-config.component').then((m) => m.WorkflowConfigComponent),
      },
      {
        url: 'techdoc-config',
        icon: 'menu_book',
        text: 'Tech Doc',
        title: 'LBL.CONF.TEXT_DOC_CONFIG',
        page: () => import('./techinfo/tech-info.component').then((m) => m.TechInfoComponent),
      },
    ],
  },
  {
    title: 'LBL.CONF.TMPL',
    label: 'TMPL',
    icon: 'description',
    subsection: [
      {
        url: 'template-inspection',
        icon: 'fact_check',
        text: 'LBL.TEMPLATE.INSPECTION',
        title: 'LBL.CONF_TMPL.INSPECTION_TEMPLATES',
        page: () => import('./templates/template-inspections.component').then((m) => m.TemplateInspectionsComponent),
      },
      {
        url: 'template-repair',
        icon: 'build',
        text: 'LBL.TEMPLATE.REPAIR',
        title: 'LBL.CONF_TMPL.REPAIR_TEMPLATES',
        page: () => import('./templates/template-repair.component').then((m) => m.TemplateRepairComponent),
      },
      {
        url: 'template-message',
        icon: 'quickreply',
        text: 'LBL.TEMPLATE.MESSAGE',
        title: 'LBL.COMMC_CONF.TEMPL_MSG',
        page: () => import('./template-messages/template-messages.component').then((m) => m.TemplateMessagesComponent),
      },
    ],
  },
];

const supplierSetup = {
  title: 'LBL.CONF.SUPPLIERS',
  entry: 'shop-suppliers',
  page: () => import('./suppliers/supplier-config.component').then((m) => m.SupplierConfigComponent),
};

/** Pages that are opened from others only, and the menu entry that they belong to. */
const innerPages: (ConfigPage & { entry?: string })[] = [
  {
    url: 'edit-worker/:id',
    title: 'LBL.CONF_TECH.TITLE',
    entry: 'workers-config',
    page: () => import('./workers/edit-worker.component').then((m) => m.EditWorkerComponent),
  },
  // Without an id it is a new account, which the list has prepared.
  { url: 'shop-supplier', ...supplierSetup },
  { url: 'shop-supplier/:id', ...supplierSetup },
  {
    url: 'carfax-config',
    title: 'LBL.CONF.CARFAX',
    page: () => import('./carfax/carfax.component').then((m) => m.CarfaxComponent),
  },
];

const pages: (ConfigPage & { text?: string; entry?: string })[] = [
  ...menuSection.flatMap(({ subsection }) => subsection),
  ...innerPages,
];
const pageNamed = (name: string) => pages.find(({ url }) => url.split('/')[0] === name);

/** Of a page, by the first piece of its route. */
export const titleOf = (name: string) => pageNamed(name)?.title ?? pageNamed(name)?.text ?? '';
export const entryOf = (name: string) => pageNamed(name)?.entry ?? name;

export const configPages: Routes = pages.map(({ url, page }) => ({ path: url, loadComponent: page }));

const video = (topic: string): HelpItem => ({
  label: `LBL.VIDEO.HELP.${topic}`,
  icon: 'glyphicon glyphicon-film',
  href: `URL.VIDEO.HELP.${topic}`,
});
const question = (label: string, heading: number): HelpItem => ({
  label,
  icon: 'faq-help',
  href: `faq.html#heading${heading}`,
});

export const videoHelpButtons: HelpItem[] = [
  video('CONFIGURATION'),
  video('SHOPS_CUSTOM_WEB_PAGE'),
  video('REPAIR_TEMPLATES'),
  video('INSPECTION_TEMPLATES'),
  question('How do I change a temporary password?', 1),
  question('How do I change my phone number?', 2),
  question('How do I upload my logo?', 3),
  question('How do I set my working hours?', 4),
  question("How does my worker's profile look?", 5),
  question('How do I delete my account?', 6),
];
