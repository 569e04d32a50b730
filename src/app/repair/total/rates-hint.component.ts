import { Component, computed, inject } from '@angular/core';
import { RouterLink } from '@angular/router';
import { PermissionService } from '#core/permission/permission.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { IconComponent } from '#shared/icon/icon.component';
import { RepairStore } from '#shared/repair/repair-store';

/** In a new shop work costs nothing until somebody finds out where its price comes from. */
@Component({
  selector: 'kvx-rates-hint',
  imports: [IconComponent, RouterLink, TranslatePipe],
  template: `
    @if (isShown()) {
      <a class="button text" routerLink="/main/configs/cust-price-algorithm">
        <kvx-icon name="handyman" />{{ 'LBL.LINES.NO_RATES' | translate }}
      </a>
    }
  `,
})
export class RatesHintComponent {
  private readonly store = inject(RepairStore);
  private readonly permissions = inject(PermissionService);

  protected readonly isShown = computed(() => {
    const shop = this.store.shop();
    const hasRate = !shop || shop.rateStandard || shop.rateDiagnostic || shop.rateOvertime;
    if (hasRate || this.store.isFinished()) return false;
    return this.permissions.hasSettings();
  });
}
