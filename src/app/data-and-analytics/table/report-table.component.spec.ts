import { ApplicationRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { OwnerSearchService } from '#core/clients/owner-search.service';
import { OwnerService } from '#core/clients/owner.service';
import { ReportService } from '#core/clients/report.service';
import { REPORT_PERIODS } from '../periods/periods';
import { ReportTableComponent } from './report-table.component';

it('keeps the days of an open report over midnight', async () => {
  vi.useFakeTimers({ now: new Date('2026-12-31T23:50'), toFake: ['Date'] });
  const financialReport = vi.fn(async (_period: unknown, _phone: string, _paid: string) => undefined);
  TestBed.configureTestingModule({
    providers: [
      provideRouter([]),
      { provide: ReportService, useValue: { financialReport } },
      { provide: OwnerService, useValue: {} },
      { provide: OwnerSearchService, useValue: {} },
    ],
  });
  TestBed.overrideComponent(ReportTableComponent, { set: { template: '', imports: [] } });
  const table = TestBed.createComponent(ReportTableComponent).componentInstance;
  table['selectedReport'].set('FINANCIAL');
  table['selectedPeriod'].set(REPORT_PERIODS.find(({ label }) => label === 'CURR_MONTH'));
  for (const paid of ['ALL', 'NOT_PAID'] as const) {
    table['selectedPaidType'].set(paid);
    table['drawTable']();
    await TestBed.inject(ApplicationRef).whenStable();
    vi.setSystemTime(new Date('2027-01-01T00:10'));
  }
  const [[whole], [unpaid]] = financialReport.mock.calls;
  expect(unpaid).toEqual(whole);
  vi.useRealTimers();
});
