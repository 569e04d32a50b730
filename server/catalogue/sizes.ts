import type { CarConfiguration } from '../cars/cars.ts';

/** What is usual for a car of this size. */
export interface Size {
  /** How far from a mid-size car to a full-size truck, which sets the price of a part. */
  share: number;
  tire: string;
  wheel: string;
  pressure: number;
  tank: number;
  weight: number;
  seats: number;
  tow: number;
  wipers: string;
  batteryGroup: string;
  coldCranking: string;
}

// prettier-ignore
export const sizes = {
  small: { share: 0, tire: '205/55R16', wheel: '16 x 6.5', pressure: 33, tank: 12.4, weight: 2900, seats: 5, tow: 1000, wipers: '26 / 18', batteryGroup: 'Group 35', coldCranking: '550 CCA' },
  tall: { share: 0.5, tire: '235/60R18', wheel: '18 x 7.5', pressure: 35, tank: 15.9, weight: 3900, seats: 5, tow: 3500, wipers: '26 / 20', batteryGroup: 'Group 24F', coldCranking: '650 CCA' },
  van: { share: 0.5, tire: '235/65R17', wheel: '17 x 7.0', pressure: 36, tank: 19.5, weight: 4500, seats: 7, tow: 3500, wipers: '28 / 22', batteryGroup: 'Group 48', coldCranking: '700 CCA' },
  truck: { share: 1, tire: '265/70R17', wheel: '17 x 7.5', pressure: 35, tank: 23, weight: 4700, seats: 5, tow: 7500, wipers: '22 / 22', batteryGroup: 'Group 65', coldCranking: '800 CCA' },
} satisfies Record<string, Size>;

/** Tires that cars take besides, each with its share. */
export const furtherTires: Record<string, number> = {
  ...{ '185/65R15': 0, '195/65R15': 0, '205/65R16': 0, '215/60R16': 0, '225/60R16': 0, '215/55R17': 0.2 },
  ...{ '225/45R17': 0.2, '225/50R17': 0.2, '225/60R17': 0.3, '225/65R17': 0.4, '225/40R18': 0.3, '235/45R18': 0.3 },
  ...{ '225/60R18': 0.4, '235/55R18': 0.5, '235/55R19': 0.6, '245/60R18': 0.6, '255/55R20': 0.8, '245/75R16': 0.8 },
  ...{ '265/60R18': 0.9, '265/65R18': 1, '275/65R18': 1, '275/55R20': 1, '275/60R20': 1 },
};

/** As people write it: "P225/60 R16", "225 60 16". */
const TIRE = /\b(?:P|LT)?\s?(\d{3})\s?[/ -]\s?(\d{2})\s?[/ -]?\s?Z?R?\s?(1[3-9]|2[0-4])\b/i;

export function tireIn(typed: string): string | undefined {
  const [, width, height, wheel] = TIRE.exec(typed) ?? [];
  return width && `${width}/${height}R${wheel}`;
}

const ofBody: Record<string, Size> = {
  SUV: sizes.tall,
  Minivan: sizes.van,
  Van: sizes.van,
  'Regular Cab': sizes.truck,
  'Double Cab': sizes.truck,
};

export const sizeOf = ({ submodel }: CarConfiguration): Size => ofBody[submodel] ?? sizes.small;
