import {
  type CatalogNode,
  EMPTY_KEY,
  type EstimateCatalogKey,
  type EstimateLabor,
  type EstimatePart,
  type LaborVehicle,
  type SimilarVehicle,
} from '#model/labor';
import type { VehicleAttributeFilter } from '#model/maintenance';
import { lastYear } from '../cars/catalogue.ts';
import { type CarConfiguration, carsLike, findCars, type NamedCar } from '../cars/cars.ts';
import { canBeDone, type CarJob, jobFor, jobsFor, keysOf, nameOfJob } from '../catalogue/jobs.ts';
import { nameIn } from '../catalogue/names.ts';
import { type Job, jobs as allJobs } from '../catalogue/records.ts';
import { type LaborSettings, shopHours } from './labor-times.ts';
import { maintenanceOf, unitOf } from './maintenance.ts';

/** What the catalog can be narrowed by, and the field of a labor time that tells it. */
const attributes = [
  ['numberDoors', 'vehicleDoors'],
  ['driveType', 'vehicleDrive'],
  ['engineCode', 'vehicleEngine'],
  ['engineCylinders', 'vehicleEngineCylinder'],
  ['engineSize', 'vehicleEngineSize'],
  ['engineType', 'vehicleEngineType'],
  ['transmissionSpeeds', 'vehicleSpeeds'],
  ['transmissionType', 'vehicleTransmission'],
] as const;
type Attribute = (typeof attributes)[number][0];

const transmissions: Record<string, string> = { A: 'Automatic', M: 'Manual', C: 'CVT' };
const valueOf = (car: CarConfiguration, attribute: Attribute): string =>
  attribute === 'transmissionType' ? (transmissions[car.transmissionType] ?? '') : car[attribute];

const unique = (texts: string[]) => [...new Set(texts)].filter(Boolean);
const order = new Intl.Collator('en', { numeric: true });

/** Times are measured in workshops, which the newest cars have yet to see. */
const hasLaborTimes = ({ modelYear }: CarConfiguration): boolean => modelYear < lastYear;
/** Nobody has kept the schedules of older cars. */
const FIRST_SCHEDULES = 2000;
export const hasSchedule = ({ modelYear }: CarConfiguration): boolean => modelYear >= FIRST_SCHEDULES;

/** Every way in which that model was sold that year. */
export const modelOf = (car: NamedCar): CarConfiguration[] => carsLike({ ...car, modelTrim: '' });

/** The values there are, by attribute. */
export function attributesOf(cars: readonly CarConfiguration[]): VehicleAttributeFilter {
  const values = attributes.map(([name]) => [name, unique(cars.map((car) => valueOf(car, name))).sort(order.compare)]);
  return Object.fromEntries(values) as VehicleAttributeFilter;
}

/** The configurations that an estimate is for: all that the car can be, unless others of its model are ticked. */
export function chosenCars(cars: CarConfiguration[], filter: VehicleAttributeFilter): CarConfiguration[] {
  const ticked = attributes.filter(([name]) => filter[name]?.length);
  if (!ticked.length || !cars.length) return cars;
  const isTicked = (other: CarConfiguration) =>
    ticked.every(([name]) => {
      const value = valueOf(other, name);
      return !value || filter[name].map(String).includes(value);
    });
  return modelOf(cars[0]).filter(isTicked);
}

// The tree

/** What is done, as it follows the name of the thing: "Front brakes replacement". */
const work: Record<string, string> = {
  Adjust: 'adjustment',
  Balance: 'balancing',
  Change: 'change',
  Clean: 'cleaning',
  'Clean and lubricate': 'cleaning and lubrication',
  'Clean or replace': 'cleaning or replacement',
  Diagnose: 'diagnosis',
  'Evacuate and recharge': 'recharge',
  Exchange: 'exchange',
  Find: 'search',
  Inspect: 'inspection',
  'Mount and balance': 'mounting and balancing',
  Refill: 'refill',
  Repair: 'repair',
  Replace: 'replacement',
  Reseal: 'resealing',
  Rotate: 'rotation',
  Test: 'test',
};

