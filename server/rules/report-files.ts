import {
  type DailySalesRow,
  type DailySalesTotals,
  type FinancialTableRow,
  type FinancialTableTotals,
  type FleetTableRow,
  type WorkedHoursRow,
  financialAmounts,
} from '#model/report';
import type { Translate } from '../frame/labels.ts';
import { figure, phone } from '../documents/frame/formats.ts';
import { dayOf } from './report-periods.ts';
import type { DateBasis } from './reports.ts';

type Value = string | number | null | undefined;

export interface FileColumn<Row> {
  /** What it belongs to, where several columns do, and its own name. */
  heading: string[];
  value: (row: Row) => Value;
  kind?: 'money' | 'count' | 'wide';
}

/** A report as a table for files. The last row may hold sums. */
export interface FileTable<Row = never> {
  name: string;
  columns: FileColumn<Row>[];
  rows: Row[];
  totals?: Value[];
}

export function financialTable(
  { data, summary }: { data: FinancialTableRow[]; summary: FinancialTableTotals },
  by: DateBasis,
  text: Translate,
  timeZone: string | undefined,
): FileTable<FinancialTableRow> {
  const word = (name: string) => text(`LBL.REPORT.${name}`);
  const money = (name: keyof FinancialTableTotals, ...heading: string[]): FileColumn<FinancialTableRow> => ({
    heading: heading.map(word),
    value: (row) => row[name],
    kind: 'money',
  });
  const date = (row: FinancialTableRow) => row[by === 'timeStarted' ? 'repairStarted' : 'repairEnded'];
  return {
    name: word('TABLES_TYPES.FINANCIAL'),
    columns: [
      { heading: [word('DATE')], value: (row) => (date(row) ? dayOf(date(row)!, timeZone) : '') },
      { heading: [word('INVOICE_NUMBER')], value: ({ invoice }) => invoice, kind: 'count' },
      { heading: [word('CUSTOMER')], value: ({ owner }) => owner, kind: 'wide' },
      { heading: [word('PHONE')], value: ({ ownerPhone }) => ownerPhone },
      { heading: [word('VEHICLE')], value: ({ vehicle }) => vehicle, kind: 'wide' },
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
    rows: data,
    totals: ['', '', '', '', word('TOTALS'), ...financialAmounts.map((name) => summary[name])],
  };
}

export function fleetTable(rows: FleetTableRow[], text: Translate): FileTable<FleetTableRow> {
  const word = (name: string) => text(`LBL.OWNER_VEHICLE.${name}`);
  return {
    name: text('LBL.REPORT.TABLES_TYPES.FLEET_TABLE'),
    columns: [
      {
        heading: [text('LBL.REPORT.CUSTOMER')],
        value: ({ nameFirst, nameLast }) => [nameFirst, nameLast].filter(Boolean).join(' '),
        kind: 'wide',
      },
      { heading: [word('ADDRESS')], value: ({ address }) => address, kind: 'wide' },
      { heading: [word('PHONE')], value: (row) => phone(row.phone) },
      { heading: [word('EMAIL')], value: ({ email }) => email },
      { heading: [word('VIN')], value: ({ vin }) => vin },
      { heading: [word('LICENSE')], value: ({ licensePlate }) => licensePlate },
      {
        heading: [text('LBL.REPORT.VEHICLE')],
        value: ({ make, model, year, trim }) =>
          [[make, model, year].filter(Boolean).join(' '), trim].filter(Boolean).join(', '),
        kind: 'wide',
      },
    ],
    rows,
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
        value: ({ workerNameFirst, workerNameLast }) => `${workerNameFirst} ${workerNameLast}`,
        kind: 'wide',
      },
      { heading: [word('LABOR_RATE')], value: ({ rate }) => rate, kind: 'money' },
      { heading: [word('HOURS_WORKED')], value: ({ hours }) => hours, kind: 'money' },
    ],
    rows: workers.flatMap(({ laborHours, ...worker }) =>
      Object.entries(laborHours).map(([rate, hours]) => ({ ...worker, rate: Number(rate), hours })),
    ),
  };
}

export function salesTable(
  { data, summary }: { data: DailySalesRow[]; summary: DailySalesTotals },
  text: Translate,
): FileTable<DailySalesRow> {
  const word = (name: string) => text(`LBL.REPORT.DAILY_SALES.${name}`);
  const { priceCost, priceList, qtySold, qtyRemains, qtyUom, profit } = summary;
  return {
    name: text('LBL.REPORT.TABLES_TYPES.DAILY_SALES'),
    columns: [
      { heading: [word('NAME')], value: ({ name }) => name, kind: 'wide' },
      { heading: [word('PRICE_ON_BUY')], value: (row) => row.priceCost, kind: 'money' },
      { heading: [word('PRICE_ON_SOLD')], value: (row) => row.priceList, kind: 'money' },
      { heading: [word('QTY_SOLD')], value: (row) => row.qtySold, kind: 'count' },
      { heading: [word('QTY_REMAINS')], value: (row) => row.qtyRemains, kind: 'count' },
      { heading: [word('QTY_UOM')], value: (row) => row.qtyUom },
      { heading: [word('PROFIT')], value: (row) => row.profit, kind: 'money' },
    ],
    rows: data,
    totals: [word('TOTALS'), priceCost, priceList, qtySold, qtyRemains, qtyUom, profit],
  };
}

/** As it stands on paper, where a phone number takes one line. */
export function written(value: Value, kind?: FileColumn<never>['kind']): string {
  if (typeof value === 'number' && kind === 'money') return figure(value);
  return String(value ?? '').replace(/^(\(\d+\)) /, '$1\u00a0');
}
