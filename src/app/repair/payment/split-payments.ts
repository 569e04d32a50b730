import { computed, inject, Injectable, signal } from '@angular/core';
import { PaymentService } from '#core/clients/payment.service';
import { gestureBegan } from '#core/gesture';
import { Delivery } from '#core/http/delivery';
import { Moment } from '#core/moment';
import { Saving } from '#core/saving';
import { now } from '#core/server-time';
import { amountText } from '#core/shop-money';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { TranslateService } from '#core/translate/translate.service';
import { mintOf, roundCents } from '#model/money';
import { type PartialPayment, partialPaymentStatuses, type PartialPaymentStatus } from '#model/payment';
import { MoneyDisplayPipe } from '#shared/controls/money-display.pipe';
import { injectUnsaved } from '#shared/leaving/unsaved';
import { ConfirmService } from '#shared/message/confirm.service';
import { RepairStore } from '#shared/repair/repair-store';
import { amountAdvice, doubtAbout, paidInParts, typedAmount } from './payment-rules';

/** One part as it stands in its row. */
export type PartForm = Pick<PartialPayment, 'paymentTime' | 'payerType' | 'paymentMethod' | 'status'> & {
  amount: string;
  notes: string;
};
export type Part = PartialPayment & { id: number };

const formOf = ({ paymentTime, payerType, paymentMethod, status, amount, notes }: PartialPayment): PartForm => ({
  paymentTime,
  payerType,
  paymentMethod,
  status,
  amount: amount === null ? '' : amountText(amount),
  notes: notes ?? '',
});

export function blankPart(): PartForm {
  const paymentTime = now();
  return { paymentTime, payerType: 'OWNER', paymentMethod: 'CASH', status: 'COMPLETED', amount: '', notes: '' };
}

export function nextStatus(status: PartialPaymentStatus): PartialPaymentStatus {
  return partialPaymentStatuses[(partialPaymentStatuses.indexOf(status) + 1) % partialPaymentStatuses.length];
}

export type Draft = Saving<Part, PartForm>;

/** A payment in parts, by several people or in several ways. */
@Injectable()
export class SplitPayments {
  private readonly store = inject(RepairStore);
  private readonly payments = inject(PaymentService);
  private readonly confirmation = inject(ConfirmService);
  private readonly translate = inject(TranslateService);
  private readonly money = inject(MoneyDisplayPipe);
  private readonly moment = inject(Moment);
  private readonly delivery = inject(Delivery);
  private readonly toast = inject(ToastService);
  private readonly task = injectTask();

  /** Undefined until they were read. */
  readonly parts = signal<Part[] | undefined>(undefined);
  /** New ones: those on their way to the server, and one to type into. */
  readonly drafts = signal<Draft[]>([]);
  /** Saved ones that were opened to be changed, by their id. */
  private readonly opened = new Map<number, Draft>();
  readonly loading = this.task.loading;
  /** What it is paid in. */
  readonly mint = computed(() => mintOf(this.store.repair()!, this.store.shop() ?? {}));

  constructor() {
    injectUnsaved('split-payment', {
      isChanged: () => this.typed().length > 0,
      save: this.task.ended,
      settle: (begun) => this.settleTyped(begun),
      isStuck: () => this.waiting().length > 0,
    });
  }

  private typed(): Draft[] {
    return [...this.drafts(), ...this.opened.values()].filter((draft) => draft.form.isChanged());
  }

  /** With this part more would be paid than the total. */
  isTooMuch(draft: Draft): boolean {
    return draft.form.isChanged() && doubtAbout(this.sumWith(draft), { paid: 0, total: this.total() }) === 'TOO_MUCH';
  }

  sumWith({ form, stored }: Draft): number {
    const { status, amount } = form.value();
    const others = this.parts()?.filter(({ id }) => id !== stored()?.id) ?? [];
    return paidInParts([...others, { status, amount: typedAmount(amount, this.mint()) }]);
  }

