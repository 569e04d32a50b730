import type { ChatMessage } from './chat.ts';
import { type RepairItemType, repairItemTypes } from './line-kinds.ts';
import type { Owner } from './owner.ts';
import { repairOrderStatuses, type RepairOrderStatus, type RepairStatus } from './repair-status.ts';
import type { Vehicle } from './vehicle.ts';

export const paymentMethods = ['CASH', 'CHECK', 'CCARD', 'DCARD', 'PAYPAL', 'SQUARE', 'CLOVER', 'SPLITP'] as const;
/** 'SPLITP' is divided into partial payments. */
export type PaymentMethod = (typeof paymentMethods)[number];

export { type RepairItemType, repairItemTypes, repairOrderStatuses, type RepairOrderStatus, type RepairStatus };

/** Suggested, approved, in progress, completed, rejected. */
export const repairItemStatuses = ['SG', 'AP', 'PR', 'CM', 'RJ'] as const;
export type RepairItemStatus = (typeof repairItemStatuses)[number];
/** Its customer has approved it: what it costs them, only a person changes. */
export const isAgreed = ({ status }: Pick<RepairItem, 'status'>) => status !== 'SG' && status !== 'RJ';

/** Whether notes are printed on documents; without a value they are not. */
export type PrintFlag = 'T' | 'F' | '' | null;

/** A quote, a repair order, or a template, whose description is its name. */
export interface Repair {
  id: number;
  shopId: number;
  vehicleId: number;
  /** The worker responsible, whose record the repair is when rights are judged. */
  workerId: number | null;
  /** The number shown to users; the id stands in for an empty one. */
  invoice: number | null;
  status: RepairStatus;
  /** The customer's request: tags joined by ';'. */
  description: string;
  notes: string | null;
  notesPrint: PrintFlag;
  saveParts: 'Y' | 'N' | null;
  insuranceCompany: string | null;
  insuranceClaim: string | null;
  odometer: number | null;
  odometerOut: number | null;
  /** Of one that was finished before the shop began to count in another. */
  currency?: string | null;
  timeStarted: number | null;
  timeEnded: number | null;
  paymentMethod: PaymentMethod | null;
  /** How the money was paid that is there already, where the next payment comes in another way or as one of its own. */
  paidBy?: PaymentMethod | null;
  /** The payment field sends it as typed. */
  amountPaid: number | string;
  amountFee: number;

  // Computed by the server.
  totalAmount: number;
  totalHours: number;
  priceLabor: number;
  priceParts: number;
  priceOther: number;
  discountLabor: number;
  discountParts: number;
  taxesLabor: number;
  taxesParts: number;
  taxesOther: number;

  /** Percents. */
  taxPrcLabor: number;
  taxPrcParts: number;
  /** Short public link for the customer, once one was made. */
  customerUrl?: string | null;
  /** Maintenance intervals done, comma-separated: a mileage, or 'M' and a number of months. */
  maintenanceMileage?: string | null;
  /** True when the repair only records maintenance. */
  maintenanceCorrection?: boolean;

  // Only where the answer carries them.
  /** Of a quote that goes by itself one day. */
  validUntil?: number;
  items?: RepairItem[];
  chats?: ChatMessage[];
  vehicle?: Vehicle | null;
  owner?: Owner | null;
}

/** A sum, or a share of all lines or the last one. */
export const discountTypes = ['Absolute', 'All', 'Last'] as const;
export type DiscountType = (typeof discountTypes)[number];

/** One line of a repair. */
export interface RepairItem {
  id: number;
  repairId: number;
  /** From 1. */
  lineNo: number | null;
  type: RepairItemType;
  /** Only written by the template line editor. */
  repairItemType?: RepairItemType;
  workDescription: string;
  /** Shown in place of the description. */
  name?: string;
  workHours: number | null;
  /** The hourly rate of labor, the unit price of everything else. */
  workPrice: number | null;
  qty: number | null;
  qtyUom: string | null;
  /** Percent; empty is not set. */
  workTax: number | string | null;
  notes: string | null;
  notesPrint: PrintFlag;
  status: RepairItemStatus;
  workerId: number | null;
  /** Hours actually worked. */
  timeDone: number | null;
  concernId: number | null;
  orderId: number | null;
  partNumber: string | null;
  manufacturer: string | null;
  /** The part of the stock that it was quoted from, which no customer sees. */
  inventoryId?: number | null;
  /** Not off the shelf, whatever lies there. */
  partSource?: 'ELSEWHERE' | null;
  /** How many lie there for it, to leave with the car; only where its repair is read. */
  fromShelf?: number;
  inspectionId: number | null;
  /** The catalog's operation, or 'NOT_FOUND' when the catalog has no labor time for the line. */
  laborId: number | string | null;
  maintenanceId: number | null;
  /** Of a discount, as it was chosen. Without a type nobody has noted it. */
  discountType?: DiscountType | null;
  discountPercent?: number | null;
  /** The worker by whose hand it came. */
  addedBy?: number | null;
  /** Only where hours were noted. */
  worked?: LineHours;
}

export interface LineHours {
  /** Whose the next hours are. */
  workerId: number | null;
  /** Where that name stands. */
  place: 'line' | 'step' | 'order';
  shares: WorkerHours[];
}
export interface WorkerHours {
  workerId: number | null;
  hours: number;
  /** Of these: they count once the repair is finished. */
  unpaid: number;
}

/** As a change has left it. */
export interface ChangedItem extends RepairItem {
  /** What it wants beyond its part stands on another line, still to be ordered. */
  rest?: { line: RepairItem; orderNumber: string };
}

/** A line's new place. */
export type RepairItemPosition = Pick<RepairItem, 'id' | 'lineNo'>;

/** What there is to know before a repair gets a number by hand. */
export interface InvoiceNumber {
  /** Another repair that has it. */
  holder: { id: number; vehicle: string } | null;
  /** The last number of the shop's series, which the new one would leave behind. */
  goesOnFrom: number | null;
}
