import type { CarConfiguration } from '../cars/cars.ts';
import { namesOf } from './names.ts';
import { type CataloguePart, groupsOf, usualPart } from './parts.ts';
import { fits, fluids, type Job, jobs, type Kind, kinds, valueFor } from './records.ts';
import { search } from './search.ts';
import { type Reading, readingOf, readingsIn, withReadings } from './specifications.ts';

/** A job on one car. */
export interface CarJob {
  id: string;
  /** As it stands on a repair line: "Replace front brakes, pads and rotors". */
  name: string;
  /** Where it stands in the labor tree: category, sub-category, title, action, extension, which may be empty. */
  path: string[];
  keys: string[];
  hours: number;
  parts: JobPart[];
  steps: string[];
  /** The torques and other numbers that the steps name. */
  readings: Reading[];
  caution: string | null;
  /** The ids of jobs that go well with it. */
  also: string[];
}

export interface JobPart {
  part: CataloguePart;
  qty: number;
}

const kindOf = new Map(kinds.map((kind) => [kind.id, kind]));
const jobOf = new Map(jobs.map((job) => [job.id, job]));

const EMPTY = '<EMPTY>';

/** Ids of the labor tree are joined by "-", so they hold none. */
const keyOf = (text: string) =>
  (text.match(/[A-Za-z0-9]+/g) ?? []).map((word) => word.slice(0, 4).toUpperCase()).join('') || EMPTY;

export const keysOf = ({ path }: Job): string[] => path.map(keyOf);

/** Within a sentence; "EGR valve" stays. */
const lower = (text: string) => (/^[A-Z](?![A-Z/])/.test(text) ? text[0].toLowerCase() + text.slice(1) : text);

/** What is worked on. */
export const titleOfJob = ({ path: [, , title] }: Pick<Job, 'path'>): string => lower(title);

export const nameOfJob = ({ path: [, , title, action, extension] }: Job): string =>
  `${action} ${lower(title)}${extension && `, ${lower(extension)}`}`;

export const hoursFor = ({ hours, longer = {} }: Job, car: CarConfiguration): number =>
  Math.round(Object.entries(longer).reduce((sum, [rule, more]) => sum + (fits(rule, car) ? more : 0), hours) * 10) / 10;

/** How many of a kind the car takes, in its unit; fluids are sold in whole ones. */
export function quantityFor(quantity: Kind['perCar'], kind: Kind, car: CarConfiguration): number {
  if (typeof quantity === 'number') return quantity;
  if (quantity === 'cylinders') return Number(car.engineCylinders);
  if (quantity === 'banks') return fits('two-banks', car) ? 2 : 1;
  const fluid = fluids.find(({ kinds, fits: rule }) => kinds.includes(kind.id) && fits(rule, car));
  if (!fluid) return 0;
  const inJugs = kind.unit === 'GA' && fluid.unit === 'QT';
  return Math.ceil(valueFor(car, fluid.capacity, fluid.capacities) / (inJugs ? 4 : 1));
}

/** The parts that a job takes on the car; what doesn't fit it drops out. */
const partsOfJob = ({ parts }: Job, car: CarConfiguration): JobPart[] =>
  Object.entries(parts).flatMap(([kind, quantity]) => {
    const part = usualPart(kind, car);
    return part ? { part, qty: quantityFor(quantity, kindOf.get(kind)!, car) } : [];
  });

export const canBeDone = (id: string, car: CarConfiguration): boolean => fits(jobOf.get(id)!.fits, car);

/** A job is also called by its first part, which has names in every language. */
export function namesOfJob(id: string): string[] {
  const job = jobOf.get(id)!;
  const [part] = Object.keys(job.parts);
  return [...nameOfJob(job).split(','), ...job.words.split(','), ...(part ? groupsOf(kindOf.get(part)!) : [])];
}

/** The jobs that can be done on the car and hold the words typed. */
export const jobsFor = (car: CarConfiguration, typed = ''): Job[] =>
  search(
    jobs.filter((job) => fits(job.fits, car)),
    typed,
    (job) => [...namesOfJob(job.id), ...job.path.flatMap(namesOf)],
  );

/** A job by its id, or by its keys in the labor tree; none where it can't be done on the car. */
export function jobFor(wanted: string | readonly string[], car: CarConfiguration): CarJob | undefined {
  const job = typeof wanted === 'string' ? jobOf.get(wanted) : jobs.find((job) => keysOf(job).join() === wanted.join());
  if (!job || !fits(job.fits, car)) return undefined;
  return {
    id: job.id,
    name: nameOfJob(job),
    path: job.path,
    keys: keysOf(job),
    hours: hoursFor(job, car),
    parts: partsOfJob(job, car),
    steps: job.steps.map((step) => withReadings(step, car)),
    readings: [...new Set(readingsIn(job.steps.join()))].map((spec) => readingOf(spec, car)),
    caution: job.caution ?? null,
    also: (job.also ?? []).filter((id) => canBeDone(id, car)),
  };
}
