import { Component, computed, inject, output, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { injectRead } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { Unsaved } from '#core/unsaved';
import { type LoyaltyRule, validURL } from '#model/loyalty';
import { CheckboxSliderComponent } from '#shared/controls/checkbox-slider.component';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { SegmentsComponent } from '#shared/controls/segments.component';
import { MarketingLoyaltyConfigurationComponent } from './configuration.component';
import { LoyaltyRulesService } from './loyalty-rules.service';
import { MarketingLoyaltyRedemtionsComponent } from './redemtions.component';
import { MarketingLoyaltyRulesComponent } from './rules.component';

const LoyaltyTab = { RULES: 1, REDEMPTIONS: 2, CONFIGURATION: 3 } as const;
type LoyaltyTab = (typeof LoyaltyTab)[keyof typeof LoyaltyTab];

/** The loyalty program: what earns points, who has how many, and what they buy. */
@Component({
  selector: 'marketing-loyalty',
  imports: [
    CheckboxSliderComponent,
    EmptyComponent,
    LoadingSpinnerComponent,
    MarketingLoyaltyConfigurationComponent,
    MarketingLoyaltyRedemtionsComponent,
    MarketingLoyaltyRulesComponent,
    SegmentsComponent,
    TranslatePipe,
  ],
  templateUrl: './loyalty.component.html',
  styleUrl: '../tab-bar.scss',
})
export class MarketingLoyaltyComponent {
  private readonly rulesService = inject(LoyaltyRulesService);
  private readonly unsaved = inject(Unsaved);
  private readonly route = inject(ActivatedRoute);

  /** The account for e-mail has to be set up first. */
  readonly changePageToEmail = output();

  protected readonly tabs = [
    { value: LoyaltyTab.RULES, label: 'LBL.LOYALTY.LOYALTY_TAB' },
    { value: LoyaltyTab.REDEMPTIONS, label: 'LBL.LOYALTY.REDEMPTION_TAB' },
    { value: LoyaltyTab.CONFIGURATION, label: 'LBL.LOYALTY.CONFIGURATION' },
  ];
  protected readonly LoyaltyTab = LoyaltyTab;
  protected readonly currentTab = signal<LoyaltyTab>(this.firstTab());
  /** Runs ahead while the user is asked. */
  protected readonly chosenTab = signal<LoyaltyTab>(this.currentTab());
  protected readonly shopId = inject(LocalStorageService).getShopId();

  protected readonly rules = injectRead<LoyaltyRule[] | undefined, true>({
    params: () => true,
    load: () => this.rulesService.getRules(this.shopId),
    initial: undefined,
  });
  protected readonly task = injectTask();
  private readonly wanted = signal<boolean | undefined>(undefined);
  /** A like of no page can't be turned on, and keeps none of the others from being all. */
  protected readonly isAllActive = computed(() => {
    const rules = this.rules.value() ?? [];
    const possible = rules.filter(({ reason, fieldArray }) => reason !== 'FACEBOOK_LIKE' || validURL(fieldArray));
    return this.wanted() ?? (possible.length > 0 && possible.every(({ active }) => active === 'A'));
  });

  private firstTab(): LoyaltyTab {
    return this.route.snapshot.queryParamMap.get('loyaltyConfig') ? LoyaltyTab.CONFIGURATION : LoyaltyTab.RULES;
  }

  /** Nobody loses what was typed on the tab before. */
  protected async openTab(tab: LoyaltyTab): Promise<void> {
    this.chosenTab.set(tab);
    if (tab !== this.currentTab() && (await this.unsaved.mayLeave())) this.currentTab.set(tab);
    this.chosenTab.set(this.currentTab());
  }

  protected refreshRules(): void {
    void this.openTab(this.firstTab());
    this.rules.reload();
  }

  protected async changeActiveStatus(status: boolean): Promise<void> {
    this.wanted.set(status);
    await this.task.run(() => this.rulesService.switchRules(this.shopId, status));
    this.wanted.set(undefined);
    this.refreshRules();
  }
}
