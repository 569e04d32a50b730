import { computed, inject, Injectable, signal } from '@angular/core';
import { PartsService } from '#core/clients/parts.service';
import { toApiError } from '#core/http/api-error';
import { gestureBegan } from '#core/gesture';
import { Moment } from '#core/moment';
import { asMarkup } from '#core/plain-text';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { TranslateService } from '#core/translate/translate.service';
import type { NexpartBasketRequest } from '#model/part';
import { amountsOf } from '#model/order-cost';
import { isUnbought, type OrderToBuy, type PartOrder, verdictOf } from '#model/part-order';
import { MoneyDisplayPipe } from '#shared/controls/money-display.pipe';
import { DialogService } from '#shared/dialog/dialog.service';
import { ConfirmService } from '#shared/message/confirm.service';
import { MessageModalService } from '#shared/message/message-modal.service';
import { OutsidePages } from '#shared/outside-window/outside-pages.service';
import { NexpartCatalog } from '#shared/parts/nexpart-catalog.service';
import type { PurchaseStep } from './dialogs/purchase-modal.component';
import { OrderGroup } from './order-group';
import { OrderStore } from './order-store';
import { OrderUses } from './order-uses';
import { PartDetails } from './part-details';
import { isComplete, needsVin, offeredInstead, roadFor } from './rules/purchase-road';
import { readTransaction, withTransaction } from './rules/taken-part';

/** Buys the order at its supplier. The server buys it only once, whatever happens to the line or to this page. */
@Injectable()
export class OrderPurchase {
  private readonly parts = inject(PartsService);
  private readonly store = inject(OrderStore);
  private readonly details = inject(PartDetails);
  private readonly group = inject(OrderGroup);
  private readonly uses = inject(OrderUses);
  private readonly dialogs = inject(DialogService);
  private readonly messages = inject(MessageModalService);
  private readonly confirmation = inject(ConfirmService);
  private readonly translate = inject(TranslateService);
  private readonly outside = inject(OutsidePages);
  private readonly catalog = inject(NexpartCatalog);
  private readonly toast = inject(ToastService);
  private readonly moment = inject(Moment);
  private readonly money = inject(MoneyDisplayPipe);
  private readonly task = injectTask();

  /** What the user waits for: a label key. */
  readonly step = signal('');
  readonly isRunning = signal(false);

  readonly road = computed(() => {
    const { extTransaction } = this.store.form();
    const order = { supplierCode: this.store.supplierCode(), extTransaction };
    return roadFor(order, this.store.supplier(), this.details.storePage());
  });
  readonly isUnbought = computed(() => isUnbought(this.store.form()));
  readonly isBought = computed(() => {
    const order = this.store.stored();
    return !!order && !isUnbought(order) && verdictOf(order)?.code === 'OK';
  });
  readonly isOffered = computed(() => {
    const hasPage = this.road() !== 'STORE' || !!this.details.storePage();
    return this.isUnbought() && hasPage && !this.isRunning();
  });
  /** What the supplier said last, as long as the order waits for somebody. */
  readonly lastWord = computed(() => {
    const order = this.store.stored();
    const verdict = order && isUnbought(order) && !this.isRunning() ? verdictOf(order) : null;
    return verdict?.code === 'OK' ? '' : (verdict?.description ?? '');
  });

  /** False where its supplier would send another part, the one that it has offered: the user may look for this one then. */
  readonly isAsOffered = computed(() => !offeredInstead(this.store.form(), this.store.supplier()));

  async askForSearch(): Promise<boolean> {
    const { partNumber: part, supplier } = this.store.form();
    const names = { supplier, part, offered: offeredInstead(this.store.form(), this.store.supplier())! };
    const text = this.translate.translateRef('LBL.PURCHASE.OTHER_OFFERED');
    const question = text.replace(/{{(\w+)}}/g, (_, name: keyof typeof names) => asMarkup(names[name]));
    return !!(await this.confirmation.confirm('LBL.AUTOPART.ATTENTION', question));
  }

  openStore(): void {
    this.outside.openWebPage(this.details.storePage()!);
  }

