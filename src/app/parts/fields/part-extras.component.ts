import { booleanAttribute, Component, inject, input, output, signal } from '@angular/core';
import type { WebPage } from '#core/clients/part-texts';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { Warranty } from '#model/part';
import { PopoverDirective } from '#shared/controls/popover.directive';
import { ImagePopupComponent } from '#shared/image-gallery/image-popup.component';
import { OutsidePages } from '#shared/outside-window/outside-pages.service';
import { PopoverListComponent } from '#shared/parts/popover-list.component';

/** What else is known about a part: each button is off as long as there is nothing. Further buttons stand behind them. */
@Component({
  selector: 'kvx-part-extras',
  imports: [ImagePopupComponent, PopoverDirective, PopoverListComponent, TranslatePipe],
  template: `
    <p class="label">{{ 'LBL.AUTOPART.PRODUCT_MORE' | translate }}</p>
    <div class="about">
      <button type="button" class="outlined sm" [disabled]="!hasSpec()" (click)="showSpec.emit()">
        {{ 'LBL.AUTOPART.SPEC' | translate }}
      </button>
      <button
        type="button"
        class="outlined sm"
        [title]="'LBL.AUTOPART.LIST_WARRANTY' | translate"
        [disabled]="!warranties().length"
        [kvxPopover]="warrantyList"
      >
        {{ 'LBL.AUTOPART.WARRANTY' | translate }}
      </button>
      <button type="button" class="outlined sm" [disabled]="!images().length" (click)="isGalleryShown.set(true)">
        {{ 'LBL.AUTOPART.IMAGES' | translate }}
      </button>
      <button
        type="button"
        class="outlined sm"
        [disabled]="!pages().length"
        [kvxPopover]="webPages"
        [kvxPopoverIf]="hasChoice"
      >
        {{ 'LBL.AUTOPART.WEB_PAGE' | translate }}
      </button>
      <ng-content />
    </div>
    <ng-template #warrantyList>
      <kvx-popover-list
        title="LBL.AUTOPART.LIST_WARRANTY"
        [handsOut]="choosesWarranty()"
        [warrantyList]="warranties()"
        [selectedWarrantyCode]="chosenWarranty()"
        (showWarranty)="showWarranty.emit($event)"
      />
    </ng-template>
    <ng-template #webPages><kvx-popover-list title="LBL.AUTOPART.WEB_PAGES" [pages]="pages()" /></ng-template>
    @if (isGalleryShown()) {
      <image-popup [modalImages]="images()" [imagePointer]="0" (cancelEvent)="isGalleryShown.set(false)" />
    }
  `,
  styleUrl: './part-extras.component.scss',
})
export class PartExtrasComponent {
  readonly hasSpec = input.required<boolean>();
  readonly warranties = input.required<Warranty[]>();
  readonly images = input.required<{ img: string }[]>();
  readonly pages = input.required<WebPage[]>();
  /** A warranty is read elsewhere, and may be chosen there. */
  readonly choosesWarranty = input(false, { transform: booleanAttribute });
  readonly chosenWarranty = input<string>();
  /** A list of one page isn't shown first. */
  readonly opensOnlyPage = input(false, { transform: booleanAttribute });
  readonly showSpec = output();
  readonly showWarranty = output<Warranty>();
  private readonly outside = inject(OutsidePages);
  protected readonly isGalleryShown = signal(false);

  protected readonly hasChoice = (): boolean => {
    const [page, ...others] = this.pages();
    if (others.length || !this.opensOnlyPage()) return true;
    this.outside.openWebPage(page.url);
    return false;
  };
}
