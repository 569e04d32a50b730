import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import type { WebPage } from '#core/clients/part-texts';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { Warranty } from '#model/part';
import { IconComponent } from '../icon/icon.component';
import { OutsidePages } from '../outside-window/outside-pages.service';

/**
 * What a button of a part opens in its popover: warranties, those of the manufacturer first, web pages, or plain
 * texts. Web pages open by themselves; a warranty shows its text in place, or is handed out.
 */
@Component({
  selector: 'kvx-popover-list',
  imports: [IconComponent, TranslatePipe],
  template: `
    <h3>{{ title() | translate }}</h3>
    <ul>
      @for (entry of warranties(); track $index) {
        @if (entry.heading) {
          <li class="heading">{{ entry.heading | translate }}</li>
        }
        <li [class.is-chosen]="entry.warranty.warrantyCode === selectedWarrantyCode()">
          @if (!entry.warranty.warrantyText) {
            {{ entry.code }}
          } @else if (handsOut()) {
            <button type="button" class="link" (click)="showWarranty.emit(entry.warranty)">{{ entry.code }}</button>
          } @else {
            <details>
              <summary>{{ entry.code }}</summary>
              <div [innerHTML]="entry.warranty.warrantyText"></div>
            </details>
          }
          @if (entry.warranty.warrantyCode === selectedWarrantyCode()) {
            <kvx-icon name="check" />
            <span class="hidden-label">{{ 'LBL.SHARED.CHOSEN' | translate }}</span>
          }
        </li>
      }
      @for (page of pages(); track $index) {
        <li>
          <button type="button" class="link" (click)="outside.openWebPage(page.url)">{{ page.name }}</button>
        </li>
      }
      @for (text of texts(); track $index) {
        <li>{{ text }}</li>
      }
    </ul>
  `,
  styleUrl: './popover-list.component.scss',
  // Else the browser would show the key wherever the mouse rests.
  host: { '[attr.title]': 'null' },
})
export class PopoverListComponent {
  /** A label key or a plain text. */
  readonly title = input.required<string>();
  readonly warrantyList = input<Warranty[] | null>();
  readonly selectedWarrantyCode = input<string | null>();
  /** The texts of the warranties are shown elsewhere. */
  readonly handsOut = input(false, { transform: booleanAttribute });
  readonly pages = input<WebPage[] | null>();
  readonly texts = input<string[] | null>();
  readonly showWarranty = output<Warranty>();
  protected readonly outside = inject(OutsidePages);

  protected readonly warranties = computed(() => {
    const list = this.warrantyList() ?? [];
    const firstOfSupplier = list.findIndex(({ manufacturerId }) => !manufacturerId);
    return list.map((warranty, place) => ({
      warranty,
      heading: headingAt(place, firstOfSupplier),
      code: warranty.supplierId ? warranty.warrantyCode.slice(5) : warranty.warrantyCode,
    }));
  });
}

function headingAt(place: number, firstOfSupplier: number): string | undefined {
  if (place === firstOfSupplier) return 'Supplier Warranty';
  return place === 0 ? 'Manufacturer Warranty' : undefined;
}
