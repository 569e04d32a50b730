/*
 * Asks for the day on which the maintenance of one column was done and hands it to the store. A
 * column that has a record gets it changed or removed, one without gets a new record. The dialog
 * closes only once the store answers true, so after a refusal it stays open with the day that was
 * picked.
 */
import { DialogRef } from '@angular/cdk/dialog';
import { Component, inject, input, linkedSignal } from '@angular/core';
import { format } from 'date-fns/format';
import { DistancePipe } from '#core/distance.pipe';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { DAY_FORMAT, DayFieldComponent, readDay } from '#shared/controls/day-field.component';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import type { MaintenanceStore } from '../maintenance-store';
import type { MileageColumn } from '../schedule';

/** Notes that the maintenance of a mileage was done, here or elsewhere, and when. */
@Component({
  selector: 'kvx-record-dialog',
  imports: [DayFieldComponent, DialogFrameComponent, DistancePipe, IconComponent, LabelEditComponent],
  template: `
    <form novalidate (submit)="confirm($event)">
      <kvx-dialog-frame
        icon="check_circle"
        [title]="column().record ? 'LBL.MAINTENANCE.CHANGE_RECORD' : 'LBL.MAINTENANCE.ADD_RECORD'"
      >
        <div class="fields">
          <div class="field">
            <span class="label"><kvx-label-edit ref="LBL.MAINTENANCE.DONE_ON" /></span>
            <kvx-day-field label="LBL.MAINTENANCE.DONE_ON" [day]="day()" (picked)="day.set($event)" />
          </div>
          <div class="field">
            <span class="label"><kvx-label-edit ref="LBL.MAINTENANCE.MILEAGE" /></span>
            <strong>{{ column().mileage | distance }} {{ distanceUnit }}</strong>
          </div>
        </div>
        @if (column().record) {
          <button
            type="button"
            dialogFooter
            data-aimed
            class="text danger"
            [disabled]="store().isWorking()"
            (click)="remove()"
          >
            <kvx-icon name="delete" /><kvx-label-edit ref="LBL.MAIN.DEL_BTN" />
          </button>
        }
        <button type="submit" dialogFooter class="filled" [disabled]="store().isWorking()">
          <kvx-label-edit ref="LBL.MAIN.SAVE_BTN" />
        </button>
      </kvx-dialog-frame>
    </form>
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
  /**
   * The store is provided by the screen's component and not in root, so whoever opens the dialog
   * passes its own instance.
   */
  readonly store = input.required<MaintenanceStore>();
  private readonly dialog = inject(DialogRef);
  protected readonly distanceUnit = inject(LocalStorageService).getDistanceUnit();
  /**
   * Starts at the end of the record, or at today when there is no record or it has no end. A
   * picked day replaces it until another column comes in.
   */
  protected readonly day = linkedSignal(() => format(this.column().record?.timeEnded ?? new Date(), DAY_FORMAT));

  protected async confirm(event: Event): Promise<void> {
    // Without this the browser would send the form itself and load the page anew.
    event.preventDefault();
    // The form is marked novalidate, so the browser holds nothing back on submit and the fields
    // must be checked here.
    if (!(event.target as HTMLFormElement).checkValidity()) return;
    const [column, store] = [this.column(), this.store()];
    // At noon it is that day wherever it is read.
    const date = new Date(readDay(this.day()).setHours(12));
    // A change sends the date as the end of the record and nothing else happens to its lines,
    // while a new record gets it as its start and is then filled with what is due in the column.
    const isSaved = await (column.record ? store.changeRecord(column, date) : store.addRecord(column, date));
    if (isSaved) this.dialog.close();
  }

  protected async remove(): Promise<void> {
    // The buttons are disabled while the store works, so a second press can't send the same
    // removal again.
    if (await this.store().removeRecord(this.column())) this.dialog.close();
  }
}
