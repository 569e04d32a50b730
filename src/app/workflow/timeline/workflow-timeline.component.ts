import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, effect, inject, linkedSignal, signal, untracked } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { RepairService } from '#core/clients/repair.service';
import { ShopService } from '#core/clients/shop.service';
import { WorkflowTimelineService } from '#core/clients/workflow-timeline.service';
import { gestureBegan } from '#core/gesture';
import { toApiError } from '#core/http/api-error';
import { changeSeen } from '#core/http/change-seen';
import { Delivery } from '#core/http/delivery';
import { Moment } from '#core/moment';
import { PermissionService } from '#core/permission/permission.service';
import { injectRead } from '#core/read';
import { now } from '#core/server-time';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { Turns } from '#core/turns';
import { personName } from '#model/names';
import { isIncome, type PartOrder } from '#model/part-order';
import type { Repair, RepairItem } from '#model/repair';
import { AppSection } from '#model/worker';
import type { WorkflowStepState } from '#model/workflow';
import { DateTimeComponent } from '#shared/controls/date-time.component';
import { ShopTimePipe } from '#shared/controls/shop-time.pipe';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { injectUnsaved } from '#shared/leaving/unsaved';
import { PhonePipe } from '#shared/phone/phone.pipe';
import { type MayAsk, WhoseHours } from '#shared/repair/whose-hours';
import { ScreenComponent } from '#shared/screen/screen.component';
import { workflowHelp } from '../help';
import { Drafts } from './drafts';
import {
  changesOf,
  fieldsOf,
  isNoDuration,
  isNoNumber,
  lineChangesOf,
  lineProblemOf,
  problemOf,
  type LineDraft,
  type StepDraft,
  workersOf,
} from './step-draft';
import { TimelineItemComponent } from './timeline-item.component';
import { durationText, marksOf, overtimeText } from './times';

const isEmpty = (changes: object) => !Object.keys(changes).length;
/** It says what stands there. */
const nothing = () => Promise.resolve();

/** How a repair has passed through the shop, and how it is to go on. One step at a time can be corrected. */
@Component({
  selector: 'kvx-workflow-timeline',
  imports: [
    DateTimeComponent,
    EmptyComponent,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    NgTemplateOutlet,
    PhonePipe,
    ScreenComponent,
    ShopTimePipe,
    TimelineItemComponent,
    TranslatePipe,
  ],
  templateUrl: './workflow-timeline.component.html',
  styleUrl: './workflow-timeline.component.scss',
})
export class WorkflowTimelineComponent {
  private readonly workflowTimelineService = inject(WorkflowTimelineService);
  private readonly repairService = inject(RepairService);
  private readonly shopService = inject(ShopService);
  private readonly permissions = inject(PermissionService);
  private readonly storage = inject(LocalStorageService);
  private readonly toast = inject(ToastService);
  private readonly router = inject(Router);
  private readonly paramsRepairId = Number(inject(ActivatedRoute).snapshot.paramMap.get('repairId'));
  private readonly whoseHours = inject(WhoseHours);
  private readonly delivery = inject(Delivery);
  private readonly moment = inject(Moment);
  private readonly saving = injectTask();
  private readonly turns = new Turns();

  protected readonly videoHelpButtons = workflowHelp;
  /** Lateness is told as it was when the timeline was opened. */
  private readonly currentTime = Date.now();

  protected readonly steps = injectRead({
    params: () => this.paramsRepairId,
    load: (id) => this.workflowTimelineService.getWorkflowByRepairId(id),
    initial: [],
  });
  private readonly repair = injectRead<Repair | null, number>({
    params: () => this.paramsRepairId,
    load: (id) => this.repairService.getRepairByIdWithOwnerAndVehicle(id),
    initial: null,
  });
  protected readonly workerList = injectRead({
    params: () => true,
    load: () => this.shopService.getStaff(),
    initial: [],
    isKept: true,
  }).value;

  protected readonly repairWorkerId = computed(() => this.repair.value()?.workerId);
  protected readonly invoiceNum = computed(() => this.repair.value()?.invoice);
  protected readonly vehicleInfo = computed(() => {
    const { modelYear, modelMake, modelName, modelTrim, licenseState, licensePlate } =
      this.repair.value()?.vehicle ?? {};
    const join = (...parts: unknown[]) => parts.filter(Boolean).join(' ');
    return { car: join(modelYear, modelMake, modelName, modelTrim), plate: join(licenseState, licensePlate) };
  });
  protected readonly owner = computed(() => {
    const owner = this.repair.value()?.owner;
    return { name: personName(owner), phone: owner?.phone?.includes('T-') ? '' : owner?.phone };
  });

  // What was opened

