import { Component, computed, inject, signal } from '@angular/core';
import { ReportService } from '#core/clients/report.service';
import { injectTask } from '#core/task';
import { ToastService } from '#core/toast/toast.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { SegmentsComponent } from '#shared/controls/segments.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { PeriodComponent } from '../periods/period.component';
import { boundsOf, type ReportPeriod } from '../periods/periods';

type ExportFileType = 'quickbook' | 'quicken' | 'fleetTable';

/** Has a file of the shop's data sent to whoever asks for it. */
@Component({
  selector: 'kvx-export',
  imports: [IconComponent, LabelEditComponent, PeriodComponent, SegmentsComponent, TranslatePipe],
  templateUrl: './export.component.html',
  styleUrl: './export.component.scss',
})
export class ExportComponent {
  private readonly reports = inject(ReportService);
  private readonly toast = inject(ToastService);
  protected readonly task = injectTask();

  protected readonly exportReportFileTypes: { code: ExportFileType; label: string }[] = [
    { code: 'quickbook', label: 'QuickBooks' },
    { code: 'quicken', label: 'Quicken' },
    { code: 'fleetTable', label: 'LBL.REPORT.TABLES_TYPES.FLEET_TABLE' },
  ];
  protected readonly systems = [
    { value: false, label: 'QuickBooks for Windows' },
    { value: true, label: 'QuickBooks for Mac' },
  ];
  protected readonly selectedFileType = signal('');
  protected readonly selectedPeriod = signal<ReportPeriod | undefined>(undefined);
  protected readonly isMac = signal(false);
  protected readonly hasPeriod = computed(() => !['', 'fleetTable'].includes(this.selectedFileType()));
  protected readonly canSend = computed(
    () => this.selectedFileType() === 'fleetTable' || (this.hasPeriod() && !!this.selectedPeriod()),
  );

  protected async export(): Promise<void> {
    const type = this.selectedFileType() as ExportFileType;
    const answer = await this.task.run(() =>
      type === 'fleetTable'
        ? this.reports.sendFleetTable()
        : this.reports.sendAccountingReport({ type, ...boundsOf(this.selectedPeriod()!) }, this.isMac()),
    );
    if (answer !== undefined) this.toast.successPopup('LBL.REPORT.SENT');
  }
}
