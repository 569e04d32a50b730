import type { Concern, ConcernSourceType } from '#model/concern';
import { groupConcerns } from './concern-groups';

const english: Record<string, string> = {
  'LBL.ESTIMATE.MAINTENANCE': 'Maintenance',
  'LBL.MAINTENANCE.DUE.EVERY': 'every',
  'LBL.MAINTENANCE.DUE.ONE_MONTH': 'month',
  'LBL.LINES.DUE': 'for',
};
type Due = Pick<Partial<Concern>, 'intervalMileage' | 'intervalMonth' | 'dueDate'>;
const concern = (id: number, sourceType: ConcernSourceType, due: Due = {}) => ({ id, sourceType, ...due }) as Concern;

it('puts maintenance that falls due together under one title, before everything else', () => {
  const noon = new Date(2027, 0, 9, 12).getTime();
  const concerns = [
    concern(1, 'I'),
    concern(2, 'R', { intervalMileage: 5000, intervalMonth: 12 }),
    concern(3, 'R'),
    concern(4, 'R', { intervalMileage: 7500 }),
    concern(5, 'R', { intervalMileage: 5000 }),
    concern(6, 'R', { intervalMonth: 12 }),
    concern(7, 'R', { intervalMonth: 1 }),
    concern(8, 'R', { dueDate: noon }),
    concern(9, 'R', { dueDate: noon }),
    concern(10, 'R', { dueDate: noon + 1 }),
    concern(11, 'R'),
    concern(12, 'S'),
  ];
  const groups = groupConcerns(concerns, 'km', (key) => english[key]);
  expect(groups.map(({ title, concerns }) => [title, ...concerns.map(({ id }) => id)])).toEqual([
    ['Maintenance every 8,047 km', 2, 5, 6],
    ['Maintenance every 12,070 km', 4],
    ['Maintenance every 1 month', 7],
    ['Maintenance for 01-09-2027', 8, 9],
    ['Maintenance for 01-09-2027', 10],
    ['Maintenance', 3, 11],
    [undefined, 1],
    [undefined, 12],
  ]);
});
