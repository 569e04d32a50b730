import { format } from 'date-fns';
import type { MaintenanceFrequency, MaintenanceItem } from '#model/maintenance';
import { formatDistance } from '../distance';

type Intervals = Partial<Pick<MaintenanceItem, 'intervalMileage' | 'intervalMonth' | 'dueDate'>>;

/** Operations that fall due together. */
export interface MaintenanceGroup extends Intervals {
  frequency: MaintenanceFrequency;
  /** The operations, in the maintenance screen. */
  list?: unknown[];
  /** The operations, elsewhere. */
  children?: unknown[];
}

/** The wording of each frequency, and what leads on to the interval when there is one. */
const phrases: Record<MaintenanceFrequency, [opening: string, link: string]> = {
  1: ['of A-service schedule ', 'once at '],
  2: ['of B-service schedule ', 'once at '],
  3: ['', 'once at '],
  4: ['', 'every '],
  5: ['4 Maintenances more frequently schedule ', 'of '],
  6: ['when warning light indicates ', 'or '],
  7: ['of Inspection I ', 'at '],
  8: ['of Inspection II ', 'at '],
  9: ['of Second Inspection ', 'at '],
};

/** Such as '5,000 mi or 6 month', or with `every` '5,000 mi or 6 months'. */
export function intervalText(group: Intervals, every: boolean, unit: string | null): string {
  const { intervalMileage: mileage, intervalMonth: months, dueDate } = group;
  if (!mileage && !months) return dueDate ? format(dueDate, 'yyyy-MM-dd') : '';
  const word = months === 1 || (mileage && !every) ? 'month' : 'months';
  return [mileage && `${formatDistance(mileage, unit)} ${unit ?? ''}`, months && `${months} ${word}`]
    .filter(Boolean)
    .join(' or ');
}

/** The header line of a group in a repair; `maintenance` is the translated first word. */
export function groupTitle(group: MaintenanceGroup, mode: string, unit: string | null, maintenance: string): string {
  const operations = (mode === 'MP' ? group.list : group.children) ?? [];
  const [opening, link] = phrases[group.frequency] ?? ['', ''];
  const interval = link && intervalText(group, group.frequency === 4, unit);
  return `${maintenance}${operations.length > 1 ? 's ' : ' '}${opening}${interval && link + interval}`;
}
