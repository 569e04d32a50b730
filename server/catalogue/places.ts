import { readFileSync } from 'node:fs';
import type { CarConfiguration } from '../cars/cars.ts';
import { groupsOf } from './parts.ts';
import { fits, kinds, wiring, type Wiring } from './records.ts';
import { search } from './search.ts';

/** Where a component sits, in one drawing or in several. */
export interface ComponentPlace {
  id: string;
  name: string;
  points: Point[];
}

interface Point {
  /** Of the picture that marks it. */
  id: string;
  /** What the drawing shows. */
  caption: string;
  drawing: string;
  x: number;
  y: number;
}

const captions: Record<string, string> = {
  'place-engine': 'Under the hood',
  'place-underbody': 'From below',
  'place-side': 'From the side',
  'place-cabin': 'Inside',
  'place-wheel': 'Front wheel',
  'place-rear': 'At the rear',
};

type Points = Record<string, Pick<Point, 'drawing' | 'x' | 'y'>[]>;
const read = () => JSON.parse(readFileSync(`${import.meta.dirname}/drawings/places.json`, 'utf8')) as Points;

const places = Object.entries(read()).map(([name, points]): ComponentPlace => {
  const id = name.toLowerCase().replace(/[^a-z0-9]+/g, '-');
  return {
    id,
    name,
    points: points.map(({ drawing: file, x, y }, place) => {
      const drawing = file.replace('.svg', '');
      return { id: `${id}.${place + 1}`, caption: captions[drawing], drawing, x, y };
    }),
  };
});

/** What only a car with an engine has. */
const ofEngine =
  /^(Engine|Air filter|Mass air|Throttle|Intake|Ignition|Spark|Fuel|Oil |Oxygen|Alternator|Serpentine|Boost|Starter|Catalytic|Resonator|Muffler|EVAP)/;

/** A component that is sold as a part has names in every language. */
const soldAs = new Map(kinds.map((kind) => [kind.name.split(',')[0], kind]));
const groupsAt = (name: string): string[] => {
  const kind = soldAs.get(name.split(',')[0].replace(/s$/, ''));
  return kind ? groupsOf(kind) : [];
};

/** The components of the car whose names hold the words typed. */
export const placesFor = (car: CarConfiguration, typed = ''): ComponentPlace[] =>
  search(
    places.filter(({ name }) => fits('combustion', car) || !ofEngine.test(name)),
    typed,
    ({ name }) => [name, ...groupsAt(name)],
  );

export const placeById = (id: string): ComponentPlace | undefined => places.find((place) => place.id === id);

export const pointById = (id: string): Point | undefined =>
  places.flatMap(({ points }) => points).find((point) => point.id === id);

export const wiringFor = (car: CarConfiguration): Wiring[] => wiring.filter(({ fits: rule }) => fits(rule, car));
