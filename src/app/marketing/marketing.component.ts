import { Component, inject } from '@angular/core';
import { ActivatedRoute, Router, RouterLink } from '@angular/router';
import { ShopService } from '#core/clients/shop.service';
import { injectRead } from '#core/read';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { Shop } from '#model/shop';
import { IconComponent } from '#shared/icon/icon.component';
import type { IconName } from '#shared/icon/icons';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import type { HelpItem } from '#shared/screen/help-item';
import { InfoButtonComponent } from '#shared/screen/info-button.component';
import { ScreenComponent } from '#shared/screen/screen.component';
import { SideMenuComponent } from '#shared/side-menu/side-menu.component';
import { MarketingCustAppComponent } from './customer-app/marketing-cust-app.component';
import { MarketingDirectEmailComponent } from './email/marketing-direct-email.component';
import { MarketingLoyaltyComponent } from './loyalty/loyalty.component';
import { MarketingWebsiteComponent } from './website/marketing-website.component';

type MarketingContent = 'WEBSITE' | 'CUST_APP' | 'DIRECT' | 'LOYALTY';

interface MenuSection {
  content: MarketingContent;
  /** Below `main/marketing`. */
  page: string;
  title: string;
  header: string;
  description: string;
  icon: IconName;
  picture: string;
}

/** The ways to the shop's customers: a choice of four at first, then their menu beside the one that is open. */
@Component({
  selector: 'kvx-marketing',
  imports: [
    IconComponent,
    InfoButtonComponent,
    LabelEditComponent,
    MarketingLoyaltyComponent,
    MarketingCustAppComponent,
    MarketingDirectEmailComponent,
    MarketingWebsiteComponent,
    RouterLink,
    ScreenComponent,
    SideMenuComponent,
    TranslatePipe,
  ],
  templateUrl: './marketing.component.html',
  styleUrl: './marketing.component.scss',
})
export class MarketingComponent {
  private readonly shopService = inject(ShopService);
  private readonly router = inject(Router);
  private readonly route = inject(ActivatedRoute).snapshot;

  protected readonly menuSection: MenuSection[] = [
    {
      content: 'WEBSITE',
      page: 'website',
      title: 'LBL.MARKETING.WEBSITE',
      header: 'Company Website',
      description: 'LBL.MARKETING.WEBSITE_DESCR',
      icon: 'language',
      picture: 'website',
    },
    {
      content: 'CUST_APP',
      page: 'app',
      title: 'LBL.MARKETING.CUST_APP',
      header: 'Customer Mobile Application',
      description: 'LBL.MARKETING.MOBILE_DESCR',
      icon: 'devices',
      picture: 'customer',
    },
    {
      content: 'DIRECT',
      page: 'email',
      title: 'LBL.MARKETING.DIRECT',
      header: 'Direct Email Campaigns',
      description: 'LBL.MARKETING.EMAIL_DESCR',
      icon: 'mail',
      picture: 'direct-emails',
    },
    {
      content: 'LOYALTY',
      page: 'loyalty',
      title: 'Loyalty Program',
      header: 'Loyalty Program',
      description: 'LBL.MARKETING.LOYALTY_DESCR',
      icon: 'loyalty',
      picture: 'loyalty',
    },
  ];
  protected readonly videoHelpButtons: HelpItem[] = [];

  /** Whoever was sent here to set up the loyalty program needs no choice. */
  private readonly page = this.route.queryParamMap.get('loyaltyConfig') ? 'loyalty' : this.route.paramMap.get('page');
  protected readonly selected = this.menuSection.find(({ page }) => page === this.page);
  protected readonly shop = injectRead<Shop | null, true>({
    params: () => true,
    load: () => this.shopService.getShop(),
    initial: null,
  });

  protected openEmail(): void {
    void this.router.navigate(['/main/marketing/email']);
  }
}
