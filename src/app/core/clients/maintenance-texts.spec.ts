import type { MaintenanceFrequency } from '#model/maintenance';
import { dueText } from './maintenance-texts';

const words: Record<string, string> = {
  ONCE_AT: 'once at',
  SERVICE_A: 'for the A service',
  WARNING_LIGHT: 'if it lights',
};
const translate = (key: string) => {
  const name = key.replace('LBL.MAINTENANCE.DUE.', '');
  return words[name] ?? name.toLowerCase().replace('one_', '');
};

it.each([
  [{ frequency: 4, intervalMileage: 5000, intervalMonth: 6 }, 'mi', 'every 5,000 mi or 6 months'],
  [{ frequency: 4, intervalMileage: 5000, intervalMonth: 1 }, 'km', 'every 8,047 km or 1 month'],
  [{ frequency: 3, intervalMileage: 0, intervalMonth: 24 }, 'mi', 'once at 24 months'],
  [{ frequency: 1, intervalMileage: 30000 }, 'mi', 'for the A service once at 30,000 mi'],
  [{ frequency: 1 }, 'mi', 'for the A service'],
  [{ frequency: 6, intervalMonth: 6 }, 'mi', 'if it lights or 6 months'],
  [{ frequency: 3, dueDate: new Date(2024, 4, 9).getTime() }, 'mi', 'once at 05-09-2024'],
  [{ frequency: 12, intervalMonth: 6 }, 'mi', ''],
])('tells when %o is due', (group, unit, text) => {
  expect(dueText({ ...group, frequency: group.frequency as MaintenanceFrequency }, unit, translate)).toBe(text);
});
