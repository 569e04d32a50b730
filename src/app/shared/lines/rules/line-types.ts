import { isText } from '#model/line-kinds';
import type { RepairItem, RepairItemType } from '#model/repair';

/** What a new line can be, in the order of its menu. */
export const newLineTypes = ['LD', 'L', 'DISCOUNT_L', 'P', 'DISCOUNT_P', 'GH', 'OT'] as const;

/** Can answer one of the customer's concerns. */
export const canAnswerConcern = (line: Pick<RepairItem, 'type'>) => !isText(line) && line.type !== 'OT';

/** The presentation of a group on the printed repair order, changed from full to short and back. */
export function otherPresentation(type: RepairItemType): RepairItemType {
  return (type.endsWith('_S') ? type.slice(0, -2) : `${type}_S`) as RepairItemType;
}
