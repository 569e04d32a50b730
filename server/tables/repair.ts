import type { LoyaltyConfig } from '#model/loyalty';
import type { PartialPayment } from '#model/payment';
import {
  discountTypes,
  paymentMethods,
  type Repair,
  type RepairItem,
  repairItemStatuses,
  repairItemTypes,
  type RepairStatus,
} from '#model/repair';
import { isFinished, isOpenOrder, isQuote, repairOrderStatuses, repairStatuses } from '#model/repair-status';
import { STOCK_VEHICLE_ID, TEMPLATE_VEHICLE_ID, type Vehicle } from '#model/vehicle';
import { AppSection } from '#model/worker';
import type { WorkflowStepState } from '#model/workflow';
import { workerTable } from '../frame/access.ts';
import {
  amount,
  type Fields,
  grouped,
  long,
  number,
  oneOf,
  optionalText,
  reference,
  referenceTo,
  taxPercent,
  text,
  value,
} from '../frame/fields.ts';
import type { Stored } from '../frame/hidden.ts';
import type { OfShop } from '../frame/resource.ts';
import { type HasId, type Store, table } from '../frame/store.ts';
import { concernTable } from './concern.ts';
import { inspectionTable } from './inspection.ts';
import { inventoryTable } from './inventory.ts';
import { MAKER, PART, partOrderTable } from './part-order.ts';
import type { HoursEntry } from './worked-hours.ts';

export type StoredRepair = Stored<
  OfShop<Repair>,
  {
    /** How it was taxed the last time: that stays once its customer has approved or paid something (`isRelied`). */
    taxBeforeDiscount?: boolean | null;
    /** What loyalty points bought on it the last time. That stays likewise. */
    pointsRules?: Pick<LoyaltyConfig, 'costPoints' | 'maxDiscount'>;
    /** Who had paid on it before the car was sold: it keeps what their points have bought. */
    pointsFrom?: number | null;
    /** When one that was taken up again was finished first. */
    firstEnded?: number | null;
    /** When its car had left, however often its invoice was corrected since. */
    visitEnded?: number | null;
    /**
     * When its customer got the invoice, or paid it: that keeps its date from then on. Null while nobody has it, and without
     * it nobody has noted that.
     */
    handedOver?: number | null;
    /** How it stood before it was last finished: that may have been a mistake. */
    unfinished?: Unfinished | null;
    /** What it took of its customer's points then, or when something was paid: later ones change nothing about that. */
    pointsBefore?: number | null;
    /** What its shop said of itself and granted when it was finished. */
    termsId?: number | null;
    /** When the money came that isn't divided into parts. */
    paidAt?: number;
    /** It went as a quote whose last day was over. Whoever brings it back wants to keep it. */
    outlived?: boolean;
    /** When somebody last opened or changed it: quotes in use don't go. */
    lastUsed?: number;
    /** An invoice of the program that the shop had before: its accounting has it already. */
    isImported?: boolean | null;
    /** Whom a finished repair was for, if its car has had another owner since. */
    ownerId?: number | null;
    /** What the car showed at the visit before. */
    shownBefore?: Pick<Vehicle, 'odometer' | 'odometerDate'>;
    /** The one that the car had then: its buyer gets another. */
    plate?: Pick<Vehicle, 'licensePlate' | 'licenseState'> | null;
  }
