import type { MaintenanceFrequency, MaintenanceItem, MaintenanceRepair } from '#model/maintenance';

const RECURRING = 4;
/** How far ahead each interval is planned. */
const MULTIPLES = 75;

/** Operations with the same intervals. Those that recur stand apart from those that are done once. */
export interface ScheduleRow {
  /** Miles; 0 when only months count. */
  mileage: number;
  months: number;
  isRecurring: boolean;
  items: MaintenanceItem[];
}

/** A point in the life of the car at which something falls due. */
export interface MileageColumn {
  mileage: number;
  /** Behind the car, where it is now (or was due last), or to come. */
  time: 'past' | 'now' | 'future';
  /** The repair that served it. */
  record?: MaintenanceRepair;
  /** Intervals without miles that were added to it. */
  addedMonths: number[];
  /** The operations that were done for it, by their ids. Without them nobody knows of any that was left out. */
  done?: ReadonlySet<number>;
}

const isRecurring = ({ frequency }: MaintenanceItem) => frequency === RECURRING;

/** By miles, then by months; what knows no miles comes last. */
export function rowsOf(items: readonly MaintenanceItem[]): ScheduleRow[] {
  const rows: ScheduleRow[] = [];
  for (const item of items) {
    const [mileage, months] = [item.intervalMileage || 0, item.intervalMonth || 0];
    const isSame = (row: ScheduleRow) =>
      row.mileage === mileage && row.months === months && row.isRecurring === isRecurring(item);
    const row = rows.find(isSame);
    if (!row) rows.push({ mileage, months, isRecurring: isRecurring(item), items: [item] });
    else if (!row.items.some((other) => other.action === item.action && other.item === item.item)) row.items.push(item);
  }
  return rows.sort(
    (one, other) => (one.mileage || Infinity) - (other.mileage || Infinity) || one.months - other.months || 0,
  );
}

/** Falls due by the calendar alone. */
export const isOfMonths = (row: ScheduleRow, months: number) => !row.mileage && row.months === months;

const idsOf = (rows: readonly ScheduleRow[]) => rows.flatMap((row) => row.items.map(({ id }) => id));

/** What a repair has of these operations, also what was refused. A car whose engine was told since has other ones. */
function madeOf({ maintenanceCorrection, items = [] }: MaintenanceRepair, ids: readonly number[]) {
  return maintenanceCorrection ? [] : items.filter(({ maintenanceId }) => ids.includes(maintenanceId!));
}

/** Undefined where nobody knows. */
function doneBy(records: readonly MaintenanceRepair[], rows: readonly ScheduleRow[]): ReadonlySet<number> | undefined {
  const made = records.map((record) => madeOf(record, idsOf(rows)));
  if (!made.length || made.some(({ length }) => !length)) return undefined;
  return new Set(made.flat().flatMap(({ status, maintenanceId }) => (status === 'RJ' ? [] : [maintenanceId!])));
}

/** Operations of the row that its customer didn't want, or that were deleted, though others were done there. */
export const leftOf = ({ items }: ScheduleRow, { done }: MileageColumn): MaintenanceItem[] =>
  done ? items.filter(({ id }) => !done.has(id)) : [];

/** What a repair serves. Once all lines of a mileage were refused or deleted, it can be offered again. */
function entriesOf(repair: MaintenanceRepair, rows: readonly ScheduleRow[]): string[] {
  const { maintenanceMileage } = repair;
  const isKnown = madeOf(repair, idsOf(rows)).length > 0;
  const isWanted = (entry: string) => {
    const due = rows.filter((row) =>
      entry.startsWith('M') ? isOfMonths(row, Number(entry.slice(1))) : isDue(row, { mileage: Number(entry) }),
    );
    return madeOf(repair, idsOf(due)).some(({ status }) => status !== 'RJ');
  };
  const entries = (maintenanceMileage ?? '').split(',').map((entry) => entry.trim());
  return isKnown ? entries.filter(isWanted) : entries;
}

export function columnsOf(
  rows: readonly ScheduleRow[],
  records: readonly MaintenanceRepair[],
  odometer: number,
): MileageColumn[] {
  const intervals = new Set(rows.map(({ mileage }) => mileage).filter(Boolean));
  const mileages = new Set(
    [...intervals].flatMap((mileage) => Array.from({ length: MULTIPLES }, (_, place) => mileage * (place + 1))),
  );
  const served = records.map((record) => ({ record, entries: entriesOf(record, rows) }));
  const columns = [...mileages]
    .sort((one, other) => one - other)
    .map((mileage): MileageColumn => {
      const here = served.filter((one) => one.entries.some((entry) => Number(entry) === mileage));
      const { record, entries = [] } = here[0] ?? {};
      const months = entries.filter((entry) => entry.startsWith('M'));
      return {
        mileage,
        time: mileage < odometer ? 'past' : mileage > odometer ? 'future' : 'now',
        record,
        addedMonths: months.map((entry) => Number(entry.slice(1))),
        done: doneBy(
          here.map((one) => one.record),
          rows,
        ),
      };
    });
  const nearest = columns[nearestTo(odometer, columns)];
  if (nearest?.time === 'past') nearest.time = 'now';
  return columns;
}

/** The place of the column that the car is closest to; of two the one before it. */
export function nearestTo(odometer: number, columns: readonly MileageColumn[]): number {
  const distances = columns.map(({ mileage }) => Math.abs(mileage - odometer));
  return distances.indexOf(Math.min(...distances));
}

/** What recurs is due at each multiple of its miles, anything else only once. */
export const isDue = ({ mileage, isRecurring }: ScheduleRow, column: Pick<MileageColumn, 'mileage'>): boolean =>
  mileage > 0 && (isRecurring ? column.mileage % mileage === 0 : column.mileage === mileage);

/** Operations that get a header of their own in a repair. */
export interface DueGroup {
  frequency: MaintenanceFrequency;
  intervalMileage?: number;
  intervalMonth?: number;
  items: MaintenanceItem[];
}

/** A row with each of its frequencies by itself. */
export function groupsOf({ items, mileage, months }: ScheduleRow): DueGroup[] {
  const frequencies = [...new Set(items.map(({ frequency }) => frequency))].sort((one, other) => one - other);
  return frequencies.map((frequency) => ({
    frequency,
    intervalMileage: mileage,
    intervalMonth: months,
    items: items.filter((item) => item.frequency === frequency),
  }));
}

export const dueAt = (rows: readonly ScheduleRow[], column: MileageColumn): DueGroup[] =>
  rows.filter((row) => isDue(row, column)).flatMap(groupsOf);

/** Less the operations that a repair has already, by their ids. */
export const without = (groups: readonly DueGroup[], known: ReadonlySet<number | null>): DueGroup[] =>
  groups
    .map((group) => ({ ...group, items: group.items.filter(({ id }) => !known.has(id)) }))
    .filter(({ items }) => items.length);

/** Miles, or the months of what knows no miles. */
export type Served = { mileage: number } | { months: number };

/** What a repair served, with one more. */
export function withServed(served: string | null | undefined, entry: Served): string {
  const [text, separator] = 'mileage' in entry ? [String(entry.mileage), ', '] : [`M${entry.months}`, ','];
  const isThere = (served ?? '').split(',').some((other) => other.trim() === text);
  return isThere ? served! : [served, text].filter(Boolean).join(separator);
}
