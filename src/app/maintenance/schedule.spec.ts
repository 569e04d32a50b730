/*
 * Checks the rules of the schedule: how operations form rows, which columns surround a car, what
 * is due at a mileage, and when a repair counts as having served it. One small set of rows is
 * built once and shared by the tests of rows and columns, so a change to it shifts the expected
 * values of several. The helpers fill in just a few fields and cast the result to the model's
 * type.
 */
import type { MaintenanceItem, MaintenanceRepair } from '#model/maintenance';
import { columnsOf, dueAt, leftOf, nearestTo, rowsOf, withServed } from './schedule';

/**
 * The length of the name serves as the id: oil 3, belt 4, fluid 5, filter 6. Plugs is 5 as well,
 * so a repair's line for fluid would also match plugs.
 */
const operation = (item: string, intervalMileage: number, intervalMonth: number, frequency = 4) =>
  ({ id: item.length, action: 'Replace', item, intervalMileage, intervalMonth, frequency }) as MaintenanceItem;
const record = (id: number, maintenanceMileage: string) => ({ id, maintenanceMileage }) as MaintenanceRepair;

/**
 * Oil comes twice and must end up once. Belt and filter share their intervals, but only filter
 * recurs, so they need separate rows.
 */
const rows = rowsOf([
  operation('belt', 30000, 24, 3),
  operation('oil', 5000, 6),
  operation('fluid', 0, 36),
  operation('filter', 30000, 24),
  operation('oil', 5000, 6),
  operation('plugs', 7500, 0, 1),
]);

it('puts operations with the same intervals into one row, and what recurs beside what is done once', () => {
  // Fluid has 0 miles, which sorts as infinity and puts it last. Belt and filter tie on both
  // intervals and keep the order in which they came in.
  expect(rows.map(({ mileage, months, items }) => [mileage, months, items.map(({ item }) => item).join()])).toEqual([
    [5000, 6, 'oil'],
    [7500, 0, 'plugs'],
    [30000, 24, 'belt'],
    [30000, 24, 'filter'],
    [0, 36, 'fluid'],
  ]);
});

// 52500 is 7 times 7500: columns are planned for every interval, even that of plugs, which is done
// once. 51250 lies halfway between two columns and goes to the earlier one. At 49000 the nearest
// column is still ahead, so it remains 'future' and none is 'now'.
it.each([
  [51000, ['45000 past', '50000 now', '52500 future', '55000 future'], 50000],
  [50000, ['45000 past', '50000 now', '52500 future', '55000 future'], 50000],
  [51250, ['45000 past', '50000 now', '52500 future', '55000 future'], 50000],
  [53000, ['45000 past', '50000 past', '52500 now', '55000 future'], 52500],
  [49000, ['45000 past', '50000 future', '52500 future', '55000 future'], 50000],
])('places a car with %i miles', (odometer, expected, nearest) => {
  const columns = columnsOf(rows, [], odometer);
  const near = columns.filter(({ mileage }) => mileage >= 45000 && mileage <= 55000);
  expect(near.map(({ mileage, time }) => `${mileage} ${time}`)).toEqual(expected);
  expect(columns[nearestTo(odometer, columns)].mileage).toBe(nearest);
});

// Plugs is missing at 15000, twice its 7500, and belt at 60000, twice its 30000, because both are
// done only once.
it.each([
  [5000, 'oil'],
  [7500, 'plugs'],
  [15000, 'oil'],
  [30000, 'oil,belt,filter'],
  [60000, 'oil,filter'],
])('finds what is due at %i miles', (mileage, expected) => {
  // Only the mileage decides what is due; the other two fields are there for the type.
  const due = dueAt(rows, { mileage, time: 'now', addedMonths: [] });
  expect(due.flatMap(({ items }) => items.map(({ item }) => item)).join()).toBe(expected);
});

it('knows which repair served a mileage, and what was added to it', () => {
  // 10000 is named by the repairs 1 and 3, and the first in the list gets the column. None of them
  // has lines, so their entries are taken as they stand, with or without a space after the comma.
  const columns = columnsOf(rows, [record(1, '5000, 10000'), record(2, '30000,M24, M36'), record(3, '10000')], 0);
  const served = columns.filter((column) => column.record);
  expect(served.map(({ mileage, record, addedMonths }) => [mileage, record!.id, addedMonths])).toEqual([
    [5000, 1, []],
    [10000, 1, []],
    [30000, 2, [24, 36]],
  ]);
});

it('offers again what was refused or deleted, and nothing else that the same repair serves', () => {
  // The names are taken in the order of the rows, not in that of the pattern.
  const [oil, belt, fluid] = rows.flatMap(({ items }) => items).filter(({ item }) => /oil|belt|fluid/.test(item));
  const line = ({ id: maintenanceId }: MaintenanceItem, status: string) => ({ maintenanceId, status });
  const served = (...items: object[]) => {
    const repair = { ...record(1, '5000, 30000,M36'), items } as MaintenanceRepair;
    const columns = columnsOf(rows, [repair], 0).filter((column) => column.record);
    return columns.map(({ mileage, addedMonths }) => [mileage, ...addedMonths].join());
  };
  // Oil is due at 5000 and at 30000, so one accepted line of it keeps both, though belt was
  // refused. The added months belong to the repair and therefore show on each of its columns.
  expect(served(line(oil, 'SG'), line(belt, 'RJ'), line(fluid, 'AP'))).toEqual(['5000,36', '30000,36']);
  // With oil refused nothing is left at 5000, while belt still holds 30000. The refused fluid
  // takes M36 away.
  expect(served(line(oil, 'RJ'), line(belt, 'AP'), line(fluid, 'RJ'))).toEqual(['30000']);
  // At 30000 the repair has only the refused oil, so that mileage is free again too.
  expect(served(line(oil, 'RJ'), line(fluid, 'RJ'))).toEqual([]);
});

it('names what a customer has refused of what was due, until another repair has it', () => {
  const items = rows.flatMap((row) => row.items);
  const repair = (id: number, served: string, ...lines: [name: string, status: string][]) => {
    const idOf = (name: string) => items.find(({ item }) => item === name)!.id;
    const made = lines.map(([name, status]) => ({ status, maintenanceId: idOf(name) }));
    return { ...record(id, served), items: made } as MaintenanceRepair;
  };
  const left = (...records: MaintenanceRepair[]) => {
    const column = columnsOf(rows, records, 0).find(({ mileage }) => mileage === 30000)!;
    return rows
      .filter(({ mileage }) => mileage === 30000)
      .flatMap((row) => leftOf(row, column).map(({ item }) => item));
  };
  // Oil and filter are done, so the repair still serves 30000 and belt alone is left over.
  const first = repair(1, '30000', ['oil', 'CM'], ['belt', 'RJ'], ['filter', 'CM']);
  expect(left(first)).toEqual(['belt']);
  // What was done is gathered from both repairs, and the second one brings belt.
  expect(left(first, repair(2, '30000', ['belt', 'AP']))).toEqual([]);
  // Done elsewhere, or before the car's engine was known.
  expect(left(record(3, '30000'))).toEqual([]);
});

// Miles are joined with a comma and a space, months with a comma alone. An entry that is there
// already leaves the text as it was.
it.each([
  [null, { mileage: 45000 }, '45000'],
  ['45000', { mileage: 50000 }, '45000, 50000'],
  ['45000', { months: 24 }, '45000,M24'],
  ['45000, 50000', { mileage: 50000 }, '45000, 50000'],
])('adds to the served %s', (served, entry, expected) => expect(withServed(served, entry)).toBe(expected));
