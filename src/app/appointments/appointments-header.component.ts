import { Component, computed, inject, input, output } from '@angular/core';
import { longDayText } from '#core/day-names';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import type { CalendarColumn, CalendarPeriod, CalendarType } from './calendar-column';
import { type Day, injectToday, shortDayText } from './clock';

/** What the calendar shows, and the ways to another day, week or column. */
@Component({
  selector: 'kvx-appointments-header',
  imports: [IconButtonComponent, IconComponent, LabelEditComponent],
  templateUrl: './appointments-header.component.html',
  styleUrl: './appointments-header.component.scss',
  host: { '[class.week]': 'isWeek()' },
})
export class AppointmentsHeaderComponent {
  readonly currentDate = input.required<Day>();
  readonly period = input.required<CalendarPeriod>();
  readonly type = input.required<CalendarType>();
  /** The shown days. */
  readonly days = input.required<Day[]>();
  /** The shown columns. */
  readonly columns = input.required<CalendarColumn[]>();
  readonly currentWorkerIndex = input.required<number>();
  /** Of all columns. */
  readonly count = input.required<number>();

  readonly changeDay = output<'prev' | 'next'>();
  readonly changePeriod = output<CalendarPeriod>();
  readonly changeType = output<CalendarType>();
  readonly changeWorkerIndex = output<number>();
  readonly setNewDate = output<Day>();

  protected readonly today = injectToday();
  protected readonly isWeek = computed(() => this.period() === 'week');
  protected readonly title = computed(() => longDayText(this.currentDate(), this.country));
  private readonly country = inject(LocalStorageService).getCountry();
  protected readonly shortDayText = (day: Day) => shortDayText(day, this.country);
}
