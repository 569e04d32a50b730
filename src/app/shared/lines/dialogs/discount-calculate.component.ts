import { DialogRef } from '@angular/cdk/dialog';
import { Component, computed, inject, input, linkedSignal, viewChildren } from '@angular/core';
import { lineDecimals } from '#core/shop-money';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import { discounted, discountSum } from '#model/discounts';
import { readNumber } from '#model/numbers';
import type { DiscountType, RepairItem } from '#model/repair';
import { SteadyTextDirective } from '../../controls/steady-text.directive';
import { DialogFrameComponent } from '../../dialog/dialog-frame.component';
import { NumberFieldDirective } from '../number-field.directive';
import { type DiscountKind, discountKinds, type DiscountLine, discountOf } from '../rules/discount';
import { formatAmount } from '../rules/line-numbers';

/** A fixed sum, or a share of all or of the last line of labor or parts. */
@Component({
  selector: 'kvx-discount-calculate',
  imports: [DialogFrameComponent, NumberFieldDirective, SteadyTextDirective, TranslatePipe],
  templateUrl: './discount-calculate.component.html',
  styleUrl: './discount-calculate.component.scss',
})
export class DiscountCalculateComponent {
  readonly lines = input.required<readonly RepairItem[]>();
  readonly item = input.required<DiscountLine>();
  protected readonly dialog = inject<DialogRef<ReturnType<typeof discountOf>>>(DialogRef);
  private readonly translate = inject(TranslateService);
  protected readonly currency = inject(LocalStorageService).getCurrency() ?? '$';
  protected readonly format = formatAmount;

  private readonly filteredItems = computed(() => discounted(this.lines(), this.item()));
  protected readonly title = computed(() =>
    this.item().type === 'DISCOUNT_L' ? 'LBL.REPAIR.LABOR_DISCOUNT_TITLE' : 'LBL.REPAIR.PART_DISCOUNT_TITLE',
  );
  private readonly kinds = computed(() => {
    const text = (key: string) => this.translate.translateRef(key);
    return discountKinds(this.lines(), this.item(), {
      absolute: text('LBL.REPAIR.ABSOLUTE_DISCOUNT'),
      forAll: text('LBL.REPAIR.DISCOUNT_FOR_ALL'),
      forLast: text('LBL.REPAIR.DISCOUNT_FOR'),
      labors: text('LBL.REPAIR.LABORS'),
      parts: text('LBL.REPAIR.PARTS'),
      previous: text('LBL.REPAIR.PREV_ITEM'),
    });
  });
  protected readonly rows = linkedSignal(this.kinds);
  protected readonly chosen = linkedSignal<DiscountType | undefined>(() => this.kinds().find(({ sum }) => sum)?.type);

  private readonly numbers = viewChildren(NumberFieldDirective);
  protected readonly problem = computed(() =>
    this.numbers()
      .find((field) => field.problem())
      ?.problem(),
  );

  protected type(row: DiscountKind, text: string, field: HTMLInputElement): void {
    this.chosen.set(row.type);
    const number = text.trim() ? readNumber(text, row.type === 'Absolute' ? 'money' : 'percent') : 0;
    // Not yet, or none: the text stays, to be mended.
    if (number === null) return;
    if (row.type === 'Absolute') return this.change(row, { sum: number });
    const percent = Math.min(100, Math.max(0, number));
    if (percent !== number) {
      field.value = String(percent);
      field.dispatchEvent(new Event('input'));
    }
    const sum = discountSum(this.filteredItems(), row.type, percent);
    this.change(row, { percent, sum: lineDecimals() ? sum : Math.round(sum) });
  }

  private change(row: DiscountKind, fields: Partial<DiscountKind>): void {
    this.rows.update((rows) => rows.map((other) => (other.type === row.type ? { ...other, ...fields } : other)));
  }

  protected onConfirm(event: Event): void {
    event.preventDefault();
    const row = this.rows().find(({ type }) => type === this.chosen());
    if (row && !this.problem()) this.dialog.close(discountOf(row));
  }
}
