import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { ShopService } from '#core/clients/shop.service';
import { injectRead } from '#core/read';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { Unsaved } from '#core/unsaved';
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
    ScreenComponent,
    SideMenuComponent,
    TranslatePipe,
  ],
  templateUrl: './marketing.component.html',
  styleUrl: './marketing.component.scss',
})
export class MarketingComponent {
  private readonly shopService = inject(ShopService);
  private readonly unsaved = inject(Unsaved);
  /** Whoever was sent here to set up the loyalty program needs no choice. */
  private readonly isLoyaltyAsked = !!inject(ActivatedRoute).snapshot.queryParamMap.get('loyaltyConfig');

  protected readonly menuSection: MenuSection[] = [
    {
      content: 'WEBSITE',
      title: 'LBL.MARKETING.WEBSITE',
      header: 'Company Website',
      description: 'LBL.MARKETING.WEBSITE_DESCR',
      icon: 'language',
      picture: 'website',
    },
    {
      content: 'CUST_APP',
      title: 'LBL.MARKETING.CUST_APP',
      header: 'Customer Mobile Application',
      description: 'LBL.MARKETING.MOBILE_DESCR',
      icon: 'devices',
      picture: 'customer',
    },
    {
      content: 'DIRECT',
      title: 'LBL.MARKETING.DIRECT',
      header: 'Direct Email Campaigns',
      description: 'LBL.MARKETING.EMAIL_DESCR',
      icon: 'mail',
      picture: 'direct-emails',
    },
    {
      content: 'LOYALTY',
      title: 'Loyalty Program',
      header: 'Loyalty Program',
      description: 'LBL.MARKETING.LOYALTY_DESCR',
      icon: 'loyalty',
      picture: 'loyalty',
    },
  ];
  protected readonly videoHelpButtons: HelpItem[] = [];

  protected readonly contentType = signal<MarketingContent | undefined>(this.isLoyaltyAsked ? 'LOYALTY' : undefined);
  protected readonly selected = computed(() =>
    this.menuSection.find((section) => section.content === this.contentType()),
  );
  protected readonly shop = injectRead<Shop | null, true>({
    params: () => true,
    load: () => this.shopService.getShop(),
    initial: null,
  });

  protected async show(content: MarketingContent): Promise<void> {
    if (content !== this.contentType() && (await this.unsaved.mayLeave())) this.contentType.set(content);
  }
}
