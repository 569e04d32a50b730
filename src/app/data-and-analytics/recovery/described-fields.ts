import { formatDistance } from '#core/distance';
import { dayText } from '#model/days';

/** A field of a deleted record: the end of its label key, and what stood in it. */
export interface DescribedField {
  key: string;
  value: string;
}

/** What the server has told of the record, as people read it. What it didn't write so describes nothing. */
export function getDescription(
  description: string | null | undefined,
  kind?: string,
  distanceUnit: string | null = null,
  country: string | null = null,
): DescribedField[] {
  const isClockTime = kind === 'appointment';
  const timeText = (time: number) => (isClockTime ? dayText(asShown(time), country, 'moment') : dayText(time, country));
  return Object.entries(read(description)).map(([name, value]) => {
    if (name === 'odometer' && typeof value === 'number')
      return { key: toKey(name), value: formatDistance(value, distanceUnit) };
    const isTime = /time/i.test(name) && typeof value === 'number';
    return { key: toKey(name), value: isTime ? timeText(value) : String(value ?? '') };
  });
}

/** Appointments are kept by what the shop's clock shows, as if that were UTC. */
const asShown = (time: number) => time + new Date(time).getTimezoneOffset() * 60_000;

export const toKey = (name: string) => name.replace(/[A-Z]/g, '_$&').toUpperCase();

function read(description: string | null | undefined): Record<string, unknown> {
  try {
    const value: unknown = JSON.parse(description ?? '');
    return typeof value === 'object' && value !== null && !Array.isArray(value) ? { ...value } : {};
  } catch {
    return {};
  }
}
