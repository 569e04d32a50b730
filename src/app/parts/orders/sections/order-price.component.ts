import { CdkMenu, CdkMenuItem, CdkMenuTrigger } from '@angular/cdk/menu';
import { Component, computed, inject } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { Router } from '@angular/router';
import { PermissionService } from '#core/permission/permission.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { AppSection } from '#model/worker';
import { FieldComponent } from '#shared/controls/field.component';
import { MoneyDisplayPipe } from '#shared/controls/money-display.pipe';
import { SegmentsComponent } from '#shared/controls/segments.component';
import { IconComponent } from '#shared/icon/icon.component';
import { UnitChoiceComponent } from '#shared/lines/unit-choice.component';
import { FigureFieldDirective } from '../../fields/figure-field.directive';
import { OrderPricing } from '../order-pricing';
import { OrderPurchase } from '../order-purchase';
import { OrderStore } from '../order-store';
import { withSellPrice } from '../rules/order-prices';

/** How many are ordered, what they cost the shop, and what its customer pays. */
@Component({
  selector: 'kvx-order-price',
  imports: [
    CdkMenu,
    CdkMenuItem,
    CdkMenuTrigger,
    FieldComponent,
    FigureFieldDirective,
    FormField,
    IconComponent,
    MoneyDisplayPipe,
    SegmentsComponent,
    TranslatePipe,
    UnitChoiceComponent,
  ],
  templateUrl: './order-price.component.html',
  styleUrl: './order-price.component.scss',
  host: { class: 'card' },
})
export class OrderPriceComponent {
  protected readonly store = inject(OrderStore);
  protected readonly pricing = inject(OrderPricing);
  private readonly purchase = inject(OrderPurchase);
  private readonly permissions = inject(PermissionService);
  private readonly router = inject(Router);

  protected readonly fields = this.store.fields;
  protected readonly currency = inject(LocalStorageService).getCurrency() ?? '$';
  protected readonly types = [
    { value: 'I', label: 'LBL.AUTOPART.ITEM' },
    { value: 'C', label: 'LBL.AUTOPART.CONTAINER' },
  ] as const;
  /** The shop's usual one goes without a name. */
  protected readonly calcName = computed(() => {
    const calc = this.pricing.named(this.store.form().pricecalcId);
    return calc?.relatedTo === 'D' ? undefined : calc?.nameShort;
  });
  /** Suppliers offer in dollars. */
  protected readonly isForeign = computed(() => {
    const offered = this.store.params()?.selectPart?.priceCost;
    const isAsOffered = offered !== undefined && Number(this.store.form().priceUnit) === Number(offered);
    return this.currency !== '$' && isAsOffered && !this.purchase.isRunning();
  });
  /** Whoever has agreed to a price pays that one. */
  protected readonly hasCustomerPrice = computed(() => {
    const isOfBasket = this.store.form().supplierCode.includes('_NEXP-');
    return !!this.pricing.customers() && !isOfBasket && this.store.agreedPrice() === null;
  });
  protected readonly customerPrice = computed(() => this.pricing.customerPrice(this.store.amounts().cost));
  protected readonly isCustomerPriced = computed(() => this.store.form().pricecalcId === this.pricing.customers()?.id);

  protected async choose(id: number | null): Promise<void> {
    if (!this.permissions.canUpdate(AppSection.ORDER_AND_INVENTORY)) return;
    this.store.form.update((form) => ({ ...form, pricecalcId: id }));
    // Nobody has typed the price that follows.
    if (await this.pricing.use(id))
      this.store.record.form.value.update((form) => withSellPrice(form, this.store.sellPrice));
  }

  protected async priceForCustomer(mark: HTMLInputElement): Promise<void> {
    const usual = this.pricing.usualFor(this.store.supplierCode(), null);
    await this.choose(mark.checked ? this.pricing.customers()!.id : usual);
    mark.checked = this.isCustomerPriced();
  }

  protected async manage(): Promise<void> {
    if (!this.permissions.canUpdate(AppSection.CONFIGURATIONS)) return;
    await this.router.navigate(['/main/configs/parts-price-algorithm']);
  }
}
