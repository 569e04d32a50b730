import { Component, computed, inject, signal } from '@angular/core';
import { RouterLink } from '@angular/router';
import { ShopConfigService } from '#core/clients/shop-config.service';
import { PermissionService } from '#core/permission/permission.service';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { IconComponent } from '#shared/icon/icon.component';
import { RepairStore } from '#shared/repair/repair-store';

const hints = {
  MARKUP: {
    page: 'parts-price-algorithm',
    icon: 'sell',
    setting: 'HAS_NO_MARKUP',
    text: 'LBL.NEW_SHOP.MARKUP',
    none: 'LBL.NEW_SHOP.NO_MARKUP',
  },
  TAX: {
    page: 'invoice-config',
    icon: 'receipt_long',
    setting: 'HAS_NO_TAX',
    text: 'LBL.NEW_SHOP.TAX',
    none: 'LBL.NEW_SHOP.NO_TAX',
  },
} as const;
type Lack = keyof typeof hints;

/** In a new shop work costs nothing, and parts no more than they did, until somebody finds out where prices come from. */
@Component({
  selector: 'kvx-rates-hint',
  imports: [IconComponent, RouterLink, TranslatePipe],
  template: `
    @if (isShown()) {
      @if (hasNoRate()) {
        <div>
          <a class="button text" routerLink="/main/configs/cust-price-algorithm">
            <kvx-icon name="handyman" />{{ 'LBL.LINES.NO_RATES' | translate }}
          </a>
        </div>
      }
      @for (lack of lacks(); track lack) {
        <div>
          <a class="button text" [routerLink]="'/main/configs/' + hints[lack].page">
            <kvx-icon [name]="hints[lack].icon" />{{ hints[lack].text | translate }}
          </a>
          <button type="button" class="text" [disabled]="task.loading()" (click)="sayNone(lack)">
            {{ hints[lack].none | translate }}
          </button>
        </div>
      }
    }
  `,
  styles: `
    div {
      display: flex;
      flex-wrap: wrap;
      justify-content: space-between;
    }
  `,
})
export class RatesHintComponent {
  private readonly store = inject(RepairStore);
  private readonly permissions = inject(PermissionService);
  private readonly configs = inject(ShopConfigService);
  protected readonly task = injectTask();
  protected readonly hints = hints;

  private readonly said = signal<readonly Lack[]>([]);
  protected readonly isShown = computed(() => !this.store.isFinished() && this.permissions.hasSettings());
  protected readonly hasNoRate = computed(() => {
    const shop = this.store.shop();
    return !!shop && !shop.rateStandard && !shop.rateDiagnostic && !shop.rateOvertime;
  });
  protected readonly lacks = computed(() =>
    (this.store.shop()?.lacks ?? []).filter((lack) => !this.said().includes(lack)),
  );

  protected async sayNone(lack: Lack): Promise<void> {
    const isSaved = await this.task.run(() => this.configs.save('NEW_SHOP', hints[lack].setting, true));
    if (isSaved) this.said.update((said) => [...said, lack]);
  }
}
