import type { PartParams } from '#core/storage/records';
import type { PartOrder } from '#model/part-order';
import type { RepairItem } from '#model/repair';

/** The line that asked for the part, with the order in it; without an id it is a new one. */
export function repairLine(
  { repairId, repairItem, item = {}, selectPart }: PartParams,
  { id: orderId, priceList, qty }: Pick<PartOrder, 'id' | 'priceList' | 'qty'>,
): Partial<RepairItem> {
  const { workHours, status, type, qtyUom, notes, notesPrint, workTax } = repairItem ?? item;
  const { id, workerId, timeDone, concernId, laborId, lineNo, maintenanceId } = item;
  const { description, partNumber, manufacturerId } = selectPart!;
  return {
    ...(id && { id }),
    repairId: repairId!,
    workDescription: description || item.workDescription || '',
    ...{ workHours, status, type, qtyUom, notes, notesPrint, workTax },
    ...{ workerId, timeDone, concernId },
    inspectionId: repairItem?.inspectionId ?? null,
    laborId: laborId || null,
    lineNo: lineNo || null,
    maintenanceId: maintenanceId || null,
    workPrice: priceList,
    orderId,
    partNumber: String(partNumber),
    manufacturer: manufacturerId ?? null,
    qty,
  };
}
