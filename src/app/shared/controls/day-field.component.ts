import { Component, computed, inject, input, output } from '@angular/core';
import { format } from 'date-fns/format';
import { isValid } from 'date-fns/isValid';
import { parse } from 'date-fns/parse';
import { ToastService } from '#core/toast/toast.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { MomentPickerComponent } from './moment-picker.component';

export const DAY_FORMAT = 'MM-dd-yyyy';
export const readDay = (text: string) => parse(text, DAY_FORMAT, new Date(2000, 0));

/** A day written MM-dd-yyyy, typed or picked. */
@Component({
  selector: 'kvx-day-field',
  imports: [MomentPickerComponent, TranslatePipe],
  template: `
    <input
      #field
      type="text"
      autocomplete="off"
      inputmode="numeric"
      [placeholder]="placeholder()"
      [value]="day()"
      [attr.aria-label]="label() | translate"
      (change)="read(field)"
    />
    <kvx-moment-picker type="date" [value]="local()" (picked)="choose($event)" />
  `,
  styles: `
    :host {
      position: relative;
      display: inline-block;
      width: 142px;
    }
    input {
      padding-right: 32px;
    }
  `,
})
export class DayFieldComponent {
  readonly day = input.required<string>();
  readonly label = input.required<string>();
  readonly placeholder = input('');
  /** Only another day than the one that stands there, or none. */
  readonly picked = output<string>();
  private readonly toast = inject(ToastService);
  protected readonly local = computed(() => (this.day() ? format(readDay(this.day()), 'yyyy-MM-dd') : ''));

  /** What is no day gives way to the former one, and not in silence: it may be saved at once. */
  protected read(field: HTMLInputElement): void {
    const typed = field.value.trim().replace(/[/.]/g, '-');
    const day = /-\d\d$/.test(typed) ? parse(typed, 'MM-dd-yy', new Date()) : readDay(typed);
    const isDay = isValid(day) && day.getFullYear() > 1900;
    if (isDay) this.tell(format(day, DAY_FORMAT));
    else if (!typed && this.placeholder()) this.tell('');
    else this.toast.warningToast(this.label(), 'LBL.SHARED.NO_DAY');
    field.value = isDay ? format(day, DAY_FORMAT) : this.day();
  }

  protected choose(local: string): void {
    const [year, month, day] = local.split('-');
    this.tell(`${month}-${day}-${year}`);
  }

  private tell(day: string): void {
    if (day !== this.day()) this.picked.emit(day);
  }
}
