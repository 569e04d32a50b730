import { inject } from '@angular/core';
import { RepairItemService } from '#core/clients/repair-item.service';
import { gestureBegan } from '#core/gesture';
import { Moment } from '#core/moment';
import { Deletion } from '#shared/repair/deletion';

/** Deletes a reading with its line. False when its user keeps it, since there are hours on it. */
export function injectRemoveReading(): (repairItemId: number) => Promise<boolean> {
  const [items, deletion, moment] = [inject(RepairItemService), inject(Deletion), inject(Moment)];
  return async (id) => {
    const begun = gestureBegan();
    const about = await deletion.askOfLine(id, () => moment.pauseSince(begun));
    if (!about) return false;
    await items.removeItem(id, about);
    return true;
  };
}
