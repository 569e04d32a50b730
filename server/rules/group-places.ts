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
  number(store, [...lines.slice(0, first), start, ...lines.slice(first, last), end, ...lines.slice(last)]);
}

export const lineAbove = (store: Store, { id, repairId }: StoredItem): number | null => {
  const lines = linesOf(store, repairId);
  return lines[lines.findIndex((line) => line.id === id) - 1]?.id ?? null;
};

/** Where it stood, though others were moved since. Without the line above it its number has to do. */
export function putBelow(store: Store, line: StoredItem, above: number | null): void {
  const lines = linesOf(store, line.repairId).filter(({ id }) => id !== line.id);
  const place = lines.findIndex(({ id }) => id === above) + 1;
  if (place || above === null) number(store, lines.toSpliced(place, 0, line));
}

function number(store: Store, lines: StoredItem[]): void {
  for (const [place, { id, lineNo }] of lines.entries()) {
    if (lineNo !== place + 1) store.open(repairItemTable).follow({ id, lineNo: place + 1 });
  }
}
