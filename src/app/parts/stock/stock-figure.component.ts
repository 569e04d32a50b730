import { Component, input } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { InventoryItem } from '#model/inventory';
import { runsShort } from './lists/categories';

/** How many there are, marked where they run short, and how many are bought already. */
@Component({
  selector: 'kvx-stock-figure',
  imports: [TranslatePipe],
  template: `
    @if (item().qtyComing; as coming) {
      <small class="mute">{{ coming }} {{ 'LBL.AUTOPART.ON_THE_WAY' | translate }}</small>
    }
    <span [class]="runsShort(item()) ? 'badge warn' : ''">{{ item().qtyCurrent }}</span>
  `,
  styles: `
    :host {
      display: inline-flex;
      flex-wrap: wrap-reverse;
      gap: 2px 8px;
      align-items: baseline;
      justify-content: flex-end;
      white-space: nowrap;
    }
  `,
})
export class StockFigureComponent {
  readonly item = input.required<InventoryItem>();
  protected readonly runsShort = runsShort;
}
