import { phoneDigits } from '#core/phone/phone-format';
import type { RepairsSearchData } from '#core/storage/records';
import { emptyRepairFilter, type RepairListFilter, repairStatusFilters } from '#model/shop';

/** The choice "older than seven days" among the days that bound a repair's age from above. */
export const OLDER_THAN_A_WEEK = -7;

/** The filter as the server reads it; the one on the screen stays as it was typed. */
export function toRequest(filter: RepairListFilter, workerId: number | undefined): Partial<RepairListFilter> {
  return {
    ...filter,
    // As it stands above the order.
    invoice: filter.invoice.replace('#', ''),
    ownerPhone: filter.ownerPhone.trim() ? phoneDigits(filter.ownerPhone) : undefined,
    ...(filter.startedTimeTo === OLDER_THAN_A_WEEK ? { startedTimeFrom: 7, startedTimeTo: 0 } : {}),
    workerId,
  };
}

/** Quotes have a tab of their own. What is missing in a stored filter is no condition. */
export function restoreFilter(stored: Partial<RepairsSearchData> | null, isQuotes = false): RepairsSearchData {
  const empty = emptyRepairFilter(isQuotes ? 'Q' : '!F');
  const known: Partial<RepairListFilter> = stored?.dataFilter ?? {};
  const given = Object.fromEntries(
    Object.entries(empty).map(([field, none]) => {
      const value = known[field as keyof RepairListFilter] ?? none;
      return [field, typeof none === 'number' ? Number(value) || 0 : String(value)];
    }),
  ) as unknown as RepairListFilter;
  const isKept = !isQuotes && given.repairStatus !== 'Q' && repairStatusFilters.includes(given.repairStatus);
  return {
    dataFilter: isKept ? given : { ...given, repairStatus: empty.repairStatus },
    hideFilters: !!stored?.hideFilters,
  };
}

/** Year, make and model, as rows and the filter's field show them. */
export function carText(year: unknown, make: unknown, model: unknown): string {
  const name = [make, model].filter(Boolean).join(' ');
  return [year, name].filter(Boolean).join(', ');
}
