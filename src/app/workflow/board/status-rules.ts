import type { Concern } from '#model/concern';
import { isDiscount, kindOf } from '#model/line-kinds';
import { type RepairItem, type RepairOrderStatus, repairOrderStatuses, type RepairStatus } from '#model/repair';
import { kindOfStatus } from '#model/repair-status';
import { placeOf, type ShownStep } from './steps';

/** The statuses before and after this one, steps that the shop has switched off left out. */
export function neighboursOf(
  status: RepairStatus | undefined,
  steps: ShownStep[],
): { previous?: RepairOrderStatus; next?: RepairOrderStatus } {
  const rank = (wanted: RepairStatus | undefined) => repairOrderStatuses.findIndex((other) => other === wanted);
  const place = rank(status);
  if (place < 0) return {};
  const active = repairOrderStatuses.filter((other) => !steps[placeOf(other)]?.inactive);
  return {
    previous: active.findLast((other) => rank(other) < place),
    next: active.find((other) => rank(other) > place),
  };
}

/** The lines that matter while a repair has that status. */
export function linesFor(status: RepairStatus | undefined, items: readonly RepairItem[]): RepairItem[] {
  if (status === 'C') return items.filter((item) => !isDiscount(item));
  // Whoever waits for a technician waits for the labor.
  const current = status && kindOfStatus(status).step;
  const step = current === 'WAIT_TECHNICIAN' ? 'LABOR' : current;
  return items.filter((item) => step && kindOf(item).step === step);
}

/** Maintenance that falls due together is one request, every other stands alone. */
function groupRequests(requests: Concern[]): Concern[][] {
  const isMaintenance = ({ sourceType }: Concern) => sourceType === 'R';
  const references = new Map(
    requests.filter(isMaintenance).map((request) => [request.dueMileageDate || request.dueDate, request]),
  );
  const together = [...references.values()].map((reference) =>
    requests.filter(({ dueMileageDate, dueDate }) =>
      dueMileageDate || reference.dueMileageDate
        ? dueMileageDate === reference.dueMileageDate
        : dueDate === reference.dueDate,
    ),
  );
  return [...requests.filter((request) => !isMaintenance(request)).map((request) => [request]), ...together];
}

/** Some request has no answer yet. */
export function hasUndecided(requests: Concern[]): boolean {
  return groupRequests(requests).some(([first]) => first?.status === 'N');
}