function nodeAt(nodes: CatalogNode[], id: string, about: Omit<CatalogNode, 'id' | 'children'>): CatalogNode {
  const node = nodes.find((other) => other.id === id) ?? { id, ...about, children: [] };
  if (!nodes.includes(node)) nodes.push(node);
  return node;
}

/** Work with a time of its own beside any other. A part that is free already takes less than its time says. */
const ADD_ONS = ['Adjust', 'Balance', 'Change', 'Exchange', 'Rotate', 'Test'];

/** What is often done along with a job, of other titles than its own. */
const addOnsOf = ({ also = [], path }: Job, cars: readonly CarConfiguration[]): Job[] =>
  allJobs.filter(
    (other) =>
      also.includes(other.id) &&
      ADD_ONS.includes(other.path[3]) &&
      other.path[2] !== path[2] &&
      cars.some((car) => canBeDone(other.id, car)),
  );

/** The jobs that can be done on any of the cars and hold the words typed, under their categories. */
export function laborTree(cars: readonly CarConfiguration[], typed: string, language = 'EN'): CatalogNode {
  const known = cars.filter(hasLaborTimes);
  const titles = new Map<Job, CatalogNode>();
  const root: CatalogNode = { id: 'ROOT', name: '', children: [] };
  for (const job of new Set(known.flatMap((car) => jobsFor(car, typed)))) {
    const keys = keysOf(job) as EstimateCatalogKey;
    const [category, subcategory, title, action, extension] = keys;
    const [topName, subName, name, done, extent] = job.path;
    const top = nodeAt(root.children, category, { name: nameIn(language, topName), parentId: root.id });
    const sub = nodeAt(top.children, subcategory, {
      name: nameIn(language, subName),
      parentId: top.id,
      type: 'SUBCATY',
    });
    const operation = nodeAt(sub.children, title, {
      name,
      parentId: sub.id,
      type: 'TITLE',
      keys: [category, subcategory, title, EMPTY_KEY, EMPTY_KEY],
      description: { BestPractices: job.caution },
    });
    const how = nodeAt(operation.children, action, { name: work[done] ?? done, parentId: operation.id });
    nodeAt(how.children, extension, { name: extent, parentId: how.id, keys });
    titles.set(job, operation);
  }
  for (const [job, operation] of titles) {
    for (const addOn of addOnsOf(job, known)) {
      const beside = nodeAt(operation.children, EMPTY_KEY, { name: '', parentId: operation.id });
      const about = { name: nameOfJob(addOn), parentId: beside.id, parentType: 'OPTIONAL' };
      nodeAt(beside.children, addOn.id, { ...about, keys: keysOf(addOn) as EstimateCatalogKey });
    }
  }
  return root;
}

// Times and parts

/** The configurations on which a job takes the same time and the same parts. */
interface Variant extends CarJob {
  vehicle: LaborVehicle;
  /** Time and parts, by which it is known again beside others and alone. */
  takes: string;
}

/** In how far these cars differ from the others of the estimate. */
function difference(cars: CarConfiguration[], others: CarConfiguration[]): LaborVehicle {
  const shared = attributes.flatMap(([name, field]) => {
    const values = unique(cars.map((car) => valueOf(car, name)));
    const isTelling = values.length === 1 && others.some((car) => valueOf(car, name) !== values[0]);
    return isTelling ? [{ name, field, value: values[0] }] : [];
  });
  const alone = shared.filter(({ name, value }) => others.every((car) => valueOf(car, name) !== value));
  // Customers know their engine's size, not its code.
  const told = alone.find(({ name }) => name !== 'engineCode') ?? alone[0];
  return Object.fromEntries((told ? [told] : shared).map(({ field, value }) => [field, value]));
}

