import type { MaintenanceFrequency, MaintenanceItem } from '#model/maintenance';
import type { CarConfiguration } from '../cars/cars.ts';
import { jobFor, namesOfJob, titleOfJob } from '../catalogue/jobs.ts';
import type { CataloguePart } from '../catalogue/parts.ts';
import { fits } from '../catalogue/records.ts';
import { spaced, wordsIn } from '../catalogue/search.ts';
import { milesOf } from '../frame/formats.ts';
import { type LaborSettings, shopHours } from './labor-times.ts';

type Interval = [miles: number, months: number, frequency?: MaintenanceFrequency];

/** What the makers want done, a job of the catalogue or a look at something. */
interface Plan {
  job?: string;
  inspect?: string;
  hours?: number;
  /** A rule of the catalogue. */
  fits?: string;
  interval: Interval;
  /** When it applies, or why. */
  when?: string;
  description?: string;
}

/** Makers differ little in what they ask for; new entries go to the end, since an operation's id is its place. */
const plans: Plan[] = [
  { job: 'oil-change', interval: [5000, 6] },
  { job: 'air-filter', interval: [15000, 0, 5], when: 'on dusty roads' },
  { job: 'tire-rotation', interval: [5000, 6] },
  { inspect: 'brake pads and rotors', hours: 0.4, interval: [10000, 12] },
  { inspect: 'steering linkage and ball joints', hours: 0.3, interval: [15000, 12] },
  { inspect: 'drive shaft boots', hours: 0.2, interval: [15000, 12] },
  { inspect: 'exhaust system', hours: 0.2, fits: 'combustion', interval: [15000, 12] },
  { job: 'cabin-filter', interval: [15000, 12] },
  { job: 'air-filter', interval: [30000, 36] },
  { job: 'brake-fluid-flush', interval: [0, 36], description: 'It takes up water and then boils too early.' },
  { inspect: 'drive belt', hours: 0.2, fits: 'plain-engine', interval: [30000, 24] },
  { job: 'transmission-fluid', interval: [60000, 0] },
  { job: 'manual-oil-change', interval: [60000, 0] },
  { job: 'differential-oil', interval: [30000, 0] },
  { job: 'spark-plugs', interval: [100000, 0, 3] },
  { job: 'coolant-exchange', interval: [100000, 120] },
  // Twice as often from then on. As recurring it would fall due before the first time, and once more along with it.
  { job: 'coolant-exchange', interval: [150000, 180, 3] },
  { job: 'fuel-filter-diesel', interval: [15000, 12] },
  { inspect: 'tire pressure sensors', hours: 0.3, fits: 'tire-sensors', interval: [0, 0, 6] },
  { inspect: '12 volt battery', hours: 0.2, interval: [0, 12] },
  { job: 'cvt-service', interval: [60000, 0] },
  { job: 'transfer-case-oil', interval: [30000, 0] },
  { job: 'timing-belt', interval: [90000, 84], description: 'A torn belt can ruin the engine.' },
  { job: 'wiper-blades', interval: [0, 12] },
];

const actionIds: Record<string, string> = { Replace: 'RPLC', Change: 'CHANGE', Exchange: 'CHANGE' };

/** The mileages and months that a repair serves, with those of another. */
export const servedWith = (...served: (string | null | undefined)[]): string =>
  [...new Set(served.flatMap((text) => (text ?? '').split(',')).map((entry) => entry.trim()))]
    .filter(Boolean)
    .join(', ');

/** Nobody counts pieces aloud. */
export const unitOf = ({ unit }: CataloguePart): string | null => (unit === 'EA' ? null : unit);

type Work = Pick<MaintenanceItem, 'action' | 'actionId' | 'item' | 'laborUnits' | 'partUnits' | 'partUom'>;

function workOf({ job: id, inspect, hours = 0, fits: rule }: Plan, car: CarConfiguration): Work | undefined {
  if (!id) {
    const work = { action: 'Inspect', actionId: 'INSPCT', item: inspect!, laborUnits: hours };
    return fits(rule, car) ? { ...work, partUnits: null, partUom: null } : undefined;
  }
  const job = jobFor(id, car);
  if (!job) return undefined;
  const action = job.path[3];
  // The operation has room for one part: the one that costs the most.
  const [main] = job.parts.toSorted((one, other) => other.part.cost * other.qty - one.part.cost * one.qty);
  return {
    action,
    actionId: actionIds[action] ?? action.toUpperCase(),
    item: titleOfJob(job),
    laborUnits: job.hours,
    partUnits: main?.qty ?? null,
    partUom: main ? unitOf(main.part) : null,
  };
}

/** Such as in "60k service" and "60,000 mile service". */
const VISIT = /(?<![\w.,])(\d{1,3})(?:[.,]?000| ?k)\b/i;
/** Between two visits, in miles. */
const STEP = 5000;

/** In miles: all that is due then is meant. */
const visitIn = (typed: string): number => Number(VISIT.exec(typed)?.[1] ?? 0) * 1000;

const MILES = /\b(mi|miles?|millas?|milhas?)\b/i;
/** Whoever counts in kilometres, and doesn't say miles, means the visit that is nearest to them. */
export function withMiles(typed: string): string {
  const nearest = (thousands: string) => Math.round(milesOf(Number(thousands) * 1000) / STEP) * STEP;
  return MILES.test(typed) ? typed : typed.replace(VISIT, (_, thousands: string) => String(nearest(thousands)));
}

/**
 * The factory's operations for a car, whose words hold everything typed. Time to prepare belongs to a visit, not to
 * each of its operations.
 */
export function maintenanceOf(car: CarConfiguration, typed: string, settings?: LaborSettings): MaintenanceItem[] {
  const words = wordsIn(typed);
  if (typed.trim() && !words.length) return [];
  const visit = visitIn(typed);
  return plans.flatMap((plan, place) => {
    const work = workOf(plan, car);
    if (!work) return [];
    const item = [work.item, plan.when].filter(Boolean).join(' ');
    const text = spaced([work.action, item, ...(plan.job ? namesOfJob(plan.job) : [])].join(' '));
    const [intervalMileage, intervalMonth, frequency = 4] = plan.interval;
    const isOnce = frequency === 3;
    const isDue = isOnce ? visit === intervalMileage : intervalMileage > 0 && visit % intervalMileage === 0;
    if (visit ? !isDue : !words.every((word) => text.includes(word))) return [];
    return {
      id: place + 1,
      ...work,
      laborUnits: settings ? shopHours(Number(work.laborUnits), { ...settings, preparation: 0 }) : work.laborUnits,
      item,
      intervalMileage,
      intervalMonth,
      frequency,
      dueDate: null,
      itemDescription: plan.description ?? null,
    };
  });
}
