import { Component, inject } from '@angular/core';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { DocumentRoads } from './roads';

/** Leads from a document back to where it was found. */
@Component({
  selector: 'kvx-back-to-search',
  imports: [IconComponent, LabelEditComponent],
  template: `<button type="button" class="text" (click)="roads.back()">
    <kvx-icon name="arrow_back" /><kvx-label-edit ref="LBL.DOCS.RETURN_TO_SEARCH" />
  </button>`,
  // The footer lays out its buttons.
  styles: ':host { display: contents; }',
})
export class BackToSearchComponent {
  protected readonly roads = inject(DocumentRoads);
}
