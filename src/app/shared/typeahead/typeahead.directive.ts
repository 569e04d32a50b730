import {
  booleanAttribute,
  computed,
  DestroyRef,
  Directive,
  ElementRef,
  inject,
  input,
  inputBinding,
  output,
  outputBinding,
  signal,
  ViewContainerRef,
} from '@angular/core';
import { firstHighlight } from './first-highlight';
import { TypeaheadListComponent } from './typeahead-list.component';

/** Texts for a field, best first. It is asked once the host has taken what was typed. */
export type SuggestionSource = (text: string) => Promise<readonly (string | number)[] | undefined>;

let lastId = 0;

/** Offers texts while somebody types. A chosen one reaches the host like a typed one, then `typeaheadSelect` follows. */
@Directive({
  selector: 'input[typeahead]',
  host: {
    '[attr.role]': "typeahead() ? 'combobox' : null",
    autocomplete: 'off',
    '[attr.aria-autocomplete]': "typeahead() ? 'list' : null",
    '[attr.aria-expanded]': 'typeahead() ? isOpen() : null',
    '[attr.aria-controls]': 'isOpen() ? listId : null',
    '[attr.aria-activedescendant]': "active() < 0 ? null : listId + '-' + active()",
    '(input)': 'ask(true)',
    '(focus)': 'isCalledAway || openEmpty()',
    '(click)': 'openEmpty()',
    '(blur)': 'leave($event)',
    '(keydown)': 'press($event)',
  },
})
export class TypeaheadDirective {
  /** Without one it's a plain field. */
  readonly typeahead = input.required<SuggestionSource | undefined>();
  /** With 0 the list opens as soon as the field has the focus. */
  readonly typeaheadMinLength = input(1);
  readonly typeaheadLimit = input(20);
  /** Enter and Tab complete the typed text: for fields that mostly hold a text of the list. */
  readonly typeaheadCompletes = input(false, { transform: booleanAttribute });
  /** What was typed stands out in the texts. */
  readonly typeaheadMarks = input(false, { transform: booleanAttribute });
  /** Where its form goes on below the field, as on a phone, the list leaves that in sight. */
  readonly typeaheadClears = input(false, { transform: booleanAttribute });
  /** How well each text fits, up to 5; without it no stars are shown. */
  readonly typeaheadStars = input<(text: string) => number>();
  readonly typeaheadSelect = output<string>();

  private readonly field = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  private readonly container = inject(ViewContainerRef);
  private readonly suggestions = signal<string[]>([]);
  private readonly asked = signal('');
  private readonly isAbove = signal(false);
  protected readonly active = signal(-1);
  protected readonly isOpen = computed(() => this.suggestions().length > 0);
  protected readonly listId = `suggestions-${++lastId}`;
  private latest = 0;
  /** The request that runs for a typed text. */
  private asking = 0;
  /** One that was still running when Tab led on: a slow line completes the text all the same. */
  private left = 0;
  /** By a dialog, which gives the focus back: nobody has asked for the list then. */
  protected isCalledAway = false;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.latest++);
  }

  protected openEmpty(): void {
    if (this.typeaheadMinLength() === 0 && !this.isOpen()) void this.ask(false);
  }

  /** Only the answer to the latest request counts. */
  protected async ask(isTyped: boolean): Promise<void> {
    if (!this.typeahead()) return;
    const request = ++this.latest;
    this.highlight(isTyped);
    // The host may hear of the text after this directive.
    await new Promise((resolve) => setTimeout(resolve));
    if (request !== this.latest) return;
    const text = this.field.value;
    if (text.trim().length < this.typeaheadMinLength()) return this.close();
    this.asking = isTyped && this.typeaheadCompletes() ? request : 0;
    const found = await this.load(text);
    if (this.asking === request) this.asking = 0;
    if (request === this.left) this.completeLeft(text, found);
    if (request !== this.latest) return;
    if (!this.container.length) this.createList();
    this.asked.set(text);
    this.isAbove.set(this.typeaheadClears() && found.length > 0 && this.isFormBelow());
    this.suggestions.set(found);
    this.highlight(isTyped);
  }

  protected leave({ relatedTarget }: FocusEvent): void {
    const dialog = (relatedTarget as Element | null)?.closest('cdk-dialog-container');
    this.isCalledAway = !!dialog && !dialog.contains(this.field);
    this.close();
  }

  protected close(): void {
    this.latest++;
    this.suggestions.set([]);
    this.active.set(-1);
  }

  protected press(event: KeyboardEvent): void {
    const chosen = this.suggestions()[this.active()];
    if (event.key === 'Tab' && !chosen) this.left = this.asking;
    if (event.key === 'Enter' || event.key === 'Tab') {
      this.close();
      // Tab moves on all the same: whether the list was there in time must not decide where one types next.
      if (chosen && event.key === 'Enter') event.preventDefault();
      if (chosen) this.choose(chosen);
    }
    if (!this.isOpen()) return;
    if (event.key === 'ArrowDown') this.move(event, 1);
    if (event.key === 'ArrowUp') this.move(event, -1);
    if (event.key === 'Escape') {
      // A dialog around the field stays open.
      event.stopPropagation();
      this.close();
    }
  }

  /** Follows the text at once: Tab may come before the next answer. */
  private highlight(isTyped: boolean): void {
    const place = this.typeaheadCompletes() ? firstHighlight(this.suggestions(), this.field.value, isTyped) : -1;
    this.active.set(place);
  }

  private async load(text: string): Promise<string[]> {
    try {
      return ((await this.typeahead()?.(text)) ?? []).slice(0, this.typeaheadLimit()).map(String);
    } catch {
      return [];
    }
  }

  /** One place before the first entry stands for the typed text. */
  private move(event: Event, step: number): void {
    event.preventDefault();
    const places = this.suggestions().length + 1;
    // Whoever reaches for the only one means it, though it is highlighted already.
    if (places === 2 && step > 0) return this.active.set(0);
    this.active.update((active) => ((active + 1 + step + places) % places) - 1);
  }

  private completeLeft(text: string, found: string[]): void {
    const completed = found[firstHighlight(found, text, true)];
    if (completed && this.field.value === text && !this.field.matches(':focus')) this.choose(completed);
  }

  private choose(text: string): void {
    this.field.value = text;
    this.field.dispatchEvent(new Event('input', { bubbles: true }));
    this.close();
    this.typeaheadSelect.emit(text);
  }

  private isFormBelow(): boolean {
    const { bottom, height } = this.field.getBoundingClientRect();
    return !!this.field.form && this.field.form.getBoundingClientRect().bottom > bottom + height;
  }

  private createList(): void {
    this.container.createComponent(TypeaheadListComponent, {
      bindings: [
        inputBinding('origin', () => this.field),
        inputBinding('id', () => this.listId),
        inputBinding('suggestions', this.suggestions),
        inputBinding('active', this.active),
        inputBinding('stars', this.typeaheadStars),
        inputBinding('isAbove', this.isAbove),
        inputBinding('marked', () => (this.typeaheadMarks() ? this.asked() : '')),
        outputBinding<string>('choose', (text) => this.choose(text)),
      ],
    });
  }
}
