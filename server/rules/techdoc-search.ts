import type { TechDocResult, TechDocSource, TechDocType } from '#model/techdoc';
import type { CarConfiguration } from '../cars/cars.ts';
import { bulletinsFor, type CarCode, codesFor } from '../catalogue/codes.ts';
import { pictureOf } from '../catalogue/drawings.ts';
import { jobsFor, nameOfJob } from '../catalogue/jobs.ts';
import { placesFor, wiringFor } from '../catalogue/places.ts';
import type { Job } from '../catalogue/records.ts';
import { search } from '../catalogue/search.ts';
import { withReadings } from '../catalogue/specifications.ts';
import { escapeHtml } from '../frame/html.ts';
import { readingsAt } from './techdoc.ts';

export interface DocumentQuestion {
  car: CarConfiguration;
  /** As it was asked for; the documents may be another one's. */
  modelTrim: string;
  keyword: string;
  /** None for all. */
  sources: string[];
  /** The whole address of a page of ours. */
  addressOf: (path: string) => string;
}

const pageOf = ({ id }: Job, car: CarConfiguration) => `/catalogue/manual/${car.id}/${id}`;

/** Such as libraries have for their extension: the page, the car and the way through the tree. */
const wayTo = ({ modelYear, modelMake, modelName }: CarConfiguration, path: string[]) => [
  'page: 1',
  `year: ${modelYear}`,
  `make: ${modelMake}`,
  `model: ${modelName}`,
  ...path.map((name) => `tree: ${name}`),
];

type Library = (job: Job, about: DocumentQuestion) => TechDocResult | undefined;

const titled = ([, , title, , extension]: string[]) => [title, extension.toLowerCase()].filter(Boolean).join(', ');

/** Each tells the same jobs in its own way. */
const libraries: Partial<Record<TechDocSource, Library>> = {
  MOTOR: (job) => ({ title: nameOfJob(job) }),
  HN: (job, { car, addressOf }) => ({
    title: `${titled(job.path)} - ${job.path[3].toLowerCase()}`,
    sourceLink: addressOf(pageOf(job, car)),
  }),
  CL: (job, { car }) => ({
    title: `${titled(job.path)}: ${job.path[3]}`,
    sourceExtensionName: 'CHILTON',
    sourceExtensionData: wayTo(car, job.path.slice(0, 3)),
    previewPath: `/media/techdoc${pageOf(job, car)}`,
  }),
  // Only how to find a fault
  CD: (job, { car }) =>
    /^(Diagnose|Find|Test|Inspect)/.test(job.path[3])
      ? { title: nameOfJob(job), previewPath: `/media/techdoc${pageOf(job, car)}` }
      : undefined,
};

function manuals(about: DocumentQuestion): TechDocResult[] {
  const { car, keyword } = about;
  const { modelMake, modelName, modelYear, modelTrim } = car;
  const isAnother = about.modelTrim && about.modelTrim.toLowerCase() !== modelTrim.toLowerCase();
  const jobs = jobsFor(car, keyword);
  return chosen(about, ['MOTOR', 'HN', 'CL', 'CD']).flatMap((source) =>
    jobs.flatMap((job) => {
      const document = libraries[source]!(job, about);
      if (!document) return [];
      // Without the names of its readings: nobody sees them.
      const fitting = search(job.steps, keyword, (step) => [step.replace(/\{.*?\}/g, '')]);
      const steps = (fitting.length ? fitting : job.steps).slice(0, 2).join(' ');
      return {
        id: job.id,
        type: 'manual',
        source,
        category: job.path.slice(0, 2),
        snippet: escapeHtml(withReadings(steps, car)),
        ...(isAnother && { substitutionData: { modelMake, modelName, modelYear, modelTrim } }),
        ...document,
      };
    }),
  );
}

