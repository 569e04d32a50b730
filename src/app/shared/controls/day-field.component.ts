import { Component, computed, input, output, signal } from '@angular/core';
import { format } from 'date-fns/format';
import { isValid } from 'date-fns/isValid';
import { parse } from 'date-fns/parse';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { MomentPickerComponent } from './moment-picker.component';

export const DAY_FORMAT = 'MM-dd-yyyy';
export const readDay = (text: string) => parse(text, DAY_FORMAT, new Date(2000, 0));

/** A day written MM-dd-yyyy, typed or picked. What is none stays, marked, and keeps its form from being valid. */
@Component({
  selector: 'kvx-day-field',
  imports: [MomentPickerComponent, TranslatePipe],
  template: `
    <div>
      <input
        #field
        type="text"
        autocomplete="off"
        inputmode="numeric"
        [placeholder]="placeholder()"
        [value]="day()"
        [attr.aria-label]="label() | translate"
        [attr.aria-invalid]="isWrong()"
        (change)="read(field)"
      />
      <kvx-moment-picker type="date" [value]="local()" (picked)="choose(field, $event)" />
    </div>
    @if (isWrong()) {
      <span role="alert">{{ 'LBL.SHARED.NO_DAY' | translate }}</span>
    }
  `,
  styles: `
    :host {
      display: inline-block;
      width: 142px;
    }
    div {
      position: relative;
    }
    span {
      display: block;
      color: var(--bad);
      font-size: 12.5px;
      /* Else it breaks within the example. */
      text-wrap: balance;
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
  protected readonly isWrong = signal(false);
  protected readonly local = computed(() => (this.day() ? format(readDay(this.day()), 'yyyy-MM-dd') : ''));

  protected read(field: HTMLInputElement): void {
    const typed = field.value.trim().replace(/[/.]/g, '-');
    const day = /-\d\d$/.test(typed) ? parse(typed, 'MM-dd-yy', new Date()) : readDay(typed);
    if (isValid(day) && day.getFullYear() > 1900) this.tell(field, format(day, DAY_FORMAT));
    else if (!typed && this.placeholder()) this.tell(field, '');
    else this.mark(field, true);
  }

  protected choose(field: HTMLInputElement, local: string): void {
    const [year, month, day] = local.split('-');
    this.tell(field, `${month}-${day}-${year}`);
  }

  private tell(field: HTMLInputElement, day: string): void {
    this.mark(field, false);
    field.value = day;
    if (day !== this.day()) this.picked.emit(day);
  }

  private mark(field: HTMLInputElement, isWrong: boolean): void {
    this.isWrong.set(isWrong);
    field.setCustomValidity(isWrong ? 'no day' : '');
  }
}
