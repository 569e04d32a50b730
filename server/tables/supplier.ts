import type { ShopSupplier } from '#model/supplier';
import type { Stored } from '../frame/hidden.ts';
import type { OfShop } from '../frame/resource.ts';
import { type HasId, table } from '../frame/store.ts';

/** What opens the account at its supplier is sealed in `login`; the fields for it stay empty. */
export type StoredAccount = Stored<ShopSupplier & HasId, { login?: string }>;

export const shopSupplierTable = table<StoredAccount>('shop_supplier', ['shopId'], { hidden: { login: true } });

/** An account that a shop has opened at PartsTech. */
interface PartsTechAccount extends HasId {
  username: string;
  /** Sealed. */
  password: string;
}
export const partsTechTable = table<PartsTechAccount>('parts_tech_account', ['username']);

export interface BasketLine {
  partNumber: string;
  manufacturer: string;
  qty: number;
  /** It is there already. */
  orderId: number | null;
}

/** What a worker has put together in the catalog of a supplier, for one purpose. */
export type SupplierBasket = OfShop<HasId> & {
  /** What the address of its page ends in. */
  key: string;
  workerId: number;
  accountId: number;
  repairId: number | null;
  orderId: number | null;
  /** What Korvex has asked for. */
  wanted: string;
  /** The line that the search began from. */
  repairItemId: number | null;
  /** What was searched last, and for which car. */
  keyword: string;
  vehicleId: number | null;
  vin: string;
  lines: BasketLine[];
  isPlaced: boolean;
  time: number;
};
export const basketTable = table<SupplierBasket>('supplier_basket', ['key', 'accountId']);
