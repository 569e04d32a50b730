import { CdkConnectedOverlay } from '@angular/cdk/overlay';
import {
  afterRenderEffect,
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  viewChild,
} from '@angular/core';
import type { Country } from '#model/country';
import { fold } from '#model/names';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';

/** The countries to choose a calling code from, with a search field. */
@Component({
  selector: 'kvx-country-list',
  imports: [CdkConnectedOverlay, TranslatePipe],
  templateUrl: './country-list.component.html',
  styleUrl: './country-list.component.scss',
})
export class CountryListComponent {
  readonly countries = input.required<Country[]>();
  readonly chosen = input<Country>();
  /** The button that the list opens under. */
  readonly origin = input.required<HTMLElement>();
  readonly choose = output<Country>();
  /** False when the user went on elsewhere: the focus stays there. */
  readonly closed = output<boolean>();

  private readonly translate = inject(TranslateService);
  protected readonly search = signal('');
  private readonly entries = computed(() =>
    this.countries().map((country) => {
      const name = this.translate.translateRef(country.name);
      return { country, text: country.phoneCode ? `+${country.phoneCode} ${name}` : name };
    }),
  );
  protected readonly found = computed(() => {
    const search = fold(this.search()).trim();
    return this.entries().filter(({ text }) => fold(text).includes(search));
  });
  /** Place of the entry that Enter takes. */
  protected readonly active = linkedSignal(() =>
    Math.max(
      0,
      this.found().findIndex(({ country }) => country.id === this.chosen()?.id),
    ),
  );
  private readonly searchField = viewChild<ElementRef<HTMLInputElement>>('searchField');
  private readonly list = viewChild<ElementRef<HTMLElement>>('list');

  constructor() {
    afterRenderEffect(() => this.searchField()?.nativeElement.focus());
    afterRenderEffect(() => this.list()?.nativeElement.children[this.active()]?.scrollIntoView({ block: 'nearest' }));
  }

  protected move(event: Event, step: number): void {
    event.preventDefault();
    this.active.update((place) => Math.min(Math.max(place + step, 0), this.found().length - 1));
  }

  protected take(event: Event): void {
    event.preventDefault();
    const entry = this.found()[this.active()];
    if (entry) this.choose.emit(entry.country);
  }
}
