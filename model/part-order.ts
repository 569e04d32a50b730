import type { PartOrderType } from './part.ts';

interface OrderKind {
  /** Still to be bought, bought and not there yet, there, or sent back or given up. */
  part: 'TO_BUY' | 'COMING' | 'THERE' | 'NONE';
  /** What becomes of a line that waits for the part, or has it. */
  line: 'AP' | 'CM';
  /** Somebody has yet to see to it that the part comes. */
  isOpen: boolean;
  /** People choose it from a list; the others come by a command. */
  isChosen: boolean;
}

/** What each status says of an order's part. */
export const orderKinds = {
  suggested: { part: 'TO_BUY', line: 'AP', isOpen: true, isChosen: true },
  paid: { part: 'COMING', line: 'AP', isOpen: true, isChosen: true },
  shipped: { part: 'COMING', line: 'AP', isOpen: false, isChosen: true },
  received: { part: 'THERE', line: 'CM', isOpen: false, isChosen: true },
  canceled: { part: 'NONE', line: 'AP', isOpen: true, isChosen: false },
  /** Stock taken in without a purchase order. */
  noord_income: { part: 'THERE', line: 'CM', isOpen: false, isChosen: false },
} as const satisfies Record<string, OrderKind>;

export type OrderStatus = keyof typeof orderKinds;
export const orderStatuses = Object.keys(orderKinds) as OrderStatus[];

type WithStatus = Pick<PartOrder, 'status'>;
/** Nobody buys a second time what has a status that an open page doesn't know yet. */
export const kindOfOrder = ({ status }: WithStatus): OrderKind =>
  (orderKinds as Partial<Record<string, OrderKind>>)[status] ?? orderKinds.shipped;

/** The one without a purchase. */
export const INCOME = 'noord_income' satisfies OrderStatus;
export const isIncome = ({ status }: WithStatus) => status === INCOME;
export const isComing = (order: WithStatus) => kindOfOrder(order).part === 'COMING';
export const isThere = (order: WithStatus) => kindOfOrder(order).part === 'THERE';
/** No part comes from it any more. */
export const isCanceled = (order: WithStatus) => kindOfOrder(order).part === 'NONE';
/** It can still be changed, and bought. */
export const isUnbought = (order: WithStatus) => kindOfOrder(order).part === 'TO_BUY';
export const isReceived = (order: WithStatus) => isThere(order) && !isIncome(order);
/** It was paid for, whatever becomes of the line that it was for. */
export const isBought = (order: WithStatus) => isComing(order) || isReceived(order);

export const chosenStatuses = orderStatuses.filter((status) => kindOfOrder({ status }).isChosen);

/** One line of a parts purchase order. */
export interface PartOrder {
  id: number | null;
  shopId: number;
  poNumber: string;
  transactionDate: number;
  partNumber: string | null;
  /** The name, or the catalog's key where nothing else is known. */
  manufacturer: string | null;
  description: string | null;
  /** The name shown. */
  supplier: string | null;
  /** The supplier's id; NAPA and Nexpart accounts append '-' and the account's id. */
  supplierCode: string | null;
  /** Where the part was found. */
  supplierChannel: string | null;
  /** The supplier's reference. */
  supplierNumber: string | null;
  supplierNotes: string | null;
  isOem: 'true' | 'false';
  isNew: 'true' | 'false';
  priceUnit: number | null;
  /** Charges of the whole line. */
  priceFee: number | null;
  priceShipping: number | null;
  priceTax: number | null;
  /** Of one unit, with its share of the charges. */
  priceCost: number | null;
  priceList: number | null;
  priceCore: number | null;
  qty: number | null;
  qtyPackage: number | null;
  qtyUom: string | null;
  containerPrice: number | null;
  containerSize: number | null;
  qtyContainer: number | null;
  type: PartOrderType | null;
  /** Lines purchased together. */
  transactionGroup: string | null;
  trackingNumber: string | null;
  status: OrderStatus;
  timeExpected: number | null;
  timeDone?: number | null;
  pricecalcId?: number | null;
  warrantySupplier: string | null;
  warrantyManufacturer: string | null;
  extSpecification: string | null;
  /** Lists of addresses, as JSON text. */
  extImage: string | null;
  extWebpage: string | null;
  /** JSON text of an `OrderTransaction`; of a Nexpart order the server's group key. */
  extTransaction?: string | null;
  /** JSON text of an `OrderVerdict`. */
  extStatus?: string | null;
  /** The customer of its line has agreed to the sell price; only where one order is read. */
  isPriceAgreed?: boolean;
  /** Somebody has typed its sell price for a line that has yet to get it. */
  isPriceTyped?: boolean;
  /** What others pay for it, where the sell price is one customer's. */
  usualPrice?: number | null;
  /** What the shop's rule gave for its cost, where that rule has changed since. */
  formerPrice?: number | null;
  /** Whom it is for, nobody yet if it is for the shelf; only in lists of what can be bought together. */
  customers?: { name: string; hasApproved: boolean; isFinished?: boolean }[];
  /** The number of the order that was made for the rest; only where fewer came. */
  restNumber?: string;
  /** What is left in stock; only in lists. */
  qtyCurrent?: number | null;
}

export type Counted = Pick<PartOrder, 'type' | 'containerSize'>;

/** Of one container, if it is sold by them. */
export const sizeOf = ({ type, containerSize }: Counted): number => (type === 'C' && containerSize) || 1;

/** So many units, or as many more as the last container holds. */
export const inContainers = (order: Counted, qty: number): number =>
  order.type === 'C' ? Math.ceil(qty / sizeOf(order)) * sizeOf(order) : qty;

/** What an outside channel needs to sell the part. */
export interface OrderTransaction {
  provider?: string | null;
  partId?: string | null;
  sellerId?: string | null;
  sessionId?: string | null;
  mfrLine?: string | null;
  vehicleId?: number | string | null;
  vehicleVin?: string | null;
  repairId?: number | string | null;
  partNumber?: string | null;
  keyword?: string | null;
}

/** The channel's answer to a purchase. */
export interface OrderVerdict {
  /** Bought; changed by the supplier, whose change wants a confirmation; refused; without a clear answer. */
  code: 'OK' | 'UPDATE' | 'CANCEL' | 'ERROR';
  /** May hold simple markup. */
  description: string;
}

export function verdictOf({ extStatus }: Pick<PartOrder, 'extStatus'>): OrderVerdict | null {
  try {
    return JSON.parse(extStatus || 'null') as OrderVerdict | null;
  } catch {
    return null;
  }
}

/** The supplier hasn't said whether it has the order: nobody may take that for canceled. */
export const mayBeBought = (order: Pick<PartOrder, 'status' | 'extStatus'>): boolean =>
  isUnbought(order) && verdictOf(order)?.code === 'ERROR';

/** On its way to the supplier. */
export interface OrderToBuy extends PartOrder {
  /** The `extStatus` with a change that the user has agreed to. */
  agreed?: string | null;
  /** A line of a repair wants it that doesn't name it yet. */
  isFromRepair?: boolean;
}

/** Empty texts are no condition. */
export interface OrderFilter {
  partNumber?: string | null;
  manufacturer?: string | null;
  supplier?: string | null;
  status?: OrderStatus | 'any' | '' | null;
  trackingNumber?: string | null;
  transactionGroup?: string | null;
  exactMatch?: boolean;
}
