import { DialogRef } from '@angular/cdk/dialog';
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { format } from 'date-fns/format';
import { DistancePipe } from '#core/distance.pipe';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import type { MaintenanceStore } from '../maintenance-store';
import type { MileageColumn } from '../schedule';

/** Notes that the maintenance of a mileage was done, here or elsewhere, and when. */
@Component({
  selector: 'kvx-record-dialog',
  imports: [DialogFrameComponent, DistancePipe, IconComponent, LabelEditComponent],
  template: `
    <kvx-dialog-frame
      icon="check_circle"
      [title]="column().record ? 'LBL.MAINTENANCE.CHANGE_RECORD' : 'LBL.MAINTENANCE.ADD_RECORD'"
    >
      <div class="fields">
        <label class="field">
          <span class="label"><kvx-label-edit ref="LBL.MAINTENANCE.DONE_ON" /></span>
          <input #field type="date" [max]="today" [value]="day()" (input)="day.set(field.value)" />
        </label>
        <div class="field">
          <span class="label"><kvx-label-edit ref="LBL.MAINTENANCE.MILEAGE" /></span>
          <strong>{{ column().mileage | distance }} {{ distanceUnit }}</strong>
        </div>
      </div>
      @if (column().record) {
        <button type="button" dialogFooter class="text danger" [disabled]="store().isWorking()" (click)="remove()">
          <kvx-icon name="delete" /><kvx-label-edit ref="LBL.MAIN.DEL_BTN" />
        </button>
      }
      <button type="button" dialogFooter class="filled" [disabled]="!day() || store().isWorking()" (click)="confirm()">
        <kvx-label-edit ref="LBL.MAIN.SAVE_BTN" />
      </button>
    </kvx-dialog-frame>
  `,
  styles: `
    .field {
      flex: 0 1 170px;
    }
    strong {
      line-height: var(--control);
    }
    .danger {
      margin-right: auto;
    }
  `,
})
export class RecordDialogComponent {
  readonly column = input.required<MileageColumn>();
  readonly store = input.required<MaintenanceStore>();
  private readonly dialog = inject(DialogRef);
  protected readonly distanceUnit = inject(LocalStorageService).getDistanceUnit();
  protected readonly today = format(new Date(), 'yyyy-MM-dd');
  protected readonly day = linkedSignal(() => format(this.column().record?.timeEnded ?? new Date(), 'yyyy-MM-dd'));
  /** At noon it is that day wherever it is read. */
  private readonly date = computed(() => new Date(`${this.day()}T12:00`));

  protected async confirm(): Promise<void> {
    const [column, store] = [this.column(), this.store()];
    const isSaved = await (column.record
      ? store.changeRecord(column, this.date())
      : store.addRecord(column, this.date()));
    if (isSaved) this.dialog.close();
  }

  protected async remove(): Promise<void> {
    if (await this.store().removeRecord(this.column())) this.dialog.close();
  }
}
