import type { PartParams, SelectBarcodePart, SelectInventoryPart, SelectPart } from '#core/storage/records';
import type { OrderTransaction } from '#model/part-order';
import type { SupplierStore } from '#model/supplier';
import type { OrderForm } from './order-form';

/** What another screen has chosen, as typed values of the order. */
export type TakenPart = Partial<OrderForm>;

const textOf = (value: string | number | null | undefined) => String(value ?? '');

/** The store of a NAPA account is named, and the car and the work that the part is for go with its number. */
function fromNapa({ partNumber, vehiclePartNapa, workerPartNapa, napaShopSuppl }: SelectPart, stores: SupplierStore[]) {
  const about = [vehiclePartNapa && `for ${vehiclePartNapa}`, workerPartNapa && `from ${workerPartNapa}`];
  const supplierNumber = [partNumber, ...about].filter(Boolean).join(' ');
  if (!napaShopSuppl) return { supplierNumber };
  const { id, preference, locationId } = napaShopSuppl;
  const store = stores.find((other) => String(other.locationId) === String(locationId));
  const address = store && [store.address, store.city].filter(Boolean).join(', ');
  return {
    supplierNumber,
    supplier: [preference, address].filter(Boolean).join(' - '),
    supplierCode: `NAPA-${id}`,
  };
}

/** A supplier's offer. */
export function fromOffer(part: SelectPart, stores: SupplierStore[]): TakenPart {
  const price = textOf(part.priceCost ?? 0);
  const qty = textOf(part.qtyMin || 1);
  return {
    partNumber: part.partNumber,
    manufacturer: part.manufacturerNameFull || textOf(part.manufacturerId),
    description: textOf(part.description),
    supplierCode: textOf(part.supplierId),
    supplier: textOf(part.supplierNameFull),
    supplierChannel: textOf(part.supplierChannel),
    supplierNumber: part.partNumber,
    priceCore: textOf(part.corePrice ?? 0),
    // The shop's own number stays where the supplier has none yet.
    ...(part.trackNum && { trackingNumber: part.trackNum }),
    ...(part.type === 'C'
      ? {
          type: 'C',
          containerPrice: price,
          qtyContainer: qty,
          containerSize: textOf(part.containerSize || 1),
          qtyUom: part.qtyUom || 'EA',
        }
      : { type: 'I', priceUnit: price, qty }),
    ...(part.supplierId?.includes('NAPA') && fromNapa(part, stores)),
  };
}

/** What the line that needs the part says of it. */
export const fromLine = ({ item, keyword }: PartParams): TakenPart => ({
  description: textOf(item?.workDescription || keyword),
  qty: textOf(item?.qty || 1),
  qtyUom: item?.qtyUom || 'EA',
});

/** A code that was scanned, or an item of the stock. */
export function fromStock(part: SelectBarcodePart | SelectInventoryPart): TakenPart {
  const { partNumber, manufacturerName, manufacturerId } = part;
  const manufacturer = manufacturerName || textOf(manufacturerId);
  if (!('priceCost' in part)) return { partNumber, manufacturer };
  const { qty, qtyUom, priceCost, priceList } = part;
  return {
    partNumber,
    manufacturer,
    qty: textOf(qty || 1),
    qtyUom,
    priceUnit: textOf(priceCost ?? 0),
    ...(priceList !== null && { priceList: textOf(priceList) }),
  };
}

// What the supplier needs to know again when its offer is bought

export function readTransaction(text: string | null | undefined): OrderTransaction | null {
  try {
    const value: unknown = JSON.parse(text || 'null');
    return typeof value === 'object' ? value : null;
  } catch {
    // A basket's key.
    return null;
  }
}

const offerKeys = ['provider', 'partId', 'sellerId', 'mfrLine', 'partNumber', 'keyword', 'sessionId'] as const;

/** The supplier knows what was offered, so that it can be bought there without a search. */
export const hasOffer = (text: string): boolean => {
  const transaction = readTransaction(text);
  return !!transaction && offerKeys.some((key) => transaction[key]);
};

export function transactionOf(
  { selectPart, vehicleId, repairId, searchByDescription }: PartParams,
  vin?: string | null,
): string {
  const { provider, partId, sellerId, mfrLine, partNumber, sessionId } = selectPart!;
  const transaction = { provider, partId, sellerId, mfrLine, vehicleId, repairId, partNumber };
  const all = { ...transaction, keyword: searchByDescription, sessionId, vehicleVin: vin };
  return JSON.stringify(all, (_, value: unknown) => (value === undefined || value === '' ? null : value));
}

export const withTransaction = (text: string, changes: OrderTransaction): string =>
  JSON.stringify({ ...readTransaction(text), ...changes });
