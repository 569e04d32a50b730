import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, type ElementRef, inject, signal, viewChild } from '@angular/core';
import { toBase64 } from '#core/base64';
import { ReportService } from '#core/clients/report.service';
import { AppConstants } from '#core/settings/app-constants';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { StepsService } from '#core/tour/steps.service';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { TranslateService } from '#core/translate/translate.service';
import type { ErrorLogRun } from '#model/error-log';
import { importModes, type ImportMode, type ImportProgress, type ImportResult, type ImportStatus } from '#model/report';
import { PopoverDirective } from '#shared/controls/popover.directive';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { followJob } from '#shared/progress/follow-job';
import { ProgressComponent } from '#shared/progress/progress.component';
import { WsErrorlogComponent } from '../error-log/ws-errorlog.component';

interface ImportRow {
  mode: ImportMode;
  label: string;
  /** Of its template and its example. */
  file: string;
  errors: ErrorLogRun;
}

const row = (mode: ImportMode, label: string, file: string): ImportRow => ({
  mode,
  label: `LBL.IMPORT.${label}`,
  file,
  errors: `IMPORT_${mode}`,
});
const PACE = { every: 100, times: 600 };

/** Takes over what a shop has kept elsewhere, from CSV files. */
@Component({
  selector: 'kvx-import',
  imports: [
    IconComponent,
    LabelEditComponent,
    NgTemplateOutlet,
    PopoverDirective,
    ProgressComponent,
    TranslatePipe,
    WsErrorlogComponent,
  ],
  templateUrl: './import.component.html',
  styleUrl: './import.component.scss',
})
export class ImportComponent {
  private readonly reports = inject(ReportService);
  private readonly storage = inject(LocalStorageService);
  private readonly translate = inject(TranslateService);
  private readonly task = injectTask();
  private readonly chooser = viewChild.required<ElementRef<HTMLInputElement>>('chooser');

  protected readonly panels = [
    {
      name: 'importOwnVehRep' as const,
      title: 'LBL.IMPORT.CUSTOMER_DATA',
      rows: [
        row('OWNER', 'OWNERS', 'owners'),
        row('VEHICLE', 'VEHICLES', 'vehicles'),
        row('REPAIR_ITEM', 'REPAIR_ITEMS', 'repairs'),
      ],
    },
    {
      name: 'importInventory' as const,
      title: 'LBL.IMPORT.INV_TITLE',
      rows: [row('INVENTORY', 'INV_TITLE', 'inventory')],
    },
  ];
  protected readonly collapseFlags = signal({ importOwnVehRep: true, importInventory: true });
  protected readonly checked = signal(false);

  protected readonly selectedFileType = signal<ImportMode | ''>('');
  protected readonly uploadStatus = signal<'' | 'in-process' | 'complete'>('');
  protected readonly barPercent = signal(0);
  protected readonly fileName = signal('');
  /** From a click on an import until one has ended: what the logs say is about to be old. */
  protected readonly reloadErrors = signal(false);
  protected readonly status = signal<ImportStatus>('NOT_FOUND');
  /** Nothing was left out. */
  protected readonly isWhole = signal(false);
  protected readonly resultTitle = signal('');
  protected readonly resultMsg = signal('');
  protected readonly outcome = computed(() =>
    this.uploadStatus() !== 'complete' ? '' : this.status() === 'FINISHED_OK' ? 'done' : 'failed',
  );

  constructor() {
    for (const mode of importModes) void this.endStale(mode);
    // The tour that leads here is about the inventory.
    if (!this.storage.getIsFromInventory() && !inject(StepsService).step()) return;
    this.storage.setIsFromInventory(null);
    this.collapseFlags.set({ importOwnVehRep: true, importInventory: false });
  }

  /** One that nobody follows any more; the stock's goes on. */
  private async endStale(mode: ImportMode): Promise<void> {
    const running = await this.reports.importStatus(mode).catch(() => null);
    if (running?.status === 'IN_PROCESS' && mode !== 'INVENTORY') await this.stopImport(mode);
  }

  protected collapsePanel(name: 'importOwnVehRep' | 'importInventory'): void {
    this.collapseFlags.update((flags) => ({ ...flags, [name]: !flags[name] }));
  }

  /** The template of a kind, or an example. */
  protected addressOf(file: string): string {
    return `${AppConstants.absoluteUrl}${AppConstants.IMAGE_PATH.IMPORT}${file}?country=${this.storage.getCountry()}`;
  }

