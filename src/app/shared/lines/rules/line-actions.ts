import { isGroupStart } from '#model/line-kinds';
import { kindOfOrder } from '#model/part-order';
import type { RepairItem } from '#model/repair';
import type { IconName } from '../../icon/icons';
import { diagnosticPaths } from '../../select-diagnostic/diagnostic-paths';
import type { LineRecord } from '../line-records';

/** What the row itself does about its line. */
export type LineCommand =
  | 'ESTIMATE'
  | 'LOOK_AT_ESTIMATE'
  | 'NO_ESTIMATE'
  | 'TROUBLE_CODES'
  | 'FROM_STOCK'
  | 'FROM_VENDORS'
  | 'NOT_FROM_SHELF'
  | 'FROM_SHELF'
  | 'TO_TEXT'
  | 'TO_GROUP'
  | 'SWITCH_PRESENTATION';

export interface LineAction {
  /** A label key, and the line's name after it. */
  text: string;
  name?: string;
  icon: IconName;
  /** A step still to be done. */
  isOpen?: boolean;
  /** An address of the app, or what to do. */
  link?: (string | number)[];
  query?: Record<string, string | number>;
  command?: LineCommand;
  id?: string;
}

export interface LineActions {
  title: string;
  /** What is the case, above the steps. */
  state?: { text: string; name?: string };
  actions: LineAction[];
}

/** All of it lies there, and leaves with the car. */
const isOnShelf = ({ qty, fromShelf = 0 }: RepairItem) => fromShelf > 0 && fromShelf >= (qty ?? 1);

/** The part of a line is ordered no further than planned. */
export function isOrderSuggested(item: RepairItem, { order }: LineRecord): boolean {
  return item.orderId ? !!order && kindOfOrder(order).isOpen : !isOnShelf(item);
}

const hasEstimate = ({ laborId, maintenanceId }: RepairItem) => !!(laborId || maintenanceId);

/** Something about the line waits for somebody. */
export function isLineOpen(item: RepairItem, record: LineRecord): boolean {
  if (item.type === 'L') return !hasEstimate(item);
  if (item.type === 'P') return isOrderSuggested(item, record);
  if (item.type === 'LD') return !record.isInspectionFinished;
  return item.type === 'OD' && item.inspectionId === -99;
}

/** The next steps for a line; undefined when there are none. A group inside another one would cut that short. */
export function lineActions(
  item: RepairItem,
  vehicleId: number,
  record: LineRecord,
  isInGroup: boolean,
): LineActions | undefined {
  const { id, repairId, type, laborId, orderId, workDescription } = item;
  const name = item.name || workDescription;
  const manuals = (text: string): LineAction => ({
    text,
    icon: 'menu_book',
    link: ['/main/repairdoc'],
    query: { keyword: workDescription, vehicleId },
  });

  if (type === 'L') {
    const search = manuals('LBL.LINES.SEARCH_MANUALS');
    const estimate = { text: 'LBL.LINES.ESTIMATE_LABOR', icon: 'timer', command: 'ESTIMATE' } as const;
    const title = 'LBL.REPAIR.LABOR_DESCR';
    if (!hasEstimate(item)) {
      const request = { text: 'LBL.LINES.REQUEST_LABOR', icon: 'post_add', command: 'NO_ESTIMATE' } as const;
      return { title, actions: [{ ...estimate, isOpen: true }, { ...request, isOpen: true }, search] };
    }
    if (laborId === 'NOT_FOUND') {
      return { title, state: { text: 'LBL.LINES.LABOR_REQUESTED', name }, actions: [estimate, search] };
    }
    const open = { text: 'LBL.LINES.OPEN_LABOR', name, icon: 'timer', command: 'LOOK_AT_ESTIMATE' } as const;
    return { title, state: { text: 'LBL.LINES.SELECTED_LABOR', name }, actions: [open, search] };
  }

  if (type === 'P') {
    const title = 'LBL.LINES.PARTS_CONTROL';
    if (orderId) {
      const isOpen = isOrderSuggested(item, record);
      const text = isOpen ? 'LBL.LINES.COMPLETE_ORDER' : 'LBL.LINES.SHOW_ORDER';
      return {
        title,
        actions: [
          { text, icon: 'shopping_cart', isOpen, link: ['/main/order', orderId] },
          manuals('LBL.LINES.RELATED_MANUALS'),
        ],
      };
    }
    const { fromShelf, partSource } = item;
    const isOpen = isOrderSuggested(item, record);
    const leaves = { text: 'LBL.LINES.NOT_FROM_SHELF', icon: 'close', command: 'NOT_FROM_SHELF' } as const;
    const stays = { text: 'LBL.LINES.FROM_SHELF_AFTER_ALL', icon: 'inventory_2', command: 'FROM_SHELF' } as const;
    return {
      title,
      ...(fromShelf && { state: { text: 'LBL.LINES.LEAVES_SHELF', name: String(fromShelf) } }),
      actions: [
        { text: 'LBL.LINES.FROM_STOCK', icon: 'inventory_2', isOpen, command: 'FROM_STOCK' },
        { text: 'LBL.LINES.FROM_VENDORS', icon: 'storefront', isOpen, command: 'FROM_VENDORS' },
        ...(fromShelf ? [leaves] : partSource ? [stays] : []),
        manuals('LBL.LINES.PART_SPECIFICATIONS'),
      ],
    };
  }

  if (type === 'LD') {
    const link = ['/main/vehicleScheme', vehicleId, id];
    const isFinished = !!record.isInspectionFinished;
    return {
      title: 'LBL.LINES.INSPECTION_CONTROL',
      actions: [
        {
          text: `REPAIR_ITEM.INSPECTION_REORT.${isFinished ? 'OPEN' : 'FINISH'}`,
          icon: 'checklist',
          isOpen: !isFinished,
          link,
          id: 'inspect-tour-click-repair-item-popup',
        },
        { text: 'LBL.LINES.MARKER_LIST', icon: 'directions_car', link, query: { marker: 'true' } },
      ],
    };
  }

  if (type === 'OD') {
    const path = record.diagnosticType && diagnosticPaths[record.diagnosticType];
    const reading: LineAction = {
      text: 'LBL.LINES.OPEN_OBD',
      icon: 'vital_signs',
      isOpen: isLineOpen(item, record),
      link: [`/main/diagnostic/${path}`, repairId, vehicleId, id],
    };
    return {
      title: 'LBL.LINES.DIAGNOSTIC_CONTROL',
      actions: [
        { text: 'LBL.LINES.ALL_OBD', icon: 'history', link: ['/main/diagnostic/history-list', vehicleId] },
        ...(path ? [reading] : []),
        { text: 'LBL.LINES.OBD_DOCUMENTS', icon: 'menu_book', command: 'TROUBLE_CODES' },
      ],
    };
  }

  const title = 'LBL.LINES.TEXT_HEADER';
  if (isGroupStart(item)) {
    const presentation = type === 'GH_START' ? 'LBL.LINES.SET_SHORT' : 'LBL.LINES.SET_FULL';
    return {
      title,
      state: { text: 'LBL.LINES.IS_GROUP' },
      actions: [
        { text: 'LBL.LINES.TO_TEXT', icon: 'title', command: 'TO_TEXT' },
        { text: presentation, icon: 'print', command: 'SWITCH_PRESENTATION' },
      ],
    };
  }
  if (type !== 'GH' || isInGroup) return undefined;
  return {
    title,
    state: { text: 'LBL.LINES.IS_TEXT' },
    actions: [{ text: 'LBL.LINES.TO_GROUP', icon: 'list', command: 'TO_GROUP' }],
  };
}
