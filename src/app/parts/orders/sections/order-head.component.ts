import { Component, computed, inject, output, signal } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { AutopartService } from '#core/clients/autopart.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { chosenStatuses, isReceived } from '#model/part-order';
import { DateTimeComponent } from '#shared/controls/date-time.component';
import { FieldComponent } from '#shared/controls/field.component';
import { MoneyDisplayPipe } from '#shared/controls/money-display.pipe';
import { SteadyTextDirective } from '#shared/controls/steady-text.directive';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { DeleteUnknownDirective } from '#shared/parts/delete-unknown.directive';
import { TypeaheadDirective } from '#shared/typeahead/typeahead.directive';
import { OrderGroup } from '../order-group';
import { OrderPurchase } from '../order-purchase';
import { OrderStore } from '../order-store';

const channels = [
  ['NAPA', 'LBL.AUTOPART.CHANNEL_NAPA'],
  ['AAP', 'LBL.AUTOPART.CHANNEL_ADVN'],
  ['WHI', 'LBL.AUTOPART.CHANNEL_NEXPART'],
  ['PARTSTECH', 'LBL.AUTOPART.CHANNEL_PARTSTECH'],
  ['ONLINE', 'LBL.AUTOPART.CHANNEL_ONLINE'],
  ['OTHER', 'LBL.AUTOPART.CHANNEL_OTHER'],
];

const captions = {
  SYSTEM: ['LBL.AUTOPART.PURCHASE', 'LBL.PURCHASE.BY_SYSTEM'],
  CATALOG: ['LBL.PURCHASE.COMPLETE', 'LBL.PURCHASE.BY_CATALOG'],
  STORE: ['LBL.AUTOPART.PURCHASE', 'LBL.PURCHASE.BY_STORE'],
  SEARCH: ['LBL.PURCHASE.CHOOSE', 'LBL.PURCHASE.BY_SEARCH'],
};

/** Where and when the order is bought, and the button that does it. */
@Component({
  selector: 'kvx-order-head',
  imports: [
    DateTimeComponent,
    DeleteUnknownDirective,
    FieldComponent,
    FormField,
    IconButtonComponent,
    IconComponent,
    MoneyDisplayPipe,
    SteadyTextDirective,
    TranslatePipe,
    TypeaheadDirective,
  ],
  templateUrl: './order-head.component.html',
  styleUrl: './order-head.component.scss',
  host: { class: 'card', '[class.is-more-shown]': 'isMoreShown()' },
})
export class OrderHeadComponent {
  /** The notes have a dialog of their own. */
  readonly editNotes = output();
  readonly purchase = output();
  protected readonly fields = inject(OrderStore).fields;
  protected readonly store = inject(OrderStore);
  protected readonly buying = inject(OrderPurchase);
  private readonly group = inject(OrderGroup);
  protected readonly getSuppliers = inject(AutopartService).getSuppliers;
  protected readonly channels = channels;
  protected readonly statuses = chosenStatuses;
  protected readonly isReceived = isReceived;
  protected readonly caption = computed(() => captions[this.buying.road()]);
  /** What a press costs. Where other orders are bought along, it asks with the sum of all. */
  protected readonly sum = computed(() => {
    const isAlone = !this.group.rows().some(({ isIncluded }) => isIncluded);
    return this.buying.road() === 'SYSTEM' && this.buying.isOffered() && isAlone ? this.store.amounts().total : 0;
  });
  /** On a phone the rarer half is folded away. */
  protected readonly isMoreShown = signal(false);
}
