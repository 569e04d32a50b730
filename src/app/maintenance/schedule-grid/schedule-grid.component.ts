/*
 * Prepares the schedule for its template: a sliding window over the store's columns, and the rows
 * with their texts. The window starts near the column closest to the car and is moved by `shift`.
 * Only the window's place and the opened rows are kept here; the rest is derived from the store,
 * so what a reload brings shows up by itself. Records are edited in a dialog that is given the
 * same store.
 */
import { BreakpointObserver } from '@angular/cdk/layout';
import { Component, computed, inject, linkedSignal, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { MaintenanceService } from '#core/clients/maintenance.service';
import { DistancePipe } from '#core/distance.pipe';
import { injectNewDay } from '#core/new-day';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import type { MaintenanceItem } from '#model/maintenance';
import { isFinished } from '#model/repair-status';
import { DayPipe } from '#shared/controls/day.pipe';
import { DialogService } from '#shared/dialog/dialog.service';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { MaintenanceStore } from '../maintenance-store';
import { isDue, leftOf, type MileageColumn, nearestTo, type ScheduleRow } from '../schedule';

const PHONE = '(max-width: 700px)';

/** How many of each kind of work there are, as one and as more. */
const kinds: [codes: string[], one: string, more: string][] = [
  [['INSPCT'], 'LBL.MAINTENANCE.INSPECTION', 'LBL.MAINTENANCE.INSPECTIONS'],
  [['RPLC', 'CHANGE'], 'LBL.MAINTENANCE.REPLACEMENT', 'LBL.MAINTENANCE.REPLACEMENTS'],
];

/** The schedule: a row for each interval, a column for each mileage at which something is due. */
@Component({
  selector: 'kvx-schedule-grid',
  imports: [DayPipe, DistancePipe, IconButtonComponent, IconComponent, LabelEditComponent, RouterLink, TranslatePipe],
  templateUrl: './schedule-grid.component.html',
  styleUrl: './schedule-grid.component.scss',
  host: { class: 'card flush' },
})
export class ScheduleGridComponent {
  protected readonly store = inject(MaintenanceStore);
  private readonly storage = inject(LocalStorageService);
  private readonly translate = inject(TranslateService);
  private readonly maintenance = inject(MaintenanceService);
  private readonly dialogs = inject(DialogService);

  protected readonly today = injectNewDay();
  protected readonly distanceUnit = this.storage.getDistanceUnit();
  /**
   * Imported functions are handed on as fields because a template reaches only the members of its
   * class.
   */
  protected readonly isDue = isDue;
  protected readonly leftOf = leftOf;
  protected readonly isFinished = computed(() => isFinished(this.store.repair()));

  // The window

  private readonly media = toSignal(inject(BreakpointObserver).observe(PHONE));
  /**
   * As long as the observer has given no value, the screen counts as wide.
   */
  private readonly isPhone = computed(() => !!this.media()?.matches);
  private readonly width = computed(() => (this.isPhone() ? 3 : 7));
  /** It begins a little before the car. */
  private readonly first = linkedSignal(() => {
    // Whenever the odometer, the columns or the kind of screen change, this runs again and the
    // window returns to the car, whatever `shift` had done. Without columns the place is -1, which
    // `inside` raises to 0.
    const nearest = nearestTo(this.store.odometer(), this.store.columns());
    // With the nearest column at place 20 of 100, a wide screen shows places 18 to 24 and a phone
    // 19 to 21.
    return this.inside(nearest - (this.isPhone() ? 1 : 2));
  });
  protected readonly shown = computed(() => this.store.columns().slice(this.first(), this.first() + this.width()));

  private inside(place: number): number {
    // The last window stays full: of 40 columns, 7 wide, it starts at 33 at the latest. With fewer
    // columns than the width that limit is negative, so the maximum with 0 has to be taken last.
    return Math.max(0, Math.min(place, this.store.columns().length - this.width()));
  }

  protected shift(step: number): void {
    // At either end a further step changes nothing.
    this.first.update((first) => this.inside(first + step));
  }

  // Rows

  protected readonly rows = computed(() =>
    this.store.rows().map((row, place, rows) => ({
      row,
      isFirst: row.mileage !== rows[place - 1]?.mileage,
      summary: this.summaryOf(row.items),
      interval: this.maintenance.intervalText({ intervalMileage: row.mileage, intervalMonth: row.months }),
    })),
  );
  /**
   * Holds keys and not rows, since the store builds new row objects after each load and an opened
   * row would not be found again.
   */
  private readonly opened = signal<readonly string[]>([]);

  /** Such as "2 inspections, 1 replacement". */
  private summaryOf(items: MaintenanceItem[]): string {
    const counts = kinds.map(([codes, one, more]) => {
      // An operation counts once within a kind, however many of its codes match, but one with
      // codes of both kinds would count in each.
      const count = items.filter(({ actionId }) => codes.some((code) => actionId.includes(code))).length;
      return [count, count === 1 ? one : more] as const;
    });
    // Whatever matches no kind is still counted, so no operation is missing from the summary.
    const others = items.filter(
      ({ actionId }) => !kinds.some(([codes]) => codes.some((code) => actionId.includes(code))),
    );
    counts.push([others.length, others.length === 1 ? 'LBL.MAINTENANCE.OTHER' : 'LBL.MAINTENANCE.OTHERS']);
    // Kinds without operations are left out: three inspections and one other operation give two
    // parts, not three.
    return counts
      .filter(([count]) => count)
      .map(([count, label]) => `${count} ${this.translate.translateRef(label)}`)
      .join(', ');
  }

  /**
   * The last part is needed because two rows may have the same miles and months, one that recurs
   * and one that is done once.
   */
  private keyOf = ({ mileage, months, isRecurring }: ScheduleRow) => `${mileage} ${months} ${isRecurring}`;

  protected isOpen(row: ScheduleRow): boolean {
    return this.opened().includes(this.keyOf(row));
  }

  protected toggle(row: ScheduleRow): void {
    const key = this.keyOf(row);
    // Both ways make a new array; the same one changed in place would not count as a change of the
    // signal.
    this.opened.update((keys) => (keys.includes(key) ? keys.filter((other) => other !== key) : [...keys, key]));
  }

  protected namesOf(items: MaintenanceItem[]): string {
    return items.map(({ action, item }) => `${action} ${item}`).join(', ');
  }

  protected whenOf({ frequency }: MaintenanceItem): string {
    // 4 is what the schedule takes as recurring, and such an operation gets no text of its own.
    return frequency === 4 ? '' : this.maintenance.textOfFrequency(frequency);
  }

  // Records

  protected isOwn({ record }: MileageColumn): boolean {
    // For a car that is only looked up there is no repair, so no record counts as its own.
    return !!record && record.id === this.store.repair()?.id;
  }

  /** Another shop's repair can't be opened. */
  protected repairOf({ id, shopId }: NonNullable<MileageColumn['record']>): unknown[] | null {
    return shopId === this.storage.getShopId() ? ['/main/repair', id] : null;
  }

  /**
   * Needs no answer from the dialog: changed records arrive through the store's reload.
   */
  protected async editHeader(column: MileageColumn): Promise<void> {
    const { store } = this;
    await this.dialogs.open(
      () => import('../record-dialog/record-dialog.component').then((module) => module.RecordDialogComponent),
      { inputs: { column, store }, size: 'modal-sm' },
    );
  }
}
