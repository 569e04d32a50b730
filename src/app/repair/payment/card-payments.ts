import { DestroyRef, inject, Injectable, signal } from '@angular/core';
import { CardPaymentService } from '#core/clients/card-payment.service';
import { PaymentService } from '#core/clients/payment.service';
import { PlatformService } from '#core/device/platform.service';
import { gestureBegan } from '#core/gesture';
import { toApiError } from '#core/http/api-error';
import { Moment } from '#core/moment';
import { LocalStorageService } from '#core/storage/local-storage.service';
import type { StartedPayment } from '#core/storage/records';
import { ToastService } from '#core/toast/toast.service';
import { TranslateService } from '#core/translate/translate.service';
import { Unsaved } from '#core/unsaved';
import { currencyCode } from '#model/currencies';
import { balanceOf } from '#model/money';
import { vehicleName } from '#model/names';
import type { Repair } from '#model/repair';
import { isFinished } from '#model/repair-status';
import { MoneyDisplayPipe } from '#shared/controls/money-display.pipe';
import { ConfirmService } from '#shared/message/confirm.service';
import { MessageModalService } from '#shared/message/message-modal.service';
import { RepairStore } from '#shared/repair/repair-store';
import { cloverRequest, dueOf, payerEmail, readerRequest, squareReason } from './payment-rules';

/** Takes what is due through the shop's card company, and takes it once. */
@Injectable()
export class CardPayments {
  private readonly store = inject(RepairStore);
  private readonly payments = inject(PaymentService);
  private readonly reader = inject(CardPaymentService);
  private readonly platform = inject(PlatformService);
  private readonly storage = inject(LocalStorageService);
  private readonly messages = inject(MessageModalService);
  private readonly confirmation = inject(ConfirmService);
  private readonly translate = inject(TranslateService);
  private readonly toast = inject(ToastService);
  private readonly money = inject(MoneyDisplayPipe);
  private readonly unsaved = inject(Unsaved);
  private readonly moment = inject(Moment);

  readonly loading = signal(false);
  /** A payment page stands open in another window. */
  private isAwaited = false;

  constructor() {
    const left = new AbortController();
    addEventListener('focus', () => void this.lookAgain(), { signal: left.signal });
    inject(DestroyRef).onDestroy(() => left.abort());
  }

  async pay(): Promise<void> {
    if (this.loading() || !this.store.mayUpdate()) return;
    this.loading.set(true);
    const begun = gestureBegan();
    try {
      const seen = this.store.repair()!;
      if (!(await this.unsaved.bringIn())) return;
      // Over a slow line it is pressed before the page knows how the shop takes cards.
      if (!this.payments.modelPayment().selectedTypeLoaded) await this.payments.initPayment();
      await this.settle();
      // Somebody may have paid already, or changed a line, on another device.
      await this.store.recalculate();
      const repair = this.store.repair()!;
      if (!this.isAsSeen(seen)) return;
      if (repair.totalAmount <= 0) this.tellNothingToPay();
      else if (await this.mayStart(repair, begun)) await this.take(repair);
    } catch (failure) {
      this.toast.errorPopupApi(toApiError(failure));
    } finally {
      this.loading.set(false);
    }
  }

  /** Nobody takes another sum than the one that stood there when it was pressed: the new one is shown first. */
  isAsSeen({ totalAmount, status }: Repair): boolean {
    const now = this.store.repair()!;
    const isTakenUp = isFinished({ status }) && !isFinished(now);
    if (now.totalAmount === totalAmount && !isTakenUp) return true;
    const sum = this.money.transform(now.totalAmount, this.store.currency());
    const text = this.translate.translateRef('LBL.REPAIR.TOTAL_CHANGED').replace('{{amount}}', () => sum);
    this.toast.warningToast('LBL.REPAIR.TOTAL', text);
    return false;
  }

  private tellNothingToPay(): void {
    const id = 'paymentForAmountZero';
    if (this.messages.dontShowDialog(id)) return;
    this.messages.warning('Info', this.translate.translateRef('LBL.REPAIR.PAYMENT_ZERO'), id, true);
  }

  /** Nobody pays twice because a page was reloaded or a result never came. */
  private async mayStart(repair: Repair, begun: number): Promise<boolean> {
    const isPaid = balanceOf(repair, this.store.shop() ?? {}) <= 0;
    const question = this.started(repair.id) ? 'LBL.REPAIR.PAYMENT_UNKNOWN' : isPaid && 'LBL.REPAIR.PAY_AGAIN';
    if (!question) return true;
    return (await this.moment.pauseSince(begun)) && !!(await this.confirmation.confirm('Confirmation', question));
  }

