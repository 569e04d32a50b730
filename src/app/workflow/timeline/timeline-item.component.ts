import { Component, computed, inject, input, linkedSignal, output } from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { WorkflowTimelineService } from '#core/clients/workflow-timeline.service';
import { toApiError } from '#core/http/api-error';
import { injectRead } from '#core/read';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { isCanceled, isIncome, isReceived, type PartOrder } from '#model/part-order';
import type { RepairItem } from '#model/repair';
import type { Worker } from '#model/worker';
import type { WorkflowStepState } from '#model/workflow';
import { DateTimeComponent } from '#shared/controls/date-time.component';
import { ShopTimePipe } from '#shared/controls/shop-time.pipe';
import { SteadyTextDirective } from '#shared/controls/steady-text.directive';
import { IconComponent } from '#shared/icon/icon.component';
import { ChosenDirective } from '#shared/repair/chosen.directive';
import { HoursSplitComponent } from '#shared/repair/hours-split.component';
import { WhoseHours } from '#shared/repair/whose-hours';
import { isNoNumber, lineChangesOf, type LineDraft } from './step-draft';
import { hoursText, spanText } from './times';

/** A line of a step: the hours and the worker of labor, the delivery of a part. */
@Component({
  selector: 'tr[kvx-timeline-item]',
  imports: [
    ChosenDirective,
    DateTimeComponent,
    HoursSplitComponent,
    IconComponent,
    RouterLink,
    ShopTimePipe,
    SteadyTextDirective,
    TranslatePipe,
  ],
  templateUrl: './timeline-item.component.html',
  styleUrl: './timeline-row.scss',
  host: { class: 'item' },
})
export class TimelineItemComponent {
  readonly step = input.required<WorkflowStepState>();
  readonly item = input.required<RepairItem>();
  readonly workerList = input.required<Worker[]>();
  readonly repairWorkerId = input<number | null>();
  readonly isEditable = input(false);
  /** What was typed into it and isn't saved. */
  readonly draft = input<LineDraft>();
  readonly typed = output<LineDraft>();
  /** Begins to edit the line, or saves it. */
  readonly edit = output();
  readonly chooseWorker = output<number>();
  /** The part came. */
  readonly receive = output<PartOrder>();

  private readonly service = inject(WorkflowTimelineService);
  private readonly router = inject(Router);
  private readonly whoseHours = inject(WhoseHours);

  protected readonly order = injectRead({
    // Asked for anew with every line that comes anew.
    params: () => (this.item().orderId ? this.item() : undefined),
    load: ({ orderId }) => this.callOrder(orderId!),
    initial: null as PartOrder | null,
  }).value;
  /** When the part came, or when it is to come. */
  protected readonly time = computed(() => this.order()?.timeDone || this.order()?.timeExpected || null);
  /** The order may be read anew later than its line. */
  private readonly newTimes = linkedSignal<{ order: PartOrder | null; typed: LineDraft['order'] }, LineDraft['order']>({
    source: () => ({ order: this.order(), typed: this.draft()?.order }),
    computation: ({ order, typed }, former) => typed ?? (former?.source.order === order ? former?.value : undefined),
  });
  protected readonly newTime = computed(() => {
    const { timeDone, timeExpected } = this.newTimes() ?? {};
    return timeDone === undefined && timeExpected === undefined ? this.time() : (timeDone ?? timeExpected ?? null);
  });
  protected readonly hours = computed(() => this.draft()?.hours ?? String(this.item().timeDone ?? ''));
  protected readonly isWrong = computed(() => isNoNumber(this.hours()));
  protected readonly workerId = computed(() => this.draft()?.workerId ?? this.item().workerId);
  /** Whose the hours are. */
  protected readonly typedFor = computed(
    () =>
      this.draft()?.typedFor ??
      this.whoseHours.typedFor({ ...this.item(), workerId: this.workerId() }, this.repairWorkerId()),
  );

  protected readonly fact = computed(() => {
    const order = this.order();
    if (order) return spanText(this.step().timeStart, order.timeDone);
    return hoursText({ ...this.item(), ...lineChangesOf(this.item(), this.draft()) }.timeDone);
  });
  protected readonly expected = computed(() => {
    const order = this.order();
    return order ? spanText(this.step().timeStart, order.timeExpected) : hoursText(this.item().workHours);
  });

  /** Who may not read orders is led to their list, which says so. */
  private async callOrder(id: number): Promise<PartOrder | null> {
    try {
      return await this.service.callOrderById(id);
    } catch (failure) {
      const { type, code } = toApiError(failure);
      if (type !== 'ACCESS.ERROR' || code !== 'ACCESS_VIOLATION') throw failure;
      await this.router.navigate(['/main/orderHistory']);
      return null;
    }
  }

  protected typeTime(time: number | null): void {
    const order = this.order()!;
    const below = { ...order, ...this.newTimes() };
    this.typed.emit({ order: order.timeDone ? { timeDone: time } : { timeExpected: time }, below });
  }

  protected choose(select: HTMLSelectElement): void {
    const workerId = Number(select.value);
    // It shows again once the choice is allowed.
    select.value = String(this.workerId() ?? '');
    this.chooseWorker.emit(workerId);
  }

  protected readonly isReceived = computed(() => {
    const order = this.order();
    const isNoted = this.draft()?.isReceived;
    return !!order && (isNoted || isReceived(order) || (isIncome(order) && this.item().status === 'CM'));
  });
  protected readonly isCanceled = isCanceled;
  protected readonly isIncome = isIncome;
}
