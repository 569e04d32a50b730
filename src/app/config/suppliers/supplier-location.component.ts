import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, input } from '@angular/core';
import type { SupplierStore } from '#model/supplier';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { PhonePipe } from '#shared/phone/phone.pipe';

type Place = Pick<SupplierStore, 'phone' | 'address'> & { locationId: SupplierStore['locationId'] | null };

/** The stores of a supplier; ends with the one that was chosen. */
@Component({
  selector: 'kvx-supplier-location',
  imports: [DialogFrameComponent, IconComponent, LabelEditComponent, PhonePipe],
  template: `
    <kvx-dialog-frame title="LBL.NEAREST_SHOP_DIALOG.TITLE" icon="storefront" iconClass="info">
      @if (supplier()) {
        <p class="mute">{{ supplier() }}</p>
      }
      <div class="shops">
        @for (shop of shops(); track $index) {
          <button type="button" class="shop" [attr.aria-pressed]="isSelected(shop)" (click)="dialog.close(shop)">
            <span>
              @if (shop.name) {
                <strong>{{ shop.name }}</strong>
              }
              <span>{{ shop.address }}{{ shop.city ? ', ' + shop.city : '' }}</span>
              <span class="mute phone">{{ shop.phone | phone }}</span>
            </span>
            @if (isSelected(shop)) {
              <kvx-icon name="check_circle" />
            }
          </button>
        }
      </div>
      <button type="button" dialogFooter class="text" (click)="dialog.close()">
        <kvx-label-edit ref="LBL.MAIN.CANCEL_BTN" />
      </button>
    </kvx-dialog-frame>
  `,
  styles: `
    .shops {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(260px, 100%), 1fr));
      gap: 8px;
      margin-top: 8px;
    }
    .shop {
      justify-content: space-between;
      padding: 10px 12px;
      border: 1px solid var(--line);
      font-weight: 400;
      text-align: left;

      > span,
      span > span,
      strong {
        display: block;
      }
      &[aria-pressed='true'] {
        border-color: var(--p);
        outline: 1px solid var(--p);
        background: var(--info-c);
      }
      kvx-icon {
        color: var(--p);
      }
    }
    .phone {
      white-space: nowrap;
    }
  `,
})
export class SupplierLocationComponent {
  readonly shops = input.required<SupplierStore[]>();
  /** As the account keeps it: a store, or what tells one. */
  readonly selected = input<string | SupplierStore | null>(null);
  readonly supplier = input('');
  protected readonly dialog = inject<DialogRef<SupplierStore>>(DialogRef);

  protected isSelected(shop: SupplierStore): boolean {
    const selected = this.selected();
    const wanted: Place | null =
      typeof selected === 'string' ? { phone: selected, address: selected, locationId: selected } : selected;
    const isSame = (one: unknown, other: unknown) => !!one && !!other && String(one) === String(other);
    return (['phone', 'address', 'locationId'] as const).some((field) => isSame(shop[field], wanted?.[field]));
  }
}