  private async take(repair: Repair): Promise<void> {
    const { selectedType } = this.payments.modelPayment();
    if (selectedType === 'CLOVER') return this.openCloverPage(repair);
    if (selectedType === 'PAYPAL' || selectedType === 'SQUARE') return this.useReader(selectedType, repair);
    this.warn('LBL.REPAIR.CARD_READER_TITLE', 'LBL.REPAIR.CARD_READER_INSTALL_NOTE');
  }

  // The card reader's app on this device

  private async useReader(type: 'PAYPAL' | 'SQUARE', repair: Repair): Promise<void> {
    const { id } = repair;
    const amount = dueOf(repair, this.store.shop() ?? {});
    const email = payerEmail(this.store.owner() ?? {});
    const car = vehicleName(this.store.vehicle());
    const { metricCurrency = null, addressCountry = '' } = this.store.shop() ?? {};
    const currency = currencyCode(repair.currency || metricCurrency, addressCountry);
    const payment = { amount, startedAt: Date.now() };
    this.note(id, { ...payment, isTaken: false });
    try {
      await this.reader.createPayment(readerRequest(type, { total: amount, currency, email, car }));
    } catch (failure) {
      this.note(id, undefined);
      return this.tellReaderFailed(type, failure);
    }
    this.note(id, { ...payment, isTaken: true });
    this.toast.successPopup(`Paid ${this.money.transform(amount, this.store.currency())}`);
    await this.settle();
  }

  private tellReaderFailed(type: 'PAYPAL' | 'SQUARE', failure: unknown): void {
    const system = this.platform.isAndroid() ? 'ANDROID' : this.platform.isIos() ? 'IOS' : null;
    if (type === 'SQUARE') this.warn('LBL.REPAIR.CARD_READER_ERROR', squareReason(failure, system));
    else this.toast.errorPopup(this.toast.errorText(toApiError(failure)));
  }

  /** Tells the server of money that was taken, also of what a former visit could not tell. */
  async settle(): Promise<void> {
    const { id } = this.store.repair()!;
    const payment = this.started(id);
    if (!payment?.isTaken) return;
    if (!(await this.add(payment))) return;
    this.note(id, undefined);
    await this.store.recalculate();
  }

  /** It joins what was paid before, also by others and since the screen was drawn. */
  private async add(payment: StartedPayment): Promise<boolean> {
    await this.store.recalculate();
    const { id: repairId, amountPaid, paymentMethod } = this.store.repair()!;
    const { amount, startedAt, isFirst = !Number(amountPaid) && paymentMethod !== 'SPLITP' } = payment;
    // However often it is told of it in the same way, the server counts it once.
    this.note(repairId, { ...payment, isFirst });
    const write = { id: `${startedAt}-card-${repairId}` };
    if (isFirst) {
      const isSaved = await this.store.change({ amountPaid: amount }, {}, undefined, write);
      // Refused, it may join what somebody else has paid.
      if (!isSaved) this.note(repairId, { ...payment, isFirst: undefined });
      return isSaved;
    }
    try {
      const part = { repairId, amount, paymentMethod: 'CCARD' } as const;
      await this.payments.createPartialPayment(part, write);
      return true;
    } catch (failure) {
      this.toast.errorPopupApi(toApiError(failure));
      return false;
    }
  }

  private started(id: number): StartedPayment | undefined {
    return this.storage.get('cardPayments')?.[id];
  }

  private note(id: number, payment: StartedPayment | undefined): void {
    // Without a value the repair's entry is left out.
    this.storage.save('cardPayments', { ...this.storage.get('cardPayments'), [id]: payment! });
  }

  // The card company's own page

  private async openCloverPage(repair: Repair): Promise<void> {
    const { clientAPIKey: apiKey } = this.payments.modelPayment().paramClover;
    const access = { apiKey, host: this.payments.getPaymentCloverUrl() };
    const request = cloverRequest(repair, this.store.owner() ?? {}, access, this.store.shop() ?? {});
    const { success, location } = await this.payments.cloverPayment(request);
    if (!success || !/^https?:\/\//i.test(location ?? '')) return this.toast.errorPopup('Error with payment system.');
    this.isAwaited = true;
    // A browser that holds back windows opens one for a click of its own.
    if (!openPage(location!) && (await this.confirmation.confirm('Info', 'LBL.REPAIR.OPEN_PAYMENT_PAGE'))) {
      openPage(location!);
    }
  }

  private async lookAgain(): Promise<void> {
    if (!this.isAwaited) return;
    await this.store.recalculate();
    this.isAwaited = balanceOf(this.store.repair()!, this.store.shop() ?? {}) > 0;
  }

  private warn(titleKey: string, textKey: string): void {
    this.messages.warning(this.translate.translateRef(titleKey), this.translate.translateRef(textKey));
  }
}

function openPage(address: string): boolean {
  const page = window.open(address, '_blank');
  // Nor does the other site get hold of this one.
  if (page) page.opener = null;
  return !!page;
}