  /** Each answer opens the first step that has lines. What its user has opened stays open. */
  private readonly toggled = linkedSignal<WorkflowStepState[], (number | undefined)[]>({
    source: this.steps.value,
    computation: (steps, former) => {
      const first = steps.find(({ items }) => items?.length)?.id;
      return [...new Set([first, ...(former?.value ?? [])])];
    },
  });
  private readonly edited = signal<number | undefined>(undefined);
  /** The edited line of each step. */
  private readonly editedItems = signal<ReadonlyMap<number, number | undefined>>(new Map());
  private readonly stepDrafts = new Drafts<StepDraft, WorkflowStepState>(this.steps.value);
  private readonly lineDrafts = new Drafts<LineDraft, RepairItem>(this.steps.value);

  protected readonly workflow = computed(() =>
    this.steps.value().map((step) => {
      const draft = this.stepDrafts.of(step.id);
      const shown = { ...step, ...changesOf(step, draft) };
      return {
        step,
        /** With what was typed, also when its fields are closed. */
        shown,
        fields: { ...fieldsOf(step), ...draft },
        marks: marksOf(step, this.currentTime),
        worker: this.workerList().find(({ id }) => id === shown.workerId),
        isCombo: workersOf(step.items ?? []).length > 1,
        isEditable: this.edited() === step.id,
        isDone: !!step.timeDone && step.status !== 'NOT_YET' && step.status !== 'PROCESS',
        /** Their durations follow from what is done in them. */
        isFixed: ['CHECK', 'PART_DELIVERY', 'LABOR'].includes(step.step),
        isOpen: !!step.items?.length && this.toggled().includes(step.id),
        lines: (step.items ?? []).map((item) => ({ item, draft: this.lineDrafts.of(item.id) })),
      };
    }),
  );
  protected readonly durationText = durationText;
  protected readonly overtimeText = overtimeText;
  protected readonly personName = personName;
  protected readonly isWrong = isNoDuration;

  constructor() {
    const unsaved = injectUnsaved('timeline', {
      isChanged: () => this.saving.loading() || this.changedSteps().length + this.changedLines().length > 0,
      save: async () => {
        const steps = this.changedSteps().map((step) => this.updateWorkflow(step));
        const lines = this.changedLines().map(({ step, item }) => this.updateItem(step, item));
        const areSaved = await Promise.all([...steps, ...lines]);
        await this.saving.ended();
        return areSaved.every(Boolean);
      },
      isSent: () => this.changedSteps().length + this.changedLines().length === 0,
      isStuck: () =>
        this.changedSteps().some((step) => problemOf(step, this.stepDrafts.of(step.id))) ||
        this.changedLines().some(({ item }) => lineProblemOf(this.lineDrafts.of(item.id))),
      draft: () => ({
        edited: this.edited(),
        editedItems: [...this.editedItems()],
        steps: this.stepDrafts.kept(),
        lines: this.lineDrafts.kept(),
      }),
      resume: ({ edited, editedItems, steps, lines }) => {
        this.edited.set(edited);
        this.editedItems.set(new Map(editedItems));
        this.stepDrafts.resume(steps);
        this.lineDrafts.resume(lines);
        this.toggled.update((open) => [...open, ...this.changedLines().map(({ step }) => step.id)]);
      },
    });
    effect(() => {
      if (this.steps.value().length) untracked(() => unsaved.resume());
    });
  }

  private changedSteps(): WorkflowStepState[] {
    const isChanged = (step: WorkflowStepState) =>
      !isEmpty(changesOf(this.latestStep(step), this.stepDrafts.typedInto(step.id)));
    return this.steps.value().filter(isChanged);
  }

  private changedLines(): { step: WorkflowStepState; item: RepairItem }[] {
    const isChanged = (item: RepairItem) => {
      const draft = this.lineDrafts.typedInto(item.id);
      return !!draft?.order || isNoNumber(draft?.hours) || !isEmpty(lineChangesOf(this.latest(item), draft));
    };
    return this.steps.value().flatMap((step) => (step.items ?? []).filter(isChanged).map((item) => ({ step, item })));
  }

  protected toggleFlow({ id }: WorkflowStepState): void {
    this.toggled.update((open) => (open.includes(id) ? open.filter((other) => other !== id) : [...open, id]));
  }

  private mayUpdate(): boolean {
    return this.permissions.canUpdate(AppSection.QUOTAS_AND_REPAIRS);
  }

