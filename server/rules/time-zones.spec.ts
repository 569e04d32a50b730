import { expect, it } from 'vitest';
import { findTimeZone } from './time-zones.ts';

it.each([
  ['US', '2026-07-01T10:00:00.000-07:00', '420', 'America/Los_Angeles'],
  ['US', '2026-01-01T10:00:00.000-07:00', '420', 'America/Denver'],
  ['Canada', '2026-07-01T10:00:00.000-02:30', '150', 'America/St_Johns'],
  // A device abroad: the country's main zone.
  ['BR', '2026-07-01T10:00:00.000+05:30', '-330', 'America/Sao_Paulo'],
  ['', '2026-07-01T10:00:00.000+05:45', '-345', 'Asia/Katmandu'],
])('finds the zone of a device in %s at %s', (country, localTime, actualOffset, zoneId) => {
  expect(findTimeZone({ country, localTime, actualOffset })?.zoneId).toBe(zoneId);
});
