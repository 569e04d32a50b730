import type { MaintenanceFrequency } from '#model/maintenance';
import { groupTitle, intervalText } from './maintenance-texts';

describe('maintenance texts', () => {
  it.each([
    [{ intervalMileage: 5000, intervalMonth: 6 }, false, 'mi', '5,000 mi or 6 month'],
    [{ intervalMileage: 5000, intervalMonth: 6 }, true, 'km', '8,047 km or 6 months'],
    [{ intervalMileage: 0, intervalMonth: 1 }, true, 'mi', '1 month'],
    [{ intervalMonth: 6 }, false, 'mi', '6 months'],
    [{ dueDate: new Date(2024, 4, 9).getTime() }, false, 'mi', '2024-05-09'],
    [{}, false, 'mi', ''],
  ])('writes the interval %o (every: %s, %s)', (group, every, unit, text) => {
    expect(intervalText(group, every, unit)).toBe(text);
  });

  it.each([
    [1, 6, 2, 'MP', 'Maintenances of A-service schedule once at 6 months'],
    [1, 0, 1, 'MP', 'Maintenance of A-service schedule '],
    [3, 0, 2, 'MP', 'Maintenances '],
    [4, 6, 2, 'EP', 'Maintenance every 6 months'],
    [6, 6, 1, 'MP', 'Maintenance when warning light indicates or 6 months'],
    [12, 6, 1, 'MP', 'Maintenance '],
  ])('titles frequency %i at %i months', (frequency, intervalMonth, count, mode, title) => {
    const list = Array.from({ length: count });
    const group = { frequency: frequency as MaintenanceFrequency, intervalMonth, list, children: [1] };
    expect(groupTitle(group, mode, 'mi', 'Maintenance')).toBe(title);
  });
});
