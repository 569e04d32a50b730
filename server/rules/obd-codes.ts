import type { DtcCode, StoredCode } from '#model/diagnostic';
import type { CarConfiguration } from '../cars/cars.ts';
import { bulletinsFor, codeFor } from '../catalogue/codes.ts';
import { nameIn } from '../catalogue/names.ts';
import { Failure } from '../frame/failure.ts';
import { answerOf } from './obd-answers.ts';

/** Powertrain, chassis, body, network: the first letter says where the trouble is. */
const SYSTEMS = 'PCBU';

function codeOf(high: number, low: number): string {
  return SYSTEMS[high >> 6] + ((high & 0x3f) * 256 + low).toString(16).toUpperCase().padStart(4, '0');
}

/** The trouble codes in an answer, each once. One that can't be read whole must not look like a sound car. */
export function codesOf(answer: string, mode: number): string[] {
  const { data, isCut } = answerOf(answer, mode);
  // A refusal tells that the car keeps no such list, but for one that asks to wait (21, 78).
  const isEmpty = /NO ?DATA|7F/i.test(answer) && !/7F ?0[37A] ?(21|78)/i.test(answer);
  if (isCut || (!data.length && !isEmpty)) {
    throw new Failure(400, 'DIAGNOSTIC.ERROR', 'UNREADABLE', "The car's answer could not be read. Read it again.");
  }
  const codes = data.flatMap((bytes) => {
    // Newer cars say first how many there are; older ones fill up three places.
    const pairs = bytes.length % 2 ? bytes.slice(1, 1 + 2 * bytes[0]) : bytes;
    return pairs.flatMap((high, place) => (place % 2 ? [] : codeOf(high, pairs[place + 1])));
  });
  return [...new Set(codes)].filter((code) => code !== 'P0000');
}

/** With what is known of the code, and what the maker has written about its likeliest cause on such a car. */
export function described(
  { code, cleanedFlag }: StoredCode,
  car: CarConfiguration | undefined,
  language?: string,
): DtcCode {
  const known = codeFor(code, car);
  const causes = known?.causes ?? [];
  const bulletins = car && causes.length ? bulletinsFor(car).filter(({ jobs }) => jobs.includes(causes[0].job.id)) : [];
  return {
    code,
    cleanedFlag,
    definition: nameIn(language, known?.name ?? ''),
    specDescription: bulletins.map(({ number, name }) => `${name} (${number})`).join('. '),
    specSymptom: bulletins.map(({ symptom }) => symptom),
    specCause: bulletins.map(({ cause }) => cause),
    specRepair: bulletins.map(({ remedy }) => remedy),
    description: known?.meaning ?? '',
    symptom: known?.symptoms ?? [],
    cause: causes.map(({ text }) => text),
    repair: [...new Set(causes.map(({ job }) => job.name))],
  };
}
