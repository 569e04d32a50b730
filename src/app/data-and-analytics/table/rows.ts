import type { PageEnd } from '#model/page';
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

/** Its first page, and the way to the others. */
export interface FinancialReport extends ReportTableResult<FinancialRow, FinancialTableSums> {
  next: (after: string) => Promise<FinancialRow[] | undefined>;
}
export type FinancialRow = FinancialTableRow & PageEnd;
/** The first ones fill a screen, and the next ones are drawn in no time; ten years of repairs are not. */
export const FINANCIAL_PAGES = [30, 100];

/** What came for a report, and which one it is. */
export type ShownReport =
  | ({ type: 'FINANCIAL' } & FinancialReport)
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
