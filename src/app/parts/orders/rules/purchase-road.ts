import { plateKey } from '#model/names';
import type { PartOrder } from '#model/part-order';
import type { PartSupplier } from '#model/supplier';
import { isMissing, type OrderForm } from './order-form';
import { amountsOf } from './order-prices';
import { hasOffer, readTransaction } from './taken-part';

/** By the supplier's own system, in a catalog or a store of its own, or first in search of one. */
export type PurchaseRoad = 'SYSTEM' | 'CATALOG' | 'STORE' | 'SEARCH';

/** An account's code begins with the supplier's id. */
export const supplierOf = (code: string, suppliers: readonly PartSupplier[]): PartSupplier | undefined =>
  suppliers.find(({ id }) => id === code.split('-')[0]);

const asksForCar = ({ id, parentId }: PartSupplier) => /ADVN_|_PRTC/.test(id) || parentId === 'PARTSTECH';

export function roadFor(
  { supplierCode, extTransaction }: Pick<OrderForm, 'supplierCode' | 'extTransaction'>,
  supplier: PartSupplier | undefined,
  storePage: string | null,
): PurchaseRoad {
  if (supplierCode.includes('_NEXP-') || supplier?.parentId === 'NEXPART') return 'CATALOG';
  if (supplier && (asksForCar(supplier) || supplier.id.includes('NAPA'))) return 'SYSTEM';
  if (supplier) return supplier.parentId === 'ONLINE' ? 'STORE' : 'SEARCH';
  if (supplierCode && hasOffer(extTransaction)) return 'SYSTEM';
  return storePage ? 'STORE' : 'SEARCH';
}

/** Some suppliers sell parts only for a car; a repair that uses the order has one. */
export const needsVin = (supplier: PartSupplier | undefined, isUsed: boolean): boolean =>
  !!supplier && asksForCar(supplier) && !isUsed;

/** By its number, whatever was offered: others sell just the article of their offer. */
const sellsByNumber = (supplier: PartSupplier | undefined) =>
  supplier?.parentId === 'TOP' && !supplier.id.includes('_PRTC');

/** The part that would come in place of the one that was typed over it. */
export function offeredInstead(
  { partNumber, extTransaction }: Pick<OrderForm, 'partNumber' | 'extTransaction'>,
  supplier: PartSupplier | undefined,
): string | null {
  const offered = readTransaction(extTransaction)?.partNumber;
  const isOther = !!offered && !isMissing(partNumber) && plateKey(offered) !== plateKey(partNumber);
  return isOther && !sellsByNumber(supplier) ? offered : null;
}

/** The code that the purchase goes by follows the name: nobody buys where it says something else. */
export function codeFor(
  name: string,
  stored: Pick<PartOrder, 'supplier' | 'supplierCode'> | null,
  suppliers: readonly PartSupplier[],
): string {
  const isSame = (other: string | null) => other?.toLowerCase() === name.trim().toLowerCase();
  if (stored?.supplierCode && isSame(stored.supplier)) return stored.supplierCode;
  const named = suppliers.find(({ nameFull, nameShort }) => isSame(nameFull) || isSame(nameShort));
  return named && named.parentId !== 'ROOT' ? named.id : '';
}

export function isComplete(form: OrderForm): boolean {
  const hasTexts = !!form.supplier.trim() && !isMissing(form.partNumber) && !isMissing(form.manufacturer);
  return hasTexts && amountsOf(form).cost > 0;
}
