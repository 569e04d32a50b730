import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { personName } from '#model/names';
import type { Owner } from '#model/owner';
import { PopoverDirective } from '#shared/controls/popover.directive';
import { IconComponent } from '#shared/icon/icon.component';
import { PhonePipe } from '#shared/phone/phone.pipe';

/** Tells whose the car is, and how to reach them. */
@Component({
  selector: 'kvx-customer-button',
  imports: [IconComponent, PhonePipe, PopoverDirective, TranslatePipe],
  template: `
    <button
      type="button"
      class="icon"
      [attr.aria-label]="'LBL.DIAGNOSTIC.CUSTOMER' | translate"
      [kvxPopover]="customer"
      kvxPopoverBeside
    >
      <kvx-icon name="person" />
    </button>
    <ng-template #customer>
      <div class="customer">
        <h2>{{ 'LBL.DIAGNOSTIC.CUSTOMER' | translate }}</h2>
        @if (name()) {
          <p>{{ name() }}</p>
          <p>{{ owner()?.phone | phone }}</p>
        }
      </div>
    </ng-template>
  `,
  styles: `
    button.icon {
      color: var(--p);
    }
    .customer {
      padding: 12px 16px;
    }
    h2 {
      margin-bottom: 6px;
    }
  `,
})
export class CustomerButtonComponent {
  readonly owner = input<Owner>();
  protected readonly name = computed(() => personName(this.owner()));
}
