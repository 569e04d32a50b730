import type { SpecificationLine } from '#model/techdoc';
import { groupBy } from '../group-by';

export interface LineGroup {
  key: string;
  lines: SpecificationLine[];
  /** So many parts of the name stand in the group above, too, and are not said again. */
  hideTitleNumber: number;
  /** All lines say the same, so one of them is enough at first. */
  isHideLines: boolean;
}

export interface GroupedLines {
  groups: LineGroup[];
  hideSubmodel: boolean;
  hideEngine: boolean;
}

const BETWEEN = ' > ';

const isAlike = (lines: SpecificationLine[], field: keyof SpecificationLine) =>
  lines.every((line) => line[field] === lines[0][field]);

function commonParts(one: string, other: string): number {
  const parts = other.split(BETWEEN);
  const first = one.split(BETWEEN).findIndex((part, place) => part !== parts[place]);
  return first < 0 ? one.split(BETWEEN).length : first;
}

/** By their names, in the order of their characters' codes. */
export function groupLines(lines: SpecificationLine[]): GroupedLines {
  const byName = groupBy(lines, ({ nameParts }) => nameParts.join(BETWEEN));
  const keys = [...byName.keys()].sort();
  const hidden: number[] = [];
  for (const [place, key] of keys.entries()) {
    const common = place ? commonParts(key, keys[place - 1]) : 0;
    hidden.push(common && (hidden[place - 1] ? common - 1 : 1));
  }
  const groups = keys.map((key, place) => {
    const lines = byName.get(key)!;
    const isSame = (['value', 'maxValue', 'minValue'] as const).every((field) => isAlike(lines, field));
    return { key, lines, hideTitleNumber: hidden[place], isHideLines: lines.length > 1 && isSame };
  });
  return { groups, hideSubmodel: isAlike(lines, 'subModel'), hideEngine: isAlike(lines, 'engine') };
}
