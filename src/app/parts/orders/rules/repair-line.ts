import type { PartParams } from '#core/storage/records';
import type { PartOrder } from '#model/part-order';
import { isAgreed, type RepairItem } from '#model/repair';

/** What the customer has approved for the line that asked for the part; null where nothing is. */
export function agreedPriceOf(params: PartParams | null): number | null {
  const line = params?.repairItem ?? params?.item;
  return (line?.id && line.status && isAgreed({ status: line.status }) && line.workPrice) || null;
}

/** The line that asked for the part, with the order in it; without an id it is a new one. */
export function repairLine(
  { repairId, repairItem, item = {}, selectPart }: PartParams,
  order: Pick<PartOrder, 'id' | 'priceList' | 'qty'> & Partial<PartOrder>,
): Partial<RepairItem> {
  const { id: orderId, priceList: workPrice } = order;
  // Without an offer, or with another number typed over it, the order says what it is.
  const isAsOffered = !!selectPart && (order.partNumber ?? selectPart.partNumber) === selectPart.partNumber;
  const { description, partNumber, manufacturerId } = isAsOffered
    ? selectPart
    : { ...order, manufacturerId: order.manufacturer };
  // What else is in a box is for the shelf.
  const qty = order.type === 'C' ? Math.min(item.qty || 1, order.qty ?? 1) : order.qty;
  const part = {
    workDescription: description || item.workDescription || '',
    partNumber: String(partNumber ?? ''),
    manufacturer: manufacturerId ?? null,
    ...{ workPrice, orderId, qty },
  };
  // Its customer may have approved it since, or somebody written a note.
  if (item.id) return { id: item.id, ...part };
  const { workHours, status, type, qtyUom, notes, notesPrint, workTax } = repairItem ?? item;
  const { workerId, timeDone, concernId, laborId, lineNo, maintenanceId } = item;
  return {
    repairId: repairId!,
    ...part,
    ...{ workHours, status, type, qtyUom, notes, notesPrint, workTax },
    ...{ workerId, timeDone, concernId },
    inspectionId: repairItem?.inspectionId ?? null,
    laborId: laborId || null,
    lineNo: lineNo || null,
    maintenanceId: maintenanceId || null,
  };
}
