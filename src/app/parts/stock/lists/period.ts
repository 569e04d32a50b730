import { format } from 'date-fns/format';
import type { FilterOption } from '#shared/list/column';

const DAY = 86_400_000;
const periods = [
  ['LAST_WEEK', 7],
  ['LAST_MONTH', 30],
  ['LAST_YEAR', 365],
] as const;

const dayOf = (time: number) => format(time, 'yyyy-MM-dd');

/** The choice that asks for a day. */
export const ON_DAY = 'EQ';

/** What the repairs' dates can be narrowed to: "GE" and a day since then, "EQ" and a day on that one. */
export function periodOptions(chosen: string, write: (day: string) => string, now = Date.now()): FilterOption[] {
  const fixed: FilterOption[] = [
    { value: '', isAll: true, label: 'LBL.AUTOPART.TIME_PERIOD.ANY_TIME' },
    ...periods.map(([name, days]) => ({
      value: `GE${dayOf(now - days * DAY)}`,
      label: `LBL.AUTOPART.TIME_PERIOD.${name}`,
    })),
  ];
  // One of an earlier visit says since when it counts, one day which it is.
  const isKnown = chosen === ON_DAY || fixed.some(({ value }) => value === chosen);
  const own = isKnown
    ? []
    : [{ value: chosen, label: write(chosen.slice(2)) + (chosen.startsWith(ON_DAY) ? '' : ' …') }];
  return [...fixed, ...own, { value: ON_DAY, label: 'LBL.AUTOPART.TIME_PERIOD.ONE_DAY' }];
}
