import { Component, computed, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { CheckboxSliderComponent } from '#shared/controls/checkbox-slider.component';
import { type Segment, SegmentsComponent } from '#shared/controls/segments.component';
import { MarketingDirectEmailCampaignComponent } from './marketing-direct-email-campaign.component';
import { MarketingDirectEmailIntegrationComponent } from './marketing-direct-email-integration.component';
import { MarketingDirectEmailReportComponent } from './marketing-direct-email-report.component';

const DirectEmailTab = { CAMPAIGN: 1, REPORT: 2, AUTH: 3 } as const;
type DirectEmailTab = (typeof DirectEmailTab)[keyof typeof DirectEmailTab];

/** E-mails to many customers: what is sent, what became of it, and the account that sends. */
@Component({
  selector: 'marketing-direct-email',
  imports: [
    CheckboxSliderComponent,
    MarketingDirectEmailCampaignComponent,
    MarketingDirectEmailIntegrationComponent,
    MarketingDirectEmailReportComponent,
    SegmentsComponent,
    TranslatePipe,
  ],
  template: `
    <div class="bar">
      <kvx-segments label="LBL.MARKETING.DIRECT" [options]="tabs" [value]="currentTab()" (picked)="open($event)" />
      @if (currentTab() === DirectEmailTab.CAMPAIGN && campaigns().isActiveAccount()) {
        @let text = 'LBL.MARKETING.DIRECT_SELECT_ALL' | translate;
        <div class="check">
          <span>{{ text }}</span>
          <checkbox-slider
            [label]="text"
            [value]="campaigns().isAllActive()"
            [disabled]="campaigns().isBusy()"
            (onChange)="campaigns().activateAllCampaign()"
          />
        </div>
      }
    </div>
    <marketing-direct-email-campaign
      [hidden]="currentTab() !== DirectEmailTab.CAMPAIGN"
      (openIntegration)="openIntegrationFunc()"
    />
    <marketing-direct-email-report
      [hidden]="currentTab() !== DirectEmailTab.REPORT"
      (openIntegration)="openIntegrationFunc()"
    />
    <marketing-direct-email-integration [hidden]="currentTab() !== DirectEmailTab.AUTH" (connected)="refresh()" />
  `,
  styleUrl: '../tab-bar.scss',
})
export class MarketingDirectEmailComponent {
  protected readonly DirectEmailTab = DirectEmailTab;
  protected readonly tabs: Segment<DirectEmailTab>[] = [
    { value: DirectEmailTab.CAMPAIGN, label: 'LBL.MARKETING.DIRECT_EMAIL_TAB' },
    { value: DirectEmailTab.REPORT, label: 'LBL.MARKETING.DIRECT_REPORT_TAB' },
    { value: DirectEmailTab.AUTH, label: 'LBL.MARKETING.DIRECT_INTEGR_TAB' },
  ];
  protected readonly currentTab = signal<DirectEmailTab>(DirectEmailTab.CAMPAIGN);
  protected readonly campaigns = viewChild.required(MarketingDirectEmailCampaignComponent);
  private readonly report = viewChild.required(MarketingDirectEmailReportComponent);
  private readonly account = viewChild.required(MarketingDirectEmailIntegrationComponent);
  private readonly panels = computed(() => ({
    [DirectEmailTab.CAMPAIGN]: this.campaigns(),
    [DirectEmailTab.REPORT]: this.report(),
    [DirectEmailTab.AUTH]: this.account(),
  }));

  /** A click on the tab that is open reads it anew. */
  protected open(tab: DirectEmailTab): void {
    this.currentTab.set(tab);
    this.panels()[tab].updateData();
  }

  protected openIntegrationFunc(): void {
    this.currentTab.set(DirectEmailTab.AUTH);
  }

  /** What waits for the account shows itself. */
  protected refresh(): void {
    this.campaigns().updateData();
    this.report().updateData();
  }
}
