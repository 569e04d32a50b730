import type { RepairStatus } from './repair.ts';

/** One item of the shop's stock. */
export interface InventoryItem {
  id: number | null;
  shopId: number;
  partNumber: string;
  /** The name. */
  manufacturer: string;
  /** The shop's own code. */
  internalCode: string | null;
  /** A category's code as text. */
  category: string | null;
  /** The category's path, its pieces joined by '- '; only in lists. */
  categoryName?: string;
  description: string | null;
  specification: string | null;
  priceAlgorithm: string | null;
  priceCost: number | null;
  priceCore: number | null;
  priceList: number | null;
  qtyUnit: string;
  qtyCurrent: number;
  /** Bought and not there yet, without what repairs take of it; only where it is read. */
  qtyComing?: number;
  /** Held for repairs. */
  qtyOnhold: number;
  /** At this level the item runs short. */
  qtyNotification: number | null;
  qtyMinsale: number | null;
  taxable: 'y' | 'n';
  /** Percent. */
  tax: number | null;
  salesAccount: string | null;
}

/** What a shop says of an item as long as nobody says otherwise. */
export const newItem = {
  priceAlgorithm: null,
  priceCost: 0,
  priceCore: 0,
  priceList: 0,
  qtyUnit: 'EA',
  qtyOnhold: 0,
  qtyNotification: 1,
  qtyMinsale: 1,
  taxable: 'n',
  tax: 0,
} satisfies Partial<InventoryItem>;

/** Empty texts are no condition. */
export interface InventoryFilter {
  partNumber?: string | null;
  manufacturer?: string | null;
  description?: string | null;
  /** 0 for all. */
  category?: number | string;
  exactMatch?: boolean;
  /** 'any', or 'deficit' for items that run short. */
  qtyStatus?: string;
}

/** With _NO: booked without an order or without a repair. */
export type TransactionSource = 'ORDER' | 'ORDER_NO' | 'REPAIR' | 'REPAIR_NO';

/** One movement of a stock item. */
export interface InventoryTransaction {
  id?: number;
  transactionSource: TransactionSource;
  transactionType: 'INCOME' | 'OUTCOME';
  /** The order or the repair behind it. */
  sourceId: number;
  title: string;
  transactionDate: number;
  /** Without sign. */
  qty: number;
  /** Of an order's movement: what is left of it in stock. */
  qtyCurrent?: number | null;
  priceCost: number | null;
  priceList: number | null;
  poNumber: string | null;
}

/** A part in a repair. */
export interface RepairPartUse {
  repairId: number;
  repairDate: number | null;
  repairStatus: RepairStatus;
  repairDescription: string | null;
  partNumber: string | null;
  manufacturer: string | null;
  vehicleMake: string | null;
  vehicleModel: string | null;
  vehicleTrim: string | null;
  vehicleYear: number | string | null;
}

/** A picture or a web page of a stock item. */
export interface PartDetail {
  id: number | null;
  shopId: number;
  inventoryId: number;
  field: 'IMG' | 'WEB';
  /** The address. */
  valuePath: string;
  valueText: string | null;
  description: string | null;
}