  /**
   * Handed over at once, in the order in which it was confirmed: from then on the device brings it, whatever becomes of the
   * line, the screen and the page. `prepare` may ask its user, and gives what is sent and how.
   */
  private async save<D extends object, R extends object>(
    drafts: Drafts<D, R>,
    id: number,
    prepare: (draft: D, mayAsk: MayAsk) => Promise<[draft: D, send: () => Promise<unknown>]>,
  ): Promise<boolean> {
    const begun = gestureBegan();
    // Its turn may come when something else is being typed.
    const mayAsk = () => this.moment.pauseSince(begun);
    const { answer } = await this.turns.take(async () => {
      const draft = drafts.typedInto(id);
      if (!draft) return { answer: drafts.answers.get(id) ?? true };
      const ready = await this.saving.run(() => prepare(draft, mayAsk));
      // In an object, since whatever comes next doesn't wait for it.
      return { answer: !!ready && this.send(drafts, id, ...ready) };
    });
    return answer;
  }

  private send<D extends object, R extends object>(
    drafts: Drafts<D, R>,
    id: number,
    draft: D,
    work: () => Promise<unknown>,
  ): Promise<boolean> {
    const { settle, takeBack, drop } = drafts.send(id, draft);
    const run = async () => {
      try {
        await work();
        settle();
        return true;
      } catch (failure) {
        if (toApiError(failure).theirs) drop();
        else takeBack();
        throw failure;
      } finally {
        this.steps.reload();
      }
    };
    const answer = this.saving.run(run).then((isSaved) => !!isSaved);
    drafts.answers.set(id, answer);
    return answer;
  }

  private tellTime(reason: string): false {
    this.toast.errorToast('LBL.APPOINTMENT.TIME_CONFLICT', reason);
    return false;
  }

  /** Enter in a field confirms its row. */
  protected isTyping({ target }: Event): boolean {
    return target instanceof HTMLInputElement;
  }

  // Steps

  protected async editFlow(step: WorkflowStepState): Promise<void> {
    if (!this.mayUpdate()) return;
    if (this.edited() !== step.id) return this.edited.set(step.id);
    // Also without a line it is done for its user. What is refused is back in its fields.
    this.edited.set(undefined);
    const isSaved = await this.updateWorkflow(step);
    if (!isSaved && this.edited() === undefined) this.edited.set(step.id);
  }

  protected type(step: WorkflowStepState, changes: StepDraft): void {
    this.stepDrafts.type(step.id, changes, this.latestStep(step));
  }

  /** What the server refuses stays in its fields. */
  private async updateWorkflow(step: WorkflowStepState): Promise<boolean> {
    const problem = problemOf(step, this.stepDrafts.of(step.id));
    if (problem) return this.tellTime(problem);
    return this.save(this.stepDrafts, step.id, async (draft, mayAsk) => {
      const latest = this.latestStep(step);
      const changes = changesOf(latest, draft);
      const seen = this.stepDrafts.seen(step.id) ?? latest;
      const hoursOf = await this.givenAway(latest, mayAsk, changes.workerId);
      const send = () =>
        changeSeen(seen, { ...changes, id: step.id }, (changed, write) =>
          this.workflowTimelineService.updateWorkflow(changed, write, { hoursOf }),
        );
      return [draft, isEmpty(changes) ? nothing : send];
    });
  }

  /** With what is on its way: the next change goes over that. */
  private latestStep(step: WorkflowStepState): WorkflowStepState {
    const known = this.steps.value().find(({ id }) => id === step.id) ?? step;
    const items = known.items?.map((item) => this.latest(item));
    return { ...known, ...changesOf(known, this.stepDrafts.sentTo(step.id)), items };
  }

  private latest(item: RepairItem): RepairItem {
    const lines = this.steps.value().flatMap(({ items }) => items ?? []);
    const known = lines.find(({ id }) => id === item.id) ?? item;
    return { ...known, ...lineChangesOf(known, this.lineDrafts.sentTo(item.id)) };
  }

  /** Those of lines that name nobody else. */
  private givenAway({ items = [], workerId }: WorkflowStepState, mayAsk: MayAsk, next: number | null = null) {
    const nameless = items.filter((item) => !item.workerId);
    return this.whoseHours.givenAway(nameless, workerId, next, this.workerList(), mayAsk);
  }

  // Their lines

  protected isItemEditable(step: WorkflowStepState, item: RepairItem): boolean {
    return this.editedItems().get(step.id) === item.id;
  }

  private setEditedItem(step: WorkflowStepState, id?: number): void {
    this.editedItems.update((items) => new Map(items).set(step.id, id));
  }

  protected async editItem(step: WorkflowStepState, item: RepairItem): Promise<void> {
    if (!this.mayUpdate()) return;
    if (!this.isItemEditable(step, item)) return this.setEditedItem(step, item.id);
    this.setEditedItem(step);
    const isSaved = await this.updateItem(step, item);
    if (!isSaved && this.editedItems().get(step.id) === undefined) this.setEditedItem(step, item.id);
  }

  protected typeItem(item: RepairItem, { below, ...changes }: LineDraft): void {
    const typed = this.lineDrafts.typedInto(item.id);
    this.lineDrafts.type(item.id, below ? { ...changes, below: typed?.below ?? below } : changes, this.latest(item));
  }

