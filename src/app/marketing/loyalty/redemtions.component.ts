import { Component, inject, input, signal } from '@angular/core';
import { injectRead } from '#core/read';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { type SuggestionSource, TypeaheadDirective } from '#shared/typeahead/typeahead.directive';
import { LoyaltyPointsService } from './loyalty-points.service';
import { LoyaltyPointsFilterPipe, type LoyaltyPointsRow } from './points-filter.pipe';
import { MarketingLoyaltyRedemtionsRowComponent } from './redemtions-row.component';

interface Search {
  name: string;
  email: string;
  phone: string;
}

/** Who has how many points. */
@Component({
  selector: 'kvx-marketing-loyalty-redemtions',
  imports: [
    EmptyComponent,
    IconButtonComponent,
    LoadingSpinnerComponent,
    LoyaltyPointsFilterPipe,
    MarketingLoyaltyRedemtionsRowComponent,
    TranslatePipe,
    TypeaheadDirective,
  ],
  templateUrl: './redemtions.component.html',
  styleUrl: './redemtions.component.scss',
})
export class MarketingLoyaltyRedemtionsComponent {
  private readonly redemtionServie = inject(LoyaltyPointsService);
  readonly shopId = input.required<number>();

  protected readonly points = injectRead<LoyaltyPointsRow[] | undefined, { shopId: number }>({
    params: () => ({ shopId: this.shopId() }),
    load: ({ shopId }) => this.load(shopId),
    initial: undefined,
    // The table says so in its place.
    tell: () => undefined,
  });
  protected readonly searchValue = signal<Search>({ name: '', email: '', phone: '' });
  /** On a phone the fields fold. */
  protected readonly showsFilters = signal(false);
  protected readonly fields: {
    name: keyof Search;
    label: string;
    /** From how many characters on there are suggestions. */
    from: number;
    suggest: SuggestionSource;
  }[] = [
    {
      name: 'name',
      label: 'LBL.LOYALTY_REDEMPTION.NAME_HEADER',
      from: 3,
      suggest: (text) => this.redemtionServie.findCustomerByName(text),
    },
    {
      name: 'email',
      label: 'LBL.LOYALTY_REDEMPTION.EMAIL_HEADER',
      from: 4,
      suggest: (text) => this.redemtionServie.findCustomerByEmail(text),
    },
    {
      name: 'phone',
      label: 'LBL.LOYALTY_REDEMPTION.PHONE',
      from: 4,
      suggest: (text) => this.redemtionServie.findCustomerByPhone(text),
    },
  ];

  /** Without those whose record can't be read. */
  private async load(shopId: number): Promise<LoyaltyPointsRow[]> {
    const sums = await this.redemtionServie.getPoints(shopId, true);
    const rows = await Promise.all(
      sums.map(async ({ customerId, points, customer }) => {
        const owner = customer ?? (await this.redemtionServie.getCustomerById(customerId).catch(() => undefined));
        if (!owner) return [];
        const { nameFirst, nameLast, email: customerEmail, phone } = owner;
        return [{ shopId, customerId, points, customerName: `${nameFirst} ${nameLast}`, customerEmail, phone }];
      }),
    );
    return rows.flat();
  }

  protected search(field: keyof Search, text: string): void {
    this.searchValue.update((search) => ({ ...search, [field]: text }));
  }
}
