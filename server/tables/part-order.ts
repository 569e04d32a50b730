import { orderStatuses, type PartOrder } from '#model/part-order';
import type { RepairItem } from '#model/repair';
import { AppSection } from '#model/worker';
import { folded } from '../frame/conditions.ts';
import { amount, type Fields, grouped, long, number, oneOf, optionalText, referenceTo, text } from '../frame/fields.ts';
import type { Stored } from '../frame/hidden.ts';
import type { OfShop } from '../frame/resource.ts';
import { type HasId, table } from '../frame/store.ts';
import { priceCalcTable } from './price-calc.ts';

/** For queries: part numbers and makers are told by their letters and digits, like plates, however people write them. */
export const PART = "plateKey(data ->> '$.partNumber')";
export const MAKER = "plateKey(data ->> '$.manufacturer')";

/** What a supplier wants otherwise before it takes an order. */
export type SupplierTerms = Partial<Pick<PartOrder, 'qty' | 'priceUnit' | 'timeExpected'>>;

/** It left the shop on a car, whatever becomes of the car's record. */
export interface FittedPart extends Pick<RepairItem, 'qty' | 'workPrice'> {
  lineId: number;
  number: number;
  time: number | null;
}

/** Only the rules of the stock write what is left of it. */
export type StoredOrder = Stored<
  OfShop<PartOrder & HasId>,
  {
    /** Nobody has agreed to them yet. */
    terms?: SupplierTerms | null;
    /** What finished repairs took of it that were deleted since. */
    fitted?: FittedPart[];
    /** The order that brought, or will bring, too few. */
    moreOf?: number;
    /** A car needed it: what is left of it isn't missed once it is gone. */
    isForLine?: boolean;
  }
>;
export const ORDERED = "data ->> '$.transactionDate'";
export const STATUS = "data ->> '$.status'";
/** What was bought together; a basket from a supplier's own pages has its key where others keep their purchase data. */
export const PURCHASE = `iif(instr(data ->> '$.supplierCode', '_NEXP-'),
  data ->> '$.extTransaction', data ->> '$.transactionGroup')`;

export const partOrderTable = table<StoredOrder>('part_order', ['shopId'], {
  // The second one holds the whole list in its order: no search looks into the records.
  insides: [PART, [ORDERED, 'id', PART, MAKER, STATUS, folded('supplier'), folded('trackingNumber'), PURCHASE].join()],
  rights: () => [AppSection.ORDER_AND_INVENTORY],
  hidden: { terms: true, fitted: true, moreOf: true, isForLine: true },
  bin: {
    kind: 'order',
    fields: ['poNumber', 'partNumber', 'manufacturer', 'description', 'supplier', 'qty', 'priceCost'],
    section: AppSection.ORDER_AND_INVENTORY,
  },
});

const money = grouped(number);
export const partOrderFields: Fields<
  Omit<
    PartOrder,
    | 'id'
    | 'shopId'
    | 'qtyCurrent'
    | 'isPriceAgreed'
    | 'isPriceTyped'
    | 'usualPrice'
    | 'formerPrice'
    | 'customers'
    | 'restNumber'
  >
> = {
  poNumber: text,
  transactionDate: { ...amount, needed: true },
  partNumber: optionalText,
  manufacturer: optionalText,
  description: long(optionalText),
  supplier: optionalText,
  supplierCode: optionalText,
  supplierChannel: optionalText,
  supplierNumber: optionalText,
  supplierNotes: long(optionalText),
  isOem: oneOf(['true', 'false'], 'false'),
  isNew: oneOf(['true', 'false'], 'true'),
  priceUnit: money,
  priceFee: money,
  priceShipping: money,
  priceTax: money,
  priceCost: money,
  priceList: money,
  priceCore: money,
  qty: number,
  qtyPackage: number,
  qtyUom: optionalText,
  containerPrice: money,
  containerSize: number,
  qtyContainer: number,
  type: oneOf(['I', 'C'], null),
  transactionGroup: optionalText,
  trackingNumber: optionalText,
  status: oneOf(orderStatuses, 'suggested'),
  timeExpected: number,
  timeDone: number,
  pricecalcId: referenceTo(priceCalcTable),
  warrantySupplier: long(optionalText),
  warrantyManufacturer: long(optionalText),
  extSpecification: long(optionalText),
  extImage: long(optionalText),
  extWebpage: long(optionalText),
  extTransaction: long(optionalText),
  extStatus: long(optionalText),
};
