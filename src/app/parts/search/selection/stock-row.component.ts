import { Component, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { OutcomeComponent } from './outcome.component';
import type { SearchBar } from './search-run';

/** What the shop has itself. */
@Component({
  selector: 'kvx-stock-row',
  imports: [IconComponent, LabelEditComponent, OutcomeComponent, RouterLink],
  template: `
    @let stock = srcInventory().outcome();
    <h2 class="who"><kvx-icon name="home" /><kvx-label-edit ref="LBL.AUTOPART.OUR_STOCK" /></h2>
    <kvx-outcome [source]="srcInventory()" [hasKeyword]="hasKeyword()" />
    @if (!stock.isLoaded) {
      <a class="button text sm" routerLink="/main/order" (click)="addOrder.emit()">
        <kvx-icon name="add" /><kvx-label-edit ref="LBL.AUTOPART.ADD_ORDER" />
      </a>
    }
    <button type="button" class="action outlined sm" [disabled]="!stock.isLoaded" (click)="selectBtn.emit()">
      <kvx-label-edit [ref]="stock.isAll ? 'LBL.REPAIR.SHOW_ALL' : 'LBL.AUTOPART.BROWSER'" />
    </button>
  `,
  styleUrl: './row.scss',
  styles: `
    h2 {
      display: flex;
      align-items: center;
      gap: 10px;
      font-size: 14px;
      font-weight: 600;
    }
    kvx-icon {
      color: var(--p);
    }
    /* Most answers are faster, and nothing should flash. */
    a {
      grid-column: more;
      animation: appear 1s step-end backwards;
    }
    @keyframes appear {
      from {
        display: none;
      }
    }
    @media (max-width: 960px) {
      a {
        grid-column: result / -1;
        grid-row: 2;
        justify-self: start;
        padding: 0;
      }
    }
    @media (max-width: 700px) {
      a {
        grid-column: 1 / -1;
        grid-row: 4;
      }
    }
  `,
  host: { class: 'card' },
})
export class StockRowComponent {
  readonly srcInventory = input.required<SearchBar>();
  readonly hasKeyword = input(true);
  readonly selectBtn = output();
  /** The order that opens is for the line. */
  readonly addOrder = output();
}
