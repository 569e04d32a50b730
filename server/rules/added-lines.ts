import type { RepairItem } from '#model/repair';
import type { StoredItem } from '../tables/repair.ts';

type Line = Omit<RepairItem, 'id' | 'repairId' | 'lineNo'>;

const wordsOf = ({ type, workDescription, workHours, workPrice, qty }: Line) =>
  JSON.stringify([type, workDescription, workHours, workPrice, qty]);

/** Two choose the same work at once: all of it came after the last line that the second one's screen knows. */
export function areAdded(lines: Line[], items: StoredItem[], last: string | undefined): boolean {
  const added = new Set(items.filter(({ id }) => id > Number(last)).map(wordsOf));
  return lines.every((line) => added.has(wordsOf(line)));
}
