/*
 * Frames the part lookup in a screen, with links back to what the part is for and on to the
 * supplier settings. The search that was handed over is read once, on creation, and decides both
 * the label and the target of the way back. The subtitle is taken from the lookup itself through a
 * template reference.
 */
import { Component } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { BackToDirective } from '#shared/leaving/back-to.directive';
import { injectPartSearch } from '#shared/parts/found-search';
import { isForRepair } from '#shared/parts/part-search';
import { ScreenComponent } from '#shared/screen/screen.component';
import { partHelp } from '../part-help';
import { LookupComponent } from './lookup.component';

/** The search for a part, and the way back to what it is for. */
@Component({
  selector: 'kvx-autopart-pickup',
  imports: [BackToDirective, IconComponent, LabelEditComponent, LookupComponent, RouterLink, ScreenComponent],
  template: `
    <kvx-screen title="LBL.AUTOPART.SEARCH_PAGE" [subtitle]="lookup.heading()" [helps]="videoHelpButtons">
      <kvx-lookup #lookup />
      <ng-container screenFooter>
        <a class="button text" [kvxBackTo]="wayBack">
          <kvx-icon name="arrow_back" />
          <kvx-label-edit [ref]="repairMode ? 'LBL.AUTOPART.RETURN_REPAIR' : 'LBL.AUTOPART.RETURN_ORDER'" />
        </a>
        <a class="button text" routerLink="/main/configs/shop-suppliers">
          <kvx-icon name="settings" /><kvx-label-edit ref="LBL.AUTOPART.CONF_PART_SUPPLIERS" />
        </a>
      </ng-container>
    </kvx-screen>
  `,
})
export class AutopartPickupComponent {
  private readonly partRepairItem = injectPartSearch();
  protected readonly repairMode = isForRepair(this.partRepairItem);
  /**
   * Without an order id the filter leaves just the path: order 7 gives ['/main/order', 7], a new
   * order ['/main/order']. The "!" relies on repair mode being true only for a search that exists.
   */
  protected readonly wayBack = this.repairMode
    ? ['/main/repair', this.partRepairItem!.repairId]
    : ['/main/order', this.partRepairItem?.orderId].filter(Boolean);
  protected readonly videoHelpButtons = partHelp;
}
