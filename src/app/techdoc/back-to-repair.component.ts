import { Component, inject } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { BackToDirective } from '#shared/leaving/back-to.directive';

/** On a page of technical data that was opened from a repair. */
@Component({
  selector: 'kvx-back-to-repair',
  imports: [BackToDirective, IconComponent, LabelEditComponent],
  template: `@if (repairId) {
    <a class="button text" [kvxBackTo]="['/main/repair', repairId]">
      <kvx-icon name="arrow_back" /><kvx-label-edit ref="LBL.DIAGNOSTIC.TO_REPAIR" />
    </a>
  }`,
  // The footer lays out its buttons.
  styles: ':host { display: contents; }',
})
export class BackToRepairComponent {
  protected readonly repairId = inject(ActivatedRoute).snapshot.queryParamMap.get('repairId');
}
