import { american } from './makes/american.ts';
import { asian } from './makes/asian.ts';
import { european } from './makes/european.ts';

/**
 * The cars of a make, written short.
 *
 * `engines` lists `code layout size horsepower [fuel]`, as in `D16Y7 I4 1.6 106`. Add new ones at the end: an engine's
 * place decides its character in the VIN.
 *
 * Each model has one entry a generation: `from-to VIN-beginning bodies drives: trims = engines transmissions [drives]`,
 * the last part again after each `;`. An open end means sold until today, `/` separates alternatives. A transmission is
 * A(utomatic), M(anual) or C(ontinuously variable) with its number of speeds.
 */
export interface Make {
  engines: string;
  models: Record<string, string>;
}

export type Makes = Record<string, Make>;

export const firstYear = 1997;
export const lastYear = 2027;

export const catalogue: Makes = { ...american, ...asian, ...european };

/** `vinSigns` are the body's characters in the VIN: a digit until 2009, a letter since. */
export const bodies: Record<string, { submodel: string; numberDoors: string; vinSigns: string }> = {
  Sedan: { submodel: 'Sedan', numberDoors: '4', vinSigns: '5E' },
  Coupe: { submodel: 'Coupe', numberDoors: '2', vinSigns: '1A' },
  Convertible: { submodel: 'Convertible', numberDoors: '2', vinSigns: '3C' },
  Hatchback: { submodel: 'Hatchback', numberDoors: '4', vinSigns: '6F' },
  'Hatch-2': { submodel: 'Hatchback', numberDoors: '2', vinSigns: '2B' },
  Wagon: { submodel: 'Wagon', numberDoors: '4', vinSigns: '8H' },
  SUV: { submodel: 'SUV', numberDoors: '4', vinSigns: '4D' },
  'SUV-2': { submodel: 'SUV', numberDoors: '2', vinSigns: '7G' },
  Minivan: { submodel: 'Minivan', numberDoors: '4', vinSigns: '9J' },
  Van: { submodel: 'Van', numberDoors: '3', vinSigns: '0K' },
  Regular: { submodel: 'Regular Cab', numberDoors: '2', vinSigns: '1L' },
  Double: { submodel: 'Double Cab', numberDoors: '4', vinSigns: '9M' },
};

/** Where the car was built, by the first character of its VIN. */
export const countries: Record<string, string> = {
  1: 'US',
  2: 'CA',
  3: 'MX',
  4: 'US',
  5: 'US',
  7: 'US',
  9: 'BR',
  J: 'JP',
  K: 'KR',
  L: 'CN',
  M: 'TH',
  N: 'TR',
  S: 'GB',
  V: 'FR',
  W: 'DE',
  Y: 'SE',
  Z: 'IT',
};
