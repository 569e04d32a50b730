/*
 * Turns the options that came with the last catalog result into groups of values to tick. Ticks go
 * straight into the filter of the car that the store holds, so they outlive this component's own
 * state. They reach the catalog only when a search makes the store load again.
 */
import { Component, computed, inject, linkedSignal } from '@angular/core';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { PopoverDirective } from '#shared/controls/popover.directive';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { EstimateStore } from '../estimate-store';
import { cleared, filterLabels, foldedLength, toggled } from '../rules/filter';

/** Narrows the catalog to configurations of the car. What is ticked holds from the next search on. */
@Component({
  selector: 'kvx-filter',
  imports: [IconComponent, LabelEditComponent, PopoverDirective, TranslatePipe],
  templateUrl: './filter.component.html',
  styleUrl: './filter.component.scss',
})
export class FilterComponent {
  private readonly store = inject(EstimateStore);
  private readonly filter = this.store.car.filter;
  private readonly options = computed(() => this.store.found.value()?.options ?? {});
  /**
   * New options fold all groups again.
   */
  private readonly unfolded = linkedSignal<unknown, string[]>({ source: this.options, computation: () => [] });

  protected readonly attributes = computed(() =>
    Object.entries(this.options())
      .filter(([, values]) => values?.length)
      .map(([key, list]) => {
        // Values are turned into strings because the ticked ones are compared as strings: a number
        // 4 would never match '4'.
        const [values, ticked] = [list.map(String), this.filter()[key] ?? []];
        const isOpen = this.unfolded().includes(key);
        // The folded length also decides hasMore, so an open group keeps it: with 10 values and a
        // folded length of 4 it is true both open and folded.
        const length = foldedLength(values, ticked);
        return {
          key,
          title: filterLabels[key] ?? '',
          values: values
            .slice(0, isOpen ? undefined : length)
            .map((value) => ({ value, isOn: ticked.includes(value) })),
          isOpen,
          hasMore: length < values.length,
        };
      }),
  );

  protected toggle(attribute: string, value: string): void {
    this.filter.update((form) => toggled(form, attribute, value));
  }

  protected fold(key: string): void {
    this.unfolded.update((keys) => (keys.includes(key) ? keys.filter((other) => other !== key) : [...keys, key]));
  }

  protected clearFilter(): void {
    this.filter.update(cleared);
  }

  protected search(): void {
    // Raises a counter that the store's read depends on, so even an unchanged search text is
    // loaded again.
    this.store.reload();
  }
}