function bulletins(about: DocumentQuestion): TechDocResult[] {
  const { car, keyword, addressOf } = about;
  return chosen(about, ['CMD', 'CL'], ['CMD']).flatMap((source) =>
    bulletinsFor(car, keyword).map(({ id, number, issued, name, symptom, cause, remedy }) => ({
      id,
      type: 'bulletin',
      source,
      title: name,
      snippet: escapeHtml(
        `tsb_number: ${number} tsb_type: Service issue_date: ${issued} ${symptom} ${cause} ${remedy}`,
      ),
      sourceLink: addressOf(`/catalogue/bulletin/${id}`),
    })),
  );
}

const systems: Record<string, string> = { P: 'Powertrain', C: 'Chassis', B: 'Body', U: 'Network' };

/** Also those in the text of a repair's line, as far as the car can have them. */
function codesIn(keyword: string, car: CarConfiguration): CarCode[] {
  const named = keyword.match(/\b[PCBU][0-3][\dA-F]{3}\b/gi);
  if (!named) return codesFor(car, keyword);
  return [...new Set(named.map((code) => code.toUpperCase()))].flatMap((code) => codesFor(car, code));
}

function troubleCodes(about: DocumentQuestion): TechDocResult[] {
  return chosen(about, ['MOTOR', 'OTHER'], ['MOTOR']).flatMap((source) =>
    codesIn(about.keyword, about.car).map(({ code, name, meaning, symptoms, causes, tests }) => ({
      id: code,
      type: 'obd',
      source,
      title: name,
      category: [systems[code[0]]],
      snippet: escapeHtml(meaning),
      dtc: {
        code,
        definition: name,
        description: [meaning, ...tests.map((test, place) => `${place + 1}. ${test}`)].join('\n'),
        symptom: symptoms,
        cause: causes.map(({ text }) => text),
        repair: [...new Set(causes.map(({ job }) => job.name))],
      },
    })),
  );
}

const locations = ({ car, keyword }: DocumentQuestion): TechDocResult[] =>
  placesFor(car, keyword).map((place) => ({
    id: place.id,
    type: 'component_location',
    source: 'MOTOR',
    title: place.name,
    category: [...new Set(place.points.map(({ caption }) => caption))],
    snippet: escapeHtml(readingsAt(place, car).join('; ')),
  }));

const chiltonDiagrams = ({ car, addressOf }: DocumentQuestion): TechDocResult[] =>
  wiringFor(car).map(({ id, group, name, drawing }) => ({
    id: String(id),
    type: 'diagram',
    source: 'CL',
    title: name,
    category: [group],
    previewPathArray: [addressOf(pictureOf(`wiring-${drawing}`))],
  }));

/** The last one leads to all of them. */
const haynesDiagrams = ({ car, addressOf }: DocumentQuestion): TechDocResult[] =>
  [
    ...wiringFor(car).map(({ name, drawing }) => [name, pictureOf(`wiring-${drawing}`)]),
    ['All wiring diagrams', `/catalogue/wiring/${car.id}`],
  ].map(([title, path]) => ({ type: 'diagram', source: 'HN', title, sourceLink: addressOf(path) }));

const diagrams = (about: DocumentQuestion): TechDocResult[] =>
  chosen(about, ['HN', 'CL']).flatMap((source) => (source === 'HN' ? haynesDiagrams : chiltonDiagrams)(about));

const searches: Record<TechDocType, (about: DocumentQuestion) => TechDocResult[]> = {
  REPAIR_MANUAL: manuals,
  BULLETIN: bulletins,
  OBD: troubleCodes,
  COMPONENT_LOCATION: locations,
  DIAGRAM: diagrams,
};

export const findDocuments = (types: string[], about: DocumentQuestion): TechDocResult[] =>
  Object.entries(searches).flatMap(([type, find]) => (types.includes(type) ? find(about) : []));

/** Of the sources that have such documents those that were chosen, else the usual ones. */
function chosen({ sources }: DocumentQuestion, offered: TechDocSource[], usual = offered): TechDocSource[] {
  return sources.length ? offered.filter((source) => sources.includes(source)) : usual;
}
