import type { PartParams } from '#core/storage/records';
import type { PartOrder } from '#model/part-order';
import type { RepairItem } from '#model/repair';

/** Titles the results as long as no vehicle has been chosen. */
export const NO_VEHICLE_NAME = 'Not specified yet';

/** Any other search is for an order. */
export const isForRepair = (params: PartParams | null): boolean => params?.isFromRepair === true;

/** What a parts order asks the search for. */
export function searchForOrder({ id, partNumber }: Pick<PartOrder, 'id' | 'partNumber'>): PartParams {
  return {
    isFromRepair: false,
    isFromOrder: true,
    orderId: id,
    searchByDescription: partNumber && !partNumber.includes('UNKNOWN') ? `Part Number: ${partNumber}` : '',
    vehicleName: NO_VEHICLE_NAME,
  };
}

/** The same search once the order has taken over the chosen part. */
export function searchAgainForOrder(params: PartParams): PartParams {
  const { begun, orderId, searchByDescription, vehicleName, source, vehicle } = params;
  return { begun, isFromRepair: false, isFromOrder: true, orderId, searchByDescription, vehicleName, source, vehicle };
}

/** The part gets a line of its own, to which nobody has agreed yet. */
export const searchForFurtherLine = (params: PartParams): PartParams => ({
  ...params,
  item: { ...params.item, id: undefined, qty: undefined, status: 'SG' },
  repairItem: null,
});

/** Once the choice is used up. */
export const unchosen = { orderId: null, selectPart: null, spec: null, isByHand: false };

/** Nothing was found: the part is typed into an order, which is still for the line. */
export const orderedByHand = (params: PartParams, keyword: string | undefined): PartParams => ({
  ...params,
  ...unchosen,
  keyword,
  isByHand: true,
});

/** The same search once the line has its part. */
export const searchAgainForRepair = (params: PartParams): PartParams => ({
  ...searchForFurtherLine(params),
  ...unchosen,
});

/** For whoever comes back to it: another part takes the place of the one on the line. */
export const searchForOtherPart = (params: PartParams, line: RepairItem): PartParams => ({
  ...params,
  item: { ...params.item, ...line },
  repairItem: line,
  ...unchosen,
});
