import { kindOf } from '#model/line-kinds';
import { isBought, isCanceled, isThere, type OrderStatus, type PartOrder } from '#model/part-order';
import { type RepairItem, type RepairItemStatus, repairItemStatuses, type RepairStatus } from '#model/repair';
import { isOpenOrder, kindOfStatus } from '#model/repair-status';

type Line = Pick<RepairItem, 'type' | 'status'>;

/** Until the customer has approved the work, its lines are decided on; afterwards they are done. */
const isUndecided = (status: RepairStatus) => isOpenOrder({ status }) && kindOfStatus(status).isRemovable;

function cycleOf(line: Line, repairStatus: RepairStatus): readonly RepairItemStatus[] {
  const { step } = kindOf(line);
  if (!step) return repairItemStatuses;
  if (!isUndecided(repairStatus)) return ['PR', 'CM'];
  return step === 'CHECK' ? ['SG', 'PR', 'CM'] : ['SG', 'AP', 'RJ'];
}

/** Where a click on the status leads. */
export function nextStatus(line: Line, repairStatus: RepairStatus): RepairItemStatus {
  const cycle = cycleOf(line, repairStatus);
  return cycle[(cycle.indexOf(line.status) + 1) % cycle.length];
}

const partStatuses: Partial<Record<RepairItemStatus, string>> = {
  PR: 'LBL.AUTOPART.ORDER_STATUS.SHIPPED',
  CM: 'LBL.AUTOPART.ORDER_STATUS.RECEIVED',
  RJ: 'LBL.AUTOPART.ORDER_STATUS.CANCELED',
};

/** A part is shipped and received where labor is begun and done. One that was bought isn't canceled with its line. */
export function statusLabel(
  type: RepairItem['type'],
  status: RepairItemStatus,
  order?: Pick<PartOrder, 'status'> | null,
): string {
  if (type === 'P' && status === 'RJ' && order && isBought(order)) return 'LBL.LINES.REFUSED_BOUGHT';
  return (type === 'P' && partStatuses[status]) || `REPAIR_ITEM.STATUS.${status}`;
}

/**
 * What the order of a part becomes with its line, if anything. What is planned, and given up, the server decides. One
 * that somebody has canceled is taken up again on its own page alone, and what has come stays there, whatever its line
 * goes through.
 */
export function orderStatusWith(
  line: Pick<RepairItem, 'status'>,
  order: Pick<PartOrder, 'status'>,
): OrderStatus | undefined {
  const status = line.status === 'CM' ? 'received' : 'shipped';
  const isDecided = line.status === 'CM' || line.status === 'PR';
  return isDecided && !isThere(order) && !isCanceled(order) && order.status !== status ? status : undefined;
}
