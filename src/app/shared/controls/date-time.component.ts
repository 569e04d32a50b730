import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  effect,
  type ElementRef,
  input,
  linkedSignal,
  model,
  viewChild,
} from '@angular/core';
import type { FormValueControl } from '@angular/forms/signals';
import { format } from 'date-fns/format';
import { isValid } from 'date-fns/isValid';
import { parse } from 'date-fns/parse';
import { injectShopTime } from '#core/shop-time';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { MomentPickerComponent } from './moment-picker.component';

const DAY = 'yyyy-MM-dd';
const TIME = 'HH:mm';
/** People write a moment in more ways than one. */
const dayPatterns = ['MM-dd-yy', 'MM-dd-yyyy'];
const timePatterns = ['hh:mm a', 'hh:mma', 'hh a', 'hha', TIME];
/** No clock was changed on it. */
const ORDINARY_DAY = new Date(2001, 0, 3);

const read = (text: string, patterns: string[]) =>
  patterns.map((pattern) => parse(text, pattern, ORDINARY_DAY)).find(isValid);

function dayOf(text: string): string {
  const day = read(text, dayPatterns);
  return day ? format(day, DAY) : '';
}

/** A day and a time, typed or picked. Null while what stands there is no moment. */
@Component({
  selector: 'kvx-date-time',
  imports: [MomentPickerComponent, TranslatePipe],
  template: `
    <input
      #field
      type="text"
      autocomplete="off"
      [value]="text()"
      [disabled]="disabled()"
      [attr.aria-label]="label() | translate"
      [attr.aria-invalid]="value() === null && !!text()"
      (focus)="begin()"
      (input)="isTyped = true; text.set(field.value)"
      (change)="read(field.value)"
    />
    <kvx-moment-picker
      type="datetime-local"
      [value]="local()"
      [min]="localMin()"
      [step]="step() * 60"
      [disabled]="disabled()"
      (picked)="pick($event)"
    />
  `,
  styles: `
    :host {
      position: relative;
      display: inline-block;
      width: 208px;
      max-width: 100%;
    }
    input {
      padding-right: 30px;
    }
  `,
})
export class DateTimeComponent implements FormValueControl<number | null> {
  readonly value = model.required<number | null>();
  readonly label = input('');
  readonly disabled = input(false);
  /** The earliest moment that the calendar offers. */
  readonly earliest = input<number>();
  /** Of the calendar's times, in minutes. */
  readonly step = input(1);
  /** The value is what a clock on the wall shows, as if that were UTC. */
  readonly isClockTime = input(false, { transform: booleanAttribute });
  /** The shop's clock counts, not the device's. */
  readonly isShopTime = input(false, { transform: booleanAttribute });
  private readonly shop = injectShopTime();

  protected readonly local = computed(() => this.localOf(this.value()));
  /** Also the one before a text that was none. */
  private readonly former = linkedSignal<string, string>({
    source: this.local,
    computation: (local, former) => local || (former?.value ?? ''),
  });
  protected readonly localMin = computed(() => this.localOf(this.earliest()));
  protected readonly text = linkedSignal<string, string>({
    source: this.local,
    // A text that is no moment, or not yet, stays.
    computation: (local, former) => (local && !this.isTyped ? shown(local) : (former?.value ?? '')),
  });

  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  protected isTyped = false;

  constructor() {
    // Only what is read is remembered.
    effect(() => void this.former());
    // What is changed by the field before is still there to be typed over.
    afterRenderEffect(() => {
      this.text();
      const field = this.field().nativeElement;
      if (document.activeElement === field && !this.isTyped) field.select();
    });
  }

  protected begin(): void {
    this.isTyped = false;
    this.field().nativeElement.select();
  }

  private localOf(time: number | null | undefined): string {
    if (typeof time !== 'number') return '';
    if (this.isClockTime()) return new Date(time).toISOString().slice(0, 16);
    return format(this.isShopTime() ? this.shop.dateOf(time) : time, `${DAY}'T'${TIME}`);
  }

  protected read(text: string): void {
    this.isTyped = false;
    const [typedDay, ...typedTime] = text.trim().replaceAll('/', '-').split(/\s+/);
    // A time alone is one of the same day.
    const sameDay = read(text.trim(), timePatterns);
    const day = sameDay ? this.former().slice(0, DAY.length) : dayOf(typedDay);
    const time = sameDay ?? read(typedTime.join(' '), timePatterns);
    if (day && time) return this.choose(`${day}T${format(time, TIME)}`);
    this.value.set(null);
    this.text.set(text);
  }

  /** A day alone keeps the time that stood there, or has the present one. */
  protected pick(picked: string): void {
    const now = this.isShopTime() ? this.shop.dateOf(Date.now()) : new Date();
    const time = this.former().slice(DAY.length + 1) || format(now, TIME);
    this.choose(picked.length > DAY.length ? picked : `${picked}T${time}`);
  }

  private choose(local: string): void {
    this.text.set(shown(local));
    const time = new Date(this.isClockTime() ? `${local}Z` : local).getTime();
    this.value.set(this.isShopTime() ? this.shop.timeOf(local) : time);
  }
}

/** 01-14-2027 04:00 PM, out of 2027-01-14T16:00 */
function shown(local: string): string {
  const [year, month, day, hour, minute] = local.split(/\D/);
  const [half, hours] = [+hour < 12 ? 'AM' : 'PM', String(+hour % 12 || 12).padStart(2, '0')];
  return `${month}-${day}-${year} ${hours}:${minute} ${half}`;
}
