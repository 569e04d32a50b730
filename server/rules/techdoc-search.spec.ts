import { expect, it } from 'vitest';
import { findCars } from '../cars/cars.ts';
import { findDocuments } from './techdoc-search.ts';

it.each([
  ['Malibu', 'P0301 Cylinder 1 misfire', ['P0301']],
  ['Model 3', 'P0301 Cylinder 1 misfire', []],
  ['Model 3', 'c0031 and P0AA6', ['C0031', 'P0AA6']],
])('finds for a %s the codes in "%s" that it can have: %o', (model, keyword, codes) => {
  const [car] = findCars({ model });
  const question = { car, keyword, modelTrim: '', sources: [], addressOf: (path: string) => path };
  expect(findDocuments(['OBD'], question).map(({ id }) => id)).toEqual(codes);
});
