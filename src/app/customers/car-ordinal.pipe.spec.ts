import { TestBed } from '@angular/core/testing';
import { CarOrdinalPipe } from './car-ordinal.pipe';

it.each([
  [0, '0th Car'],
  [1, '1st Car'],
  [2, '2nd Car'],
  [3, '3rd Car'],
  [4, '4th Car'],
  [11, '11th Car'],
  [13, '13th Car'],
  [21, '21st Car'],
  [101, '101st Car'],
  [111, '111th Car'],
])('names car %i', (place, text) => {
  expect(TestBed.runInInjectionContext(() => new CarOrdinalPipe()).transform(place)).toBe(text);
});