  private readonly total = () => this.store.repair()!.totalAmount;

  /** A slip of the hand soon makes thousands. */
  async isSumMeant(sum: number): Promise<boolean> {
    if (!(await this.moment.pause())) return false;
    const [amount, total] = [sum, this.total()].map((one) => this.money.transform(one, this.store.currency()));
    const question = this.translate.translateRef('LBL.REPAIR.MORE_THAN_TOTAL');
    const text = question.replace('{{amount}}', () => amount).replace('{{total}}', () => total);
    return !!(await this.confirmation.decide('LBL.REPAIR.PAID', text, true));
  }

  /** What is typed, and not on its way to the server. */
  private waiting(): Draft[] {
    return this.typed().filter((draft) => draft.stored() || !draft.isSent());
  }

  /** Money counts once its user says that it was paid; whatever else has an amount is saved without a word. */
  private async settleTyped(begun: number): Promise<boolean | undefined> {
    const typed = this.waiting();
    if (!typed.length) return true;
    const amountOf = ({ form }: Draft) => typedAmount(form.value().amount, this.mint());
    if (typed.some((draft) => amountOf(draft) === null)) {
      this.toast.warningToast('LBL.REPAIR.SPLIT_PAYMENT', amountAdvice(this.mint()));
      return false;
    }
    const isMoney = (draft: Draft) => draft.form.value().status === 'COMPLETED';
    const complete = typed.filter(amountOf);
    const isPaid = await this.wasPaid(complete.filter(isMoney).map(amountOf), begun);
    if (isPaid === null) return false;
    for (const draft of complete.filter((one) => isPaid || !isMoney(one))) {
      const isSaved = draft.stored() ? this.change(() => draft.save()) : this.create(draft);
      if (!(await Promise.race([isSaved, this.delivery.whenHeldUp()]))) return false;
    }
    return true;
  }

  /** Null when the question was put away, and with it what was to follow. */
  private async wasPaid(amounts: (number | null)[], begun: number): Promise<boolean | null> {
    if (!amounts.length) return false;
    if (!(await this.moment.pauseSince(begun))) return null;
    const sum = amounts.map((amount) => this.money.transform(amount)).join(' + ');
    const question = this.translate.translateRef('LBL.REPAIR.WAS_IT_PAID').replace('{{amount}}', () => sum);
    return this.confirmation.decide('LBL.REPAIR.SPLIT_PAYMENT', question);
  }

  async load(): Promise<void> {
    await this.task.run(() => this.read());
  }

  /** Somebody else may have taken a part meanwhile. What is the same stays as it is: it may be edited already. */
  async refresh(): Promise<void> {
    await this.task.run(async () => {
      this.accept(await this.ask());
      if (!this.drafts().length) this.drafts.set([this.saving()]);
    });
    await this.countAnew();
  }

  private async countAnew(): Promise<void> {
    const isOther = this.parts() && paidInParts(this.parts()!) !== Number(this.store.repair()!.amountPaid);
    if (isOther) await this.store.recalculate();
  }

  private async ask(): Promise<Part[]> {
    return (await this.payments.getPaymentsListByRepairId(this.store.repair()!.id)) as Part[];
  }

  private accept(parts: Part[]): void {
    const former = new Map(this.parts()?.map((part) => [JSON.stringify(part), part]));
    this.parts.set(parts.map((part) => former.get(JSON.stringify(part)) ?? part));
    for (const id of this.opened.keys()) if (!parts.some((part) => part.id === id)) this.opened.delete(id);
  }

  private async read(): Promise<void> {
    const parts = await this.ask();
    this.accept(parts);
    this.drafts.update((drafts) => {
      const left = drafts.filter((draft) => !parts.some(({ id }) => id === draft.stored()?.id));
      return left.length ? left : [this.saving()];
    });
  }

