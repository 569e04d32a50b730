import {
  Component,
  computed,
  effect,
  type ElementRef,
  inject,
  input,
  inputBinding,
  linkedSignal,
  model,
  type OnInit,
  output,
  outputBinding,
  signal,
  untracked,
  viewChild,
  ViewContainerRef,
} from '@angular/core';
import type { FormValueControl } from '@angular/forms/signals';
import type { Country } from '#model/country';
import { phoneDigits } from '#core/phone/phone-format';
import { dialled, phoneLayout } from '#model/phone';
import type { wholePhone } from '#model/phone-numbers';
import { toApiError } from '#core/http/api-error';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { ToastService } from '#core/toast/toast.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import { IconComponent } from '../icon/icon.component';
import { maskPhone, nationalPart, showText, skipSigns } from './phone-mask';

const FIRST_COUNTRY = 1;
const LONGEST_NUMBER = 15;

export interface PhoneEvent {
  /** The country's calling code; 0 when there is none. */
  code: number;
  /** The number without it. */
  phone: string;
}

/**
 * A phone number with the calling code in front. The form gets the code and the digits ("15551234567");
 * hosts may hand in that form or the national number alone.
 */
@Component({
  selector: 'kvx-phone-input',
  imports: [IconComponent, TranslatePipe],
  templateUrl: './phone-input.component.html',
  styleUrl: './phone-input.component.scss',
  host: { '[class.isSignUp]': 'signUpStyles()' },
})
export class PhoneInputComponent implements FormValueControl<string>, OnInit {
  readonly value = model('');
  readonly disabled = input(false);
  readonly invalid = input(false);
  readonly dirty = input(false);

  /** Id of the number field, for its label. */
  readonly inputId = input('');
  /** Id of the country at the start. */
  readonly workerCode = input<number | string | null>();
  /** Id or code of a country, the one at the start if there is no other. Each later change chooses that country. */
  readonly selectedCountry = input<number | string | null>();
  readonly showCode = input(true);
  readonly isDisabledSelect = input(false);
  readonly isDisabledInput = input(false);
  readonly signUpStyles = input(false);

  readonly phoneToEmit = output<PhoneEvent>();
  readonly emitPhoneLength = output<number>();
  readonly touch = output<void>();

  protected readonly countries = inject(LocalStorageService).getPhoneInfo() ?? [];
  readonly country = signal<Country | undefined>(undefined);
  protected readonly code = computed(() => {
    const phoneCode = this.showCode() && this.country()?.phoneCode;
    return phoneCode ? `+${phoneCode}` : '';
  });
  protected readonly isChoosing = signal(false);
  protected readonly skipSigns = skipSigns;

  private readonly field = viewChild.required<ElementRef<HTMLInputElement>>('field');
  private readonly chooser = viewChild.required<ElementRef<HTMLButtonElement>>('chooser');
  private readonly list = viewChild.required('list', { read: ViewContainerRef });
  private readonly toast = inject(ToastService);
  private readonly translate = inject(TranslateService);

  /** What the form was given last. Any other value comes from the host. */
  private reported?: string;
  protected readonly typed = linkedSignal<string, string>({
    source: this.value,
    computation: (value, former) =>
      former && value === this.reported ? former.value : untracked(() => this.show(value ?? '')),
  });

  /** Comes once somebody types. Until then, and without a line, the server puts numbers right. */
  private readWhole?: typeof wholePhone;

  private readonly mask = computed(() => {
    const country = this.country();
    return country ? phoneLayout(country, Number(country.phoneLength)) : '';
  });
  /** With room for the calling code, which many type too. */
  protected readonly fieldLength = computed(() => {
    const { phoneCode = '', phoneLength } = this.country() ?? {};
    return phoneCode.length + (this.mask().length || Number(phoneLength) || LONGEST_NUMBER);
  });
  protected readonly placeholder = computed(() =>
    this.mask() ? `${this.translate.translateRef('Example')}: ${this.mask()}` : '',
  );

