import { Component, computed, effect, inject, input, linkedSignal, signal, untracked } from '@angular/core';
import { injectRead } from '#core/read';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { LoyaltyPoints } from '#model/loyalty';
import { wayTo } from '#model/owner';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { IconComponent } from '#shared/icon/icon.component';
import { PhonePipe } from '#shared/phone/phone.pipe';
import { LoyaltyPointsService } from './loyalty-points.service';
import type { LoyaltyPointsRow } from './points-filter.pipe';
import { shownPoints } from './points-field.directive';
import { PointsRecordComponent } from './points-record.component';

/** A customer with all points together, and below, once it is opened, for what there were how many. */
@Component({
  selector: '[marketing-loyalty-redemtions-row]',
  imports: [IconComponent, LoadingSpinnerComponent, PhonePipe, PointsRecordComponent, TranslatePipe],
  templateUrl: './redemtions-row.component.html',
  styleUrl: './redemtions-row.component.scss',
})
export class MarketingLoyaltyRedemtionsRowComponent {
  private readonly remtions = inject(LoyaltyPointsService);
  readonly item = input.required<LoyaltyPointsRow>();

  protected readonly showMore = signal(false);
  protected readonly subrowsItem = injectRead<LoyaltyPoints[] | undefined, LoyaltyPointsRow | undefined>({
    params: () => (this.showMore() ? this.item() : undefined),
    load: async ({ shopId, customerId }) => {
      const records = await this.remtions.getPointsForCustomer(shopId, customerId);
      return records.filter((record) => record !== null);
    },
    initial: undefined,
  });
  /** Counted from the records as soon as they are known, so that both always agree. */
  protected readonly points = linkedSignal(() => this.item().points);
  protected readonly shownPoints = shownPoints;
  protected readonly isReached = computed(() => {
    const { phone, customerEmail } = this.item();
    return !!wayTo({ phone, email: customerEmail ?? '' });
  });
  protected readonly isEmpty = computed(() => this.subrowsItem.value()?.length === 0);

  constructor() {
    effect(() => {
      const records = this.subrowsItem.value();
      if (records) untracked(() => this.setPoints(sumOf(records)));
    });
  }

  /** Another search takes the row away and brings it back from what the table holds. */
  private setPoints(points: number): void {
    this.item().points = points;
    this.points.set(points);
  }

  /** Another worker may have changed others of them meanwhile, and the row may be closed or gone by now. */
  protected readonly refrehValueEmit = async (): Promise<void> => {
    this.subrowsItem.reload();
    const { shopId, customerId } = this.item();
    const sums = await this.remtions.getPointsForCustomer(shopId, customerId, true).catch(() => undefined);
    if (sums) this.setPoints(sums[0]?.points ?? 0);
  };
}

/** Without the crumbs of binary fractions. */
function sumOf(records: LoyaltyPoints[]): number {
  return Number(records.reduce((sum, { points }) => sum + points, 0).toFixed(2));
}
