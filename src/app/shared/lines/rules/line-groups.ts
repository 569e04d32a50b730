import { isGroupEnd, isGroupStart } from '#model/line-kinds';
import type { RepairItem, RepairItemPosition } from '#model/repair';

const PREFIX = 'Group:';
export const END_OF_GROUP = 'End of Group';

export const groupTitle = (text: string) => `${PREFIX} ${text}`;

/** What the group was made from. */
export function titleOf(description: string): string {
  const place = description.indexOf(PREFIX);
  return (place < 0 ? description : description.slice(place + PREFIX.length)).trim();
}

type Typed = Pick<RepairItem, 'type'>;

/** The last line of the group that begins there; a group that was never ended has none. */
export function endOfGroup<T extends Typed>(lines: readonly T[], start: number): T | undefined {
  const next = lines.slice(start + 1).find((line) => isGroupStart(line) || isGroupEnd(line));
  return next && isGroupEnd(next) ? next : lostEnd(lines.slice(0, start));
}

/** An end without a beginning: its heading was dragged below it. */
function lostEnd<T extends Typed>(lines: readonly T[]): T | undefined {
  const marks = lines.filter((line) => isGroupStart(line) || isGroupEnd(line));
  return marks.findLast((mark, place) => isGroupEnd(mark) && !(place && isGroupStart(marks[place - 1])));
}

/** The numbering of lines in the order in which they stand. */
export const numbered = (lines: readonly Pick<RepairItem, 'id'>[]): RepairItemPosition[] =>
  lines.map(({ id }, place) => ({ id, lineNo: place + 1 }));
