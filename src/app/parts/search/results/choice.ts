import type { OrderSelectPart, PartParams, SelectPart } from '#core/storage/records';
import type { RepairItem } from '#model/repair';
import { agreedPriceOf } from '../../orders/rules/repair-line';
import { withoutSecrets } from '../sources';
import type { ResultPart, StockOrder, SupplierOffer } from './offers';

/** Under this name the user asks not to be told of them again. */
export const MANY_ORDERS = 'PART_SELECT_INVENTORY_MANY_ORDERS';

/** So many are taken from a purchase. */
export interface TakenOrder {
  order: StockOrder;
  qty: number;
}

/** From the oldest purchase on, as far as the stock goes. */
export function takeOrders({ orders, qtyMin }: Pick<ResultPart, 'orders' | 'qtyMin'>): TakenOrder[] {
  let missing = qtyMin;
  return (orders ?? []).flatMap((order) => {
    const qty = Math.min(missing, order.qtyCurrent);
    missing = Number((missing - qty).toFixed(6));
    return qty > 0 ? [{ order, qty }] : [];
  });
}

/** What a line says of the part that it takes from stock. The server spreads it over the purchases. */
export const takenFields = (part: ResultPart, taken: TakenOrder[], params: PartParams) => ({
  workDescription: part.description || (params.item?.workDescription ?? ''),
  ...(!agreedPriceOf(params) && { workPrice: taken[0].order.priceList ?? 0 }),
  orderId: taken[0].order.id,
  partNumber: part.partNumber,
  manufacturer: part.manufacturerId ?? part.manufacturerNameFull,
  qty: Number(taken.reduce((sum, { qty }) => sum + qty, 0).toFixed(6)),
});

/** A new line like the one that the search came from. */
export const addedLine = ({ item, repairItem, repairId }: PartParams): Partial<RepairItem> => ({
  ...item,
  id: undefined,
  repairId: repairId!,
  inspectionId: repairItem?.inspectionId ?? null,
  status: 'SG',
});

/** The part on a quote, which names neither its number nor who sells it. A line that is there keeps all else. */
export function quoteLine(params: PartParams, part: ResultPart, offer: SupplierOffer | null): Partial<RepairItem> {
  const { repairId, repairItem, item, keyword } = params;
  const figures = {
    workPrice: (offer ?? part.orders?.[0])?.priceList ?? 0,
    status: 'SG',
    qty: (offer ?? part).qtyMin,
  } as const;
  return {
    // A new one stays with the concern that it was begun for.
    ...(repairItem?.id ? { id: repairItem.id } : { concernId: item?.concernId }),
    repairId: repairId!,
    workDescription: part.description || (keyword ?? ''),
    workHours: 0,
    type: 'P',
    manufacturer: part.manufacturerId,
    // That of the part it had before.
    ...(repairItem?.partNumber && { partNumber: null }),
    inventoryId: offer ? null : part.inventoryId,
    ...(!agreedPriceOf(params) && figures),
  };
}

/** What the order takes over from an offer. */
export function selectPartOf(part: ResultPart, offer: SupplierOffer, source: string): SelectPart {
  const { partNumber, manufacturerId, manufacturerNameFull, description, corePrice } = part;
  const { vehiclePartNapa, workerPartNapa, provider, partId, sellerId, sessionId, mfrLine } = part;
  const { supplierNameFull, priceCost, priceList, qtyMin, trackNum, type, qtyUom, containerSize } = offer;
  return {
    ...{ partNumber, manufacturerId, manufacturerNameFull, description, corePrice },
    ...{ vehiclePartNapa, workerPartNapa, provider, partId, sellerId, sessionId, mfrLine },
    ...{ supplierNameFull, priceCost, priceList, qtyMin, trackNum, type, qtyUom, containerSize },
    supplierId: offer.supplierId || provider,
    supplierChannel: source.split('|')[0],
    napaShopSuppl: withoutSecrets(offer.napaShopSuppl),
  };
}

/** The same for an order that is there already, in the order's own names. */
export function orderSelectPartOf(chosen: SelectPart, vehicleVin: string | null): OrderSelectPart {
  const { manufacturerId, supplierId, supplierNameFull, ...part } = chosen;
  return {
    order: { ...part, manufacturer: manufacturerId, supplierCode: supplierId, supplier: supplierNameFull },
    vehicleVin,
  };
}
