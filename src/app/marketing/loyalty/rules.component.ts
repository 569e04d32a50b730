import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { LoyaltyRule } from '#model/loyalty';
import { MarketingLoyaltyRulesRowComponent } from './rules-row.component';

/** What the shop gives points for. */
@Component({
  selector: 'kvx-marketing-loyalty-rules',
  imports: [MarketingLoyaltyRulesRowComponent, TranslatePipe],
  template: `
    @if (loyaltyRulesData(); as rules) {
      <section class="card flush">
        <div class="head row" aria-hidden="true">
          <span>{{ 'LBL.LOYALTY_RULES.CONDITION' | translate }}</span>
          <span class="points">{{ 'LBL.LOYALTY_RULES.POINTS_PER_EVENT' | translate }}</span>
        </div>
        @for (rule of rules; track rule.reason) {
          <marketing-loyalty-rules-row
            class="row"
            [rule]="rule"
            (refreshRules)="refreshRules.emit()"
            (changePageToEmail)="changePageToEmail.emit()"
          />
        }
      </section>
    }
  `,
  styleUrl: './rules.component.scss',
})
export class MarketingLoyaltyRulesComponent {
  readonly loyaltyRulesData = input<LoyaltyRule[]>();
  readonly shopId = input<number>();
  readonly refreshRules = output();
  readonly changePageToEmail = output();
}
