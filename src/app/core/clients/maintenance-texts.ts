import { dayText } from '#model/days';
import type { MaintenanceFrequency, MaintenanceItem } from '#model/maintenance';
import { formatDistance } from '../distance';

export type Intervals = Partial<Pick<MaintenanceItem, 'intervalMileage' | 'intervalMonth' | 'dueDate'>>;

/** Operations that fall due together. */
export interface MaintenanceGroup extends Intervals {
  frequency: MaintenanceFrequency;
}

type Translate = (key: string) => string;

/** The wording of each frequency, and what leads on to the interval when there is one. */
const phrases: Record<MaintenanceFrequency, [opening: string, link: string]> = {
  1: ['LBL.MAINTENANCE.DUE.SERVICE_A', 'LBL.MAINTENANCE.DUE.ONCE_AT'],
  2: ['LBL.MAINTENANCE.DUE.SERVICE_B', 'LBL.MAINTENANCE.DUE.ONCE_AT'],
  3: ['', 'LBL.MAINTENANCE.DUE.ONCE_AT'],
  4: ['', 'LBL.MAINTENANCE.DUE.EVERY'],
  5: ['LBL.MAINTENANCE.DUE.MORE_OFTEN', 'LBL.MAINTENANCE.DUE.EVERY'],
  6: ['LBL.MAINTENANCE.DUE.WARNING_LIGHT', 'LBL.MAINTENANCE.DUE.OR'],
  7: ['LBL.MAINTENANCE.DUE.INSPECTION_1', 'LBL.MAINTENANCE.DUE.AT'],
  8: ['LBL.MAINTENANCE.DUE.INSPECTION_2', 'LBL.MAINTENANCE.DUE.AT'],
  9: ['LBL.MAINTENANCE.DUE.SECOND_INSPECTION', 'LBL.MAINTENANCE.DUE.AT'],
};

/** Such as '5,000 mi or 6 months'. */
export function intervalText(
  group: Intervals,
  unit: string | null,
  translate: Translate,
  country: string | null = null,
): string {
  const { intervalMileage: mileage, intervalMonth: months, dueDate } = group;
  if (!mileage && !months) return dueDate ? dayText(dueDate, country) : '';
  const word = translate(months === 1 ? 'LBL.MAINTENANCE.DUE.ONE_MONTH' : 'LBL.MAINTENANCE.DUE.MONTHS');
  return [mileage && `${formatDistance(mileage, unit)} ${unit ?? ''}`, months && `${months} ${word}`]
    .filter(Boolean)
    .join(` ${translate('LBL.MAINTENANCE.DUE.OR')} `);
}

/** Such as 'every 5,000 mi or 6 months'. */
export function dueText(
  group: MaintenanceGroup,
  unit: string | null,
  translate: Translate,
  country: string | null = null,
): string {
  const interval = intervalText(group, unit, translate, country);
  const [opening, link] = phrases[group.frequency] ?? ['', ''];
  return [opening && translate(opening), interval && link && translate(link), link && interval]
    .filter(Boolean)
    .join(' ');
}