  /** The basket that is filled there becomes this order. False for a shop without an account there. */
  async openCatalog(): Promise<boolean> {
    const supplierCode = await this.task.run(() => this.accountCode());
    if (!supplierCode) return supplierCode === undefined;
    this.change({ supplierCode });
    const order = await this.store.save();
    if (!order) return true;
    const [shopSupplierCode, account] = supplierCode.split('-');
    const shopSupplier = { shopSupplierCode, shopSupplierId: Number(account) };
    const description = `Part Number: ${order.partNumber}`;
    const catalog = await this.task.run(() =>
      this.parts.getNexPart({ ...shopSupplier, description, orderId: order.id }),
    );
    // The order can be worked on as long as its catalog is open.
    if (catalog) void this.shopIn(catalog.url, { ...shopSupplier, orderId: order.id });
    return true;
  }

  /** Who types only the supplier's name means the shop's own account there. */
  private async accountCode(): Promise<string> {
    const [seller, id] = this.store.supplierCode().split('-');
    const accounts = (await this.parts.callShopSupplier()) ?? [];
    const own = accounts.filter(({ supplierId, status }) => supplierId === seller && status === 'on');
    // The order's own may have been deleted since.
    const account = own.find((one) => String(one.id) === id) ?? own.at(0);
    return account ? `${seller}-${account.id}` : '';
  }

  private async shopIn(address: string, account: Omit<NexpartBasketRequest, 'pageTransaction'>): Promise<void> {
    const pageTransaction = await this.catalog.visit(address, account);
    if (pageTransaction === undefined) return;
    await this.task.run(async () => {
      const bought = await this.fetchBasket(account, pageTransaction);
      if (bought?.id === account.orderId) this.store.record.accept(bought!);
      this.group.reload();
    });
  }

  /** That nothing was bought there is the supplier's own word; a second window has nothing left to say. */
  private async fetchBasket(...basket: Parameters<NexpartCatalog['fetch']>): Promise<PartOrder | undefined> {
    try {
      return await this.catalog.fetch(...basket);
    } catch (failure) {
      if (this.isBought()) return undefined;
      if (toApiError(failure).type === 'NEXPART.ERROR') throw failure;
      this.toast.warningToast('', 'LBL.NEXPART.DATA_NOT_SYNC');
      return undefined;
    }
  }

  /** True once it is bought. A second press changes nothing. */
  async buy(): Promise<boolean> {
    if (this.isRunning()) return false;
    if (!isComplete(this.store.form())) {
      this.store.ask();
      this.messages.warning('LBL.AUTOPART.ATTENTION', 'LBL.REPAIR.REQUIRED_FIELDS');
      return false;
    }
    const begun = gestureBegan();
    this.isRunning.set(true);
    try {
      if (this.needsVin() && !(await this.askForVin())) return false;
      const others = await this.group.included();
      if (!others || (others.length && !(await this.askForAll(others, begun)))) return false;
      await this.buyWith(others);
      if (this.isBought()) this.messages.info('LBL.MAIN.INFO', 'LBL.AUTOPART.PURCHASE_WAS_OK');
      return this.isBought();
    } finally {
      this.isRunning.set(false);
      this.step.set('');
    }
  }

  /** More is bought than the button says. */
  private async askForAll(others: PartOrder[], begun: number): Promise<boolean> {
    const total = others.reduce((sum, order) => sum + amountsOf(order).total, this.store.amounts().total);
    const values = { count: others.length + 1, total: this.money.transform(total) };
    const text = this.translate.translateRef('LBL.PURCHASE.BUY_TOGETHER');
    const question = text.replace(/{{(\w+)}}/g, (_, name: keyof typeof values) => String(values[name]));
    if (!(await this.moment.pauseSince(begun))) return false;
    return !!(await this.confirmation.confirm('LBL.AUTOPART.PURCHASE', question, 'LBL.AUTOPART.PURCHASE'));
  }

  /** A line, or a repair that uses the order, has a car of its own. */
  private needsVin(): boolean {
    const hasCar = !!this.store.params() || !this.uses.isUnused();
    return !!this.store.stored() && needsVin(this.store.supplier(), hasCar);
  }

  /** For which car the supplier sells it. */
  private async askForVin(): Promise<boolean> {
    const { extTransaction } = this.store.form();
    const vehicleVin = await this.dialogs.open<unknown, string>(
      () => import('./dialogs/vin-dialog.component').then((module) => module.VinDialogComponent),
      { size: 'modal-md', inputs: { stored: readTransaction(extTransaction)?.vehicleVin ?? '' } },
    );
    if (!vehicleVin) return false;
    this.change({ extTransaction: withTransaction(extTransaction, { vehicleVin }) });
    return true;
  }