  /** Hours that were typed go along. A refused choice goes back to who it was. */
  protected async chooseWorker(step: WorkflowStepState, item: RepairItem, workerId: number): Promise<void> {
    if (!this.mayUpdate()) return;
    const { typedFor } = this.lineDrafts.typedInto(item.id) ?? {};
    const next = typedFor && this.whoseHours.passedOn(this.latest(item), typedFor, workerId, this.repairWorkerId());
    this.typeItem(item, next ? { workerId, typedFor: next } : { workerId });
    if (!(await this.sendItem(step, item))) this.typeItem(item, { workerId: undefined });
  }

  private async updateItem(step: WorkflowStepState, item: RepairItem): Promise<boolean> {
    const problem = lineProblemOf(this.lineDrafts.of(item.id));
    if (problem) return this.tellTime(problem);
    return this.sendItem(step, item);
  }

  private sendItem(step: WorkflowStepState, item: RepairItem): Promise<boolean> {
    return this.save(this.lineDrafts, item.id, async (draft, mayAsk) => {
      if (draft.order) return [draft, () => this.sendOrder(item, draft)];
      const latest = this.latest(item);
      const changes = lineChangesOf(latest, draft);
      const seen = this.lineDrafts.seen(item.id) ?? latest;
      const { hours, typedFor, ...others } = draft;
      const [workers, repairWorkerId] = [this.workerList(), this.repairWorkerId()];
      const about = await this.whoseHours.ask(latest, changes, typedFor, repairWorkerId, workers, mayAsk);
      const send = async () => {
        const answer = changeSeen(seen, { ...changes, id: item.id }, (changed, write) =>
          this.workflowTimelineService.updateWorkflowItem(changed, write, about),
        );
        await Promise.race([answer, this.delivery.whenHeldUp()]);
        await Promise.all([answer, this.saving.run(() => this.followLines(step, mayAsk))]);
      };
      // Hours that can't be read are still to be mended.
      return [isNoNumber(hours) ? others : draft, isEmpty(changes) ? nothing : send];
    });
  }

  private sendOrder({ orderId }: RepairItem, { order, below }: LineDraft): Promise<unknown> {
    return changeSeen({ ...below, id: orderId! }, { ...order, id: orderId! }, (changed, write) =>
      this.workflowTimelineService.updateOrder(orderId!, changed, write),
    );
  }

  /** When one worker does all of a step, it shows that worker too, unless somebody has chosen another one meanwhile. */
  private async followLines({ id }: WorkflowStepState, mayAsk: MayAsk): Promise<void> {
    const step = this.latestStep(this.steps.value().find((other) => other.id === id)!);
    const [ofLines, ...others] = workersOf(step.items!);
    if (!ofLines || others.length || ofLines === step.workerId) return;
    const chosen = this.stepDrafts.typedInto(id)?.workerId;
    const about = chosen ? { hoursOf: await this.givenAway(step, mayAsk, chosen) } : { isOfLines: true };
    const workerId = chosen ?? ofLines;
    const { settle } = this.stepDrafts.send(id, { workerId });
    try {
      await this.workflowTimelineService.updateWorkflow({ id, workerId }, { seen: step }, about);
    } catch (failure) {
      if (!toApiError(failure).theirs) throw failure;
    } finally {
      settle();
    }
  }

  protected async receive(step: WorkflowStepState, item: RepairItem, order: PartOrder): Promise<void> {
    if (!this.mayUpdate()) return;
    this.typeItem(item, { isReceived: true });
    const isSaved = await this.save(this.lineDrafts, item.id, async (draft) => {
      // Two who receive a part at once don't disagree about the time.
      const { timeDone, ...seen } = order;
      const delivery = {
        ...(draft.order?.timeExpected && draft.order),
        status: 'received' as const,
        timeDone: draft.order?.timeDone || timeDone || now(),
      };
      // What the shop took in long ago has no delivery of today.
      const send = () =>
        isIncome(order)
          ? this.workflowTimelineService.updateWorkflowItem({ id: item.id, status: 'CM' }, { seen: item })
          : this.workflowTimelineService.updateOrder(order.id!, delivery, { seen });
      return [draft, send];
    });
    if (!isSaved) this.typeItem(item, { isReceived: undefined });
    else if (this.isItemEditable(step, item)) this.setEditedItem(step);
  }

  // Ways to other screens

  protected openRepair(): void {
    void this.router.navigate(['/main/repair', this.paramsRepairId]);
  }

  protected vehicleShopView(): void {
    this.storage.saveString('workflow', 'true');
    void this.router.navigate(['/main/repair-list']);
  }

  protected configsWorkflow(): void {
    void this.router.navigate(['/main/configs/workflow']);
  }
}
