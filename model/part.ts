import type { ApiError } from './api-error.ts';
import type { InventoryItem } from './inventory.ts';
import type { PartSupplier, ShopSupplier } from './supplier.ts';

/** Single item, or container sold by unit of measure. */
export type PartOrderType = 'I' | 'C';

/** A part as the catalog and the supplier channels give it; each fills what it knows. */
export interface PartSpec {
  /** Live channels may have none. */
  id?: number | null;
  partNumber: string;
  /** The catalog's key of the manufacturer, or the name where a channel gives only that. */
  manufacturer: string;
  description?: string | null;
  category?: string[];
  /** May hold markup. */
  specification?: string | null;
  barcode?: string[];
  /** Codes; with ':' as fifth character the code belongs to the supplier named before it. */
  warranty?: string[];
  /** Pages and pictures; a page is the supplier's id, ':' and the address. */
  linkPage?: string[];
  linkImage?: string[];
  /** Vehicles the part fits, each as 'make:...;model:...;year:...'. */
  compatibility?: string[];
  /** Offers as 'id:...;PN:...;MR:...', 'id:INVENTORY;' for the shop's stock, 'NAPA' + a store's location id. */
  supplier?: string[];
  corePrice?: number | null;
  unitCost?: number | null;
  coreUnitCost?: number | null;
  /** 'Available' and 'Yes' mean available. */
  availability?: string | null;
  /** At the store and at the distribution centre. */
  qty?: number | null;
  dcQty?: number | null;
  qtyMin?: number | null;
  shipping?: string | null;
  shippingInfo?: string | null;
  trackNum?: string | null;
  type?: PartOrderType | null;
  qtyUom?: string | null;
  containerSize?: number | null;
  /** NAPA only: quoted in the supplier number of an order. */
  vehicle?: string | null;
  worker?: string | null;
  /** What the channel needs to sell the part; carried into an order. */
  provider?: string | null;
  partId?: string | null;
  sellerId?: string | null;
  sessionId?: string | null;
  mfrLine?: string | null;
  rank?: number | null;
  weight?: number | string | null;
  weightUnit?: string | null;
  dimensionLength?: number | string | null;
  dimensionWidth?: number | string | null;
  dimensionHeight?: number | string | null;
  dimensUnit?: string | null;
  uom?: string | null;
  qtyPerapp?: number | string | null;
}

/** Answer of the extended search, which saves the look-ups of names. */
export interface PartSpecExtended extends PartSpec {
  manufacturerObj: Manufacturer | null;
  supplierList: PartSupplier[];
}

/** A server record with what the client knows about it besides. */
export interface ExtendedRecord<Data, Extra = PartExtra> {
  data: Data;
  extra: Extra;
}

/** A supplier that offers a part, with its own names for it. */
export interface OfferingSupplier extends PartSupplier {
  supplierPartNumber?: string;
  supplierManufacturerId?: string;
}

export interface PartExtra {
  /** The catalog's key, '' when there is none. */
  manufacturerId?: string | null;
  manufacturerNameFull?: string | null;
  manufacturerNameShort?: string | null;
  suppliersObj?: OfferingSupplier[];
  supplier?: PartSupplier;
  supplierId?: string | null;
  supplierNameFull?: string | null;
  categoryName?: string | null;
}

export interface Manufacturer {
  /** The name in lower case with '_' for blanks. */
  id: string;
  parentId: string | null;
  nameFull: string;
  nameShort: string;
  nameAbbr: string | null;
  nameVariations: string | null;
  logoIcon: string | null;
  logoImage: string | null;
  urlHome: string | null;
  country: string | null;
  notesAbout: string | null;
}

/** Given by a supplier or by a manufacturer. */
export interface Warranty {
  warrantyCode: string;
  warrantyText: string | null;
  supplierId?: string | null;
  manufacturerId?: string | null;
}

/** What a supplier says about one part right now. */
export interface PartAvailability {
  /** 'Available' and 'Yes' mean available. */
  availability: string;
  qty?: number | null;
  unitCost?: number | null;
  coreUnitCost?: number | null;
  shipping?: string | null;
  shippingInfo?: string | null;
  trackNum?: string | null;
  /** The part's page in the store. */
  viewURL?: string | null;
  type?: PartOrderType | null;
  qtyUom?: string | null;
  containerSize?: number | null;
  shopInfo?: { address: string; city: string; hours: string; phone: string } | null;
}

/** Names in the supplier's own terms. */
export interface PartAvailabilityRequest {
  partNumber: string;
  manufacturerId: string;
  supplierId: string;
  epid?: string | null;
  linkPage?: string;
}

export interface PartCategory {
  id: number;
  /** Stock items hold it as text. */
  code: number;
  nameFull: string;
  nameShort: string;
  parentId: number | null;
  rootId: number | null;
  imageIcon: string | null;
  language: string;
  originPath: string | null;
  /** The end of the label key that names the category's specification field. */
  specificationLabel?: string | null;
  specificationExample?: string | null;
}

/** AAP is Advance Auto Parts; ALL is everything found so far for the same words. */
export const partSearchSources = ['INVENTORY', 'NAPA', 'EBAY', 'PARTSTECH', 'AAP', 'ONLINE', 'ALL'] as const;
export type PartSearchSource = (typeof partSearchSources)[number];

export interface PartSearchQuery {
  description?: string;
  vehicleId?: number | string | null;
  vin?: string | null;
  /** NAPA only: the shop's accounts there. */
  supplierIds?: ShopSupplier[] | [ShopSupplier[]];
}

export interface PartSearchOptions {
  source: PartSearchSource;
  /** From 1. */
  startRow?: number;
  /** Of the shop's stock only. */
  page?: number;
  pageSize?: number;
  after?: string;
  newVersion?: boolean;
  /** Look up the manufacturers' names. */
  extra?: boolean;
}

/** First record of a NAPA or eBay page; it is no part. */
export interface PartSearchSummary {
  allCount: number;
  lastIndex?: number;
  /** By account id. */
  suppliers?: Record<string, { lastIndex: number; allCount: number }>;
}

export type PartSearchRecord = PartSpec | InventoryItem | PartSearchSummary;

/** A failed channel answers with its error, so that it can't stop the others. */
export interface PartSearchAnswer<Row = PartSearchRecord> {
  data: Row[] | null;
  error: ApiError | string | null;
}

/** NAPA's answer, by account id. */
export interface NapaSearchPage {
  supplierIdNapaPartsBeanMap: Record<
    string,
    { totalRows: number; lastPartIndex: number; partsSpecBeanList: PartSpec[] }
  >;
}

export interface EbaySearchPage {
  totalRows: number;
  partsSpecBeanList: PartSpec[];
}

/** Opens the catalogue of a Nexpart supplier. */
export interface NexpartQuery {
  vehicleId?: number | string | null;
  vinCode?: string | null;
  description: string | null;
  repairId?: number | string | null;
  /** The line that the part is for. */
  repairItemId?: number | null;
  orderId?: number | string | null;
  /** The account's supplier and the account itself. */
  shopSupplierCode: string;
  shopSupplierId: number;
}

export interface NexpartAnswer {
  url: string;
}

/** Brings the basket of a Nexpart catalogue over into orders. */
export interface NexpartBasketRequest {
  repairId?: number | string | null;
  orderId?: number | string | null;
  pageTransaction: unknown;
  /** Not what only lies in the basket. */
  isBought?: true;
  shopSupplierCode: string;
  shopSupplierId: number;
}
