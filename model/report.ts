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

/** One column of a graph: its day, or its month as yyyy-MM, and its value. */
export type GraphPoint = [date: string, value: number];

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

/** One repair. */
export interface FinancialTableRow extends FinancialTableTotals {
  repairStarted: number;
  repairEnded: number | null;
  invoice: number;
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

/** What isn't known, or makes no sum, is null. */
export interface DailySalesTotals {
  priceCost: number | null;
  priceList: number;
  qtySold: number | null;
  qtyRemains: number | null;
  qtyUom: string | null;
  profit: number | null;
}

/** One item sold. */
export interface DailySalesRow extends DailySalesTotals {
  name: string;
}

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
}

/** A repair that waits for the accounting synchronisation. */
export interface UnimportedRepair {
  id: number;
  invoice: number;
  timeStarted: number;
  description: string;
  totalAmount: number;
}
