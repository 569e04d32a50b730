import { booleanAttribute, Component, computed, inject, input, linkedSignal, output, signal } from '@angular/core';
import { format } from 'date-fns/format';
import { parse } from 'date-fns/parse';
import { wholeDayText } from '#core/day-names';
import { injectDayText } from '#core/day-text';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { patternIn, readDay as readTyped } from '#model/days';
import { MomentPickerComponent } from './moment-picker.component';
import { SelectsAllDirective } from './selects-all.directive';

/** As days are kept, and stand in addresses. */
export const DAY_FORMAT = 'MM-dd-yyyy';
export const readDay = (text: string) => parse(text, DAY_FORMAT, new Date(2000, 0));
const LOCAL = 'yyyy-MM-dd';

/** A day, typed or picked, in the order of the shop's country. What is none stays, marked, and keeps its form from being valid. */
@Component({
  selector: 'kvx-day-field',
  imports: [MomentPickerComponent, SelectsAllDirective, TranslatePipe],
  template: `
    <div>
      <input
        #field
        kvxSelectsAll
        type="text"
        autocomplete="off"
        inputmode="numeric"
        [placeholder]="isOptional() ? pattern : ''"
        [value]="shown()"
        [attr.aria-label]="label() | translate"
        [attr.aria-invalid]="isWrong()"
        (focus)="isLeft.set(isWrong())"
        (input)="text.set(field.value)"
        (change)="leave(field)"
      />
      <kvx-moment-picker type="date" [value]="local()" (picked)="choose(field, $event)" />
    </div>
    @if (isWrong()) {
      <span class="wrong" role="alert">{{ 'LBL.SHARED.NO_DAY' | translate }} {{ write(example) }}</span>
    } @else if (understood(); as day) {
      <span class="mute">{{ wholeDayText(day) }}</span>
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
      font-size: 12.5px;
      /* Else it breaks within the example. */
      text-wrap: balance;
    }
    .wrong {
      color: var(--bad);
    }
    input {
      padding-right: 32px;
    }
  `,
})
export class DayFieldComponent {
  readonly day = input.required<string>();
  readonly label = input.required<string>();
  /** May be emptied. */
  readonly isOptional = input(false, { transform: booleanAttribute });
  /** Only another day than the one that stands there, or none. */
  readonly picked = output<string>();

  private readonly country = inject(LocalStorageService).getCountry();
  protected readonly write = injectDayText();
  protected readonly pattern = patternIn(this.country, 'day').toUpperCase();
  protected readonly wholeDayText = (day: string) => wholeDayText(day, this.country);
  protected readonly example = new Date(new Date().getFullYear(), 0, 14);
  protected readonly local = computed(() => (this.day() ? format(readDay(this.day()), LOCAL) : ''));
  protected readonly shown = computed(() => (this.day() ? this.write(readDay(this.day())) : ''));
  protected readonly text = linkedSignal(() => this.shown());
  /** What the text says, so that everybody sees which day is meant. */
  protected readonly understood = computed(() => readTyped(this.text(), this.country, format(new Date(), LOCAL)));
  protected readonly isLeft = signal(false);
  protected readonly isWrong = computed(() => {
    const isEmptied = !this.text().trim() && this.isOptional();
    return this.isLeft() && !this.understood() && !isEmptied;
  });

  protected leave(field: HTMLInputElement): void {
    this.text.set(field.value);
    this.isLeft.set(true);
    field.setCustomValidity(this.isWrong() ? 'no day' : '');
    if (!this.isWrong()) this.choose(field, this.understood() ?? '');
  }

  protected choose(field: HTMLInputElement, local: string): void {
    const [year, month, date] = local.split('-');
    const day = local && `${month}-${date}-${year}`;
    field.setCustomValidity('');
    field.value = day && this.write(readDay(day));
    this.text.set(field.value);
    if (day !== this.day()) this.picked.emit(day);
  }
}
