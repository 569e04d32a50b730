import { Component, computed, inject, input } from '@angular/core';
import { injectPhoneText } from '#core/phone/phone-text';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { plainTableOf, workedBy } from '#model/report';
import { MoneyDisplayPipe } from '#shared/controls/money-display.pipe';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import type { ShownReport } from './rows';

/** The reports of a few columns. */
@Component({
  selector: 'kvx-result-table',
  imports: [LabelEditComponent, TranslatePipe],
  providers: [MoneyDisplayPipe],
  templateUrl: './result-table.component.html',
  styleUrl: './result-table.component.scss',
})
export class ResultTableComponent {
  readonly report = input.required<Exclude<ShownReport, { type: 'FINANCIAL' }>>();
  private readonly money = inject(MoneyDisplayPipe);
  private readonly phoneText = injectPhoneText();
  protected readonly nameOf = workedBy;
  protected readonly isNumber = ({ kind }: { kind?: string }) => kind === 'money' || kind === 'count';
  protected readonly plain = computed(() => {
    const report = this.report();
    if (report.type === 'HOURS') return undefined;
    const { id, columns, totals, leftOut, preview } = plainTableOf(report.type);
    const cellsOf = (row: object) =>
      columns.map(({ value, kind }) => {
        if (kind === 'phone') return this.phoneText(String(value(row)));
        return kind === 'money' ? this.money.transform(value(row) as number | null, '') : value(row);
      });
    const summary = report.summary ?? {};
    return {
      id,
      columns,
      totals,
      leftOut,
      count: leftOut?.count(summary),
      rows: report.data.map(cellsOf),
      more: preview && report.data.length >= preview.maxRows ? preview.behind : undefined,
      sums: cellsOf(summary),
    };
  });
}
