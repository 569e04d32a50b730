/*
 * Shows what the suppliers' searches add up to, beside a link for adding suppliers and a button
 * for seeing everything. It works out nothing itself: the parent passes in the sum and says when
 * all searches are over. Until then a request to wait takes the place of the sum and the button is
 * disabled, so no partial result can be opened from here.
 */
import { Component, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';

/** What all suppliers have together. */
@Component({
  selector: 'kvx-channel-summary',
  imports: [IconComponent, LabelEditComponent, RouterLink, TranslatePipe],
  template: `
    <a class="who button text" routerLink="/main/configs/shop-suppliers">
      <kvx-icon name="add" /><kvx-label-edit ref="LBL.AUTOPART.ADD_SUPPLIERS" />
    </a>
    <strong role="status">
      @if (isAllSuppliersFinish()) {
        {{ 'LBL.AUTOPART.TOTAL_FOUND' | translate }} {{ summAllSuppliers() }}
        {{ 'LBL.AUTOPART.TOTAL_PARTS' | translate }}
      } @else {
        <kvx-label-edit ref="LBL.AUTOPART.PLEASE_WAIT" />
      }
    </strong>
    <button type="button" class="action tonal sm" [disabled]="!isAllSuppliersFinish()" (click)="selectBtn.emit('ALL')">
      <kvx-label-edit ref="LBL.REPAIR.SHOW_ALL" />
    </button>
  `,
  styleUrl: './row.scss',
  styles: `
    :host {
      background: var(--surf2);
    }
    a {
      justify-self: start;
      padding: 0 4px;
    }
    strong {
      grid-column: result;
    }
    @media (max-width: 700px) {
      :host {
        grid-template: 'result button' auto 'who who' auto / minmax(0, 1fr) auto;
      }
      strong {
        grid-area: result;
      }
    }
  `,
})
export class ChannelSummaryComponent {
  readonly summAllSuppliers = input(0);
  /**
   * Starts as false, so the row asks to wait until the parent says otherwise.
   */
  readonly isAllSuppliersFinish = input(false);
  readonly selectBtn = output<'ALL'>();
}
