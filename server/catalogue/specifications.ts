import type { CarConfiguration } from '../cars/cars.ts';
import { fits, type Fluid, fluids, jobs, matches, type Spec, specs, valueFor } from './records.ts';

/** A torque, a clearance or a pressure of one car. */
export interface Reading extends Pick<Spec, 'id' | 'panel' | 'name' | 'unit' | 'value' | 'min' | 'max'> {
  /** As a step says it, a torque also in foot-pounds. */
  text: string;
}

const specOf = new Map(specs.map((spec) => [spec.id, spec]));

const FOOT_POUNDS = 0.7376;

function textOf({ unit, value, min, max }: Pick<Spec, 'unit' | 'value' | 'min' | 'max'>): string {
  const text = `${value ?? `${min} to ${max}`} ${unit}`;
  if (unit !== 'N·m' || value === undefined) return text;
  const feet = value * FOOT_POUNDS;
  return `${text} (${feet < 15 ? `${Math.round(feet * 12)} in-lb` : `${Math.round(feet)} ft-lb`})`;
}

export function readingOf(id: string, car: CarConfiguration): Reading {
  const { by, ...common } = specOf.get(id)!;
  const own = by?.find(({ when }) => matches(when, car));
  const { panel, name, unit, value, min, max } = own ? { ...common, ...own } : common;
  return { id, panel, name, unit, value, min, max, text: textOf({ unit, value, min, max }) };
}

/** The steps of a job name their numbers as `{id}`. */
export const readingsIn = (text: string): string[] => Array.from(text.matchAll(/\{([^}]*)\}/g), ([, id]) => id);
export const withReadings = (text: string, car: CarConfiguration): string =>
  text.replace(/\{([^}]*)\}/g, (_, id: string) => readingOf(id, car).text);

/** The numbers that some job on this car needs. */
export function readingsFor(car: CarConfiguration): Reading[] {
  const used = new Set(jobs.filter((job) => fits(job.fits, car)).flatMap(({ steps }) => readingsIn(steps.join())));
  return specs.filter(({ id }) => used.has(id)).map(({ id }) => readingOf(id, car));
}

/** What is filled into the car, and how much of it. */
export interface CarFluid extends Pick<
  Fluid,
  'id' | 'system' | 'name' | 'unit' | 'capacity' | 'specification' | 'note'
> {
  /** Until it is due; 0 where that says nothing. */
  miles: number;
  months: number;
}

export const fluidsFor = (car: CarConfiguration): CarFluid[] =>
  fluids
    .filter((fluid) => fits(fluid.fits, car))
    .map(({ id, system, name, unit, note, miles = 0, months = 0, ...fluid }) => ({
      id,
      system,
      name,
      unit,
      capacity: valueFor(car, fluid.capacity, fluid.capacities),
      specification: valueFor(car, fluid.specification, fluid.specifications),
      miles,
      months,
      note,
    }));
