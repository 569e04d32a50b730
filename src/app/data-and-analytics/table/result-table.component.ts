import { Component, input } from '@angular/core';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { PhonePipe } from '#shared/phone/phone.pipe';
import type { ShownReport } from './rows';

export const maxRows = 20;

/** The reports of a few columns. */
@Component({
  selector: 'kvx-result-table',
  imports: [LabelEditComponent, PhonePipe, TranslatePipe],
  templateUrl: './result-table.component.html',
  styleUrl: './result-table.component.scss',
})
export class ResultTableComponent {
  readonly report = input.required<ShownReport>();
  protected readonly maxRows = maxRows;
}
