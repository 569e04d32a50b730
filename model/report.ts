import { personName } from './names.ts';

/** A time span in milliseconds. */
export interface ReportPeriod {
  startTimeEpoch: number;
  endTimeEpoch: number;
}

export const graphTypes = ['ownersCount', 'repairsCount', 'totalRevenue', 'averageRevenue'] as const;
export type GraphType = (typeof graphTypes)[number];

/** Asks for the data of a graph, or for accounting data by e-mail. */
export interface ReportRequest extends ReportPeriod {
  type: GraphType | 'quickbook' | 'quicken';
}

/**
 * One column of a graph: its day, or its month as yyyy-MM, its value, and what was earned before the shop began to count
 * in its present currency, by the former ones.
 */
export type GraphPoint = [date: string, value: number, others?: Record<string, number>];

/** In the order in which they are offered. */
export const reportTypes = [
  'FINANCIAL',
  'FLEET_TABLE',
  'TECHNICIAN_TIMESHEET',
  'TECHNICIAN_TIMESHEET_BY_STARTED',
  'DAILY_SALES',
  'STATEMENT',
] as const;
export type ReportType = (typeof reportTypes)[number];

export interface ReportTableResult<Row, Totals> {
  data: Row[];
  summary: Totals;
}

export const paidFilters = ['ALL', 'PAID', 'NOT_PAID'] as const;
export type PaidFilter = (typeof paidFilters)[number];

/** Repairs by the date they started or ended. */
export type ReportDateBasis = '0' | '1';

/** What an invoice is made of, what was paid and what is still owed. */
export const financialAmounts = [
  'priceLabor',
  'costParts',
  'priceParts',
  'discountLabor',
  'discountParts',
  'taxesLabor',
  'taxesParts',
  'totalAmount',
  'amountPaid',
  'balance',
] as const;
export type FinancialTableTotals = Record<(typeof financialAmounts)[number], number>;
/** In the shop's currency. What was finished before it began to count in that one has sums of its own. */
export interface FinancialTableSums extends FinancialTableTotals {
  currency: string;
  others: (FinancialTableTotals & { currency: string })[];
}

/** One repair. */
export interface FinancialTableRow extends Omit<FinancialTableTotals, 'costParts'> {
  /** Null where nobody knows what its parts were bought for. */
  costParts: number | null;
  repairStarted: number;
  repairEnded: number | null;
  invoice: number;
  /** Where it isn't the shop's. */
  currency?: string;
  owner: string;
  ownerPhone: string;
  vehicle: string;
}

/** One customer and vehicle. */
export interface FleetTableRow {
  nameFirst: string;
  nameLast: string;
  address: string;
  phone: string;
  email: string;
  vin: string;
  licensePlate: string;
  make: string;
  model: string;
  year: number | string;
  trim: string;
}

/** One technician; hours by labor rate. */
export interface WorkedHoursRow {
  workerNameFirst: string;
  workerNameLast: string;
  laborHours: Record<string, number>;
}

/** Nothing for work that is nobody's. */
export const workedBy = (row: Pick<WorkedHoursRow, 'workerNameFirst' | 'workerNameLast'>): string =>
  personName({ nameFirst: row.workerNameFirst, nameLast: row.workerNameLast });

/** What isn't known, or makes no sum, is null. */
export interface DailySalesTotals {
  priceCost: number | null;
  priceList: number | null;
  qtySold: number | null;
  qtyRemains: number | null;
  qtyUom: string | null;
  profit: number | null;
}

export interface DailySalesSums extends DailySalesTotals {
  /** Of so many lines the cost isn't known: the profit leaves them out. */
  unknownCosts: number;
}

/** One item sold. */
export interface DailySalesRow extends DailySalesTotals {
  name: string;
}

/** A column on the screen and in files. What is wide gets the most room, and what is long may break anywhere. */
export interface ReportColumn<Row> {
  /** A label key. */
  heading: string;
  value: (row: Row) => string | number | null;
  kind?: 'wide' | 'long' | 'phone' | 'money' | 'count';
}

interface PlainTable<Row> {
  /** On the screen. */
  id: string;
  /** Ends of the addresses of its figures and of its file. */
  data: string;
  file: string;
  /** Others tell how things are now. */
  isOfPeriod: boolean;
  /** So many rows are enough for the screen, which tells so before them and, where there are more, behind them. */
  preview?: { maxRows: number; before: string; behind: string };
  columns: readonly ReportColumn<Row>[];
  /** The label key that stands before its sums. */
  totals?: string;
  /** What they leave out: a label key, and how much. */
  leftOut?: { label: string; count: (summary: object) => number };
}

interface PlainRows {
  FLEET_TABLE: FleetTableRow;
  DAILY_SALES: DailySalesRow;
}
/** Reports that are a line for each row. */
export type PlainReport = keyof PlainRows;
export type PlainResult<T extends PlainReport = PlainReport> = ReportTableResult<PlainRows[T], object | null>;

