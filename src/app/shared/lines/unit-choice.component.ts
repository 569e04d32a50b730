import { Component, computed, inject } from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { ReferenceService } from '#core/translate/reference.service';
import { TranslateService } from '#core/translate/translate.service';
import { unitGroups } from './rules/units';

/** What parts are counted in. A record may have a unit that the list doesn't know. */
@Component({
  selector: 'select[kvxUnits]',
  template: `
    @if (!isListed()) {
      <option [value]="field.state().value()">{{ field.state().value() }}</option>
    }
    @for (group of groups(); track group.name) {
      <optgroup [label]="group.name">
        @for (unit of group.units; track unit.code) {
          <option [value]="unit.code">{{ unit.label }}</option>
        }
      </optgroup>
    }
  `,
})
export class UnitChoiceComponent {
  protected readonly field = inject<FormField<string>>(FormField);
  private readonly references = inject(ReferenceService);
  private readonly translate = inject(TranslateService);

  protected readonly groups = computed(() =>
    unitGroups(this.references.getReferences('LBL.UOM'), (key) => this.translate.translateRef(key)),
  );
  protected readonly isListed = computed(() =>
    this.groups().some(({ units }) => units.some(({ code }) => code === this.field.state().value())),
  );
}
