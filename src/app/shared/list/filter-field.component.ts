import { Component, computed, input, model, output } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { SelectsAllDirective } from '../controls/selects-all.directive';
import { PhoneMaskDirective } from '../phone/phone-mask.directive';
import { TypeaheadDirective } from '../typeahead/typeahead.directive';
import type { FilterField } from './column';

/** A field that narrows a list down. A suggestion or an entry that is chosen searches at once. */
@Component({
  selector: 'kvx-filter-field',
  imports: [PhoneMaskDirective, SelectsAllDirective, TranslatePipe, TypeaheadDirective],
  templateUrl: './filter-field.component.html',
  styles: `
    :host {
      display: contents;
    }
  `,
})
export class FilterFieldComponent<Filter extends object> {
  readonly field = input.required<FilterField<Filter>>();
  /** A label key. */
  readonly label = input('');
  readonly filter = model.required<Filter>();
  readonly search = output();

  protected readonly value = computed(() => this.filter()[this.field().name] ?? '');
  protected readonly groups = computed(() => [
    ...new Set(
      this.field()
        .options?.()
        .flatMap(({ group }) => group ?? []),
    ),
  ]);

  protected type(event: Event): void {
    this.change((event.target as HTMLInputElement).value);
  }

  protected choose(event: Event): void {
    const { value } = event.target as HTMLSelectElement;
    const option = this.field().options!().find((option) => String(option.value) === value);
    // Some tablets offer the hidden one too.
    if (!option) return;
    this.change(option.value);
    this.search.emit();
  }

  private change(value: string | number): void {
    this.filter.update((filter) => ({ ...filter, [this.field().name]: value }));
  }
}
