import { expect, it } from 'vitest';
import type { CatalogNode, EstimateCatalogKey } from '#model/labor';
import { carOf, findCars } from '../cars/cars.ts';
import { jobsFor, keysOf } from '../catalogue/jobs.ts';
import { attributesOf, chosenCars, laborOf, laborTree, partsOf, similarCars } from './labor-catalog.ts';
import { maintenanceOf, withMiles } from './maintenance.ts';

const settings = { percentile: 50, unit: 0.1, preparation: 0 };
const malibu = carOf({ modelYear: 2017, modelMake: 'Chevrolet', modelName: 'Malibu', modelTrim: 'LT' })!;
const leaves = (node: CatalogNode): CatalogNode[] => (node.children.length ? node.children.flatMap(leaves) : [node]);

it('has each job once in its tree, with its own time and parts', () => {
  const cars = ['Silverado 1500', 'Prius', 'Model 3', 'Miata'].flatMap((model) => findCars({ model }).slice(0, 1));
  for (const car of [malibu, ...cars]) {
    const tree = leaves(laborTree([car], '')).filter(({ parentType }) => !parentType);
    expect(tree).toHaveLength(jobsFor(car).length);
    expect(new Set(tree.map(({ keys }) => keys!.join())).size).toBe(tree.length);
    for (const { keys } of tree) expect(laborOf(keys!, [car], settings)).toHaveLength(1);
  }
});

it('names its categories in the language of whoever reads them', () => {
  const [brakes] = laborTree([malibu], 'front brake pads', 'PT').children;
  expect([brakes, ...brakes.children].map(({ name }) => name)).toEqual(['Freios', 'Freios a disco']);
});

it.each([
  ['front brake pads', ['Exchange brake fluid', 'Rotate tires']],
  ['tie rod outer', ['Adjust wheel alignment, four wheels']],
  // Its parts are free by then: their own times would be charged twice.
  ['alternator', []],
])('offers along with %s what has its own time: %o', (typed, expected) => {
  const optional = leaves(laborTree([malibu], typed)).filter(({ parentType }) => parentType === 'OPTIONAL');
  expect(optional.map(({ name }) => name)).toEqual(expected);
});

it.each([
  [{}, ['0.5 4']],
  [{ engineSize: ['2.0'] }, ['0.5 5']],
  [{ engineSize: ['1.5', '2.0'] }, ['1.5: 0.5 4', '2.0: 0.5 5']],
])('tells configurations apart where they differ: %o', (filter, expected) => {
  const cars = chosenCars([malibu], filter);
  const keys = keysOf(jobsFor(malibu).find(({ id }) => id === 'oil-change')!) as EstimateCatalogKey;
  const oil = partsOf(keys, cars).filter(({ partName }) => partName.startsWith('Engine oil'));
  const times = laborOf(keys, cars, settings).map(({ hours, vehicleEngineSize: size }) => {
    const { qty } = oil.find((part) => part.vehicleEngineSize === size)!;
    return `${size ? `${size}: ` : ''}${hours} ${qty}`;
  });
  expect(times).toEqual(expected);
});

it('tells the time of a job alone, and with the time to prepare', () => {
  const keys = keysOf(jobsFor(malibu).find(({ id }) => id === 'oil-change')!) as EstimateCatalogKey;
  expect(laborOf(keys, [malibu], { ...settings, preparation: 0.05 })).toMatchObject([{ hours: 0.5, hoursFirst: 0.6 }]);
});

it('knows a time again by what it is, not by its place among others', () => {
  const keys = keysOf(jobsFor(malibu).find(({ id }) => id === 'oil-change')!) as EstimateCatalogKey;
  const idsFor = (...engineSize: string[]) =>
    laborOf(keys, chosenCars([malibu], { engineSize }), settings).map(({ id }) => id);
  expect(idsFor('1.5', '2.0')).toEqual([...idsFor('1.5'), ...idsFor('2.0')]);
});

it.each([
  ['60,000 mile service', [5000, 10000, 15000, 30000, 60000]],
  ['30k service', [5000, 10000, 15000, 30000]],
  ['A/C', []],
])('finds for "%s" the maintenance of each %o miles', (typed, expected) => {
  const miles = maintenanceOf(malibu, typed).map(({ intervalMileage }) => intervalMileage!);
  expect([...new Set(miles)].sort((one, other) => one - other)).toEqual(expected);
});

it.each([
  [50, 0],
  [100, 1],
  [150, 1],
])('has the coolant exchanged at %i,000 miles %i times', (thousands, times) => {
  const due = maintenanceOf(malibu, `${thousands}k service`);
  expect(due.filter(({ item }) => item.includes('coolant'))).toHaveLength(times);
  // On dusty roads the air filter is due every 15,000.
  expect(due.some(({ item }) => item.includes('dusty'))).toBe(thousands % 15 === 0);
});

it('takes the visit nearest to what a shop counts in kilometres', () => {
  const typed = ['servicio 60.000 km', '100k', 'oil 5W-30', '60,000 mile service'];
  expect(typed.map(withMiles)).toEqual(['servicio 35000 km', '60000', 'oil 5W-30', '60,000 mile service']);
});

it('offers the values of the car itself among those of its model', () => {
  expect(attributesOf([malibu])).toMatchObject({ engineSize: ['1.5'], transmissionType: ['Automatic'] });
});

it.each([
  [2027, 'Honda', 'Civic', '2026 Honda Civic'],
  [1998, 'Toyota', 'Corolla', '2000 Toyota Corolla'],
  [1988, 'Yugo', 'GV', '2000'],
])('finds the car nearest to a %i %s %s', (modelYear, modelMake, modelName, expected) => {
  const [{ year, make, model, operations, maintenances }] = similarCars(
    { modelYear, modelMake, modelName, modelTrim: '' },
    '',
  );
  expect(`${year} ${make} ${model}`).toContain(expected);
  expect([operations, maintenances]).not.toContain(0);
});
