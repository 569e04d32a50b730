import { Component, input } from '@angular/core';
import type { VehicleSpecification } from '#model/vehicle-specification';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { plainUnit } from '../plain-units';

/** The fields of a configuration; what the content offers stands at the first one. */
@Component({
  selector: 'kvx-spec-fields',
  imports: [LabelEditComponent],
  template: `
    <dl>
      @for (field of fields(); track field.fieldName) {
        <div [class.long]="field.fieldValue.length > 40">
          <dt><kvx-label-edit [ref]="'LBL.SPEC_MAIN_PAGE.' + field.fieldName" /></dt>
          <dd>
            <strong>{{ field.fieldValue }}</strong>
            @if (field.fieldUom) {
              <span class="mute">{{ unit(field.fieldUom) }}</span>
            }
          </dd>
        </div>
      }
    </dl>
    <ng-content />
  `,
  styles: `
    :host {
      position: relative;
      display: block;
    }
    dl {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: 0 40px;
    }
    div {
      display: grid;
      grid-template-columns: 150px minmax(0, 1fr);
      align-items: baseline;
      min-height: 36px;
      padding: 8px 0;
      border-top: 1px solid var(--line);
    }
    .long {
      grid-column: 1 / -1;
    }
    dt {
      color: var(--mute);
    }
    dd {
      font-size: 15px;

      span {
        margin-left: 0.25em;
      }
    }
    strong {
      font-weight: 650;
    }
    .long strong {
      font-weight: 400;
    }

    @media (min-width: 701px) {
      :host:has(> button) div:first-child {
        grid-column: 1 / -1;
      }
    }
    @media (max-width: 700px) {
      dl {
        grid-template-columns: minmax(0, 1fr);
      }
      div {
        grid-template-columns: 128px minmax(0, 1fr);
      }
    }
  `,
})
export class FieldsComponent {
  readonly fields = input.required<VehicleSpecification[]>();
  protected readonly unit = plainUnit;
}
