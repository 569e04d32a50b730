import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  inject,
  Injector,
  input,
  linkedSignal,
  untracked,
} from '@angular/core';
import { format } from 'date-fns';
import { amountText } from '#core/shop-money';
import { ToastService } from '#core/toast/toast.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { payerTypes } from '#model/payment';
import { DayPipe } from '#shared/controls/day.pipe';
import { hasStayed } from '#shared/controls/lead-to';
import { SelectsAllDirective } from '#shared/controls/selects-all.directive';
import { SteadyTextDirective } from '#shared/controls/steady-text.directive';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { amountAdvice, typedAmount } from './payment-rules';
import { blankPart, type Draft, nextStatus, type Part, type PartForm, SplitPayments } from './split-payments';

/** One part of a payment, or the row where a new one is typed. */
@Component({
  selector: 'tr[kvx-split-payment-item]',
  imports: [
    DayPipe,
    IconButtonComponent,
    IconComponent,
    LabelEditComponent,
    SelectsAllDirective,
    SteadyTextDirective,
    TranslatePipe,
  ],
  templateUrl: './split-payment-item.component.html',
  styleUrl: './split-payment-item.component.scss',
  host: { '[class.edit]': 'isEdit()' },
})
export class SplitPaymentItemComponent {
  readonly item = input<Part>();
  readonly draft = input<Draft>();
  protected readonly split = inject(SplitPayments);

  private readonly toast = inject(ToastService);
  private readonly injector = inject(Injector);
  private readonly row = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly record = computed<Draft>(() => {
    const item = this.item();
    return this.draft() ?? untracked(() => this.split.open(item!));
  });
  protected readonly part = computed(() => this.record().form.value());
  private readonly isOpened = linkedSignal({
    source: this.item,
    computation: () => untracked(() => this.record().form.isChanged()),
  });
  protected readonly isEdit = computed(() => !this.item() || this.isOpened());
  protected readonly paymentDateInput = computed(() => format(this.part().paymentTime, "yyyy-MM-dd'T'HH:mm"));
  /** On a phone the keyboard would cover the list. */
  private readonly isRoomy = matchMedia('(pointer: fine)').matches;
  protected readonly takesCursor = computed(() => !this.item() && this.isRoomy);
  protected readonly nothing = amountText(0);
  protected readonly isWrong = computed(() => typedAmount(this.part().amount, this.split.mint()) === null);
  protected readonly payerTypes = payerTypes;
  protected readonly methods = ['CASH', 'CHECK', 'CCARD', 'DCARD'] as const;

  protected setEdit(): void {
    this.isOpened.set(true);
    this.moveCursor(() => this.row);
  }

  /** A row may have stood open since yesterday: its money comes when it is typed, unless its user names another time. */
  protected setAmount(amount: string): void {
    if (!this.item()) this.record().form.accept(blankPart());
    this.set('amount', amount);
  }

  protected set<Name extends keyof PartForm>(name: Name, value: PartForm[Name]): void {
    this.record().form.value.update((part) => ({ ...part, [name]: value }));
  }

  /** An emptied field keeps the time that was there. */
  protected changeTime(text: string): void {
    const paymentTime = new Date(text).getTime();
    if (paymentTime) this.set('paymentTime', paymentTime);
  }

  /** That of a saved part is sent at once. */
  protected async changeStatusOfPartialPayment(): Promise<void> {
    const { status } = this.part();
    this.set('status', nextStatus(status));
    if (this.item() && !(await this.save())) this.set('status', status);
  }

  protected async save(): Promise<boolean> {
    const record = this.record();
    if (typedAmount(record.form.value().amount, this.split.mint()) === null) {
      this.toast.warningToast('LBL.PAYMENT_TITLE.AMOUNT', amountAdvice(this.split.mint()));
      return false;
    }
    if (this.split.isTooMuch(record) && !(await this.split.isSumMeant(this.split.sumWith(record)))) return false;
    const from = document.activeElement;
    if (this.item()) {
      const wasOpened = this.isOpened();
      const isSaved = await this.split.change(() => record.save());
      if (isSaved && wasOpened) {
        this.isOpened.set(false);
        this.moveCursor(() => this.row.parentElement?.lastElementChild, from);
      }
      return isSaved;
    }
    const creation = this.split.create(record);
    this.moveCursor(() => this.row.parentElement?.lastElementChild);
    const isCreated = await creation;
    if (!isCreated) this.moveCursor(() => this.row, from);
    return isCreated;
  }

  /** One that is typed by keyboard alone, but no second payment of nothing. */
  protected enter(): void {
    if (this.item() || this.part().amount) void this.save();
  }

  /** Nobody is called away from another amount: what comes after an answer says where its user was. */
  private moveCursor(to: () => Element | null | undefined, from = document.activeElement): void {
    if (!this.isRoomy) return;
    const focus = () => {
      if (!hasStayed(from)) return;
      const field = to()?.querySelector<HTMLInputElement>('.amount input');
      field?.focus();
      if (this.isOpened()) field?.select();
    };
    afterNextRender(focus, { injector: this.injector });
  }

  protected async delete(): Promise<void> {
    const item = this.item();
    if (item) await this.split.remove(item);
    else this.split.discard(this.record());
  }
}