export const plainTables: { readonly [T in PlainReport]: PlainTable<PlainRows[T]> } = {
  FLEET_TABLE: {
    ...{ id: 'fleetTable', data: 'fleetTable', file: 'customerVehicles', isOfPeriod: false },
    preview: { maxRows: 20, before: 'LBL.REPORT.FLEET_TABLE_TEXT', behind: 'LBL.REPORT.FLEET_MORE_INFO' },
    columns: [
      {
        heading: 'LBL.REPORT.CUSTOMER',
        value: ({ nameFirst, nameLast }) => [nameFirst, nameLast].filter(Boolean).join(' '),
        kind: 'wide',
      },
      { heading: 'LBL.OWNER_VEHICLE.ADDRESS', value: ({ address }) => address, kind: 'wide' },
      { heading: 'LBL.OWNER_VEHICLE.PHONE', value: ({ phone }) => phone, kind: 'phone' },
      { heading: 'LBL.OWNER_VEHICLE.EMAIL', value: ({ email }) => email, kind: 'long' },
      { heading: 'LBL.OWNER_VEHICLE.VIN', value: ({ vin }) => vin, kind: 'long' },
      { heading: 'LBL.OWNER_VEHICLE.LICENSE', value: ({ licensePlate }) => licensePlate },
      {
        heading: 'LBL.REPORT.VEHICLE',
        value: ({ make, model, year, trim }) =>
          [[make, model, year].filter(Boolean).join(' '), trim].filter(Boolean).join(', '),
        kind: 'wide',
      },
    ],
  },
  DAILY_SALES: {
    ...{ id: 'dailyTable', data: 'dailySales', file: 'dailySales', isOfPeriod: true },
    columns: [
      { heading: 'LBL.REPORT.DAILY_SALES.NAME', value: ({ name }) => name, kind: 'wide' },
      { heading: 'LBL.REPORT.DAILY_SALES.PRICE_ON_BUY', value: ({ priceCost }) => priceCost, kind: 'money' },
      { heading: 'LBL.REPORT.DAILY_SALES.PRICE_ON_SOLD', value: ({ priceList }) => priceList, kind: 'money' },
      { heading: 'LBL.REPORT.DAILY_SALES.QTY_SOLD', value: ({ qtySold }) => qtySold, kind: 'count' },
      { heading: 'LBL.REPORT.DAILY_SALES.QTY_REMAINS', value: ({ qtyRemains }) => qtyRemains, kind: 'count' },
      { heading: 'LBL.REPORT.DAILY_SALES.QTY_UOM', value: ({ qtyUom }) => qtyUom },
      { heading: 'LBL.REPORT.DAILY_SALES.PROFIT', value: ({ profit }) => profit, kind: 'money' },
    ],
    totals: 'LBL.REPORT.DAILY_SALES.TOTALS',
    leftOut: {
      label: 'LBL.REPORT.DAILY_SALES.UNKNOWN_COSTS',
      count: (summary) => (summary as DailySalesSums).unknownCosts,
    },
  },
};
/** Its columns and rows belong together, whichever report it is. */
export const plainTableOf = (type: PlainReport) => plainTables[type] as PlainTable<object>;
export const isPlain = (type: ReportType): type is PlainReport => type in plainTables;

export const importModes = ['OWNER', 'VEHICLE', 'REPAIR_ITEM', 'INVENTORY'] as const;
export type ImportMode = (typeof importModes)[number];

export type ImportStatus = 'NOT_FOUND' | 'IN_PROCESS' | 'FINISHED_OK' | 'FINISHED_ERROR';

/** Where the latest import of a kind stands. */
export interface ImportProgress {
  status: ImportStatus;
  /** Percent done. */
  bar: number;
  /** The end of a label key under LBL.IMPORT. */
  title: string;
  /** JSON text of an `ImportResult`, once the import has ended. */
  result?: string | null;
  /** Codes, each the end of a label key under LBL.IMPORT. */
  errors?: string[] | string | null;
}

/** Lines of the file. */
export interface ImportResult {
  totalLines: number;
  failedParsingLines: number;
  parsedLines: number;
  /** Among these, what was there already and has changed. */
  completedLines?: number;
  /** What was there already, with the same data. */
  knownLines?: number;
  /** Headings that nothing here stands for, and the labels of what has no column instead. */
  unknownColumns?: string[];
  missingColumns?: string[];
}

/** A repair that waits for the accounting synchronisation. */
export interface UnimportedRepair {
  id: number;
  invoice: number | null;
  timeStarted: number | null;
  description: string;
  totalAmount: number;
  /** It was sent before, and has to go there as well. */
  isDeleted?: boolean;
}
