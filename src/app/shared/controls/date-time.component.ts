import {
  afterRenderEffect,
  booleanAttribute,
  Component,
  computed,
  effect,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  model,
  viewChild,
} from '@angular/core';
import type { FormValueControl } from '@angular/forms/signals';
import { addDays } from 'date-fns/addDays';
import { format } from 'date-fns/format';
import { parseISO } from 'date-fns/parseISO';
import { wholeDayText } from '#core/day-names';
import { injectShopTime } from '#core/shop-time';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { isDayFirst, readDay, readTime } from '#model/days';
import { MomentPickerComponent } from './moment-picker.component';
import { SelectsAllDirective } from './selects-all.directive';

const DAY = 'yyyy-MM-dd';
const TIME = 'HH:mm';
/** In days: a time is rarely moved by more against its usual way. */
const SEASON = 90;

/** A day and a time, typed or picked. Null while nothing stands there, and NaN while it is no moment. */
@Component({
  selector: 'kvx-date-time',
  imports: [MomentPickerComponent, SelectsAllDirective, TranslatePipe],
  template: `
    <div>
      <input
        #field
        kvxSelectsAll
        type="text"
        autocomplete="off"
        [value]="text()"
        [disabled]="disabled()"
        [attr.aria-label]="label() | translate"
        [attr.aria-invalid]="isWrong()"
        (focus)="isTyped = false"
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
    </div>
    @if (isWrong()) {
      <small class="wrong" role="alert">{{ 'LBL.SHARED.NO_DAY' | translate }} {{ shown(example) }}</small>
    } @else if (understood(); as local) {
      <small class="mute">{{ wholeDayText(local.slice(0, 10)) }}</small>
    }
  `,
  styles: `
    :host {
      display: inline-block;
      width: 208px;
      max-width: 100%;
    }
    div {
      position: relative;
    }
    input {
      padding-right: 30px;
    }
    small {
      display: block;
      font-size: 12.5px;
    }
    .wrong {
      color: var(--bad);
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
  /** Of a day without a year. */
  readonly nearest = input<'next' | 'last'>('last');
  /** Whether a time is meant that was typed without am or pm. */
  readonly isLikely = input<(time: number) => boolean>(() => true);
  private readonly shop = injectShopTime();
  private readonly country = inject(LocalStorageService).getCountry();
  protected readonly wholeDayText = (day: string) => wholeDayText(day, this.country);
  protected readonly example = `${new Date().getFullYear()}-01-14T16:00`;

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
    computation: (local, former) => (local && !this.isTyped ? this.shown(local) : (former?.value ?? '')),
  });

  /** What the text says, so that everybody sees which day is meant. */
  protected readonly understood = computed(() => this.localIn(this.text()));
  protected readonly isWrong = computed(() => !this.value() && !!this.text() && !this.understood());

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

  private localOf(time: number | null | undefined): string {
    if (typeof time !== 'number' || Number.isNaN(time)) return '';
    if (this.isClockTime()) return new Date(time).toISOString().slice(0, 16);
    return format(this.isShopTime() ? this.shop.dateOf(time) : time, `${DAY}'T'${TIME}`);
  }

  /** A time alone is one of the day that stood there, and a day alone keeps the time. */
  private localIn(text: string): string | undefined {
    const [first, ...rest] = text.trim().split(/,?\s+/);
    const [formerDay, formerTime] = this.former().split('T');
    const typedDay = readDay(first, this.country, this.yearOf(formerDay), this.nearest());
    const timeOn = (day: string, typed: string) =>
      readTime(typed, (time) => this.isLikely()(this.timeOf(`${day}T${time}`)));
    const sameDay = formerDay ? timeOn(formerDay, text) : null;
    // 12.10 may be either.
    if (typedDay && sameDay) return undefined;
    const day = sameDay ? formerDay : typedDay;
    if (!day) return undefined;
    const time = sameDay ?? (rest.length ? timeOn(day, rest.join(' ')) : formerTime);
    return time && time !== '24:00' ? `${day}T${time}` : undefined;
  }

  /** Where the year begins, or ends, that a day without one belongs to: it is meant to be near the one that stood there. */
  private yearOf(formerDay: string): string {
    if (!formerDay) return format(this.now(), DAY);
    if (this.nearest() === 'last') return format(addDays(parseISO(formerDay), SEASON), DAY);
    // What is long over isn't moved further back.
    const isOver = formerDay < format(addDays(this.now(), -SEASON), DAY);
    return isOver ? formerDay : format(addDays(parseISO(formerDay), -SEASON), DAY);
  }

  protected read(text: string): void {
    this.isTyped = false;
    const local = this.localIn(text);
    if (local) return this.choose(local);
    this.value.set(text.trim() ? NaN : null);
    this.text.set(text);
  }

  /** A day alone keeps the time that stood there, or has the present one. */
  protected pick(picked: string): void {
    const time = this.former().slice(DAY.length + 1) || format(this.now(), TIME);
    this.choose(picked.length > DAY.length ? picked : `${picked}T${time}`);
  }

  private now(): Date {
    return this.isShopTime() ? this.shop.dateOf(Date.now()) : new Date();
  }

  private timeOf(local: string): number {
    if (this.isShopTime()) return this.shop.timeOf(local);
    return new Date(this.isClockTime() ? `${local}Z` : local).getTime();
  }

  private choose(local: string): void {
    this.text.set(this.shown(local));
    this.value.set(this.timeOf(local));
  }

  /** 01-14-2027 04:00 PM, out of 2027-01-14T16:00. On the device's clock there may be no such time. */
  protected shown(local: string): string {
    const [year, month, day, hour, minute] = local.split(/\D/);
    const date = isDayFirst(this.country) ? `${day}-${month}` : `${month}-${day}`;
    const [half, hours] = [+hour < 12 ? 'AM' : 'PM', String(+hour % 12 || 12).padStart(2, '0')];
    return `${date}-${year} ${hours}:${minute} ${half}`;
  }
}