  constructor() {
    let isStart = true;
    effect(() => {
      const wanted = this.selectedCountry();
      if (!isStart) untracked(() => this.follow(wanted));
      isStart = false;
    });
  }

  ngOnInit(): void {
    this.country.set(this.find(this.workerCode() || this.selectedCountry() || FIRST_COUNTRY));
  }

  focus(options?: FocusOptions): void {
    this.field().nativeElement.focus(options);
  }

  protected edit(field: HTMLInputElement): void {
    const text = this.national(field.value);
    const country = this.country();
    const digits = phoneDigits(text);
    const longest = Number(country?.phoneLength);
    const whole = this.withoutZero(digits);
    if (text.startsWith('+')) {
      this.typed.set(text);
      this.report(digits);
    } else if (whole) {
      // It shows as long as somebody types.
      this.typed.set(digits);
      this.report(whole);
    } else if (this.hasCode(digits)) {
      this.typed.set(digits);
      this.report(digits);
    } else if (!longest || digits.length <= longest) {
      this.typed.set(this.format(text));
      this.report(country && digits ? country.phoneCode + digits : this.typed());
    } else if (digits.startsWith('0') || this.mayBeLonger(digits)) {
      // What is dialled before the number, or one of another country, which is chosen next.
      this.typed.set(digits);
      this.report(country!.phoneCode + digits);
    } else if (digits.startsWith(country!.phoneCode)) {
      // Either the calling code stands in the field as well, which shows at the last digit, or there is one too many.
      this.typed.set(digits);
      this.report(country!.phoneCode + digits.slice(0, longest));
    }
    showText(field, this.typed());
    void this.learn();
    if (this.typed()) this.emitPhone(this.typed());
    this.emitPhoneLength.emit(longest || 0);
  }

  /** Than most numbers there, as Argentine mobiles are. */
  private mayBeLonger(digits: string): boolean {
    const country = this.country()!;
    if (!this.readWhole) return country.phoneCode !== '1';
    return this.readWhole(digits, country) === country.phoneCode + digits;
  }

  /** The whole number, when it was typed with the zero that is dialled only within the country. */
  private withoutZero(digits: string): string | undefined {
    const country = this.country();
    const whole = country && this.readWhole?.(digits, country);
    const isShorter = !!whole && whole !== digits && whole.length < country.phoneCode.length + digits.length;
    return isShorter ? whole : undefined;
  }

  /** Where lengths differ, only the whole number tells that its calling code was typed, too. */
  private hasCode(digits: string): boolean {
    const country = this.country();
    if (!this.readWhole || !country || !digits.startsWith(country.phoneCode) || digits.length <= 10) return false;
    // A text that is no number comes back as it is.
    const forms = [digits, digits.slice(country.phoneCode.length)];
    return forms.every((form) => this.readWhole!(form, country) === digits);
  }

  private async learn(): Promise<void> {
    // In North America there is no such zero.
    if (this.readWhole || this.country()?.phoneCode === '1') return;
    const numbers = await import('#model/phone-numbers').catch(() => undefined);
    this.readWhole = numbers?.wholePhone;
    // What was typed meanwhile.
    if (numbers && this.typed() && this.value() === this.reported) this.edit(this.field().nativeElement);
  }

  /** What is no part of the number, or beyond it, goes. */
  protected leave(): void {
    // Whoever only passes by has made no mistake.
    if (this.typed() || this.dirty()) this.touch.emit();
    const { phoneCode = '' } = this.country() ?? {};
    if (!phoneCode || this.typed().startsWith('+') || this.value() !== this.reported) return;
    this.typed.set(this.format(this.value().slice(phoneCode.length)));
  }

  protected paste(event: ClipboardEvent, field: HTMLInputElement): void {
    const text = event.clipboardData?.getData('text/plain') ?? '';
    this.emitPhone(text);
    const national = this.national(text);
    // The field would cut off a whole number with its calling code, and others for the blanks in them.
    event.preventDefault();
    if (national === text) field.setRangeText(phoneDigits(text), field.selectionStart!, field.selectionEnd!, 'end');
    else field.value = national;
    this.edit(field);
  }

