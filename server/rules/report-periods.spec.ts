import { expect, it } from 'vitest';
import { slicesOf, spanOf } from './report-periods.ts';

const HOUR = 3_600_000;

it.each([
  ['the clocks change at midnight', 'America/Santiago', '2026-09-05T00:00-04:00', '2026-09-07T00:00-03:00', 23],
  ["they aren't the shop's", 'America/Los_Angeles', '2026-10-31T00:00-04:00', '2026-11-02T00:00-05:00', 25],
])('charts whole days also where %s', (_case, timezone, start, end, hours) => {
  const period = { startTimeEpoch: Date.parse(start), endTimeEpoch: Date.parse(end) };
  const days = slicesOf(spanOf(period, { timezone, addressCountry: 'US' }));
  expect(days.map(({ from, to }) => (to + 1 - from) / HOUR)).toEqual([24, hours, 24]);
});
