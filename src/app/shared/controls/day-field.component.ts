import { Component, computed, type ElementRef, input, output, viewChild } from '@angular/core';
import { format } from 'date-fns/format';
import { isValid } from 'date-fns/isValid';
import { parse } from 'date-fns/parse';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { IconButtonComponent } from '../icon/icon-button.component';

export const DAY_FORMAT = 'MM-dd-yyyy';
export const readDay = (text: string) => parse(text, DAY_FORMAT, new Date(2000, 0));

/** A day written MM-dd-yyyy, typed or picked. */
@Component({
  selector: 'kvx-day-field',
  imports: [IconButtonComponent, TranslatePipe],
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
    <button kvx-icon-button class="sm" icon="calendar_month" label="LBL.SHARED.PICK_DATE" (click)="pick()"></button>
    <input
      #picker
      type="date"
      tabindex="-1"
      aria-hidden="true"
      [value]="local()"
      (change)="picker.value && choose(picker.valueAsNumber)"
    />
  `,
  styles: `
    :host {
      position: relative;
      display: inline-block;
      width: 142px;
    }
    input[type='text'] {
      padding-right: 32px;
    }
    button {
      position: absolute;
      right: 1px;
      bottom: 1px;
      height: calc(100% - 2px);
      min-height: 0 !important;
    }
    input[type='date'] {
      position: absolute;
      inset: 0;
      z-index: -1;
      opacity: 0;
      pointer-events: none;
    }
  `,
})
export class DayFieldComponent {
  readonly day = input.required<string>();
  readonly label = input.required<string>();
  readonly placeholder = input('');
  /** Only another day than the one that stands there, or none. */
  readonly picked = output<string>();
  private readonly picker = viewChild.required<ElementRef<HTMLInputElement>>('picker');
  protected readonly local = computed(() => (this.day() ? format(readDay(this.day()), 'yyyy-MM-dd') : ''));

  /** What is no day gives way to the former one. */
  protected read(field: HTMLInputElement): void {
    const typed = field.value.trim().replace(/[/.]/g, '-');
    const day = /-\d\d$/.test(typed) ? parse(typed, 'MM-dd-yy', new Date()) : readDay(typed);
    const isDay = isValid(day) && day.getFullYear() > 1900;
    if (isDay) this.tell(format(day, DAY_FORMAT));
    else if (!field.value.trim() && this.placeholder()) this.tell('');
    field.value = isDay ? format(day, DAY_FORMAT) : this.day();
  }

  protected choose(time: number): void {
    const [year, month, day] = new Date(time).toISOString().split(/\D/);
    this.tell(`${month}-${day}-${year}`);
  }

  private tell(day: string): void {
    if (day !== this.day()) this.picked.emit(day);
  }

  protected pick(): void {
    this.picker().nativeElement.showPicker();
  }
}
