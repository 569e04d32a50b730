import { Component, computed, input, output } from '@angular/core';
import {
  type ChosenCategory,
  type EstimateCategory,
  isSame,
  isSubcategory,
  MAINTENANCE,
  shownCategories,
} from './shown-categories';

/** The categories of the labor catalog with the number of their entries. The chosen one is the screen's. */
@Component({
  selector: 'kvx-system-list',
  template: `
    @for (row of rows(); track row.category.id) {
      <button
        type="button"
        [class.is-sub]="row.isSub"
        [class.is-chosen]="row.isChosen"
        [attr.aria-current]="row.isChosen || null"
        (click)="onSelectCategory.emit(row.category)"
      >
        <span class="name">{{ row.category.name }}</span>
        <span class="count" [class.is-foreign]="row.isForeign">{{ row.category.children.length }}</span>
      </button>
    }
  `,
  styleUrl: './system-list.component.scss',
})
export class SystemListComponent<C extends EstimateCategory> {
  readonly categories = input.required<C[]>();
  readonly selectedCategory = input<ChosenCategory>({});
  /** All that is shown is that of a similar vehicle, or all but maintenance, or maintenance alone. */
  readonly isSubstitution = input(false);
  readonly isOnlyMaintenance = input(false);
  readonly isOnlyLabor = input(false);
  readonly onSelectCategory = output<C>();

  protected readonly rows = computed(() =>
    shownCategories(this.categories(), this.selectedCategory()).map((category) => {
      const isForeignAlone = category.id === MAINTENANCE ? this.isOnlyLabor() : this.isOnlyMaintenance();
      return {
        category,
        isSub: isSubcategory(category),
        isChosen: isSame(category.id, this.selectedCategory().id),
        isForeign: this.isSubstitution() || isForeignAlone,
      };
    }),
  );
}