  /** What was typed into it stays though the list is closed, or others change it. */
  open(part: Part): Draft {
    const opened = this.opened.get(part.id);
    if (opened?.form.isChanged()) return opened;
    const draft = this.saving(part);
    this.opened.set(part.id, draft);
    return draft;
  }

  private saving(part?: Part): Draft {
    const { id: repairId } = this.store.repair()!;
    const toRecord = <F extends Partial<PartForm>>({ amount, ...form }: F) => ({
      ...form,
      ...(amount === undefined ? {} : { amount: typedAmount(amount, this.mint()) ?? 0 }),
    });
    const draft: Draft = new Saving<Part, PartForm>(
      {
        read: formOf,
        create: async (form, write) => {
          const payer = { payerName: null, payerId: null };
          // The server knows when money came, also where the device's clock is wrong. A time that was typed stays.
          const paymentTime = draft.form.changes().paymentTime;
          const record = { ...toRecord(form), ...payer, repairId, paymentTime };
          return (await this.payments.createPartialPayment(record, write)) as Part;
        },
        update: async ({ id }, changes, write) => {
          await this.payments.updatePartialPayment({ ...toRecord(changes), id }, write);
          return toRecord(changes) as Partial<Part>;
        },
      },
      blankPart(),
      part,
    );
    return draft;
  }

  /** True when it is done; then the list and what was paid are as the server has them. */
  async change(work: () => Promise<unknown>): Promise<boolean> {
    if (!this.store.mayUpdate()) return false;
    const isDone = await this.task.run(async () => {
      await work();
      return true;
    });
    if (isDone) await this.load();
    await this.store.recalculate();
    const sum = paidInParts(this.parts() ?? []);
    const { paymentMethod, amountPaid } = this.store.repair()!;
    if (isDone && paymentMethod === 'SPLITP' && Number(amountPaid) !== sum) {
      await this.store.change({ amountPaid: sum });
    }
    return !!isDone;
  }

  /** The next one can be typed at once, and goes into a row of its own. False after a failure. */
  async create(draft: Draft): Promise<boolean> {
    if (!this.store.mayUpdate()) return false;
    const next = this.saving();
    this.drafts.update((drafts) => (drafts.at(-1) === draft ? [...drafts, next] : drafts));
    const isDone = await this.change(() => draft.save());
    if (!isDone && !next.form.isChanged()) this.drafts.update((drafts) => drafts.filter((other) => other !== next));
    return isDone;
  }

  discard(draft: Draft): void {
    this.drafts.update((drafts) => (drafts.length > 1 ? drafts.filter((other) => other !== draft) : [this.saving()]));
  }

  async remove({ id }: Part): Promise<void> {
    await this.change(() => this.payments.deletePartialPayment(id));
  }

  async cancelSplitPayment(): Promise<void> {
    const { id } = this.store.repair()!;
    const begun = gestureBegan();
    // A colleague may have noted money there meanwhile.
    const known = await this.task.run(async () => {
      this.accept(await this.ask());
      return this.parts()!;
    });
    if (!known) return;
    void this.countAnew();
    if (known.length && !(await this.isLossMeant(known, begun))) return;
    const last = Math.max(0, ...known.map((part) => part.id));
    const isCancelled = await this.change(() => this.payments.deletePaymentsListByRepairId(id, last));
    if (!isCancelled) return;
    this.drafts.set([this.saving()]);
    if (!this.parts()!.length && (await this.store.change({ amountPaid: 0, paymentMethod: 'CASH' }))) {
      await this.store.recalculate();
    }
  }

  /** Nobody could say later who has paid what. */
  private async isLossMeant(parts: Part[], begun: number): Promise<boolean> {
    const sum = this.money.transform(roundCents(parts.reduce((all, { amount }) => all + (amount ?? 0), 0)));
    const question = this.translate.translateRef('LBL.REPAIR.CANCEL_SPLIT_ALL').replace('{{amount}}', () => sum);
    return (await this.moment.pauseSince(begun)) && this.confirmation.confirmDeletion('Confirmation', question);
  }
}
