import type { Store } from '../frame/store.ts';
import { linesOf, repairItemTable, type StoredRepair } from '../tables/repair.ts';

/** To be called once a repair has another tax: it counts for other charges, too, where nobody has typed one. */
export function followTax(store: Store, { id: repairId, taxPrcParts: repairTax }: StoredRepair): void {
  const following = linesOf(store, repairId).filter(
    (line) => line.repairTax !== undefined && line.repairTax === line.workTax,
  );
  for (const { id } of following) store.open(repairItemTable).follow({ id, workTax: repairTax, repairTax });
}
