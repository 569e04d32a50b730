import type { Owner } from '#model/owner';
import { foundBy, mergeArrays, nameOf, toRows } from './owner-rows';

const customer = (id: number, vehicleIds: number[], nameLast = 'Diaz') =>
  ({ id, nameLast, vehicles: vehicleIds.map((vehicleId) => ({ id: vehicleId })) }) as Owner;

it('merges a page: what is there already stays as it is', () => {
  const merged = mergeArrays(
    [customer(1, [10, 11]), customer(2, [])],
    [customer(1, [11, 12, 12], 'Renamed'), customer(3, [30]), customer(3, [31])],
  );
  expect(toRows(merged).map(({ owner, vehicle, index }) => [owner.nameLast, vehicle?.id, index])).toEqual([
    ['Diaz', 10, 0],
    ['Diaz', 11, 1],
    ['Diaz', 12, 2],
    ['Diaz', undefined, 0],
    ['Diaz', 30, 0],
    ['Diaz', 31, 1],
  ]);
});

it.each([
  ['Maria', 'Diaz', 'Diaz, Maria'],
  ['Maria', '', 'Maria'],
  ['', 'Diaz', 'Diaz'],
  [null, undefined, ''],
])('writes the names %s and %s as "%s"', (nameFirst, nameLast, text) => {
  expect(nameOf({ nameFirst, nameLast } as Owner)).toBe(text);
});

it.each([
  ['tenv', 'Tenvan'],
  ['lop', 'Ana López'],
  ['ruiz', ''],
])('tells by what else than the name a customer was found with "%s"', (typed, text) => {
  const owner = { nameFirst: 'Marta', nameLast: 'de Ruiz', companyName: 'Tenvan', otherName: 'Ana López' } as Owner;
  expect(foundBy(owner, typed)).toBe(text);
});
