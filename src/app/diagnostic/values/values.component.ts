import { Component, input } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { DiagnosticPid } from '#model/diagnostic';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';

/** What a car told of itself, one line a value. */
@Component({
  selector: 'kvx-reading-values',
  imports: [LabelEditComponent, TranslatePipe],
  template: `
    <table class="list">
      <thead>
        <tr>
          <th class="pid"><kvx-label-edit [ref]="labels() + '.PID'" /></th>
          <th><kvx-label-edit [ref]="labels() + '.DESCRIPTION'" /></th>
          <th class="num"><kvx-label-edit [ref]="labels() + '.VALUE'" /></th>
          <th class="units"><kvx-label-edit [ref]="labels() + '.UNITS'" /></th>
        </tr>
      </thead>
      <tbody>
        @for (value of values(); track value.pid) {
          <tr>
            <td class="pid">{{ value.pid }}</td>
            <td class="name">{{ value.description }}</td>
            @if (value.value === null) {
              <td class="num none">{{ 'LBL.DIAGNOSTIC.NO_DATA' | translate }}</td>
              <td class="units"></td>
            } @else {
              <td class="num">
                <strong>{{ value.value.toLocaleString('en-US') }}</strong>
              </td>
              <td class="units">{{ value.units }}</td>
            }
          </tr>
        }
      </tbody>
    </table>
  `,
  styleUrl: './values.component.scss',
  host: { class: 'card flush' },
})
export class ValuesComponent {
  readonly values = input.required<readonly DiagnosticPid[]>();
  /** The group of the headings' labels. */
  readonly labels = input.required<string>();
}