  protected import(mode: ImportMode): void {
    this.reloadErrors.set(true);
    this.uploadStatus.set('');
    this.barPercent.set(0);
    this.selectedFileType.set(mode);
    const chooser = this.chooser().nativeElement;
    // The same file may be chosen again, once it is corrected.
    chooser.value = '';
    chooser.click();
  }

  protected async onFileChange(file: File | undefined): Promise<void> {
    const mode = this.selectedFileType();
    if (!file || !mode) return;
    this.fileName.set(file.name);
    const isSent = await this.task.run(async () => {
      const content = await toBase64(file);
      return mode === 'INVENTORY'
        ? this.reports.uploadInventoryCSV(content)
        : this.reports.uploadOwnVehRepCSV(content, mode, this.checked());
    });
    if (isSent === undefined) return this.reloadErrors.set(false);
    this.uploadStatus.set('in-process');
    const isOver = await this.task.run(() =>
      followJob(
        () => this.reports.importStatus(mode),
        (progress) => this.hear(progress),
        PACE,
      ),
    );
    if (isOver === false) await this.stopImport(mode);
    // Refused, or gone meanwhile: another one may begin.
    if (this.uploadStatus() === 'in-process') this.uploadStatus.set('');
  }

  /** True when the import has ended. */
  private hear(progress: ImportProgress | null): boolean {
    if (!progress) return true;
    this.barPercent.set(progress.bar);
    if (progress.bar < 100 || progress.status === 'IN_PROCESS') return false;
    this.end(progress);
    this.reloadErrors.set(false);
    return true;
  }

  private async stopImport(mode: ImportMode): Promise<void> {
    const stopped = await this.reports.stopImport(mode).catch(() => null);
    if (!stopped) return;
    this.barPercent.set(stopped.bar);
    this.end(stopped);
  }

  /** A colleague may have stopped it, who opened this page. */
  private end({ status, title, result, errors }: ImportProgress): void {
    this.uploadStatus.set('complete');
    this.status.set(status);
    const message = errors?.length ? `LBL.IMPORT.${String(errors)}` : 'LBL.IMPORT.RESULT';
    const told = result ? (JSON.parse(result) as ImportResult) : undefined;
    this.resultMsg.set(told ? this.resToString(message, told) : '');
    const unknown = told?.unknownColumns;
    const isPartly = status === 'FINISHED_OK' && !!told?.failedParsingLines;
    this.isWhole.set(status === 'FINISHED_OK' && !isPartly && !unknown?.length);
    const word = status === 'FINISHED_OK' ? 'LBL.MAIN.SUCCESS' : 'LBL.SIGNUP.ERROR';
    const outcome = unknown?.length
      ? this.aboutColumns(unknown, told?.missingColumns)
      : isPartly
        ? this.translate.translateRef('LBL.IMPORT.PARTLY')
        : `${this.translate.translateRef(word)}!`;
    this.resultTitle.set(`${this.translate.translateRef(`LBL.IMPORT.${title}`)} - ${outcome}`);
  }

  /** With what the import lacks for want of them. */
  private aboutColumns(unknown: string[], missing: string[] = []): string {
    const columns = unknown.map((heading) => `"${heading}"`).join(', ');
    const labels = missing.map((label) => this.translate.translateRef(label)).join(', ');
    return [
      this.translate.translateRef('LBL.IMPORT.UNKNOWN').replace('{columns}', () => columns),
      labels && this.translate.translateRef('LBL.IMPORT.MISSING').replace('{missing}', () => labels),
    ]
      .filter(Boolean)
      .join(' ');
  }

  private resToString(message: string, result: ImportResult): string {
    const { totalLines, failedParsingLines, parsedLines, completedLines = 0, knownLines = 0 } = result;
    const parts: [label: string, count: number][] = [
      ['LBL.IMPORT.COMPLETED', completedLines],
      ['LBL.IMPORT.KNOWN', knownLines],
    ];
    const more = parts.filter(([, count]) => count).map(([label]) => this.translate.translateRef(label));
    return [this.translate.translateRef(message), ...more]
      .join(' ')
      .replace('{total}', String(totalLines))
      .replace('{failed}', String(failedParsingLines))
      .replace('{parsed}', String(parsedLines))
      .replace('{done}', String(failedParsingLines + parsedLines + knownLines))
      .replace('{completed}', String(completedLines))
      .replace('{known}', String(knownLines));
  }
}
