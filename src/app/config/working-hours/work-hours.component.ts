import { Component, computed, inject, signal } from '@angular/core';
import { form, FormField } from '@angular/forms/signals';
import { ShopService } from '#core/clients/shop.service';
import { PermissionService } from '#core/permission/permission.service';
import type { WriteOptions } from '#core/http/request-id';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { ToastService } from '#core/toast/toast.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { readTime } from '#model/days';
import { type DayCode, dayCodes, type ShopTimetable, type ShopWorkDay } from '#model/shop';
import { AppSection } from '#model/worker';
import { EmptyComponent } from '#shared/controls/empty.component';
import { FieldComponent } from '#shared/controls/field.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { SelectsAllDirective } from '#shared/controls/selects-all.directive';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { MessageModalService } from '#shared/message/message-modal.service';
import { injectSettings } from '../settings';
import { type Clock, to12h } from './time-rules';

/** A field for each time, so that two people may change two days at once. */
type HoursForm = Record<`${DayCode}${'Open' | 'Close'}`, string> & { holiday: string };

const DEFAULT_DAYS: readonly DayCode[] = ['MO', 'TU', 'WE', 'TH', 'FR'];

/** When the shop is open. Appointments are laid out by it. */
@Component({
  selector: 'kvx-work-hours',
  imports: [
    EmptyComponent,
    FieldComponent,
    FormField,
    IconButtonComponent,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    SelectsAllDirective,
    TranslatePipe,
  ],
  templateUrl: './work-hours.component.html',
  styleUrl: './work-hours.component.scss',
})
export class WorkHoursComponent {
  private readonly shopService = inject(ShopService);
  private readonly permissions = inject(PermissionService);
  private readonly messages = inject(MessageModalService);
  private readonly toast = inject(ToastService);

  private readonly clock: Clock = inject(LocalStorageService).getCountry() === 'US' ? 12 : 24;
  protected readonly example = this.clock === 12 ? ['9:00 am', '3:00 pm'] : ['09:00', '15:00'];

  protected readonly timetable = injectSettings('hours', {
    initial: this.formOf([], null),
    load: () => this.shopService.loadWorkingHours(),
    read: ({ workHours, holiday }: ShopTimetable) => this.formOf(workHours, holiday),
    update: (stored, changes, write) => this.send(stored, changes, write),
    isValid: () => this.validate(),
  });
  protected readonly hoursForm = form(this.timetable.record.form.value);
  protected readonly saveButtonClicked = signal(false);
  protected readonly days = computed(() => {
    const { form, refused, stored } = this.timetable.record;
    const times = form.value();
    return dayCodes.map((code) => {
      const [open, close] = [times[`${code}Open`], times[`${code}Close`]];
      const [isOpenWrong, isCloseWrong] = [open, close].map((time) => !!time && !readTime(time));
      const isHalf = !open !== !close;
      const error =
        isOpenWrong || isCloseWrong ? 'SHOP.ERROR.INVALID_TIME' : isHalf ? 'SHOP.ERROR.SPECIFY_BOTH_HOURS' : '';
      const isRefused = `${code}Open` in refused() || `${code}Close` in refused();
      const theirs = isRefused && stored()?.workHours.find(({ dayCode }) => dayCode === code);
      return {
        code,
        open: this.hoursForm[`${code}Open`],
        close: this.hoursForm[`${code}Close`],
        isClosed: !open && !close,
        isOpenWrong: isOpenWrong || (isHalf && !open),
        isCloseWrong: isCloseWrong || (isHalf && !close),
        error: error || (theirs ? 'RECORD.ERROR.CHANGED_MEANWHILE' : ''),
        theirs: theirs && [theirs.openTime, theirs.closeTime].flatMap((time) => this.show(time) || []).join(' – '),
      };
    });
  });

  private show(time: string | null | undefined): string {
    return this.clock === 12 ? to12h(time) : (time ?? '');
  }

  private formOf(workHours: ShopWorkDay[], holiday: string | null): HoursForm {
    const times = dayCodes.flatMap((code) => {
      const day = workHours.find(({ dayCode }) => dayCode === code);
      return [
        [`${code}Open`, this.show(day?.openTime)],
        [`${code}Close`, this.show(day?.closeTime)],
      ];
    });
    return { ...Object.fromEntries(times), holiday: holiday ?? '' } as HoursForm;
  }

  private readonly worstError = computed(() => {
    const errors = this.days().map(({ error }) => error);
    return ['SHOP.ERROR.INVALID_TIME', 'SHOP.ERROR.SPECIFY_BOTH_HOURS'].find((error) => errors.includes(error));
  });

  private validate(): boolean {
    this.saveButtonClicked.set(true);
    return !this.worstError();
  }

  /** Only the times that were changed: others may be changing theirs. */
  private send(
    stored: ShopTimetable,
    changes: Partial<HoursForm>,
    write: WriteOptions,
  ): Promise<ShopTimetable | undefined> {
    const timeOf = (field: keyof HoursForm, isLikely?: (time: string) => boolean) => {
      const typed = changes[field];
      if (typed === undefined) return undefined;
      return typed ? readTime(typed, isLikely) : null;
    };
    const workHours = stored.workHours.flatMap(({ id, dayCode }) => {
      const openTime = timeOf(`${dayCode}Open`);
      const opening = openTime ?? stored.workHours.find((day) => day.dayCode === dayCode)?.openTime ?? '';
      // Who opens at 8 and closes at 5 does so in the afternoon.
      const closing = timeOf(`${dayCode}Close`, (time) => time > opening.padStart(5, '0'));
      const closeTime = closing === '00:00' ? '24:00' : closing;
      if (openTime === undefined && closeTime === undefined) return [];
      const [usOpenTime, usCloseTime] = [openTime, closeTime].map((time) => time && to12h(time));
      return { id, dayCode, openTime, closeTime, usOpenTime, usCloseTime } as ShopWorkDay;
    });
    const { holiday: _seen, ...week } = stored;
    const holiday = 'holiday' in changes && { holiday: changes.holiday || null };
    return this.shopService.updateWorkingHours({ ...week, workHours, ...holiday }, write);
  }

  protected async update(event?: Event): Promise<void> {
    event?.preventDefault();
    if (!this.permissions.canUpdate(AppSection.CONFIGURATIONS)) return;
    if (await this.timetable.save()) this.toast.successPopup('LBL.MAIN.SAVED_DATA_BTN');
    else if (this.worstError()) this.messages.error('Error', this.worstError()!);
  }

  protected async setDefault(): Promise<void> {
    if (!this.permissions.canUpdate(AppSection.CONFIGURATIONS)) return;
    const week = DEFAULT_DAYS.map((dayCode) => ({ dayCode, openTime: '09:00', closeTime: '15:00' }));
    this.timetable.record.form.value.set(this.formOf(week, null));
    await this.update();
  }

  protected erase(code: DayCode): void {
    this.timetable.record.form.value.update((times) => ({ ...times, [`${code}Open`]: '', [`${code}Close`]: '' }));
  }
}
