import { Component, computed, inject, linkedSignal, output, signal } from '@angular/core';
import { injectRead } from '#core/read';
import { TranslatePipe } from '#core/translate/translate.pipe';
import {
  type AnalyticsPeriod,
  analyticsPeriods,
  type CampaignAnalytics,
  campaignTypes,
  type CampaignType,
} from '#model/marketing';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { IconComponent } from '#shared/icon/icon.component';
import { accountState, type AccountState } from './mail-account';
import { MarketingDirectEmailIntegrationService } from './marketing-direct-email-integration.service';
import { MarketingDirectEmailReportService } from './marketing-direct-email-report.service';
import { NoAccountComponent } from './no-account.component';

interface Choice {
  opened: number;
  type: CampaignType;
  period: AnalyticsPeriod;
}

/** What became of the e-mails. */
@Component({
  selector: 'marketing-direct-email-report',
  imports: [EmptyComponent, IconComponent, LoadingSpinnerComponent, NoAccountComponent, TranslatePipe],
  templateUrl: './marketing-direct-email-report.component.html',
  styleUrl: './marketing-direct-email-report.component.scss',
})
export class MarketingDirectEmailReportComponent {
  private readonly marketingAuthService = inject(MarketingDirectEmailIntegrationService);
  private readonly marketingDirectEmailReportService = inject(MarketingDirectEmailReportService);

  readonly openIntegration = output();

  protected readonly listValueType = campaignTypes;
  protected readonly listValuePeriod = analyticsPeriods;
  /** Each opening of the tab begins with the first choices. */
  private readonly opened = signal(0);
  protected readonly selectedType = linkedSignal<number, CampaignType>({
    source: this.opened,
    computation: () => campaignTypes[0],
  });
  protected readonly selectedPeriod = linkedSignal<number, AnalyticsPeriod>({
    source: this.opened,
    computation: () => analyticsPeriods[0],
  });

  protected readonly account = injectRead<AccountState | undefined, { opened: number }>({
    params: () => ({ opened: this.opened() }),
    load: async () => accountState(await this.marketingAuthService.getMailchimpIntegration()),
    initial: undefined,
  });
  protected readonly analytics = injectRead<CampaignAnalytics[], Choice | undefined>({
    params: () =>
      this.account.value() === 'CONNECTED'
        ? { opened: this.opened(), type: this.selectedType(), period: this.selectedPeriod() }
        : undefined,
    load: ({ type, period }) => this.marketingDirectEmailReportService.getAnalytics(type, period),
    initial: [],
  });
  protected readonly rows = computed(() =>
    this.analytics.value().map((row) => [
      { label: 'LBL.MAILCHIMP.REPORT_SENT', count: row.sentNumber, increase: row.sentIncrease },
      { label: 'LBL.MAILCHIMP.REPORT_OPENED', count: row.openedNumber, increase: row.openedIncrease },
      { label: 'LBL.MAILCHIMP.REPORT_CLICKED', count: row.clickedNumber, increase: row.clickedIncrease },
    ]),
  );

  updateData(): void {
    this.opened.update((count) => count + 1);
  }
}
