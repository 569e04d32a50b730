import { computed, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { lastOf } from '#core/clients/repair-item.service';
import { WorkflowListService } from '#core/clients/workflow-list.service';
import { gestureBegan } from '#core/gesture';
import { Moment } from '#core/moment';
import { onReturn } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { ToastService } from '#core/toast/toast.service';
import { TranslateService } from '#core/translate/translate.service';
import { Unsaved } from '#core/unsaved';
import type { NoticeKey } from '#model/chat';
import { withoutEmptyHeads } from '#model/headings';
import { rateInstead } from '#model/labor-rates';
import { PLACEHOLDER_OWNER_ID, wayTo } from '#model/owner';
import { repairOrderStatuses, type RepairOrderStatus } from '#model/repair';
import { isFinished, isQuote, isUnderWay, kindOfStatus } from '#model/repair-status';
import { isUnapproved } from '#model/status-moves';
import { optionalSteps, type WorkflowStepState } from '#model/workflow';
import { injectLeadTo } from '#shared/controls/lead-to';
import { ConfirmService } from '#shared/message/confirm.service';
import { MessageModalService } from '#shared/message/message-modal.service';
import { injectFinishNotice } from '#shared/repair/finish-notice';
import { type RepairEvent, RepairStore } from '#shared/repair/repair-store';
import { StatusObstacles } from '#shared/repair/status-obstacles';
import { CustomerHandOver } from '../header/customer-hand-over';

/** Where and when the user has pressed for it. */
interface Asked {
  from: Element | null;
  begun: number;
}

const askedNow = (): Asked => ({ from: document.activeElement, begun: gestureBegan() });

/** What moves the repair on: the user's buttons, new lines, and the server, of which the customer is told. */
@Injectable()
export class RepairStatuses {
  private readonly store = inject(RepairStore);
  private readonly customer = inject(CustomerHandOver);
  private readonly obstacles = inject(StatusObstacles);
  private readonly workflows = inject(WorkflowListService);
  private readonly messages = inject(MessageModalService);
  private readonly confirmation = inject(ConfirmService);
  private readonly translate = inject(TranslateService);
  private readonly toast = inject(ToastService);
  private readonly storage = inject(LocalStorageService);
  private readonly moment = inject(Moment);
  private readonly unsaved = inject(Unsaved);
  private readonly leadTo = injectLeadTo();
  private readonly notice = injectFinishNotice();

  readonly target = this.store.target;
  /** Lines came while a click was leading on: it asks about them. */
  private areLinesNew = false;
  private readonly workflow = signal<Pick<WorkflowStepState, 'step' | 'inactive'>[] | undefined>(undefined);
  /** The repair whose steps couldn't be read. */
  private unread?: number;
  /** Those that the shop works with; none until that is known, so that none moves under a finger. */
  readonly offered = computed(() =>
    repairOrderStatuses.filter((status) => {
      if (this.store.isReadOnly()) return true;
      const { step } = kindOfStatus(status);
      const known = this.workflow()?.find((state) => state.step === step);
      return this.workflow() && !(known ? known.inactive : optionalSteps.some((optional) => optional === step));
    }),
  );

  constructor() {
    this.store.events.pipe(takeUntilDestroyed()).subscribe((event) => void this.follow(event));
    onReturn(() => this.unread && this.load(this.unread).catch(() => undefined));
  }

  async load(repairId: number): Promise<void> {
    this.unread = repairId;
    try {
      this.workflow.set(await this.workflows.getWorkflowByRepairId(repairId));
      this.unread = undefined;
    } finally {
      // Until there is an answer there are the steps that every shop has.
      this.workflow.update((known) => known ?? []);
    }
  }

  private async follow(event: RepairEvent): Promise<void> {
    if (event.kind === 'LINES_ADDED') {
      if (!this.target()) return this.downgradeStatusToApproval();
      this.areLinesNew = true;
      return;
    }
    if (event.kind === 'APPROVED_LINE_REMOVED') return this.sayTold('LBL.REPAIR.NOTIF_ITEM_REMOVED', 'itemRemoved');
    const isInspected = event.from === 'D' && event.to === 'C';
    if (isInspected && (event.isTold || !this.isReached()))
      return this.sayTold('NOTIFICATION.TYPE.INSPECTION_DONE', 'customerNotify');
  }

  private hasCustomer(): boolean {
    return (this.store.owner()?.id ?? PLACEHOLDER_OWNER_ID) !== PLACEHOLDER_OWNER_ID;
  }

  private isReached(): boolean {
    const owner = this.store.owner();
    return !!owner && !!wayTo(owner);
  }

  /** What the server has told the customer, unless the worker has asked not to hear of it; also that it couldn't. */
  private async sayTold(notice: NoticeKey, dialogId: string): Promise<void> {
    const isReached = this.isReached();
    if (!this.hasCustomer() || (isReached && this.messages.dontShowDialog(dialogId))) return;
    if (!(await this.moment.pause())) return;
    const text = (key: string) => this.translate.translateRef(key);
    const title = text('LBL.REPAIR.CUSTOMER_NOTIF');
    if (isReached) this.messages.info(title, text(notice), dialogId, true);
    else this.messages.warning(title, text('LBL.COMMC_COMP.NOT_TOLD'));
  }

  changeRepairStatus(to: RepairOrderStatus): Promise<void> {
    return this.lead(to, (asked) => this.move(to, asked));
  }

  /** A quote becomes a repair order once it has a customer. */
  changeQuoteStatus(): Promise<void> {
    return this.lead('I', (asked) => this.order(asked));
  }

  /** The quote's car has just got its customer, who pays their own rates for what isn't approved yet. */
  async begin(isOrder: boolean): Promise<void> {
    const [shop, rates] = [this.store.shop(), this.store.rates()];
    for (const item of shop && rates && this.store.isEditable() ? this.store.items() : []) {
      const workPrice = rateInstead(item, shop!, rates!);
      if (item.status === 'SG' && workPrice !== item.workPrice) void this.store.changeItem(item, { workPrice });
    }
    if (isOrder) await this.changeQuoteStatus();
  }

  private async lead(to: RepairOrderStatus, way: (asked: Asked) => Promise<void>): Promise<void> {
    if (this.target() === to) return;
    const asked = askedNow();
    const last = lastOf(this.store.items());
    this.target.set(to);
    try {
      const isReady = this.store.repair()!.status === to || (await this.unsaved.bringIn());
      // Whoever has pressed another step since wants that one.
      if (isReady && this.target() === to) await way(asked);
    } finally {
      this.target.update((target) => (target === to ? undefined : target));
      if (isFinished({ status: to }) && !this.store.isFinished()) this.suggestAgain(last);
      if (this.areLinesNew && !this.target()) {
        this.areLinesNew = false;
        await this.checkApproval();
      }
    }
  }

  /** A line that was typed and came along was only approved to be billed at once. */
  private suggestAgain(last: number): void {
    const own = this.storage.getWorker()?.id;
    for (const item of this.store.items()) {
      if (item.id > last && item.addedBy === own && item.status === 'AP')
        void this.store.changeItem(item, { status: 'SG' });
    }
  }

  private async move(to: RepairOrderStatus, asked = askedNow()): Promise<void> {
    if (this.store.isReadOnly()) {
      return this.toast.errorPopupApi({ status: 'INFO', type: 'LBL.REPAIR', code: 'READ_ONLY', message: '' });
    }
    if (this.store.repair()!.status === to || !this.store.mayUpdate()) return;
    await this.store.catchUp();
    const about = this.store.repair()!.status !== to && (await this.obstacles.clear(to, asked.begun));
    if (!about) return;
    if (isFinished({ status: to }) && !this.store.isFinished()) await this.finish(to, asked);
    else await this.store.change({ status: to }, {}, about);
  }

  private async order({ begun }: Asked): Promise<void> {
    if (!this.store.mayUpdate()) return;
    await this.store.catchUp();
    if (!isQuote(this.store.repair()!)) return;
    if (this.store.owner()?.id !== PLACEHOLDER_OWNER_ID) await this.store.change({ status: 'I' });
    else if (
      (await this.moment.pauseSince(begun)) &&
      (await this.confirmation.confirm('OWNER.MESSAGE.CONFIRMATION', 'LBL.OWNER_VEHICLE.TRY_CUSTOMER'))
    ) {
      await this.customer.openAddCustomerPage(true);
    }
  }

  private async finish(to: RepairOrderStatus, { from }: Asked): Promise<void> {
    const { description } = this.store.repair()!;
    const before = this.store.items();
    const isDescribed = !!description?.trim() || !before.length;
    // Nobody came for what they have refused.
    const first = withoutEmptyHeads(before).find(({ status }) => status !== 'RJ') ?? before[0];
    const changes = isDescribed ? {} : { description: first.workDescription };
    const isSaved = await this.store.change({ ...changes, status: to }, {}, { last: lastOf(before) });
    await this.store.recalculate();
    if (!isSaved || !this.store.isFinished()) return;
    if (!(await this.moment.pause())) return;
    await this.leadTo(['pay-all', 'invoice'], from);
    this.notice.tell(before);
  }

  /** Another screen may have added work while the page was closed. */
  async checkApproval(): Promise<void> {
    if (this.store.items().some(isUnapproved)) await this.downgradeStatusToApproval();
  }

  /** Lines were added to a repair under way, of which the customer doesn't know yet. */
  private async downgradeStatusToApproval(): Promise<void> {
    // Whoever only looks on needn't hear that this takes a right.
    if (!isUnderWay(this.store.repair()) || !this.store.isEditable()) return;
    const [check, changed, name, approve] = [
      'LBL.REPAIR.ADJUST_PRICE_AND_QTY',
      'LBL.REPAIR.STATUS_CHANGED',
      'REPAIR.STATUS.C',
      'LBL.REPAIR.NOTIF_SENT_CUSTOMER',
    ].map((key) => this.translate.translateRef(key));
    await this.move('C');
    if (this.store.repair()!.status !== 'C' || !(await this.moment.pause())) return;
    // Whoever has pressed a step meanwhile is asked about them there.
    if (this.target()) return;
    this.warn('LBL.REPAIR.TEMPLATE_ADDED', `<p>${check}.</p><p>${changed} <b>${name}</b>.</p><p>${approve}.</p>`);
  }

  private warn(titleKey: string, body: string): void {
    this.messages.warning(this.translate.translateRef(titleKey), body);
  }
}
