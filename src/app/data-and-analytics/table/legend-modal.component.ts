import { Component, inject, input } from '@angular/core';
import { DialogRef } from '@angular/cdk/dialog';
import { TranslatePipe } from '#core/translate/translate.pipe';
import type { ReportType } from '#model/report';
import { DayPipe } from '#shared/controls/day.pipe';
import { DialogFrameComponent } from '#shared/dialog/dialog-frame.component';
import { customPeriod, REPORT_PERIODS, type ReportPeriod } from '../periods/periods';

/** What a report counts, and from when to when its periods reach. */
@Component({
  selector: 'kvx-legend-modal',
  imports: [DayPipe, DialogFrameComponent, TranslatePipe],
  template: `
    <kvx-dialog-frame [title]="'LBL.REPORT.TABLES_TYPES.' + type()" icon="info" iconClass="info">
      @for (text of legend(); track text) {
        <p>{{ 'LBL.REPORT.LEGEND.' + text | translate }}</p>
      }
      <dl>
        @for (period of periods; track period.label) {
          <dt>{{ 'LBL.REPORT.TIME_PERIOD.' + period.label | translate }}</dt>
          <dd>
            {{ 'LBL.REPORT.LEGEND_PERIOD.' + period.label | translate }}
            @if (!isPicked(period)) {
              <span>({{ day(period.startDate) | day }} – {{ day(period.endDate) | day }})</span>
            }
          </dd>
        }
      </dl>
      <button type="button" dialogFooter class="filled" cdkFocusInitial (click)="closeModal()">
        {{ 'LBL.MAIN.OK' | translate }}
      </button>
    </kvx-dialog-frame>
  `,
  styles: `
    p {
      margin-bottom: 8px;
    }
    dl {
      display: grid;
      grid-template-columns: max-content 1fr;
      gap: 6px 16px;
      margin-top: 16px;
      padding-top: 12px;
      border-top: 1px solid var(--line);
    }
    dt {
      font-weight: 600;
    }
    span {
      white-space: nowrap;
    }
  `,
})
export class LegendModalComponent {
  readonly type = input.required<ReportType>();
  readonly legend = input.required<string[]>();
  /** Today and yesterday explain themselves. */
  protected readonly periods = REPORT_PERIODS.slice(2);
  private readonly dialog = inject(DialogRef);

  protected isPicked(period: ReportPeriod): boolean {
    return period === customPeriod;
  }

  protected day(date: Date | string): number {
    return new Date(date).getTime();
  }

  protected closeModal(): void {
    this.dialog.close();
  }
}