  private change(fields: Partial<ReturnType<typeof this.store.form>>): void {
    this.store.form.update((form) => ({ ...form, ...fields }));
  }

  /** Each time the supplier wants something else and the user agrees, it is tried again: only then anything changes. */
  private async buyWith(others: OrderToBuy[], agreed?: string | null): Promise<void> {
    const answers = await this.tryOnce(others, agreed);
    if (!answers || !(await this.hear(answers))) return;
    const agreedTo = (order: OrderToBuy) => {
      const answer = answers.find(({ id }) => id === order.id);
      return answer ? { ...answer, agreed: answer.extStatus } : order;
    };
    // Once this order is bought, its group no longer has those that aren't.
    await this.buyWith(others.map(agreedTo), this.store.stored()?.extStatus);
  }

  /** What the supplier says; nothing where it wasn't asked. */
  private async tryOnce(others: OrderToBuy[], agreed?: string | null): Promise<PartOrder[] | undefined> {
    const isOpen = this.isUnbought();
    const { total } = this.store.amounts();
    const order = isOpen ? await this.prepare(agreed) : this.store.stored();
    // Somebody else has dealt with it meanwhile, as the screen now says.
    if (!order || (isOpen && !isUnbought(order))) return undefined;
    if (isOpen && verdictOf(order)) return [order];
    if (isOpen && !agreed && this.store.amounts().total !== total) {
      // By a colleague: whoever buys sees first for how much.
      this.toast.warningToast('', 'RECORD.ERROR.CHANGED_MEANWHILE');
      return undefined;
    }

    this.step.set('LBL.AUTOPART.ORDERING');
    const answers = await this.task.run(() => this.place(order, others));
    const own = answers?.find(({ id }) => id === order.id);
    if (own) this.store.record.accept(own);
    this.group.accept(answers ?? []);
    return answers;
  }

  private async prepare(agreed?: string | null): Promise<PartOrder | undefined> {
    const { partNumber, extTransaction } = this.store.form();
    const offered = readTransaction(extTransaction)?.partNumber;
    // What stands there is bought, though something else was offered.
    const corrected = { partNumber, partId: null };
    this.change({
      supplierCode: this.store.supplierCode(),
      ...(offered && offered !== partNumber && { extTransaction: withTransaction(extTransaction, corrected) }),
    });
    const order = await this.store.save();
    if (!order) return undefined;
    this.step.set('LBL.AUTOPART.PREPARE_TRANSACTION');
    const isFromRepair = !!this.store.params();
    const prepared = await this.task.run(() => this.parts.prepareOrder({ ...order, agreed, isFromRepair }));
    if (prepared) this.store.record.accept(prepared);
    if (prepared && agreed) this.uses.missing += Math.max(0, Number(order.qty) - Number(prepared.qty));
    return prepared;
  }

  private async place(order: PartOrder, others: OrderToBuy[]): Promise<PartOrder[]> {
    if (!order.supplierCode?.includes('NAPA')) return [await this.parts.purchase(order)];
    return this.parts.purchaseNapa([order, ...others]);
  }

  /** Refusals are told; changes are confirmed one after the other. */
  private async hear(orders: PartOrder[]): Promise<boolean> {
    const words = orders.map((order) => verdictOf(order)).filter((verdict) => verdict !== null);
    for (const { code, description } of words) {
      if (code === 'CANCEL' || code === 'ERROR') this.messages.info('LBL.MAIN.INFO', description);
    }
    const changes = words.filter(({ code }) => code === 'UPDATE');
    this.step.set('');
    for (const [place, { description: text }] of changes.entries()) {
      const isLast = place === changes.length - 1;
      if (!(await this.confirm({ title: 'LBL.PURCHASE.CHANGED_TITLE', text, labelBtn: isLast ? null : 'Next' })))
        return false;
    }
    return changes.length > 0;
  }

  private async confirm(step: PurchaseStep): Promise<boolean> {
    if (!(await this.moment.pause())) return false;
    const answer = await this.dialogs.open<unknown, boolean>(
      () => import('./dialogs/purchase-modal.component').then((module) => module.PurchaseModalComponent),
      { size: 'modal-sm', inputs: { dataPurchase: step }, subject: step.text },
    );
    return !!answer;
  }
}
