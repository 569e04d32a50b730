import { inject } from '@angular/core';
import type { RepairItem, RepairItemStatus } from '#model/repair';
import { ConfirmService } from '../message/confirm.service';

/** Whether a line may take that status: what its customer has refused isn't done, and billed, by one click too many. */
export function injectMayDo(): (line: RepairItem, status: RepairItemStatus) => Promise<boolean> {
  const confirmation = inject(ConfirmService);
  return async (line, status) => {
    if (line.status !== 'RJ' || status === 'SG') return true;
    return !!(await confirmation.decide('Confirmation', 'LBL.REPAIR.DO_REFUSED', true));
  };
}
