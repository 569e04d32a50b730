import { DialogRef } from '@angular/cdk/dialog';
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { format } from 'date-fns/format';
import { now } from '#core/server-time';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { InventoryTransaction } from '#model/inventory';
import { DAY_FORMAT, DayFieldComponent, readDay } from '#shared/controls/day-field.component';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';
import { FigureFieldDirective } from '../../fields/figure-field.directive';
import { numbersOf, type TypedMovement } from './movements';

interface TypedCorrection extends TypedMovement {
  transactionDate: number;
  /** What it was for. */
  poNumber: string;
}

export interface Correction extends Record<keyof TypedMovement | 'transactionDate', number> {
  poNumber: string;
}

const NOON = 12;
const dayOf = (time: number) => format(time, DAY_FORMAT);

/** What came in without an order, or went out without a repair. Answers with it once all its numbers are right. */
@Component({
  selector: 'kvx-correction-dialog',
  imports: [DayFieldComponent, DialogFrameComponent, FigureFieldDirective, TranslatePipe],
  template: `
    <form novalidate (submit)="save($event)">
      <kvx-dialog-frame
        [title]="isIncome() ? 'LBL.AUTOPART.INCOME_WITHOUT_ORDER' : 'LBL.AUTOPART.OUTGO_WITHOUT_REPAIR'"
      >
        @let correction = typed();
        <div class="grid">
          @if (hasMore()) {
            <div class="field">
              <span class="label">{{ 'LBL.AUTOPART.DATE' | translate }}</span>
              @if (isBooked()) {
                <input disabled [value]="day()" />
              } @else {
                <kvx-day-field label="LBL.AUTOPART.DATE" [day]="day()" (picked)="pickDay($event)" />
              }
            </div>
          }
          <div class="field" [class.whole]="!hasMore()">
            <label for="qty">{{ 'LBL.CHANGE_INVENTORY_DIALOG.QTY' | translate }}</label>
            <input
              kvxFigure="count"
              cdkFocusInitial
              id="qty"
              [value]="correction.qty"
              [disabled]="isShown()"
              [attr.aria-invalid]="!!problem()"
              (valueChange)="change({ qty: $event })"
            />
            @if (problem(); as text) {
              <span class="error" role="alert">{{ text | translate }}</span>
            }
          </div>
          <div class="field whole">
            <label for="description">{{ 'LBL.CHANGE_INVENTORY_DIALOG.DESCR' | translate }}</label>
            <input
              #description
              id="description"
              autocomplete="off"
              [value]="correction.poNumber"
              [disabled]="isBooked()"
              (input)="change({ poNumber: description.value })"
            />
          </div>
          @if (hasMore()) {
            <div class="field">
              <label for="priceCost">{{ 'LBL.CHANGE_INVENTORY_DIALOG.PRICE' | translate }}, {{ currency }}</label>
              <input
                kvxFigure="money"
                id="priceCost"
                [value]="correction.priceCost"
                [disabled]="isShown()"
                [attr.aria-invalid]="isAsked() && numbers().priceCost === null"
                (valueChange)="change({ priceCost: $event })"
              />
            </div>
            <div class="field">
              <label for="priceList">
                {{ (isIncome() ? 'LBL.AUTOPART.SUGGESTED_PRICE' : 'LBL.AUTOPART.INVOICE_PRICE') | translate }},
                {{ currency }}
              </label>
              <input
                kvxFigure="money"
                id="priceList"
                [value]="correction.priceList"
                [disabled]="isShown()"
                [attr.aria-invalid]="isAsked() && numbers().priceList === null"
                (valueChange)="change({ priceList: $event })"
              />
            </div>
          }
        </div>
        <button type="button" dialogFooter class="text" (click)="dialog.close()">
          {{ 'LBL.MAIN.CANCEL_BTN' | translate }}
        </button>
        <button type="submit" dialogFooter class="filled" [disabled]="isShown()">
          {{ 'LBL.MAIN.SAVE_BTN' | translate }}
        </button>
      </kvx-dialog-frame>
    </form>
  `,
  styles: `
    .grid {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: 12px;
      align-items: start;
    }
    kvx-day-field {
      width: 100%;
    }
    .whole {
      grid-column: 1 / -1;
    }
  `,
})
export class CorrectionDialogComponent {
  readonly type = input.required<InventoryTransaction['transactionType']>();
  readonly start = input.required<TypedCorrection>();
  readonly isBooked = input(false);
  /** Somebody may have mistyped its numbers. */
  readonly mayCorrect = input(false);
  /** So many are there. */
  readonly most = input(Infinity);
  protected readonly dialog = inject<DialogRef<Correction>>(DialogRef);
  protected readonly currency = inject(LocalStorageService).getCurrency() ?? '$';

  protected readonly isIncome = computed(() => this.type() === 'INCOME');
  protected readonly isShown = computed(() => this.isBooked() && !this.mayCorrect());
  /** What goes out goes now, at what it came in for. */
  protected readonly hasMore = computed(() => this.isIncome() || this.isBooked());
  protected readonly typed = linkedSignal(() => this.start());
  protected readonly numbers = computed(() => numbersOf(this.typed()));
  protected readonly day = computed(() => dayOf(this.typed().transactionDate));
  protected readonly isAsked = signal(false);
  protected readonly problem = computed(() => {
    const qty = this.numbers().qty ?? 0;
    if (!this.isAsked()) return '';
    return qty > 0 ? qty > this.most() && 'LBL.ORDERS.NOT_ENOUGH' : 'LBL.AUTOPART.WRONG_QUANTITY';
  });

  protected change(correction: Partial<TypedCorrection>): void {
    this.typed.update((typed) => ({ ...typed, ...correction }));
  }

  protected pickDay(day: string): void {
    const isToday = day === dayOf(now());
    this.change({ transactionDate: isToday ? now() : readDay(day).setHours(NOON) });
  }

  protected save(event: Event): void {
    event.preventDefault();
    this.isAsked.set(true);
    if (!(event.target as HTMLFormElement).checkValidity()) return;
    const { qty, ...prices } = this.numbers();
    const { priceCost, priceList } = this.hasMore() ? prices : { priceCost: 0, priceList: 0 };
    if (this.problem() || qty === null || priceCost === null || priceList === null) return;
    const { transactionDate, poNumber } = this.typed();
    this.dialog.close({ qty, priceCost, priceList, transactionDate, poNumber });
  }
}
