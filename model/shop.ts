import { isFinished, repairOrderStatuses } from './repair-status.ts';
import type { RepairItem, RepairStatus } from './repair.ts';
import type { WorkflowStepState } from './workflow.ts';

export interface Shop {
  id: number;
  companyName: string;
  addressStreet: string;
  addressCity: string;
  addressState: string;
  addressZip: string;
  addressCountry: string;
  phones: string[];
  registrationNumber: string | null;
  /** A `zoneId`; empty until set. */
  timezone: string | null;
  latitude: number | null;
  /** Spelled so in every stored record. */
  longtitude: number | null;
  /** 'USA' measures in miles, anything else in kilometres. */
  metric: string | null;
  /** Without one it is the US dollar. */
  metricCurrency: string | null;
  /** Of the shop's web site. */
  subdomain: string | null;
  logoHeader: string | null;
  /** 'A' active, 'N' not yet activated. */
  status: 'A' | 'N';
  /** Default tax percents. */
  taxLabor: number | null;
  taxParts: number | null;
  /** Default hourly labor rates. */
  rateStandard: number | null;
  rateDiagnostic: number | null;
  rateOvertime: number | null;
  /** The `nameInvoice` of the chosen layout. */
  invoiceTemplate: string | null;
  invoiceStaticText: string | null;
  invoiceFooter: string | null;
  /** What nobody has set yet, nor said that there is none. */
  lacks?: ('MARKUP' | 'TAX')[];
}

export const dayCodes = ['SU', 'MO', 'TU', 'WE', 'TH', 'FR', 'SA'] as const;
export type DayCode = (typeof dayCodes)[number];

export type ShopTaxes = Pick<Shop, 'taxLabor' | 'taxParts'>;

/** An open order that may take over the shop's new taxes. */
export interface OrderToTax {
  id: number;
  invoice: number | null;
  customer: string;
  vehicle: string;
  /** Its customer may be exempt. */
  isUntaxed: boolean;
}

/** Times as 'HH:mm', both null on a closed day. */
export interface ShopWorkDay {
  /** Within its week. */
  id?: number;
  dayCode: DayCode;
  openTime: string | null;
  closeTime: string | null;
  /** The same in the form '9:00 am', for display. */
  usOpenTime?: string | null;
  usCloseTime?: string | null;
}

export interface ShopTimetable {
  shopId: number;
  /** One a day, from Sunday. */
  workHours: ShopWorkDay[];
  /** Free text. */
  holiday: string | null;
}

export interface TimeZoneEntry {
  zoneId: string;
  zoneName: string;
}

/** What the server finds a device's time zone by. */
export interface TimeZoneRequest {
  country: string;
  localTime: string;
  /** UTC minus local time, in minutes. */
  actualOffset: string;
}

/** An invoice layout the shop may choose. */
export interface InvoiceTemplate {
  nameInvoice: string;
  nameImg: string;
  selected: boolean;
}

export interface ShopSearchRequest {
  addressCity: string;
  addressCountry: string;
  /** In lower case, null outside the USA. */
  addressState: string | null;
  addressStreet: string;
  addressZip: string;
  companyName: string;
  phoneNumber: string;
}

export interface ShopSignupRequest {
  addressCity: string;
  addressCountry: string;
  addressState: string;
  addressStreet: string;
  addressZip: string;
  companyName: string;
  email: string;
  nameFirst: string;
  nameLast: string;
  officePhoneNumber: string;
  passcode: string;
  timezone: string | null;
  workerLanguage: string;
  workerPhoneNumber: string;
}

export interface ShopSignupAnswer {
  saved: boolean;
  workerPhoneNumber: string;
}

/** The customer app an information sheet is for. */
export type InfoSheetDevice = 'CELL' | 'TABLET';

/** One row of a shop-floor list: a repair with its customer and vehicle in short. */
export interface ProcessRepair {
  repairId: number;
  status?: RepairStatus;
  invoice?: number | string | null;
  timeStarted?: number | null;
  firstName?: string | null;
  lastName?: string | null;
  phone?: string | null;
  license?: string | null;
  modelYear?: string | number | null;
  modelMake?: string | null;
  modelName?: string | null;
  amountPaid?: number | null;
  totalAmount?: number | null;
  unreadChatsCount?: number | null;
  workerId?: number | null;
  /** Steps and lines come with the rows of the workflow board only. */
  workflowList?: WorkflowStepState[];
  repairItems?: RepairItem[];
}

export const repairStatusFilters = ['!F', 'FNP', 'A', 'Q', ...repairOrderStatuses] as const;
/** '!F' not finished, 'FNP' finished and not paid, 'A' all, else one repair status. */
export type RepairStatusFilter = (typeof repairStatusFilters)[number];

/** Assigned to me, to me or nobody, to nobody, to anybody. */
export const repairWorkerFilters = ['A', 'B', 'C', 'D'] as const;
export type RepairWorkerFilter = (typeof repairWorkerFilters)[number];

/** Which repairs a shop-floor list shows; an empty text is no condition. */
export interface RepairListFilter {
  /** Bounds of the repair's age in days; 0 is none. */
  startedTimeFrom: number;
  startedTimeTo: number;
  ownerNameLast: string;
  ownerPhone: string;
  vehicleModelMake: string;
  vehicleModelName: string;
  vehicleModelYear: string;
  vehicleLicensePlate: string;
  invoice: string;
  /** A `RepairWorkerFilter`, or a worker's id as text. */
  repairWorker: string;
  repairStatus: RepairStatusFilter;
  /** Who "me" is. */
  workerId?: number | string;
}

export const emptyRepairFilter = (repairStatus: RepairStatusFilter = '!F'): RepairListFilter => ({
  startedTimeFrom: 0,
  startedTimeTo: 0,
  ownerNameLast: '',
  ownerPhone: '',
  vehicleModelMake: '',
  vehicleModelName: '',
  vehicleModelYear: '',
  vehicleLicensePlate: '',
  invoice: '',
  repairWorker: 'D',
  repairStatus,
});

const WEEK = 7 * 86_400_000;

/** Open for more than seven days. */
export function isStuck({ timeStarted, status }: Pick<ProcessRepair, 'timeStarted' | 'status'>, now: number): boolean {
  return !!timeStarted && timeStarted < now - WEEK && !isFinished({ status });
}