>;
/** What goes back when a repair wasn't finished. */
export interface Unfinished {
  /** When it was finished. */
  at: number;
  repair: Pick<StoredRepair, 'status' | 'odometer' | 'amountPaid' | 'firstEnded' | 'pointsBefore'>;
  lines: (Pick<RepairItem, 'id' | 'status' | 'orderId' | 'timeDone'> & { isMissing: boolean })[];
  /** What nobody was paid yet. */
  hours: { id: number; rate: number | null }[];
  steps: (HasId & Pick<WorkflowStepState, 'timeStart' | 'timeDone'>)[];
  /** The inspections that showed the car's damage as it was at that moment. */
  inspections: number[];
}
/** Templates belong to the settings, what leaves the stock to the inventory. */
export function sectionOf({ vehicleId }: Pick<Repair, 'vehicleId'>): AppSection {
  if (vehicleId === TEMPLATE_VEHICLE_ID) return AppSection.CONFIGURATIONS;
  return vehicleId === STOCK_VEHICLE_ID ? AppSection.ORDER_AND_INVENTORY : AppSection.QUOTAS_AND_REPAIRS;
}
const among = (statuses: readonly RepairStatus[]) => `status IN (${statuses.map((status) => `'${status}'`).join()})`;
export const IS_FINISHED = among(repairStatuses.filter((status) => isFinished({ status })));
export const IS_QUOTE = among(repairStatuses.filter((status) => isQuote({ status })));
export const IS_OPEN_ORDER = among(repairStatuses.filter((status) => isOpenOrder({ status })));
/** Finished, with something still to be paid. */
export const IS_UNPAID = `${IS_FINISHED} AND data ->> '$.amountPaid' < data ->> '$.totalAmount'`;
export const repairTable = table<StoredRepair>('repair', ['vehicleId', 'status', 'ownerId', 'pointsFrom'], {
  lists: [
    ['shopId', 'timeStarted', 'status', 'workerId', 'invoice'],
    ['shopId', 'timeEnded'],
    ['shopId', 'invoice'],
    ['shopId', 'isImported', 'invoice'],
  ],
  few: [IS_UNPAID],
  rights: (repair) => [sectionOf(repair), repair.workerId],
  hidden: {
    taxBeforeDiscount: true,
    pointsRules: true,
    pointsFrom: true,
    firstEnded: true,
    visitEnded: true,
    handedOver: true,
    unfinished: true,
    pointsBefore: true,
    termsId: true,
    paidAt: true,
    outlived: true,
    lastUsed: true,
    isImported: true,
    ownerId: true,
    shownBefore: true,
    plate: true,
  },
  bin: {
    kind: 'repair',
    fields: ['invoice', 'timeStarted', 'odometer', 'description', 'totalAmount', 'amountPaid'],
    section: AppSection.QUOTAS_AND_REPAIRS,
  },
});
/** A shop's quotes and open orders: few, and found by their status. The plus keeps to that index. */
export const UNFINISHED = `+shopId = ? AND ${among(
  repairStatuses.filter((status) => isQuote({ status }) || isOpenOrder({ status })),
)}`;
/** Not just there to record maintenance. */
export const IS_ORDINARY = "coalesce(data ->> '$.maintenanceCorrection', 0) = 0";

export type StoredItem = Stored<
  RepairItem,
  {
    /** What its part was bought for, where its car had left before the others of that order were sent back. */
    partCost?: number | null;
    /** It has what that line wanted beyond its own order. */
    restOf?: { lineId: number; isFromShelf: boolean };
    /** Its car waited for its part when it was refused, or said to be there. */
    isAwaited?: boolean;
    /** The line refused before that it was taken over from. */
    rejectedItemId?: number;
    /** The line that a percentage is off: it goes with it. */
    discountedId?: number | null;
    /** What a discount out of the loyalty program costs its customer. */
    points?: number;
    /** Nobody has chosen its worker: it has the repair's, whoever that is. */
    isRepairWorkers?: boolean;
    /** Of another charge whose tax nobody has typed, as long as it has this one: the repair's. */
    repairTax?: number;
    /** Of a template's line that had this rate when the shop's own changed: somebody has typed it. */
    typedRate?: number;
    /** What was worked on it, said to be none when it was deleted. */
    struck?: Pick<HoursEntry, 'workerId' | 'rate' | 'hours'>[] | null;
    /** The hours from before completing it has added what was left of the estimate. */
    timeTyped?: number | null;
  }
