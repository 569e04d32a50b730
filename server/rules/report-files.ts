import {
  type FinancialTableRow,
  type FinancialTableSums,
  type FinancialTableTotals,
  type PlainReport,
  type ReportColumn,
  type WorkedHoursRow,
  financialAmounts,
  plainTableOf,
  workedBy,
} from '#model/report';
import type { Shop } from '#model/shop';
import { count, figure, fineFigure, phone } from '../frame/formats.ts';
import type { Translate } from '../frame/labels.ts';
import { dayOf } from './report-periods.ts';
import type { DateBasis, FinancialFilter, PlainFigures } from './reports.ts';

type Value = string | number | null | undefined;

export interface FileColumn<Row> {
  /** What it belongs to, where several columns do, and its own name. */
  heading: string[];
  value: (row: Row) => Value;
  kind?: ReportColumn<Row>['kind'] | 'hours';
}

/** A report as a table for files. */
export interface FileTable<Row = never> {
  name: string;
  columns: FileColumn<Row>[];
  /** As many rows at a time as nobody has to wait for. */
  pages: Iterable<Row[]> | AsyncIterable<Row[]>;
  /** One row for each currency. */
  totals?: Value[][];
  /** What they leave out. */
  note?: string;
}

export function financialTable(
  pages: AsyncIterable<FinancialTableRow[]>,
  summary: FinancialTableSums,
  { by, paid = 'ALL' }: Pick<FinancialFilter, 'by' | 'paid'>,
  text: Translate,
  timeZone: string | undefined,
): FileTable<FinancialTableRow> {
  const word = (name: string) => text(`LBL.REPORT.${name}`);
  const money = (name: keyof FinancialTableTotals, ...heading: string[]): FileColumn<FinancialTableRow> => ({
    heading: heading.map(word),
    value: (row) => row[name] ?? word('UNKNOWN'),
    kind: 'money',
  });
  const { others, currency: own } = summary;
  const date = (row: FinancialTableRow) => row[by === 'timeStarted' ? 'repairStarted' : 'repairEnded'];
  return {
    name: [word('TABLES_TYPES.FINANCIAL'), paid !== 'ALL' && word(`PAID_FILTER.${paid}`)].filter(Boolean).join(', '),
    columns: [
      { heading: [word('DATE')], value: (row) => (date(row) ? dayOf(date(row)!, timeZone) : '') },
      { heading: [word('INVOICE_NUMBER')], value: ({ invoice }) => invoice, kind: 'count' },
      { heading: [word('CUSTOMER')], value: ({ owner }) => owner, kind: 'wide' },
      { heading: [word('PHONE')], value: ({ ownerPhone }) => ownerPhone },
      { heading: [word('VEHICLE')], value: ({ vehicle }) => vehicle, kind: 'wide' },
      ...(others.length
        ? [{ heading: [text('LBL.CONF_INVOICE.CURRENCY')], value: ({ currency = own }: FinancialTableRow) => currency }]
        : []),
      money('priceLabor', 'PRICE', 'LABOR'),
      money('costParts', 'PARTS', 'COST_AST'),
      money('priceParts', 'PARTS', 'LIST'),
      money('discountLabor', 'DISCOUNT', 'LABOR'),
      money('discountParts', 'DISCOUNT', 'PARTS'),
      money('taxesLabor', 'TAXES', 'LABOR'),
      money('taxesParts', 'TAXES', 'PARTS'),
      money('totalAmount', 'TOTAL'),
      money('amountPaid', 'PAID'),
      money('balance', 'BALANCE'),
    ],
    pages,
    totals: [{ ...summary, currency: own }, ...others].map((sums) => [
      ...['', '', '', '', word('TOTALS')],
      ...(others.length ? [sums.currency] : []),
      ...financialAmounts.map((name) => sums[name]),
    ]),
  };
}

/** A report as a line for each row. */
export function plainTable(
  type: PlainReport,
  { pages, summary }: PlainFigures,
  { shop, text }: { shop: Shop; text: Translate },
): FileTable<object> {
  const { columns, totals, leftOut } = plainTableOf(type);
  const count = leftOut?.count(summary ?? {});
  const cells = columns.map(({ heading, value, kind }): FileColumn<object> => ({
    heading: [text(heading)],
    value: kind === 'phone' ? (row) => phone(String(value(row)), shop) : value,
    kind,
  }));
  return {
    name: text(`LBL.REPORT.TABLES_TYPES.${type}`),
    columns: cells,
    pages,
    totals: totals ? [[text(totals), ...cells.slice(1).map(({ value }) => value(summary ?? {}))]] : undefined,
    note: count ? `${text(leftOut!.label)} ${count}` : undefined,
  };
}

type Hours = Pick<WorkedHoursRow, 'workerNameFirst' | 'workerNameLast'> & { rate: number; hours: number };

export function hoursTable(workers: WorkedHoursRow[], by: DateBasis, text: Translate): FileTable<Hours> {
  const word = (name: string) => text(`LBL.REPORT.TECHNICIAN_TIMESHEET.${name}`);
  const type = by === 'timeStarted' ? 'TECHNICIAN_TIMESHEET_BY_STARTED' : 'TECHNICIAN_TIMESHEET';
  return {
    name: text(`LBL.REPORT.TABLES_TYPES.${type}`),
    columns: [
      {
        heading: [word('TECHNICIAN_NAME')],
        value: (worker) => workedBy(worker) || text('REPAIR.WORKERS.NOT_ASSIGNED'),
        kind: 'wide',
      },
      { heading: [word('LABOR_RATE')], value: ({ rate }) => rate, kind: 'money' },
      { heading: [word('HOURS_WORKED')], value: ({ hours }) => hours, kind: 'hours' },
    ],
    pages: [
      workers.flatMap(({ laborHours, ...worker }) =>
        Object.entries(laborHours).map(([rate, hours]) => ({ ...worker, rate: Number(rate), hours })),
      ),
    ],
  };
}

/** As it stands on paper, where a phone number takes one line. */
export function written(value: Value, shop: Shop, kind?: FileColumn<never>['kind']): string {
  if (typeof value === 'number' && kind === 'money') return figure(value, shop);
  if (typeof value === 'number' && kind === 'hours') return fineFigure(value, shop);
  // Invoices have numbers, too, which nobody writes in groups.
  if (typeof value === 'number' && !Number.isInteger(value)) return count(value, shop);
  const text = String(value ?? '');
  return /^[+(\d][\d() -]+$/.test(text) ? text.replaceAll(' ', '\u00a0') : text;
}
