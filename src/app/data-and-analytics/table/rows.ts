import type {
  FinancialTableRow,
  FinancialTableSums,
  PlainReport,
  PlainResult,
  ReportTableResult,
  WorkedHoursRow,
} from '#model/report';

/** Hours worked at one rate. */
export interface LaborRateHours {
  labor: string;
  hours: string;
}
export type HoursRow = Omit<WorkedHoursRow, 'laborHours'> & { laborHours: LaborRateHours[] };

/** What came for a report, and which one it is. */
export type ShownReport =
  | ({ type: 'FINANCIAL' } & ReportTableResult<FinancialTableRow, FinancialTableSums>)
  | ({ type: 'HOURS' } & ReportTableResult<HoursRow, unknown>)
  | ({ type: PlainReport } & PlainResult);

/** In the order of the answer. */
export const toRateLines = ({ laborHours, ...worker }: WorkedHoursRow): HoursRow => ({
  ...worker,
  laborHours: Object.entries(laborHours).map(([rate, hours]) => ({
    labor: Number(rate).toFixed(2),
    hours: Number(hours).toFixed(2),
  })),
});
