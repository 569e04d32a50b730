import { inject, Injectable } from '@angular/core';
import type { VehicleInspection } from '#model/inspection';
import { DialogService } from '../dialog/dialog.service';
import { RepairStore } from '#shared/repair/repair-store';
import { NewLineStore } from './new-line-store';
import { formatNumber } from './rules/line-numbers';

/** A line of inspection follows one of the shop's templates. */
@Injectable()
export class InspectionChoice {
  private readonly repair = inject(RepairStore);
  private readonly newLine = inject(NewLineStore);
  private readonly dialogs = inject(DialogService);

  /** Undefined when nothing was chosen. Only a car has readings to choose. */
  choose(): Promise<VehicleInspection | undefined> {
    const { id, vehicleId } = this.repair.repair()!;
    return this.dialogs.open<unknown, VehicleInspection>(
      () =>
        import('../select-diagnostic/select-diagnostic-modal.component').then(
          (module) => module.SelectDiagnosticModalComponent,
        ),
      { inputs: { repairId: id, vehicleId: this.repair.isTemplate() ? undefined : vehicleId }, size: 'modal-lg' },
    );
  }

  /** False when nothing was chosen. A reading has a screen of its own. */
  async fillNewLine(): Promise<boolean> {
    const template = await this.newLine.handOver(() => this.choose());
    if (!template) return false;
    const { workDescription } = this.newLine.form();
    this.newLine.inspectionId.set(template.id);
    this.newLine.change({
      workDescription: workDescription ? `${workDescription} (${template.title})` : (template.title ?? ''),
      workHours: formatNumber(template.hours),
      workPrice: formatNumber(template.price),
    });
    return true;
  }
}
