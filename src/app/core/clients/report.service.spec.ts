import { TestBed } from '@angular/core/testing';
import { appSettings } from '../settings/app-settings';
import { PlatformService } from '../device/platform.service';
import { ReportService } from './report.service';

const ROOT = `${appSettings.absoluteUrl}/deze-ravo/report`;

describe('ReportService', () => {
  const platform = { isDevice: vi.fn(() => false), openOutside: vi.fn(), download: vi.fn() };
  let reports: ReportService;

  beforeEach(() => {
    localStorage.clear();
    localStorage.setItem('pubtoken', 'a&b');
    localStorage.setItem('language', 'ES');
    localStorage.setItem('shopId', '7');
    vi.clearAllMocks();
    TestBed.configureTestingModule({ providers: [{ provide: PlatformService, useValue: platform }] });
    reports = TestBed.inject(ReportService);
  });

  it.each([
    { type: 'PDF', isDevice: false, print: true, inPlace: false },
    { type: 'CSV', isDevice: false, print: false, inPlace: true },
    { type: 'PDF', isDevice: true, print: false, inPlace: false },
    { type: 'CSV', isDevice: true, print: false, inPlace: false },
  ] as const)('opens $type, on a device $isDevice', ({ type, isDevice, print, inPlace }) => {
    platform.isDevice.mockReturnValue(isDevice);
    reports.exportFinancialReport(1, 2, type, 'PAID', '1');
    const query = `startTimeEpoch=1&endTimeEpoch=2&type=${type}&print=${print}&language=ES&paid=PAID&byEndedDate=true`;
    const link = `${ROOT}/export/financialTable?${query}&pubtoken=a%26b`;
    const [used, other] = inPlace
      ? [platform.download, platform.openOutside]
      : [platform.openOutside, platform.download];
    expect(used).toHaveBeenCalledWith(link);
    expect(other).not.toHaveBeenCalled();
  });

  it('names the period only of a report that has one', () => {
    platform.isDevice.mockReturnValue(false);
    reports.exportDailySalesReport(1, 2, 'CSV');
    reports.exportFleetTable('CSV');
    expect(platform.download.mock.calls.flat()).toEqual([
      `${ROOT}/export/dailySales?startTimeEpoch=1&endTimeEpoch=2&type=CSV&print=false&pubtoken=a%26b`,
      `${ROOT}/export/customerVehicles?type=CSV&language=ES&print=false&pubtoken=a%26b`,
    ]);
  });

  it('leaves out a due date that is none', () => {
    const link = reports.statementReport({ startTimeEpoch: 1, endTimeEpoch: 2 }, NaN, 5);
    expect(link).toBe(`${ROOT}/statement?shopId=7&ownerId=5&startTimeEpoch=1&endTimeEpoch=2&dueDate=&pubtoken=a%26b`);
  });
});
