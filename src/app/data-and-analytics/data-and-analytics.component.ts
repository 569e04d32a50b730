import { Component, computed, inject } from '@angular/core';
import { Router, RouterLink, RouterOutlet } from '@angular/router';
import { ShopService } from '#core/clients/shop.service';
import { injectRead } from '#core/read';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { Shop } from '#model/shop';
import { IconComponent } from '#shared/icon/icon.component';
import type { IconName } from '#shared/icon/icons';
import type { HelpItem } from '#shared/screen/help-item';
import { InfoButtonComponent } from '#shared/screen/info-button.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { SideMenuComponent } from '#shared/side-menu/side-menu.component';

interface MenuEntry {
  key: string;
  /** Below `main/reports`. */
  page: string;
  icon: IconName;
  title: string;
}

/** The frame of all reports: their menu, and beside it the one that is open. A phone folds the menu. */
@Component({
  selector: 'kvx-data-and-analytics',
  imports: [
    IconComponent,
    InfoButtonComponent,
    RouterLink,
    RouterOutlet,
    ScreenComponent,
    SideMenuComponent,
    TranslatePipe,
  ],
  templateUrl: './data-and-analytics.component.html',
  styleUrl: './data-and-analytics.component.scss',
})
export class DataAndAnalyticsComponent {
  private readonly router = inject(Router);
  private readonly shopService = inject(ShopService);

  protected readonly menus: MenuEntry[] = [
    { key: 'report-graph', page: 'graph', icon: 'bar_chart', title: 'LBL.REPORT.GRAPHS' },
    { key: 'report-table', page: 'table', icon: 'table_rows', title: 'LBL.REPORT.TABLES' },
    { key: 'report-export', page: 'export', icon: 'cloud_download', title: 'LBL.REPORT.EXPORT' },
    { key: 'report-import', page: 'import', icon: 'cloud_upload', title: 'LBL.REPORT.IMPORT' },
    { key: 'report-qb', page: 'qbo', icon: 'sync', title: 'LBL.CONF.QB_SYNC_SHORT' },
    { key: 'report-recovery', page: 'recovery', icon: 'delete', title: 'Recovery' },
  ];
  protected readonly videoHelpButtons: HelpItem[] = [
    { label: 'LBL.VIDEO.HELP.REPORTS', icon: 'glyphicon glyphicon-film', href: 'URL.VIDEO.HELP.REPORTS' },
    { label: 'How do I bulk upload my customer data?', icon: 'faq-help', href: 'faq.html#heading27' },
    {
      label: "I'm currently using another software product. Can my data be imported?",
      icon: 'faq-help',
      href: 'faq.html#heading29',
    },
  ];

  /** What is really shown: a way to another page may be refused. */
  protected readonly selected = computed(() => {
    const address = this.router.lastSuccessfulNavigation()?.finalUrl?.root.children['primary']?.segments ?? [];
    return this.menus.find(({ page }) => page === address[2]?.path);
  });
  protected readonly shop = injectRead<Shop | null, true>({
    params: () => true,
    load: () => this.shopService.getShop(),
    initial: null,
  });
}
