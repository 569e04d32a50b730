import type { TimeZoneEntry, TimeZoneRequest } from '#model/shop';
import { invalid } from '../frame/failure.ts';
import type { Sent } from '../frame/resource.ts';

/** Newer than its typings. */
type Region = Intl.Locale & { getTimeZones: () => string[] | undefined };

/** One zone a standard time, by its best-known city; they head their country's list. */
const leading = [
  'America/New_York',
  'America/Chicago',
  'America/Denver',
  'America/Los_Angeles',
  'America/Phoenix',
  'America/Anchorage',
  'Pacific/Honolulu',
  'America/Toronto',
  'America/Winnipeg',
  'America/Edmonton',
  'America/Vancouver',
  'America/Halifax',
  'America/Mexico_City',
  'America/Sao_Paulo',
  'America/Buenos_Aires',
  'Europe/Madrid',
  'Europe/Lisbon',
];

const codes: Record<string, string> = { USA: 'US', 'United States': 'US', Canada: 'CA' };

export function zonesOf(country: string): string[] {
  const code = codes[country] ?? country;
  if (!/^[A-Za-z]{2}$/.test(code)) return [];
  const zones = (new Intl.Locale(`und-${code}`) as Region).getTimeZones() ?? [];
  return [...leading.filter((zone) => zones.includes(zone)), ...zones.filter((zone) => !leading.includes(zone))];
}

/** To make one takes longer than to write a hundred dates with it. */
const formats = new Map<string, Intl.DateTimeFormat>();

function partOf(zone: string | undefined, timeZoneName: 'longGeneric' | 'longOffset', time?: Date): string {
  const key = `${zone} ${timeZoneName}`;
  const format = formats.get(key) ?? new Intl.DateTimeFormat('en', { timeZone: zone, timeZoneName });
  formats.set(key, format);
  return format.formatToParts(time).find((part) => part.type === 'timeZoneName')!.value;
}

function toEntry(zone: string): TimeZoneEntry {
  const city = zone.split('/').pop()!.replaceAll('_', ' ');
  return { zoneId: zone, zoneName: `${city} (${partOf(zone, 'longGeneric')})` };
}

/** Dates can't be written in any other. */
export function isTimeZone(zone: string): boolean {
  try {
    return !!new Intl.DateTimeFormat('en', { timeZone: zone });
  } catch {
    return false;
  }
}

export function timeZones(country: string): TimeZoneEntry[] {
  return zonesOf(country).map(toEntry);
}

/** UTC minus local time, in minutes. */
function offsetOf(zone: string | undefined, time: Date): number {
  if (Number.isNaN(time.getTime())) throw invalid('There is no such date.');
  const [, sign, hours, minutes] = /([+-])(\d\d):(\d\d)/.exec(partOf(zone, 'longOffset', time)) ?? [];
  return sign ? (Number(hours) * 60 + Number(minutes)) * (sign === '+' ? -1 : 1) : 0;
}

/** The country's first zone whose clocks agree with the device's; failing that, any such zone. */
export function findTimeZone({ country, localTime, actualOffset }: Sent<TimeZoneRequest>): TimeZoneEntry | undefined {
  const time = new Date(String(localTime));
  const now = Number.isNaN(time.getTime()) ? new Date() : time;
  const isRight = (zone: string) => offsetOf(zone, now) === Number(actualOffset);
  const zones = zonesOf(String(country));
  const zone = zones.find(isRight) ?? zones[0] ?? Intl.supportedValuesOf('timeZone').find(isRight);
  return zone ? toEntry(zone) : undefined;
}

/** When a day begins there; the day is written yyyy-MM-dd. */
export function startOfDay(zone: string | undefined, day: string): number {
  const midnight = Date.parse(`${day}T00:00Z`);
  const after = (time: number) => midnight + offsetOf(zone, new Date(time)) * 60_000;
  // Summer time may begin or end later on that day.
  const start = after(after(midnight));
  // Where it begins at midnight, the day has none.
  return Math.max(start, after(start));
}