  protected choose(country: Country): void {
    this.closeList(true);
    if (country.id === this.country()?.id) return;
    this.change(country);
    this.focus();
  }

  /** What was typed is a number of that country now. */
  private change(country: Country | undefined): void {
    const field = this.field().nativeElement;
    field.value = phoneDigits(this.typed());
    this.country.set(country);
    this.edit(field);
  }

  protected async openList(): Promise<void> {
    this.isChoosing.set(true);
    try {
      const { CountryListComponent } = await import('./country-list.component');
      if (!this.isChoosing()) return;
      this.list().createComponent(CountryListComponent, {
        bindings: [
          inputBinding('countries', () => this.countries),
          inputBinding('chosen', this.country),
          inputBinding('origin', () => this.chooser().nativeElement),
          outputBinding<Country>('choose', (country) => this.choose(country)),
          outputBinding<boolean>('closed', (takesFocus) => this.closeList(takesFocus)),
        ],
      });
    } catch (error) {
      this.isChoosing.set(false);
      this.toast.errorPopupApi(toApiError(error));
    }
  }

  protected closeList(takesFocus: boolean): void {
    if (!this.isChoosing()) return;
    this.isChoosing.set(false);
    this.list().clear();
    if (takesFocus) this.chooser().nativeElement.focus();
  }

  private follow(wanted: number | string | null | undefined): void {
    const country = this.find(wanted);
    if (country === this.country()) return;
    if (this.reported && this.value() === this.reported) return this.change(country);
    this.country.set(country);
    // A number that came with a record stays.
    this.typed.set(this.show(this.value()));
  }

  private find(idOrCode: number | string | null | undefined): Country | undefined {
    const id = Number(idOrCode);
    return this.countries.find((country) => (id ? Number(country.id) === id : country.code === idOrCode));
  }

  private report(value: string): void {
    this.reported = value;
    this.value.set(value);
  }

  private emitPhone(text: string): void {
    const phone = text.replace('(', '').replace(') ', '').replace('-', '');
    this.phoneToEmit.emit({ code: Number(this.country()?.phoneCode) || 0, phone });
  }

  private show(value: string): string {
    const country = this.country();
    return this.format(country ? nationalPart(phoneDigits(value), country) : value);
  }

  private format(text: string): string {
    const country = this.country();
    const digits = phoneDigits(text);
    // The layout has no place for more.
    if (digits.length > (Number(country?.phoneLength) || LONGEST_NUMBER)) return digits;
    return maskPhone(text, { mask: country && phoneLayout(country, digits.length) });
  }

  /** A number with a plus sign names its country itself, which is chosen then. Until it does, the sign stays. */
  private national(typed: string): string {
    const text = dialled(typed, this.country());
    if (!text.trim().startsWith('+')) return this.withoutCode(text);
    const digits = phoneDigits(text.replace('(0)', ''));
    const named = [this.country(), ...this.countries]
      .filter((country) => country?.phoneCode && digits.startsWith(country.phoneCode))
      .reduce(
        (best, country) => (best && best.phoneCode.length >= country!.phoneCode.length ? best : country),
        undefined,
      );
    if (!named) return `+${digits}`;
    if (this.isDisabledSelect() && named !== this.country()) return this.withoutCode(digits);
    this.country.set(named);
    return this.withoutCode(digits.slice(named.phoneCode.length));
  }

  /** A whole number loses the calling code of the chosen country; any other text stays. */
  private withoutCode(text: string): string {
    const { phoneCode = '', phoneLength, landlineMask } = this.country() ?? {};
    const digits = phoneDigits(text);
    const lengths = [Number(phoneLength), landlineMask ? Number(phoneLength) - 1 : NaN];
    const isWhole = digits.startsWith(phoneCode) && lengths.includes(digits.length - phoneCode.length);
    return isWhole ? digits.slice(phoneCode.length) : text;
  }
}
