import { Component, contentChildren, inject, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';
import { PlatformService } from '#core/device/platform.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { MoneyDisplayPipe } from '#shared/controls/money-display.pipe';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import type { Column } from '#shared/list/column';
import { ListSlotDirective } from '#shared/list/list-slot.directive';
import { ListComponent } from '#shared/list/list.component';
import type { HelpItem } from '#shared/screen/help-item';
import { ScreenComponent } from '#shared/screen/screen.component';
import { injectShopName } from '../shop-name';
import type { PartList } from './part-list';

/** The screen of a list of parts. Its slots go on to the list; where something can be added it has a footer. */
@Component({
  selector: 'kvx-part-list',
  imports: [
    IconComponent,
    LabelEditComponent,
    ListComponent,
    ListSlotDirective,
    MoneyDisplayPipe,
    RouterLink,
    ScreenComponent,
    TranslatePipe,
  ],
  template: `
    <kvx-screen [title]="title()" [subtitle]="shopName()" [helps]="helps()">
      @let parts = list();
      <ng-content />
      <kvx-list
        [columns]="columns()"
        [phone]="phone()"
        [pages]="parts.pages"
        [rows]="parts.pages.rows()"
        [rowId]="parts.rowId"
        [address]="address()"
        [furtherSlots]="slots()"
        [alsoBy]="alsoBy()"
        [emptyText]="addLabel() ? 'LBL.AUTOPART.USE_FILTER' : 'LBL.AUTOPART.NO_FOUND'"
        [filter]="parts.filter()"
        (filterChange)="parts.filter.set($event)"
        (search)="parts.search()"
        (clear)="parts.clear()"
      >
        <ng-template kvxSlot="heading.cost">{{ 'LBL.AUTOPART.PRICE_COST' | translate }}, {{ currency }}</ng-template>
        <ng-template kvxSlot="cost" [of]="parts.pages.rows()" let-row>
          <span class="wide-only">{{ costOf(row) | money: '' }}</span>
          <span class="phone-only">{{ costOf(row) | money }}</span>
        </ng-template>
        @if (addLabel(); as label) {
          <button listEmpty type="button" class="tonal" (click)="add.emit()">
            <kvx-icon name="add" /><kvx-label-edit [ref]="label" />
          </button>
        }
      </kvx-list>

      <ng-container screenFooter>
        @if (addLabel(); as label) {
          <a class="button text" routerLink="/main/autoParts">
            <kvx-icon name="list" /><kvx-label-edit ref="LBL.AUTOPART.AUTO_PARTS" />
          </a>
          @if (!isDevice) {
            <button type="button" class="text" (click)="download.emit()">
              <kvx-icon name="download" /><kvx-label-edit ref="LBL.REPAIR.DOWNLOAD" />
            </button>
          }
          <button type="button" [id]="addId()" class="filled" (click)="add.emit()">
            <kvx-icon name="add" /><kvx-label-edit [ref]="label" />
          </button>
        }
      </ng-container>
    </kvx-screen>
  `,
  styleUrl: './part-list.component.scss',
  // Else the browser would show the key wherever the mouse rests.
  host: { '[attr.title]': 'null' },
})
export class PartListComponent<Filter extends object, Row extends object> {
  readonly title = input.required<string>();
  readonly helps = input.required<HelpItem[]>();
  readonly list = input.required<PartList<Filter, Row>>();
  readonly columns = input.required<Column<Row, Filter>[]>();
  readonly phone = input.required<string>();
  readonly address = input.required<(row: Row) => readonly unknown[]>();
  /** By what else they were searched, without a field for it. */
  readonly alsoBy = input('');
  readonly addLabel = input<string>();
  /** A guided tour finds it by that. */
  readonly addId = input('');
  readonly add = output();
  readonly download = output();

  protected readonly slots = contentChildren(ListSlotDirective);
  protected readonly isDevice = inject(PlatformService).isDevice();
  protected readonly currency = inject(LocalStorageService).getCurrency() ?? '$';
  protected readonly shopName = injectShopName();
  protected readonly costOf = (row: Row) => (row as { priceCost?: number | null }).priceCost;
}
