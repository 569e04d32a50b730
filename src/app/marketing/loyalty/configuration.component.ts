import { Component, effect, inject, input, linkedSignal, signal, untracked } from '@angular/core';
import { form, FormField } from '@angular/forms/signals';
import { LoyaltyConfigClient } from '#core/clients/loyalty-config.client';
import { difference } from '#core/edited';
import { injectRead } from '#core/read';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import type { LoyaltyConfig } from '#model/loyalty';
import { CheckboxSliderComponent } from '#shared/controls/checkbox-slider.component';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { SteadyTextDirective } from '#shared/controls/steady-text.directive';
import { IconComponent } from '#shared/icon/icon.component';
import { injectUnsaved } from '#shared/leaving/unsaved';
import { PointsFieldDirective, pointsText, typedPoints } from './points-field.directive';

const INTRODUCTION = 'LBL.LOYALTY_CONFIGURATION.INTRODUCTION';
const UPDATED = 'LBL.LOYALTY_CONFIGURATION.UPDATED';

/** What points buy, and what the shop writes to customers about them. */
@Component({
  selector: 'marketing-loyalty-configuration',
  imports: [
    CheckboxSliderComponent,
    EmptyComponent,
    FormField,
    IconComponent,
    LoadingSpinnerComponent,
    PointsFieldDirective,
    SteadyTextDirective,
    TranslatePipe,
  ],
  templateUrl: './configuration.component.html',
  styleUrl: './configuration.component.scss',
})
export class MarketingLoyaltyConfigurationComponent {
  private readonly configService = inject(LoyaltyConfigClient);
  private readonly translate = inject(TranslateService);
  private readonly toast = inject(ToastService);
  readonly shopId = input.required<number>();

  protected readonly config = injectRead<LoyaltyConfig | undefined, { shopId: number }>({
    params: () => ({ shopId: this.shopId() }),
    load: async ({ shopId }) => (await this.configService.getConfig(shopId))[0],
    initial: undefined,
  });
  private readonly stored = linkedSignal(() => this.config.value());
  private readonly typed = signal(this.typedOf(undefined));
  private readonly saved = signal(this.typed());
  protected readonly configForm = form(this.typed);
  protected readonly checkboxValue = () => this.typed().redeemerActive === 'A';
  protected readonly task = injectTask();

  constructor() {
    const unsaved = injectUnsaved('loyalty-config', {
      isChanged: () => JSON.stringify(this.typed()) !== JSON.stringify(this.saved()),
      save: this.task.ended,
      draft: this.typed,
      resume: (draft) => this.typed.set(draft),
    });
    effect(() => {
      const config = this.config.value();
      if (!config) return;
      untracked(() => {
        this.saved.set(this.typedOf(config));
        this.typed.set(this.saved());
        unsaved.resume();
      });
    });
  }

  /** Without texts of its own the shop sends the usual ones. */
  private typedOf(config: LoyaltyConfig | undefined) {
    return {
      costPoints: pointsText(config?.costPoints),
      maxDiscount: pointsText(config?.maxDiscount),
      redeemerActive: config?.redeemerActive ?? null,
      introductionText: config?.textIntroduction || this.translate.translateRef(INTRODUCTION),
      updateText: config?.textStatus || this.translate.translateRef(UPDATED),
    };
  }

  protected onCheckboxChange(isOn: boolean): void {
    this.typed.update((typed) => ({ ...typed, redeemerActive: isOn ? 'A' : null }));
  }

  protected async updateConfig(): Promise<void> {
    const typed = this.typed();
    const own = (text: string, usual: string) => (text === this.translate.translateRef(usual) ? null : text);
    const former = this.stored()!;
    const config: LoyaltyConfig = {
      ...former,
      costPoints: typedPoints(typed.costPoints),
      maxDiscount: typedPoints(typed.maxDiscount),
      redeemerActive: typed.redeemerActive,
      textIntroduction: own(typed.introductionText, INTRODUCTION),
      textStatus: own(typed.updateText, UPDATED),
    };
    const isSaved = await this.task.run(async () => {
      const { id, shopId } = former;
      await this.configService.updateLoyaltyConfig({ id, shopId, ...difference(former, config) });
      return true;
    });
    if (!isSaved) return;
    this.stored.set(config);
    this.saved.set(typed);
    this.toast.successPopup(this.translate.translateRef('LBL.TOASTER.SUCCESSFUL'));
  }
}
