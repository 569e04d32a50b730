import type {
  DailySalesRow,
  DailySalesTotals,
  FinancialTableRow,
  FinancialTableTotals,
  FleetTableRow,
  ReportTableResult,
  WorkedHoursRow,
} from '#model/report';

export const reportTypes = [
  'FINANCIAL',
  'FLEET_TABLE',
  'TECHNICIAN_TIMESHEET',
  'TECHNICIAN_TIMESHEET_BY_STARTED',
  'DAILY_SALES',
  'STATEMENT',
] as const;
export type ReportType = (typeof reportTypes)[number];

/** Hours worked at one rate. */
export interface LaborRateHours {
  labor: string;
  hours: string;
}
export type HoursRow = Omit<WorkedHoursRow, 'laborHours'> & { laborHours: LaborRateHours[] };

/** What came for a report, and which one it is. */
export type ShownReport =
  | ({ type: 'FINANCIAL' } & ReportTableResult<FinancialTableRow, FinancialTableTotals>)
  | ({ type: 'FLEET_TABLE' } & ReportTableResult<FleetTableRow, unknown>)
  | ({ type: 'HOURS' } & ReportTableResult<HoursRow, unknown>)
  | ({ type: 'DAILY_SALES' } & ReportTableResult<DailySalesRow, DailySalesTotals>);

/** In the order of the answer. */
export const toRateLines = ({ laborHours, ...worker }: WorkedHoursRow): HoursRow => ({
  ...worker,
  laborHours: Object.entries(laborHours).map(([rate, hours]) => ({
    labor: Number(rate).toFixed(2),
    hours: Number(hours).toFixed(2),
  })),
});
