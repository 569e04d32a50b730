import { format } from 'date-fns/format';
import { boundsOf, customPeriod, REPORT_PERIODS } from './periods';

const daysOf = (now: string) => {
  vi.setSystemTime(new Date(`${now}T15:30`));
  return Object.fromEntries(
    REPORT_PERIODS.map((period) => {
      const { startTimeEpoch, endTimeEpoch } = boundsOf(period, true);
      expect(format(startTimeEpoch, 'HH:mm:ss.SSS') + format(endTimeEpoch, 'HH:mm:ss.SSS')).toBe(
        '00:00:00.00023:59:59.999',
      );
      return [period.label, `${format(startTimeEpoch, 'yyyy-MM-dd')} ${format(endTimeEpoch, 'yyyy-MM-dd')}`];
    }),
  );
};

describe('report periods', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  it('follow the calendar, and the day that it is', () => {
    expect(daysOf('2020-12-16')).toEqual({
      CURR_DAY: '2020-12-16 2020-12-16',
      PREV_DAY: '2020-12-15 2020-12-15',
      LAST_WEEK: '2020-12-07 2020-12-13',
      LAST_MONTH: '2020-11-01 2020-11-30',
      CURR_MONTH: '2020-12-01 2020-12-31',
      LAST_QUARTER: '2020-09-01 2020-11-30',
      CURRENT_QUARTER: '2020-09-16 2020-12-16',
      LAST_YEAR: '2019-01-01 2019-12-31',
      CURRENT_YEAR: '2020-01-01 2020-12-16',
      LAST_3_YEARS: '2017-01-01 2019-12-31',
      CUSTOM_PERIOD: '2020-12-10 2020-12-16',
    });
    expect(daysOf('2020-12-20')['LAST_WEEK']).toBe('2020-12-07 2020-12-13');
    expect(daysOf('2021-01-15')).toMatchObject({
      LAST_MONTH: '2020-12-01 2020-12-31',
      LAST_QUARTER: '2020-10-01 2020-12-31',
      CURRENT_QUARTER: '2020-10-15 2021-01-15',
    });
    expect(daysOf('2021-05-31')).toMatchObject({
      CURRENT_QUARTER: '2021-03-03 2021-05-31',
      LAST_QUARTER: '2021-02-01 2021-04-30',
    });
  });

  it('keep the days that were picked', () => {
    customPeriod.startDate = '02-25-2021';
    expect(daysOf('2021-03-03')['CUSTOM_PERIOD']).toBe('2021-02-25 2021-03-03');
    expect(daysOf('2021-03-04')['CUSTOM_PERIOD']).toBe('2021-02-25 2021-03-04');
  });
});
