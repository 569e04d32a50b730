import { inject, Injectable } from '@angular/core';
import { Router } from '@angular/router';
import { RepairService } from '#core/clients/repair.service';
import { gestureBegan } from '#core/gesture';
import { toApiError } from '#core/http/api-error';
import { Moment } from '#core/moment';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { TranslateService } from '#core/translate/translate.service';
import type { Repair } from '#model/repair';
import { ConfirmService } from '#shared/message/confirm.service';

/** A quote or a repair order for a vehicle, and the way to it. */
@Injectable()
export class NewRepair {
  private readonly repairService = inject(RepairService);
  private readonly storage = inject(LocalStorageService);
  private readonly confirm = inject(ConfirmService);
  private readonly translate = inject(TranslateService);
  private readonly moment = inject(Moment);
  private readonly router = inject(Router);
  private readonly task = injectTask();

  readonly loading = this.task.loading;

  async addQuote(vehicleId: number): Promise<void> {
    const repair = await this.task.run(() => this.repairService.createRepairQuota(this.emptyRepair(vehicleId)));
    if (repair) await this.goToRepair(repair.id);
  }

  async addRepair(vehicleId: number, copyRejected: string): Promise<void> {
    const begun = gestureBegan();
    const made = await this.task.run(() => this.createOnly(vehicleId, begun));
    if (made?.open) return this.offerOpen(made.open, vehicleId, copyRejected);
    if (made?.repair) await this.begin(made.repair, copyRejected, begun);
  }

  /** Two people at the counter may both be asked for it. Whoever has gone on can't choose, and is told. */
  private async createOnly(vehicleId: number, begun: number): Promise<{ repair?: Repair; open?: Repair }> {
    try {
      return { repair: await this.repairService.createRepair(this.emptyRepair(vehicleId), {}, true) };
    } catch (failure) {
      const [open] = toApiError(failure).known ?? [];
      if (!open || !(await this.moment.pauseSince(begun))) throw failure;
      return { open: open as Repair };
    }
  }

  private async offerOpen({ id, invoice }: Repair, vehicleId: number, copyRejected: string): Promise<void> {
    const body = this.translate
      .translateRef('LBL.OWNER_VEHICLE.HAS_OPEN_ORDER')
      .replace('{number}', String(invoice || id));
    const words = { yes: 'LBL.OWNER_VEHICLE.OPEN_IT', no: 'LBL.OWNER_VEHICLE.NEW_REPAIR' };
    const isMeant = await this.confirm.choose('LBL.OWNER_VEHICLE.NEW_REPAIR', body, words);
    if (isMeant) return this.goToRepair(id);
    if (isMeant === null) return;
    const begun = gestureBegan();
    const repair = await this.task.run(() => this.repairService.createRepair(this.emptyRepair(vehicleId)));
    if (repair) await this.begin(repair, copyRejected, begun);
  }

  private async begin(repair: Repair, copyRejected: string, begun: number): Promise<void> {
    if (copyRejected === 'CHECK_COPY') await this.offerRejectedItems(repair.id, begun);
    await this.goToRepair(repair.id);
  }

  private async offerRejectedItems(repairId: number, begun: number): Promise<void> {
    const items = await this.task.run(() => this.repairService.getRejectedItemByRepairId(repairId));
    const question = 'Do you want to copy rejected items from the previous repair';
    if (!items?.length || !(await this.moment.pauseSince(begun))) return;
    if (await this.confirm.confirm('Confirmation', question)) {
      await this.task.run(() => this.repairService.copyRejectedItemsByRepairId(repairId));
    }
  }

  private emptyRepair(vehicleId: number) {
    return { vehicleId, shopId: this.storage.getShopId(), description: '' };
  }

  /** An answer that comes late takes nobody away from another screen. */
  private async goToRepair(id: number): Promise<void> {
    if (!this.moment.isLeft) await this.task.run(() => this.router.navigate(['/main/repair', id]));
  }
}
