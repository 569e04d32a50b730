import type { InventoryItem } from '#model/inventory';

/** A category stands in a path such as "01 - Filters". */
export const categoryIn = (path: string | null | undefined): string => {
  const [whole = '', category = whole] = (path ?? '').split('- ');
  return category;
};

/** The shop has as few of it as it wanted to hear of. */
export const runsShort = ({ qtyCurrent, qtyNotification }: InventoryItem): boolean =>
  qtyCurrent !== null && qtyCurrent <= (qtyNotification ?? 0);
