import { Component, computed, inject, output } from '@angular/core';
import { injectRead } from '#core/read';
import { injectTask } from '#core/task';
import { TranslateService } from '#core/translate/translate.service';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { CampaignCard, templatesFor } from './campaign-card';
import { CampaignCardComponent } from './campaign-card.component';
import { accountState } from './mail-account';
import { MarketingDirectEmailCampaignService } from './marketing-direct-email-campaign.service';
import { MarketingDirectEmailIntegrationService } from './marketing-direct-email-integration.service';
import { NoAccountComponent } from './no-account.component';

/** The shop's campaigns: which are on, when they are sent and how they look. */
@Component({
  selector: 'marketing-direct-email-campaign',
  imports: [CampaignCardComponent, EmptyComponent, LoadingSpinnerComponent, NoAccountComponent],
  template: `
    @if (panel.failed()) {
      <kvx-empty class="card" [failed]="true" (again)="updateData()" />
    } @else if (panel.value(); as content) {
      @if (content.state === 'CONNECTED') {
        @for (card of content.campaigns; track card) {
          <marketing-campaign-card
            [card]="card"
            [allTemplates]="content.templates"
            [disabled]="isSwitchingAll() || panel.loading()"
            (reload)="updateData()"
          />
        }
      } @else {
        <marketing-no-account
          updatingText="LBL.MAILCHIMP.LOADING_CAMPAIGNS"
          [state]="content.state"
          (openIntegration)="openIntegration.emit()"
        />
      }
    } @else {
      <kvx-loading-spinner />
    }
  `,
})
export class MarketingDirectEmailCampaignComponent {
  private readonly translateService = inject(TranslateService);
  private readonly marketingDirectEmailCampaign = inject(MarketingDirectEmailCampaignService);
  private readonly marketingAuthService = inject(MarketingDirectEmailIntegrationService);
  private readonly reading = injectTask();
  private readonly switching = injectTask();

  readonly openIntegration = output();

  protected readonly panel = injectRead<Awaited<ReturnType<typeof this.load>> | undefined, true>({
    params: () => true,
    load: () => this.load(),
    initial: undefined,
  });
  private readonly campaigns = computed(() => this.panel.value()?.campaigns ?? []);
  /** Also while it is being found out. */
  readonly isActiveAccount = computed(
    () => !this.panel.failed() && (this.panel.value()?.state ?? 'CONNECTED') === 'CONNECTED',
  );
  readonly isAllActive = computed(() => this.campaigns().every((card) => card.data().kvxStatus !== 'INACTIVE'));
  /** All and single ones must not pass each other on their way. */
  readonly isBusy = computed(
    () => this.panel.loading() || this.switching.loading() || this.campaigns().some((card) => card.isSaving()),
  );
  protected readonly isSwitchingAll = this.switching.loading;

  updateData(): void {
    this.panel.reload();
  }

  private async load() {
    // A list that was read before a change would take it back on screen.
    await Promise.all([this.switching.ended(), ...this.campaigns().map(({ saved }) => saved)]);
    const state = accountState(await this.marketingAuthService.getMailchimpIntegration());
    if (state !== 'CONNECTED') return { state, campaigns: [] };
    const [templates, list, schedules] = await Promise.all([
      // Without either of them the rest can still be used.
      this.reading.run(() => this.marketingDirectEmailCampaign.getTemplates()),
      this.marketingDirectEmailCampaign.getCampaigns(),
      this.reading.run(() => this.marketingDirectEmailCampaign.getEmarketSchedules()),
    ]);
    const campaigns = list.map((campaign) => {
      const label = this.translateService.translateRef(`LBL.MAILCHIMP.LABEL_${campaign.title}`);
      return new CampaignCard(campaign, templatesFor(templates ?? [], label), schedules ?? []);
    });
    return { state, campaigns, templates };
  }

  async activateAllCampaign(): Promise<void> {
    const kvxStatus = this.isAllActive() ? 'INACTIVE' : 'ACTIVE';
    await this.switching.run(async () => {
      await this.marketingDirectEmailCampaign.switchAllCampaign(kvxStatus);
      for (const { data } of this.campaigns()) data.update((campaign) => ({ ...campaign, kvxStatus }));
    });
  }
}
