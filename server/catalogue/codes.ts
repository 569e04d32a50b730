import type { CarConfiguration } from '../cars/cars.ts';
import { hoursFor, nameOfJob, namesOfJob } from './jobs.ts';
import { namesOf } from './names.ts';
import { type Bulletin, bulletins, codes, fits, jobs, matches, type TroubleCode } from './records.ts';
import { search } from './search.ts';

/** A trouble code on one car. */
export interface CarCode extends Pick<TroubleCode, 'code' | 'name' | 'meaning' | 'symptoms' | 'tests'> {
  /** The likeliest first, each with the job that mends it. */
  causes: { text: string; job: { id: string; name: string; hours: number } }[];
}

const jobOf = new Map(jobs.map((job) => [job.id, job]));
const codeOf = new Map(codes.map((code) => [code.code, code]));

/** What a code means, also on a car that shouldn't have it; unknown ones have no entry. */
export function codeFor(wanted: string, car?: CarConfiguration): CarCode | undefined {
  const known = codeOf.get(wanted.trim().toUpperCase());
  if (!known) return undefined;
  const { code, name, meaning, symptoms, tests, causes } = known;
  const fitting = causes.flatMap(({ text, job: id }) => {
    const job = jobOf.get(id)!;
    if (car && !fits(job.fits, car)) return [];
    return { text, job: { id, name: nameOfJob(job), hours: car ? hoursFor(job, car) : job.hours } };
  });
  return { code, name, meaning, symptoms, tests, causes: fitting };
}

/** The codes that the car can have, by words or by the beginning of the code. */
export function codesFor(car: CarConfiguration, typed = ''): CarCode[] {
  const fitting = codes.filter((code) => fits(code.fits, car));
  const beginning = typed.trim().toUpperCase();
  const namesFor = ({ code, name, plain = name }: TroubleCode) => [
    `${code} ${name}`,
    ...namesOf(name),
    ...namesOf(plain),
  ];
  if (/^[PCBU]\d/.test(beginning)) {
    return fitting.filter(({ code }) => code.startsWith(beginning)).map(({ code }) => codeFor(code, car)!);
  }
  const found = search(fitting, typed, (code) => [...namesFor(code), code.meaning, ...code.symptoms]);
  // A misfire is a symptom of many others.
  const named = new Set(search(found, typed, namesFor));
  found.sort((one, other) => Number(named.has(other)) - Number(named.has(one)));
  return found.map(({ code }) => codeFor(code, car)!);
}

/** What the makers have written to the shops about cars like this one, the newest first. */
export const bulletinsFor = (car: CarConfiguration, typed = ''): Bulletin[] =>
  search(
    bulletins
      .filter(({ cars }) => cars.some((condition) => matches(condition, car)))
      .sort((one, other) => other.issued.localeCompare(one.issued)),
    typed,
    ({ name, symptom, cause, remedy, jobs }) => [name, symptom, cause, remedy, ...namesOfJob(jobs[0])],
  );

export const bulletinById = (id: string): Bulletin | undefined => bulletins.find((bulletin) => bulletin.id === id);
