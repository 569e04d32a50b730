import { expect, it } from 'vitest';
import { findCars } from '../cars/cars.ts';
import { findDocuments } from './techdoc-search.ts';

it.each([
  ['Malibu', 'OBD', 'P0301 Cylinder 1 misfire', ['P0301']],
  ['Model 3', 'OBD', 'P0301 Cylinder 1 misfire', []],
  ['Model 3', 'OBD', 'c0031 and P0AA6', ['C0031', 'P0AA6']],
  ['Malibu', 'OBD', 'catalyst efficiency below threshold', ['P0420', 'P0430']],
  ['Malibu', 'OBD', 'Catalizador poco eficiente', ['P0420', 'P0430']],
  ['Crosstrek', 'BULLETIN', 'rolamento', ['hum-from-the-wheels']],
])('finds for a %s what there is of type %s about "%s": %o', (model, type, keyword, ids) => {
  const [car] = findCars({ model });
  const question = { car, keyword, modelTrim: '', sources: [], addressOf: (path: string) => path };
  expect(findDocuments([type], question).map(({ id }) => id)).toEqual(ids);
});
