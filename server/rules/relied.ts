import { isDiscount, isOrdinary } from '#model/line-kinds';
import { isAgreed, type RepairItem } from '#model/repair';
import { discounted, discountSum } from '#model/discounts';
import { isFinished } from '#model/repair-status';
import type { Store } from '../frame/store.ts';
import { linesOf, repairItemTable, type StoredItem, type StoredRepair } from '../tables/repair.ts';

/** Its customer has approved something on it, or paid: what they know of its price only a person changes. */
export const isRelied = (store: Store, repair: StoredRepair, isAbout: (line: RepairItem) => boolean = isOrdinary) =>
  isFinished(repair) ||
  !!repair.firstEnded ||
  !!Number(repair.amountPaid) ||
  linesOf(store, repair.id).some((line) => isAbout(line) && isAgreed(line));

/** A sum that somebody has typed over a percentage stays as it is. `name`: what it is then on the invoice. */
export function withTypedSum(line: StoredItem, changes: Partial<StoredItem>, name: () => string): Partial<StoredItem> {
  const isTyped = (changes.workPrice ?? line.workPrice) !== line.workPrice;
  const isChosen = changes.discountType !== undefined || changes.discountPercent !== undefined;
  if (isDiscount(line) && isChosen) return { ...changes, discountedId: null };
  if (!isDiscount(line) || !line.discountPercent || !isTyped) return changes;
  const isNamedAfter = line.workDescription.startsWith(`${line.discountPercent} %`);
  const words = isNamedAfter ? { workDescription: name() } : {};
  return { ...words, ...changes, discountType: 'Absolute', discountPercent: null };
}

/** The line that a percentage is off. A new discount only names it in its words: of several by that name the one above it. */
function discountedLine(lines: StoredItem[], discount: StoredItem): StoredItem | undefined {
  const { discountedId, workDescription: words } = discount;
  if (discountedId) return lines.find(({ id }) => id === discountedId);
  const isNamed = ({ workDescription }: StoredItem) => words.endsWith(` ${workDescription}`);
  const above = discounted(lines.slice(0, lines.indexOf(discount)), discount);
  return above.findLast(isNamed) ?? discounted(lines, discount).find(isNamed);
}

/** A percentage follows what it is off, until the customer has the invoice. */
export function followPercents(store: Store, { id, status }: StoredRepair): void {
  if (isFinished({ status })) return;
  const lines = linesOf(store, id);
  const isShare = ({ discountType, discountPercent }: StoredItem) => !!discountPercent && discountType !== 'Absolute';
  for (const line of lines.filter((line) => isDiscount(line) && line.discountType && isShare(line))) {
    const one = line.discountType === 'Last' ? discountedLine(lines, line) : undefined;
    if (line.discountType === 'Last' && !one) continue;
    const isOfOne = ({ id, restOf }: StoredItem) => id === one?.id || restOf?.lineId === one?.id;
    const charges = discounted(lines, line);
    const workPrice = discountSum(one ? charges.filter(isOfOne) : charges, 'All', line.discountPercent!);
    const discountedId = one?.id ?? null;
    const isSame = workPrice === line.workPrice && discountedId === (line.discountedId ?? null);
    if (!isSame) store.open(repairItemTable).follow({ id: line.id, workPrice, discountedId });
  }
}

/** On paper it stands by the name of its line. */
export function renameDiscounts(
  store: Store,
  { id, repairId, workDescription: former }: StoredItem,
  name: string,
): void {
  if (name === former) return;
  for (const { id: discountId, discountedId, workDescription: words } of linesOf(store, repairId)) {
    if (discountedId !== id || !words.endsWith(` ${former}`)) continue;
    const workDescription = words.slice(0, -former.length) + name;
    store.open(repairItemTable).follow({ id: discountId, workDescription });
  }
}
