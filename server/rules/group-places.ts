import { insideGroups } from '#model/line-kinds';
import type { Store } from '../frame/store.ts';
import { linesOf, repairItemTable, type StoredItem } from '../tables/repair.ts';

/** The lines that stay when the two ends of their group go. */
export const linesBetween = (store: Store, start: StoredItem, end: StoredItem): number[] =>
  linesOf(store, start.repairId)
    .filter(({ lineNo }) => lineNo! > start.lineNo! && lineNo! < end.lineNo!)
    .map(({ id }) => id);

/** A group that comes back takes its own lines again, and none that others have put there since. */
export function closeAround(store: Store, [start, end]: StoredItem[], own: number[]): void {
  const lines = linesOf(store, start.repairId).filter(({ id }) => id !== start.id && id !== end.id);
  const isInOther = insideGroups(lines);
  const isOwn = lines.map(({ id }, place) => own.includes(id) && !isInOther[place]);
  const first = isOwn.includes(true) ? isOwn.indexOf(true) : lines.length;
  const next = isOwn.indexOf(false, first);
  const last = next < 0 ? lines.length : next;
  const ordered = [...lines.slice(0, first), start, ...lines.slice(first, last), end, ...lines.slice(last)];
  for (const [place, { id, lineNo }] of ordered.entries()) {
    if (lineNo !== place + 1) store.open(repairItemTable).follow({ id, lineNo: place + 1 });
  }
}
