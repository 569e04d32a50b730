import { Component, input, output, signal } from '@angular/core';
import type { PartCategory } from '#model/part';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';

/** The kinds of parts in stock, folded until somebody looks for one. */
@Component({
  selector: 'kvx-result-category',
  imports: [IconComponent, LabelEditComponent],
  template: `
    <button type="button" class="text" [attr.aria-expanded]="!isCollapsed()" (click)="isCollapsed.set(!isCollapsed())">
      <kvx-icon name="filter_alt" /><kvx-label-edit ref="LBL.AUTOPART.FILTER_BY_CATEGORY" />
      <kvx-icon [name]="isCollapsed() ? 'keyboard_arrow_down' : 'keyboard_arrow_up'" />
    </button>
    @if (!isCollapsed()) {
      <ul>
        <li>
          <button type="button" class="sm" [attr.aria-pressed]="!searchByCategoryId()" (click)="choose(0)">
            <kvx-label-edit ref="LBL.AUTOPART.ALL" />
          </button>
        </li>
        @for (category of categories(); track category.id) {
          <li>
            <button
              type="button"
              class="sm"
              [class.inner]="category.parentId"
              [attr.aria-pressed]="category.id === searchByCategoryId()"
              (click)="choose(category.id)"
            >
              {{ category.nameShort }}
            </button>
          </li>
        }
      </ul>
    }
  `,
  styles: `
    :host {
      display: block;
      padding: 4px;
      background: var(--surf2);
    }
    ul {
      columns: 220px;
      margin: 0;
      padding: 4px 8px;
      list-style: none;
    }
    li button {
      justify-content: flex-start;
      width: 100%;
      font-weight: 450;
      text-align: left;

      &.inner {
        padding-left: 28px;
      }
      &[aria-pressed='true'] {
        background: var(--p-c);
        font-weight: 650;
      }
    }
  `,
})
export class ResultCategoryComponent {
  readonly categories = input.required<PartCategory[]>();
  readonly searchByCategoryId = input(0);
  readonly getListOfPartsByCategory = output<number>();
  protected readonly isCollapsed = signal(true);

  protected choose(id: number): void {
    this.getListOfPartsByCategory.emit(id);
  }
}
