import { inject } from '@angular/core';
import { injectLeftBehind } from '#core/left-behind';
import { LocalStorageService } from '#core/storage/local-storage.service';
import type { PartParams } from '#core/storage/records';

/**
 * The search that a screen belongs to: the latest one of the tab, but on the way back to an earlier one that one, which
 * is then the latest again. Its part goes onto the line that it was looked for.
 */
export function injectPartSearch(): PartParams | null {
  const storage = inject(LocalStorageService);
  const left = injectLeftBehind('part search', (): PartParams | undefined => {
    const latest = storage.getPartParams();
    return (latest?.begun === search?.begun && latest) || search || undefined;
  });
  const latest = storage.getPartParams();
  const search: PartParams | null =
    left && left.begun !== latest?.begun ? left : latest && { begun: Date.now(), ...latest };
  if (search) storage.setPartParams(search);
  return search;
}