function variantsOf(keys: EstimateCatalogKey, cars: readonly CarConfiguration[]): Variant[] {
  const groups = new Map<string, { job: CarJob; takes: string; cars: CarConfiguration[] }>();
  for (const car of cars.filter(hasLaborTimes)) {
    const job = jobFor(keys, car);
    if (!job) continue;
    const takes = `${job.hours} ${job.parts.map(({ part, qty }) => `${qty} ${part.name}`).join()}`;
    if (!groups.has(takes)) groups.set(takes, { job, takes, cars: [] });
    groups.get(takes)!.cars.push(car);
  }
  return [...groups.values()].map(({ job, takes, cars: own }) => ({
    ...job,
    takes,
    vehicle: difference(
      own,
      [...groups.values()].flatMap((group) => (group.job === job ? [] : group.cars)),
    ),
  }));
}

export const laborOf = (
  keys: EstimateCatalogKey,
  cars: readonly CarConfiguration[],
  settings: LaborSettings,
): EstimateLabor[] =>
  variantsOf(keys, cars).map(({ id, path, hours, takes, vehicle }) => ({
    id: `${id} ${takes}`,
    hours: shopHours(hours, { ...settings, preparation: 0 }),
    ...(settings.preparation && { hoursFirst: shopHours(hours, settings) }),
    hoursOem: oemHours(path, hours),
    estimateCatalog: keys.join('-'),
    ...vehicle,
  }));

/** Makers pay for less than the job takes, and for no diagnosis at all. */
const oemHours = ([category]: string[], hours: number) =>
  category === 'Diagnosis' ? null : Math.max(0.1, Math.round(hours * 8) / 10);

export const partsOf = (keys: EstimateCatalogKey, cars: readonly CarConfiguration[]): EstimatePart[] =>
  variantsOf(keys, cars).flatMap(({ parts, vehicle }) =>
    parts.map(({ part, qty }) => ({ partName: part.name, qty, qtyUom: unitOf(part), ...vehicle })),
  );

// Cars that can stand in

const MOST = 8;

const titlesOf = (jobs: Job[]) => new Set(jobs.map((job) => keysOf(job).slice(0, 3).join()));

function asSimilar(car: CarConfiguration, typed = ''): SimilarVehicle {
  return {
    id: car.id,
    year: car.modelYear,
    make: car.modelMake,
    model: car.modelName,
    modelTrim: car.modelTrim,
    operations: hasLaborTimes(car) ? titlesOf(jobsFor(car, typed)).size : 0,
    maintenances: hasSchedule(car) ? maintenanceOf(car, typed).length : 0,
  };
}

/** Of a make that nobody knows, any car of about that age. */
const candidatesFor = (make: string, year: number) => {
  const cars = make ? findCars({ make }) : [];
  return cars.length ? cars : findCars({ year: String(Math.min(lastYear - 1, Math.max(FIRST_SCHEDULES, year))) });
};

/** Cars with times and schedule, the nearest first: the same model of other years, then others of the make. */
export function similarCars(vehicle: NamedCar & { submodel?: string | null }, typed: string): SimilarVehicle[] {
  const { modelMake, modelName, modelTrim, submodel } = vehicle;
  const year = Number(vehicle.modelYear) || 0;
  const distance = (car: CarConfiguration) =>
    Math.abs(car.modelYear - year) * 4 +
    (car.modelName === modelName ? 0 : 40) +
    (car.submodel === submodel ? 0 : 8) +
    (car.modelTrim === modelTrim ? 0 : 1);
  const seen = new Set<string>();
  return candidatesFor(modelMake, year)
    .filter((car) => hasLaborTimes(car) && hasSchedule(car))
    .filter((car) => car.modelYear !== year || car.modelName !== modelName)
    .sort((one, other) => distance(one) - distance(other))
    .filter((car) => {
      const name = `${car.modelYear} ${car.modelName}`;
      return !seen.has(name) && seen.add(name);
    })
    .slice(0, MOST)
    .map((car) => asSimilar(car, typed));
}

/** One for each trim of that name. */
export function carsWithLabor(named: NamedCar): SimilarVehicle[] {
  const trims = new Map(
    carsLike(named)
      .filter(hasLaborTimes)
      .map((car) => [car.modelTrim, car]),
  );
  return [...trims.values()].map((car) => asSimilar(car));
}
