import { Component, computed, DestroyRef, inject, linkedSignal, signal } from '@angular/core';
import { endOfDay } from 'date-fns/endOfDay';
import { isValid } from 'date-fns/isValid';
import { OwnerSearchService } from '#core/clients/owner-search.service';
import { OwnerService } from '#core/clients/owner.service';
import { type ReportFile, ReportService } from '#core/clients/report.service';
import { PlatformService } from '#core/device/platform.service';
import { formatPhone } from '#core/phone/phone-format';
import { injectPlace } from '#core/place';
import { injectRead } from '#core/read';
import { LocalStorageService } from '#core/storage/local-storage.service';
import { injectTask } from '#core/task';
import { TranslatePipe } from '#core/translate/translate.pipe';
import { digitsOnly } from '#core/value-utils';
import { customerName } from '#model/names';
import type { Owner } from '#model/owner';
import {
  isPlain,
  type PaidFilter,
  paidFilters,
  plainTableOf,
  type ReportDateBasis,
  type ReportPeriod as Bounds,
  type ReportType,
  reportTypes,
} from '#model/report';
import { DayFieldComponent, readDay } from '#shared/controls/day-field.component';
import { EmptyComponent } from '#shared/controls/empty.component';
import { LoadingSpinnerComponent } from '#shared/controls/loading-spinner.component';
import { DialogService } from '#shared/dialog/dialog.service';
import { IconButtonComponent } from '#shared/icon/icon-button.component';
import { IconComponent } from '#shared/icon/icon.component';
import { LabelEditComponent } from '#shared/label-edit/label-edit.component';
import { PdfComponent } from '#shared/media/pdf.component';
import { PhoneMaskDirective } from '#shared/phone/phone-mask.directive';
import { TypeaheadDirective } from '#shared/typeahead/typeahead.directive';
import { PeriodComponent } from '../periods/period.component';
import { boundsOf, periodOf, placeOf } from '../periods/periods';
import { FinancialTableComponent } from './financial-table.component';
import { legends } from './legends';
import { ResultTableComponent } from './result-table.component';
import { FINANCIAL_PAGES, type ShownReport, toRateLines } from './rows';

/** What is loaded: an answer belongs to this, whatever was chosen meanwhile. */
interface Asked {
  type: Exclude<ReportType, 'STATEMENT'>;
  bounds: Bounds;
  phone: string;
}

/** The shop's figures as tables, and a customer's statement. */
@Component({
  selector: 'kvx-table',
  imports: [
    DayFieldComponent,
    EmptyComponent,
    FinancialTableComponent,
    IconButtonComponent,
    IconComponent,
    LabelEditComponent,
    LoadingSpinnerComponent,
    PdfComponent,
    PeriodComponent,
    PhoneMaskDirective,
    ResultTableComponent,
    TranslatePipe,
    TypeaheadDirective,
  ],
  templateUrl: './report-table.component.html',
  styleUrl: './report-table.component.scss',
})
export class ReportTableComponent {
  private readonly reports = inject(ReportService);
  private readonly owners = inject(OwnerService);
  private readonly ownerSearch = inject(OwnerSearchService);
  private readonly storage = inject(LocalStorageService);
  private readonly dialogs = inject(DialogService);
  private readonly platform = inject(PlatformService);
  private readonly screen = inject(DestroyRef);
  protected readonly isDevice = this.platform.isDevice();
  protected readonly isIos = this.platform.isIos();

  protected readonly types = reportTypes;
  protected readonly paidTypes: { value: PaidFilter; text: string }[] = [
    { value: 'ALL', text: 'LBL.REPORT.PAID_FILTER.ALL' },
    { value: 'PAID', text: 'LBL.REPORT.PAID_FILTER.PAID' },
    { value: 'NOT_PAID', text: 'LBL.REPORT.PAID_FILTER.NOT_PAID' },
  ];

  private readonly place = injectPlace(() => ({
    type: this.selectedReport(),
    ...placeOf(this.selectedPeriod()),
    paid: this.selectedPaidType() === 'ALL' ? undefined : this.selectedPaidType(),
    by: this.selectedDateRep() === '0' ? undefined : this.selectedDateRep(),
    phone: digitsOnly(this.ownerPhone()) || undefined,
    due: this.dueDate() || undefined,
  }));
  protected readonly selectedReport = signal(reportTypes.find((type) => type === this.place['type']));
  protected readonly plain = computed(() => {
    const type = this.selectedReport();
    return type && isPlain(type) ? plainTableOf(type) : undefined;
  });
  protected readonly selectedPeriod = signal(periodOf(this.place));
  /** Of the day on which it was chosen, also after midnight. */
  private readonly bounds = computed(() => this.selectedPeriod() && boundsOf(this.selectedPeriod()!, true));
  protected readonly selectedPaidType = signal(paidFilters.find((paid) => paid === this.place['paid']) ?? 'ALL');
  protected readonly selectedDateRep = signal<ReportDateBasis>(this.place['by'] === '1' ? '1' : '0');
  protected readonly ownerPhone = signal(formatPhone(String(this.place['phone'] ?? '')));
  protected readonly selectedOwner = signal<Owner | undefined>(undefined);
  protected readonly whose = computed(() => customerName(this.selectedOwner()));
  protected readonly dueDate = signal(isValid(readDay(String(this.place['due']))) ? String(this.place['due']) : '');
  /** Rarer filters have no room on a phone until they are asked for. */
  protected readonly areFiltersShown = signal(false);
  protected readonly hasLegend = computed(() => !!this.selectedReport() && legends[this.selectedReport()!].length > 0);

