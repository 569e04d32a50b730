import type { ReportType } from '#model/report';

/** Which repairs a report counts, if any; each text is the end of a label key. */
export const legends: Record<ReportType, string[]> = {
  FINANCIAL: ['FINANCIAL', 'FINANCIAL_EXAMPLE', 'FINANCIAL_PAID'],
  TECHNICIAN_TIMESHEET: ['HOURS', 'HOURS_EXAMPLE'],
  TECHNICIAN_TIMESHEET_BY_STARTED: ['HOURS_STARTED', 'HOURS_EXAMPLE'],
  DAILY_SALES: ['DAILY_SALES'],
  FLEET_TABLE: [],
  STATEMENT: [],
};
