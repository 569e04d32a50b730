import { isOrdinary } from './line-kinds.ts';
import type { RepairItem } from './repair.ts';

/** Maintenance and estimates write their work so, below a text that heads it. */
const isHeaded = (line: RepairItem) => isOrdinary(line) && /^\s*- /.test(line.workDescription);

/** Without the texts whose work was all turned down. */
export function withoutEmptyHeads(items: readonly RepairItem[]): RepairItem[] {
  return items.filter((item, place) => {
    const rest = items.slice(place + 1);
    if (item.type !== 'GH' || !rest.length || !isHeaded(rest[0])) return true;
    const end = rest.findIndex((line) => !isHeaded(line));
    return rest.slice(0, end < 0 ? undefined : end).some(({ status }) => status !== 'RJ');
  });
}