  private readonly asked = signal<Asked | undefined>(undefined);
  protected readonly read = injectRead({
    params: this.asked,
    load: (asked) => this.load(asked),
    initial: undefined as ShownReport | undefined,
  });
  /** Nothing of a former choice stands under a new one. */
  protected readonly report = computed(() =>
    this.asked() && !this.read.loading() && !this.read.failed() ? this.read.value() : undefined,
  );
  protected readonly statement = signal('');
  /** They keep their place while other figures are read: the click that has left a field is on its way to them. */
  protected readonly hasFiles = linkedSignal<boolean | undefined, boolean>({
    source: () => (this.read.loading() ? undefined : !!(this.report()?.data.length || this.statement())),
    computation: (has, former) => has ?? !!former?.value,
  });
  /** What is still to be chosen. */
  protected readonly missing = computed(() => {
    const type = this.selectedReport();
    if (!type) return 'LBL.REPORT.SELECT_TYPE';
    if (type === 'STATEMENT' && !this.selectedOwner()) return 'LBL.REPORT.SELECT_CUSTOMER';
    return this.plain()?.isOfPeriod === false || this.bounds() ? undefined : 'LBL.REPORT.SELECT_TIME_PERIOD';
  });
  protected readonly task = injectTask();

  constructor() {
    this.screen.onDestroy(() => this.storage.setSelectedOwnerForReport(null));
    this.choosePhone();
  }

  protected drawTable(): void {
    const type = this.selectedReport();
    const bounds = this.plain()?.isOfPeriod === false ? { startTimeEpoch: 0, endTimeEpoch: 0 } : this.bounds();
    const phone = this.ownerPhone();
    this.asked.set(type && type !== 'STATEMENT' && bounds ? { type, bounds, phone } : undefined);
    const owner = this.selectedOwner();
    const due = this.dueDate() ? endOfDay(readDay(this.dueDate())).getTime() : NaN;
    const isChosen = type === 'STATEMENT' && bounds && owner;
    // Asked for again it is read anew: something may have been paid meanwhile.
    this.statement.set(isChosen ? `${this.reports.statementReport(bounds, due, owner.id)}&asked=${Date.now()}` : '');
  }

  private async load({ type, bounds, phone }: Asked): Promise<ShownReport | undefined> {
    switch (type) {
      case 'FINANCIAL': {
        const [paid, by] = [this.selectedPaidType(), this.selectedDateRep()];
        const read = (page: number, after?: string) =>
          this.reports.financialReport(bounds, phone, paid, by, { page, pageSize: FINANCIAL_PAGES[page], after });
        const { data, summary } = (await read(0)) ?? {};
        if (!data || !summary) return undefined;
        return { type, data, summary, next: async (after) => (await read(1, after))?.data };
      }
      case 'TECHNICIAN_TIMESHEET':
      case 'TECHNICIAN_TIMESHEET_BY_STARTED': {
        const byStartedTime = type === 'TECHNICIAN_TIMESHEET_BY_STARTED';
        const answer = await this.reports.workedHours({ ...bounds, byStartedTime });
        return answer && { type: 'HOURS', data: answer.data.map(toRateLines), summary: null };
      }
      default: {
        const answer = await this.reports.plainReport(type, bounds, plainTableOf(type).preview?.maxRows);
        return answer && { type, ...answer };
      }
    }
  }

  protected export(file: ReportFile): void {
    const { type, bounds } = this.asked()!;
    const { startTimeEpoch: start, endTimeEpoch: end } = bounds;
    switch (type) {
      case 'FINANCIAL':
        return this.reports.exportFinancialReport(start, end, file, this.selectedPaidType(), this.selectedDateRep());
      case 'TECHNICIAN_TIMESHEET':
      case 'TECHNICIAN_TIMESHEET_BY_STARTED':
        return this.reports.exportWorkedHoursReport(start, end, file, type === 'TECHNICIAN_TIMESHEET_BY_STARTED');
      default:
        return this.reports.exportPlainReport(type, file, bounds);
    }
  }

  // The customer of a filter or a statement

  protected readonly getAutoComplete = (phone: string) =>
    this.ownerSearch.getOwnerPhoneAutoCompleteFormat('owner/phonesForShop', [
      { key: 'phone', value: phone },
      { key: 'shopId', value: this.storage.getShopId() },
    ]);

  protected choosePhone(): void {
    if (this.selectedReport() === 'STATEMENT') void this.selectOwner();
    else this.drawTable();
  }

  /** The number pads of some phones have no Enter. */
  protected leavePhone(): void {
    if (this.selectedReport() === 'FINANCIAL' && this.ownerPhone() !== this.asked()?.phone) this.drawTable();
  }

  protected async selectOwner(): Promise<void> {
    const phone = digitsOnly(this.ownerPhone());
    const owner = phone && (await this.task.run(() => this.owners.searchOwnerByPhone(phone)));
    if (!owner) return;
    this.selectedOwner.set(owner);
    this.drawTable();
  }

  protected openStatementReportOnDevice(): void {
    this.platform.openOutside(`${this.statement()}&download=true`);
  }

  protected openInfoDialog(): void {
    const type = this.selectedReport()!;
    void this.dialogs.open(() => import('./legend-modal.component').then((m) => m.LegendModalComponent), {
      inputs: { type, legend: legends[type] },
      size: 'modal-lg',
      screen: this.screen,
    });
  }
}
