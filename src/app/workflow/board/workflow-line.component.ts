import { CdkConnectedOverlay, CdkOverlayOrigin } from '@angular/cdk/overlay';
import { Component, computed, inject, input, output, signal, viewChild } from '@angular/core';
import { Router, RouterLink } from '@angular/router';
import { WorkflowListService } from '#core/clients/workflow-list.service';
import { PlatformService } from '#core/device/platform.service';
import { toApiError } from '#core/http/api-error';
import { PermissionService } from '#core/permission/permission.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { personName } from '#model/names';
import type { RepairStatus } from '#model/repair';
import { isFinished } from '#model/repair-status';
import type { ProcessRepair } from '#model/shop';
import { AppSection, type Worker } from '#model/worker';
import type { WorkflowStepState } from '#model/workflow';
import { ShopTimePipe } from '#shared/controls/shop-time.pipe';
import { MoneyDisplayPipe } from '#shared/controls/money-display.pipe';
import { PopoverDirective } from '#shared/controls/popover.directive';
import { IconComponent } from '#shared/icon/icon.component';
import { PhonePipe } from '#shared/phone/phone.pipe';
import { ChosenDirective } from '#shared/repair/chosen.directive';
import { WhoseHours } from '#shared/repair/whose-hours';
import { carText } from '../filter';
import { namingStatuses, type ShownStep, trackOf } from './steps';
import { WorkflowStatusComponent } from './workflow-status.component';

/** One repair on its way through the seven steps. */
@Component({
  selector: 'kvx-workflow-line',
  imports: [
    CdkConnectedOverlay,
    CdkOverlayOrigin,
    ChosenDirective,
    IconComponent,
    MoneyDisplayPipe,
    PhonePipe,
    PopoverDirective,
    RouterLink,
    ShopTimePipe,
    TranslatePipe,
    WorkflowStatusComponent,
  ],
  templateUrl: './workflow-line.component.html',
  styleUrl: './workflow-line.component.scss',
  host: {
    role: 'listitem',
    '[class.raceWarningBackground]': '!!track().lateness',
    '[class.raceAlertBackground]': "track().lateness === 'alert'",
    '[class.isOpen]': 'popup()?.isOpen()',
  },
})
export class WorkflowLineComponent {
  readonly race = input.required<ProcessRepair>();
  readonly shopWorkers = input<Worker[]>([]);
  /** What has changed of the repair. */
  readonly changed = output<Partial<ProcessRepair>>();

  private readonly workflowListService = inject(WorkflowListService);
  private readonly permissions = inject(PermissionService);
  private readonly storage = inject(LocalStorageService);
  private readonly router = inject(Router);
  private readonly toast = inject(ToastService);
  private readonly whoseHours = inject(WhoseHours);
  protected readonly saving = injectTask();
  protected readonly popup = viewChild(PopoverDirective);

  /** The app has no mouse that could rest on a step. */
  private readonly isDevice = inject(PlatformService).isDevice();
  protected readonly rested = signal<{ place: number; cell: CdkOverlayOrigin } | undefined>(undefined);
  protected readonly statuses = namingStatuses;
  protected readonly isFinished = isFinished;
  protected readonly track = computed(() => trackOf(this.race(), Date.now()));
  protected readonly car = computed(() => carText(this.race().modelYear, this.race().modelMake, this.race().modelName));
  protected readonly owner = computed(() => [this.race().firstName, this.race().lastName].filter(Boolean).join(' '));
  protected readonly phone = computed(() => (this.race().phone?.includes('T-') ? '' : this.race().phone));
  protected readonly dates = computed(() => {
    const [, check, , delivery, , , finished] = this.track().steps;
    const timeOf = ({ timeDone, timeExpected }: ShownStep) => timeDone || timeExpected;
    return [
      { time: timeOf(check), steps: [1, 2] },
      { time: timeOf(delivery), steps: [3, 4] },
      { time: finished.timeStart, steps: [5] },
    ];
  });

  protected rest(place: number, cell: CdkOverlayOrigin): void {
    if (!this.isDevice) this.rested.set({ place, cell });
  }

  protected timesOf({ timeStart, timeExpected, timeDone }: ShownStep) {
    return [
      { label: 'LBL.REPORT.START', time: timeStart },
      { label: 'LBL.RACES.EXPECTED', time: timeExpected },
      { label: 'LBL.RACES.DONE', time: timeDone },
    ].filter(({ time }) => time);
  }

  // Its technician

  /** A refused choice goes back to who it was, or to whom a colleague has given the step meanwhile. */
  protected async updateWorker(select: HTMLSelectElement): Promise<void> {
    const { id, workerId: former, items = [] } = this.track().current ?? {};
    const given = await this.saving.run(async () => {
      if (!id || !this.permissions.canUpdate(AppSection.QUOTAS_AND_REPAIRS)) return undefined;
      const workerId = Number(select.value);
      const nameless = items.filter((item) => !item.workerId);
      const hoursOf = await this.whoseHours.givenAway(nameless, former, workerId, this.shopWorkers());
      try {
        const seen = { id, workerId: former };
        return { steps: await this.workflowListService.updateWorkflow({ id, workerId }, { seen }, hoursOf), workerId };
      } catch (failure) {
        const error = toApiError(failure);
        const theirs = error.theirs as Partial<WorkflowStepState> | undefined;
        if (!theirs) throw error;
        const name = personName(this.shopWorkers().find((worker) => worker.id === theirs.workerId));
        this.toast.errorPopupApi({ ...error, theirs: { name } });
        return { workerId: theirs.workerId ?? null };
      }
    });
    const { workerId = former ?? null } = given ?? {};
    select.value = String(workerId ?? '');
    if (!given) return;
    const workflowList =
      given.steps ?? this.race().workflowList?.map((step) => (step.id === id ? { ...step, workerId } : step));
    this.changed.emit({ workflowList });
  }

  // Its status

  protected workflowStatusModalHide(): void {
    this.popup()?.close();
  }

  protected readonly moveTo = async (status: RepairStatus): Promise<void> => {
    this.changed.emit({ status });
    const { repairId } = this.race();
    const workflowList = await this.saving.run(() => this.workflowListService.getWorkflowByRepairId(repairId));
    if (workflowList) this.changed.emit({ workflowList });
  };

  protected closeWorkflowStatus(isToTimeline: boolean): void {
    this.popup()?.close();
    if (!isToTimeline) return;
    this.returnToBoard();
    void this.router.navigate(this.timeline());
  }

  // Ways to other screens

  protected readonly timeline = computed(() => ['/main/workflowTimeline', this.race().repairId]);

  /** The way back leads there again. */
  protected returnToBoard(): void {
    this.storage.saveString('workflow', 'true');
  }
}