>;
export const LINE_TYPE = "data ->> '$.type'";
export const LINE_REPAIR = "data ->> '$.repairId'";
export const repairItemTable = table<StoredItem>('repair_item', ['repairId', 'concernId', 'orderId', 'discountedId'], {
  parent: ['repairId', repairTable],
  // Where a part was used is found without a look into the lines.
  insides: [[PART, MAKER, LINE_TYPE, LINE_REPAIR].join()],
  hidden: {
    partCost: true,
    restOf: true,
    isAwaited: true,
    rejectedItemId: true,
    discountedId: true,
    points: true,
    isRepairWorkers: true,
    repairTax: true,
    typedRate: true,
    struck: true,
    timeTyped: true,
  },
  bin: {
    kind: 'repairItem',
    fields: ['workDescription', 'partNumber', 'manufacturer', 'qty', 'workHours', 'workPrice'],
    section: AppSection.QUOTAS_AND_REPAIRS,
  },
});
/** As they stand on the page. */
export const linesOf = (store: Store, repairId: number): StoredItem[] =>
  store.open(repairItemTable).query("repairId = ? ORDER BY data ->> '$.lineNo', id", [repairId]);

export const partialPaymentTable = table<PartialPayment & HasId>('partial_payment', ['repairId'], {
  parent: ['repairId', repairTable],
  bin: {
    kind: 'payment',
    fields: ['amount', 'paymentMethod', 'payerName', 'notes', 'paymentTime'],
    section: AppSection.QUOTAS_AND_REPAIRS,
  },
});
/** What other shops reported about a car; each has the status 'CF'. */
export const outsideHistoryTable = table<Repair>('outside_history', ['vehicleId']);

/** Made from the lines. */
export type ComputedField =
  | 'priceLabor'
  | 'priceParts'
  | 'priceOther'
  | 'discountLabor'
  | 'discountParts'
  | 'taxesLabor'
  | 'taxesParts'
  | 'taxesOther'
  | 'totalAmount'
  | 'totalHours';
type OwnField = 'id' | 'shopId' | 'vehicleId' | 'timeStarted' | 'timeEnded' | 'maintenanceCorrection' | 'currency';
type AttachedField = 'validUntil' | 'items' | 'chats' | 'vehicle' | 'owner';

/** Lines, messages, totals and times have ways of their own: screens send the whole record back as they once read it. */
export const repairFields: Fields<Omit<Repair, ComputedField | OwnField | AttachedField>> = {
  workerId: referenceTo(workerTable),
  invoice: number,
  status: oneOf<RepairStatus>(['Q', ...repairOrderStatuses], 'I'),
  description: long(text),
  notes: long(optionalText),
  notesPrint: oneOf(['T', 'F'], null),
  saveParts: oneOf(['Y', 'N'], null),
  insuranceCompany: optionalText,
  insuranceClaim: optionalText,
  odometer: grouped(number),
  odometerOut: grouped(number),
  paymentMethod: oneOf(paymentMethods, null),
  paidBy: oneOf(paymentMethods, null),
  amountPaid: grouped(amount),
  amountFee: grouped(amount),
  taxPrcLabor: taxPercent(amount),
  taxPrcParts: taxPercent(amount),
  customerUrl: long(optionalText),
  maintenanceMileage: long(optionalText),
};

export const itemFields: Fields<
  Omit<RepairItem, 'id' | 'repairId' | 'lineNo' | 'repairItemType' | 'name' | 'addedBy' | 'worked' | 'fromShelf'>
> = {
  type: oneOf(repairItemTypes, 'L'),
  workDescription: long(text),
  workHours: number,
  workPrice: grouped(number),
  qty: number,
  qtyUom: optionalText,
  workTax: taxPercent(number),
  notes: long(optionalText),
  notesPrint: oneOf(['T', 'F'], 'F'),
  status: oneOf(repairItemStatuses, 'SG'),
  workerId: referenceTo(workerTable),
  timeDone: number,
  concernId: referenceTo(concernTable),
  orderId: referenceTo(partOrderTable),
  partNumber: optionalText,
  manufacturer: optionalText,
  inventoryId: referenceTo(inventoryTable),
  partSource: oneOf(['ELSEWHERE'], null),
  inspectionId: referenceTo(inspectionTable),
  laborId: value,
  maintenanceId: reference,
  discountType: oneOf(discountTypes, null),
  discountPercent: number,
};
