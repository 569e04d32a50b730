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

/** The text that says nothing any more once the last line below it goes. */
export function headAlone<T extends RepairItem>(items: readonly T[], { id }: T): T | undefined {
  const place = items.findIndex((item) => item.id === id);
  const [head, line, next] = [items[place - 1], items[place], items[place + 1]];
  return head?.type === 'GH' && isHeaded(line) && !(next && isHeaded(next)) ? head : undefined;
}
