import type { InventoryItem, PartDetail } from '#model/inventory';
import { AppSection } from '#model/worker';
import { folded } from '../frame/conditions.ts';
import { amount, type Fields, grouped, long, number, oneOf, optionalText, text, trimmedText } from '../frame/fields.ts';
import type { Stored } from '../frame/hidden.ts';
import type { OfShop } from '../frame/resource.ts';
import { type HasId, table } from '../frame/store.ts';
import { MAKER, PART } from './part-order.ts';

export const CATEGORY = "data ->> '$.category'";
export const LEFT = "data ->> '$.qtyCurrent'";
/** What is left when the shop wants to be told. */
export const ALERT = "data ->> '$.qtyNotification'";

export type StoredInventoryItem = Stored<
  OfShop<Omit<InventoryItem, 'categoryName' | 'qtyComing'> & HasId>,
  {
    /** Only what cars needed left some: nobody has said when it runs short. */
    isLeftover?: boolean;
    /** The last purchase under its number when somebody made it by hand. */
    madeAfter?: number;
  }
>;
export const inventoryTable = table<StoredInventoryItem>('inventory', ['shopId'], {
  // The second one holds the whole list in its order: no search looks into the records.
  insides: [PART, [folded('description'), 'id', PART, MAKER, CATEGORY, LEFT, ALERT].join()],
  rights: () => [AppSection.ORDER_AND_INVENTORY],
  hidden: { isLeftover: true, madeAfter: true },
  bin: {
    kind: 'inventory',
    fields: ['partNumber', 'manufacturer', 'description', 'priceCost', 'priceList'],
    section: AppSection.ORDER_AND_INVENTORY,
  },
});

/** Shops whose stock is to be counted once. */
export const stockToCountTable = table<OfShop<HasId>>('stock_to_count', ['shopId']);

/** Pictures and web pages of a stock item. */
export const partDetailTable = table<PartDetail & HasId>('part_detail', ['inventoryId'], {
  parent: ['inventoryId', inventoryTable],
  bin: { kind: 'part_detail', fields: ['description', 'valuePath'], section: AppSection.ORDER_AND_INVENTORY },
});

const money = grouped(number);
/** What is there follows from the movements: a screen only sends it back. */
export const inventoryFields: Fields<
  Omit<InventoryItem, 'id' | 'shopId' | 'qtyCurrent' | 'categoryName' | 'qtyComing'>
> = {
  partNumber: trimmedText,
  manufacturer: trimmedText,
  internalCode: optionalText,
  category: optionalText,
  description: long(optionalText),
  specification: long(optionalText),
  priceAlgorithm: optionalText,
  priceCost: money,
  priceCore: money,
  priceList: money,
  qtyUnit: { ...text, empty: 'EA' },
  qtyOnhold: amount,
  qtyNotification: number,
  qtyMinsale: number,
  taxable: oneOf(['y', 'n'], 'n'),
  tax: number,
  salesAccount: optionalText,
};
export const detailFields: Fields<Omit<PartDetail, 'id' | 'shopId' | 'inventoryId'>> = {
  field: oneOf(['IMG', 'WEB'], 'IMG'),
  valuePath: long(trimmedText),
  valueText: long(optionalText),
  description: long(optionalText),
};
