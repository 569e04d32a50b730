import { Component, computed, DestroyRef, effect, inject, input, output, signal, untracked } from '@angular/core';
import { Router } from '@angular/router';
import { lastOf } from '#core/clients/repair-item.service';
import { RepairService } from '#core/clients/repair.service';
import { VehicleService } from '#core/clients/vehicle.service';
import { gestureBegan } from '#core/gesture';
import { PermissionService } from '#core/permission/permission.service';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import type { RepairItem, RepairOrderStatus, RepairStatus } from '#model/repair';
import { isFinished } from '#model/repair-status';
import type { ProcessRepair } from '#model/shop';
import { AppSection } from '#model/worker';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { DialogService } from '#shared/dialog/dialog.service';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LineOrders } from '#shared/lines/line-orders';
import { injectMayDo } from '#shared/lines/refused-line';
import { nextStatus, statusLabel } from '#shared/lines/rules/line-status';
import { injectFinishNotice } from '#shared/repair/finish-notice';
import { RepairStore } from '#shared/repair/repair-store';
import { StatusObstacles } from '#shared/repair/status-obstacles';
import { hasUndecided, linesFor, neighboursOf } from './status-rules';
import { allSteps } from './steps';

/** Moves a repair through its statuses, and its lines through theirs. */
@Component({
  selector: 'kvx-workflow-status',
  imports: [EmptyComponent, IconButtonComponent, IconComponent, LoadingSpinnerComponent, TranslatePipe],
  providers: [LineOrders, RepairStore, StatusObstacles],
  templateUrl: './workflow-status.component.html',
  styleUrl: './workflow-status.component.scss',
})
export class WorkflowStatusComponent {
  readonly currentRepair = input.required<ProcessRepair>();
  /** True leads to the repair's timeline. */
  readonly onCloseWorkflowStatus = output<boolean>();
  /** The status that was saved; nothing when all stays as it was. */
  readonly onWorkflowStatusModalHide = output<RepairStatus | undefined>();
  /** Called whenever the repair stands elsewhere; answers may come after the popup was closed. */
  readonly moved = input.required<(status: RepairStatus) => unknown>();

  private readonly store = inject(RepairStore);
  private readonly obstacles = inject(StatusObstacles);
  private readonly repairService = inject(RepairService);
  private readonly vehicles = inject(VehicleService);
  private readonly orders = inject(LineOrders);
  private readonly mayDo = injectMayDo();
  private readonly permissions = inject(PermissionService);
  private readonly storage = inject(LocalStorageService);
  private readonly translate = inject(TranslateService);
  private readonly dialogs = inject(DialogService);
  private readonly router = inject(Router);
  private readonly task = injectTask();
  private readonly notice = injectFinishNotice();

  protected readonly repair = this.store.repair;
  protected readonly failed = signal(false);
  protected readonly isMoving = signal(false);
  private readonly listed = computed(() => linesFor(this.repair()?.status, this.store.items()));
  protected readonly lines = computed(() => this.listed().filter(({ type }) => type !== 'GH'));
  protected readonly neighbours = computed(() =>
    neighboursOf(this.repair()?.status, allSteps(this.currentRepair().workflowList)),
  );
  private isClosed = false;

  constructor() {
    inject(DestroyRef).onDestroy(() => (this.isClosed = true));
    const opening = effect(() => {
      const { repairId } = this.currentRepair();
      opening.destroy();
      void untracked(() => this.open(repairId));
    });
    this.store.events.subscribe((event) => {
      if (event.kind === 'STATUS_MOVED') this.moved()(event.to);
    });
  }

  protected async open(id = this.currentRepair().repairId): Promise<void> {
    this.failed.set(false);
    const repair = await this.task.run(() => this.repairService.getRepairById(id));
    if (!repair) return this.failed.set(true);
    this.store.show(repair);
    if (repair.status !== this.currentRepair().status) this.moved()(repair.status);
  }

  // The repair

  protected async moveTo(status: RepairOrderStatus): Promise<void> {
    if (this.isMoving()) return;
    this.isMoving.set(true);
    const result = await this.move(status);
    this.isMoving.set(false);
    if (result === 'failed' || this.isClosed) return;
    this.onWorkflowStatusModalHide.emit(result === 'saved' ? this.repair()!.status : undefined);
  }

  private async move(target: RepairOrderStatus): Promise<'saved' | 'dropped' | 'failed'> {
    const { status: former, id } = this.repair()!;
    const begun = gestureBegan();
    if (!this.permissions.canUpdate(AppSection.QUOTAS_AND_REPAIRS)) return 'failed';
    // A popup that was left open may show where the car stood an hour ago: it shows where it is, and takes it nowhere.
    const now = (await this.look()) ?? former;
    if (now !== former) {
      this.moved()(now);
      return 'failed';
    }
    const about = await this.obstacles.clear(target, begun);
    if (!about) return about === false ? 'dropped' : 'failed';
    await this.store.saveChanges();
    // The approval of a line was refused.
    if (this.obstacles.to(target).includes('NOT_APPROVED')) return 'failed';

    const isInspected =
      target === 'C' && former === 'D' && this.listed().some(({ type }) => ['LD', 'OD'].includes(type));
    const isOver = isFinished({ status: target });
    const isUndecided = isOver && (await this.hasOpenRequests());
    const before = this.store.items();
    // The answer may have been lost on its way: then the repair has moved all the same.
    if (
      !(await this.store.change({ status: target }, {}, { ...about, isInspected, last: lastOf(this.store.items()) })) &&
      (await this.look()) !== target
    )
      return 'failed';
    this.moved()(this.repair()!.status);
    if (isOver) {
      await this.look();
      if (isUndecided) void this.askForRequests(id, this.notice.news(before).body);
      else this.notice.tell(before);
    }
    return 'saved';
  }

  /** Where it stands now; undefined when nobody can say. */
  private async look(): Promise<RepairStatus | undefined> {
    const repair = await this.repairService.getRepairById(this.repair()!.id).catch(() => undefined);
    if (repair) this.store.show(repair);
    return repair?.status;
  }

  private async hasOpenRequests(): Promise<boolean> {
    const { id, vehicleId } = this.repair()!;
    if (!vehicleId) return false;
    return hasUndecided((await this.task.run(() => this.vehicles.getIncompleteConcern(id, vehicleId))) ?? []);
  }

  /** The repair is finished, but nobody has said what became of everything that was asked for. */
  private async askForRequests(repairId: number, news: string): Promise<void> {
    const content = `${news}<p>${this.translate.translateRef('LBL.RACES.OPEN_REQUESTS')}</p>`;
    await this.dialogs.open(
      () => import('#shared/message/message-modal.component').then((module) => module.MessageModalComponent),
      { size: 'modal-sm', inputs: { infoData: { title: 'LBL.MAIN.INFO', content, type: 'info' } } },
    );
    this.storage.saveString('workflow', 'true');
    await this.router.navigate(['/main/repair', repairId]);
  }

  // Its lines

  protected async updateStatus(item: RepairItem): Promise<void> {
    if (!this.permissions.canUpdate(AppSection.QUOTAS_AND_REPAIRS)) return;
    const status = nextStatus(item, this.repair()!.status);
    if (!(await this.mayDo(item, status)) || !(await this.orders.isBought(item, status))) return;
    const saved = await this.store.changeItem(item, { status });
    if (saved) await this.orders.follow(saved);
  }

  protected labelOf({ type, status }: RepairItem): string {
    return statusLabel(type, status);
  }
}
