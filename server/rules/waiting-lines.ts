import { isGroupEnd, isGroupStart, lineKeyword } from '#model/line-kinds';
import type { RepairItem } from '#model/repair';
import type { SupplierBasket } from '../tables/supplier.ts';
import { fold } from '../frame/texts.ts';

type Line = Pick<RepairItem, 'id' | 'type' | 'status' | 'orderId' | 'workDescription'>;
type Fits = (line: Line, name: string) => boolean;

const textOf = (line: Line) => fold(lineKeyword(line)).trim();
const isSame: Fits = (line, name) => fold(name) === textOf(line);
/** Brake pads are wanted, and front ones are bought. The gasket of a filter's housing is no filter. */
const isLike: Fits = (line, name) => !!textOf(line) && fold(name).includes(textOf(line));

/** For each line the start of its group. */
function groupsOf(lines: Line[]): Map<Line, Line | undefined> {
  let start: Line | undefined;
  return new Map(
    lines.map((line) => {
      if (isGroupStart(line)) start = line;
      else if (isGroupEnd(line)) start = undefined;
      return [line, start];
    }),
  );
}

/**
 * Which lines wait for parts with these names, if any. The line that asked is served first, then those of its group; the
 * asking one also takes what it didn't name.
 */
export function linesFor<T extends Line>(
  lines: T[],
  names: string[],
  { wanted, repairItemId }: Pick<SupplierBasket, 'wanted' | 'repairItemId'>,
): (T | undefined)[] {
  const waiting = lines.filter(({ type, status, orderId }) => type === 'P' && status !== 'RJ' && !orderId);
  const words = fold(wanted).trim();
  const named = words ? waiting.filter((line) => textOf(line).includes(words)) : [];
  const asking =
    waiting.find(({ id }) => id === repairItemId) ?? named.find((line) => textOf(line) === words) ?? named.at(0);
  const groups = groupsOf(lines);
  const isNear = (line: T) => groups.get(line) === groups.get(asking!);
  const others = waiting
    .filter((line) => line !== asking)
    .sort((one, other) => Number(isNear(other)) - Number(isNear(one)));

  const found = names.map((): T | undefined => undefined);
  const serve = (served: T[], fits: Fits) => {
    for (const line of served) {
      const place = found.includes(line) ? -1 : names.findIndex((name, index) => !found[index] && fits(line, name));
      if (place >= 0) found[place] = line;
    }
  };
  const first = asking ? [asking] : [];
  serve(first, isSame);
  serve(first, isLike);
  serve(first, (_, name) => !others.some((line) => isSame(line, name)));
  serve(first, () => true);
  serve(others, isSame);
  serve(others, isLike);
  return found;
}
