import type { MaintenanceGroup } from '#core/clients/maintenance-texts';
import type { MaintenanceItem } from '#model/maintenance';

export type ItemGroup = MaintenanceGroup & { items: MaintenanceItem[] };

/** What of an operation decides when it is due: the miles if it has any, else the months, else the day. */
function dueOf({ intervalMileage, intervalMonth, dueDate }: MaintenanceItem): string {
  if (intervalMileage) return `${intervalMileage} mi`;
  if (intervalMonth) return `${intervalMonth} months`;
  return dueDate ? `on ${dueDate}` : '';
}

/** Operations of one frequency that fall due together; those without any interval come last of it. */
export function groupMaintenance(items: readonly MaintenanceItem[]): ItemGroup[] {
  const groups = new Map<string, MaintenanceItem[]>();
  for (const item of items) {
    const key = `${item.frequency} ${dueOf(item)}`;
    groups.set(key, [...(groups.get(key) ?? []), item]);
  }
  return [...groups.values()]
    .sort(
      ([one], [other]) =>
        (one.frequency || 10) - (other.frequency || 10) || Number(!dueOf(one)) - Number(!dueOf(other)),
    )
    .map((group) => ({ ...group[0], items: group }));
}
