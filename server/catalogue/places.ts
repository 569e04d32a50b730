import { readFileSync } from 'node:fs';
import type { CarConfiguration } from '../cars/cars.ts';
import { fits } from './records.ts';
import { search } from './search.ts';

/** Where a component sits, in one drawing or in several. */
export interface ComponentPlace {
  id: string;
  name: string;
  points: { drawing: string; x: number; y: number }[];
}

type Points = Record<string, { drawing: string; x: number; y: number }[]>;
const places = Object.entries(
  JSON.parse(readFileSync(`${import.meta.dirname}/drawings/places.json`, 'utf8')) as Points,
).map(([name, points]): ComponentPlace => ({
  id: name.toLowerCase().replace(/[^a-z0-9]+/g, '-'),
  name,
  points: points.map((point) => ({ ...point, drawing: point.drawing.replace('.svg', '') })),
}));

/** What only a car with an engine has. */
const ofEngine =
  /^(Engine|Air filter|Mass air|Throttle|Intake|Ignition|Fuel|Oil |Oxygen|Alternator|Serpentine|Boost|Starter|Catalytic|Resonator|Muffler|EVAP)/;

/** The components of the car whose names hold the words typed. */
export const placesFor = (car: CarConfiguration, typed = ''): ComponentPlace[] =>
  search(
    places.filter(({ name }) => fits('combustion', car) || !ofEngine.test(name)),
    typed,
    ({ name }) => [name, ''],
  );

export const placeById = (id: string): ComponentPlace | undefined => places.find((place) => place.id === id);
