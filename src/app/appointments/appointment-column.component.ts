import { Component, computed, ElementRef, inject, input, output } from '@angular/core';
import { LocalStorageService } from '#core/storage/local-storage.service';
import type { Appointment } from '#model/appointment';
import { type AppointmentNames, isForCustomer, textsOf } from './appointment-texts';
import { AppointmentsTableItemComponent } from './appointments-table-item.component';
import type { CalendarColumn, CalendarPeriod } from './calendar-column';
import { clockText, type Day, MINUTE, minutesOf, shortDayText, startOf } from './clock';
import { type AppointmentSlot, slotsOf } from './slots';
import { isOpen, type WorkHoursMap } from './work-hours';

/** Where in the calendar somebody points or clicks. */
export interface CalendarPlace {
  slot: AppointmentSlot;
  /** Of the half hour. */
  timeStart: number;
  columnId: number;
  button: HTMLElement;
}

/** One technician or bay on one day. The closed hours are the ground on which the others lie. */
@Component({
  selector: '[kvx-appointment-column]',
  imports: [AppointmentsTableItemComponent],
  templateUrl: './appointment-column.component.html',
  styleUrl: './appointment-column.component.scss',
  host: {
    '[style.--hours]': 'hours()',
    '(click)': 'tell($event, choose)',
    '(pointerover)': "$event.pointerType === 'mouse' && tell($event, point)",
    '(focusin)': 'tell($event, point)',
  },
})
export class AppointmentColumnComponent {
  readonly column = input.required<CalendarColumn>();
  readonly day = input.required<Day>();
  /** None for somebody who has no calendar on that day. */
  readonly appointments = input.required<Appointment[] | undefined>();
  readonly rows = input.required<number[]>();
  readonly workHours = input.required<WorkHoursMap>();
  readonly period = input.required<CalendarPeriod>();
  readonly names = input.required<AppointmentNames>();
  readonly choose = output<CalendarPlace>();
  readonly point = output<CalendarPlace>();
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly country = inject(LocalStorageService).getCountry();

  private readonly slots = computed(() => {
    const appointments = this.appointments();
    return appointments ? slotsOf(this.day(), this.rows(), this.workHours(), appointments) : [];
  });
  /** Some shops close after midnight and open again in the evening. */
  protected readonly hours = computed(() => {
    if (!this.appointments()) return 'none';
    const bands = this.rows().map((row, place) => {
      // On paper the edge of what is transparent would be black.
      const colour = isOpen(this.workHours(), this.day(), row) ? 'var(--surf)' : '#eee';
      return `${colour} calc(${place} * var(--row)) calc(${place + 1} * var(--row))`;
    });
    return `linear-gradient(${bands.join()})`;
  });
  protected readonly items = computed(() => {
    const place = `${this.column().title}, ${shortDayText(this.day(), this.country)}`;
    return this.slots().map((slot) => ({
      slot,
      // A new booking stands where the free half hour was clicked, and has its focus.
      key: slot.row * 100 + slot.lane,
      area: `${slot.row + 1} / span ${slot.span}`,
      look: lookOf(slot),
      name: `${this.describe(slot)}, ${place}`,
    }));
  });

  private describe({ appointment, row }: AppointmentSlot): string {
    if (!appointment) return clockText(this.rows()[row]);
    const { customer, place, status } = textsOf(appointment, this.names());
    const time = clockText(minutesOf(appointment.timeStart));
    return [time, customer, place, status].filter(Boolean).join(', ');
  }

  protected tell(event: Event, output: { emit: (place: CalendarPlace) => void }): void {
    const button = (event.target as Element).closest('button');
    const item = button && this.items()[[...this.element.children].indexOf(button)];
    if (!item) return;
    const timeStart = startOf(this.day()) + this.rows()[item.slot.row] * MINUTE;
    output.emit({ slot: item.slot, timeStart, columnId: this.column().id, button });
  }
}

function lookOf({ appointment }: AppointmentSlot): string {
  if (!appointment) return 'is-no-data';
  return isForCustomer(appointment.workType) ? `is-with-data ${appointment.status}` : 'is-with-data';
}
