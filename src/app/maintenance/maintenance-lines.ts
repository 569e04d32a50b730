/*
 * Flattens the due groups into one run of repair lines, each header right before the work of its
 * group, and numbers the run only at the end, so that the numbers go on from one group to the
 * next.
 */
import type { RepairItem } from '#model/repair';
import { headerLine, numbered, workLines } from '#shared/estimate/catalog-lines';
import type { DueGroup } from './schedule';

/** What is due as lines of a repair: each group's header, then its labor with the parts. */
export function linesOf(
  groups: readonly DueGroup[],
  about: { repairId: number; price: number; first: number; titleOf: (group: DueGroup) => string },
): Partial<RepairItem>[] {
  const lines = groups.flatMap((group) => [
    headerLine(about.titleOf(group)),
    ...group.items.flatMap(({ id, action, item, laborUnits, partUnits, partUom }) => {
      // A quantity of 0 counts as no part, and the work then carries an empty list.
      const parts = partUnits ? [{ partName: item, qty: partUnits, qtyUom: partUom }] : [];
      const work = { name: `${action} ${item}`, hours: laborUnits, laborId: String(id), maintenanceId: id, parts };
      return workLines(work, about.price, '- ');
    }),
  ]);
  return numbered(lines, about.repairId, about.first);
}
