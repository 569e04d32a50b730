import type { CodeRepairInformation, ServiceManual, SpecificationCategory, SpecificationLine } from '#model/techdoc';
import sharp from 'sharp';
import { type CarConfiguration, carOf, carsLike } from '../cars/cars.ts';
import { codeFor } from '../catalogue/codes.ts';
import { exampleNote } from '../catalogue/example.ts';
import { type CarJob, jobFor } from '../catalogue/jobs.ts';
import { manualFor } from '../catalogue/manuals.ts';
import { pictureFile } from '../catalogue/pictures.ts';
import { type ComponentPlace, placesFor } from '../catalogue/places.ts';
import { type Reading, readingsFor } from '../catalogue/specifications.ts';
import { text } from '../frame/fields.ts';
import { escapeHtml } from '../frame/html.ts';
import type { Call } from '../frame/resource.ts';

const carFields = {
  modelYear: text,
  modelMake: text,
  modelName: text,
  modelTrim: text,
  /** Such as "1.5 I4" or "I4 1.5L". */
  engine: text,
  engineCode: text,
  engineSize: text,
  engineCylinders: text,
  submodel: text,
  transmissionType: text,
  driveType: text,
};

/** The car that a technical screen is about: a customer's with all that is known of it, or a model looked up. */
export function carIn(call: Call): CarConfiguration | undefined {
  const { modelYear, engine, ...vehicle } = call.record(carFields);
  const [size] = engine.match(/(?<!\d)\d+\.\d+/) ?? [];
  const [, cylinders] = engine.match(/[A-Z](\d+)/i) ?? [];
  return carOf({
    ...vehicle,
    modelYear: Number(modelYear) || null,
    ...(size && { engineSize: size }),
    ...(cylinders && { engineCylinders: cylinders }),
  });
}

export const engineOf = ({ engineConfiguration, engineCylinders, engineSize, engineType }: CarConfiguration) =>
  engineSize ? `${engineConfiguration}${engineCylinders} ${engineSize}L` : engineType;

/** "Oxygen sensor, upstream" is an oxygen sensor, and so is a "front oxygen sensor". */
const thing = (name: string) => name.toLowerCase().split(',')[0].replace(/s$/, '');
const isSame = (one: string, other: string) =>
  ` ${thing(one)}`.endsWith(` ${thing(other)}`) || ` ${thing(other)}`.endsWith(` ${thing(one)}`);

const said = ({ name, text }: Reading) => `${name.join(', ')}: ${text}`;

const readingsOf = ({ name }: ComponentPlace, car: CarConfiguration) =>
  readingsFor(car).filter((reading) => isSame(name, reading.name[0]));

/** How firmly a component is held, and whatever else is measured at it. */
export const readingsAt = (place: ComponentPlace, car: CarConfiguration): string[] => readingsOf(place, car).map(said);

/** "Oxygen sensor, upstream · Torque: 42 N·m (31 ft-lb)" */
export const placeWithReadings = (place: ComponentPlace, car: CarConfiguration): string =>
  [place.name, ...readingsOf(place, car).map(({ name, text }) => `${name.slice(1).join(', ')}: ${text}`)].join(' · ');

/** What a job is about, as it stands in the car. */
function placeOf({ path, parts }: CarJob, car: CarConfiguration): ComponentPlace | undefined {
  const [main] = parts;
  return placesFor(car).find(({ name }) => isSame(name, path[2]) || (main && isSame(name, main.part.name)));
}

/** Of the part that the job is about; the others are used up on the way. */
const partPlaces = ({ parts: [main] }: CarJob) => (main ? [`${main.part.name}: ${main.part.place}`] : []);

/** Where the parts are and how tight they sit comes first: it is what most look for. */
export function manualWithPlace(id: string, car: CarConfiguration, language: string): ServiceManual | undefined {
  const manual = manualFor(id, car, language);
  const job = jobFor(id, car);
  if (!manual || !job) return undefined;
  // Another engine of the model takes other parts, and another oil.
  const engine = [engineOf(car), car.engineSize && car.engineType].filter(Boolean).join(', ');
  const documents = (placeOf(job, car)?.points ?? []).map(({ id, caption }) => ({ id, code: id, caption }));
  const intro = partPlaces(job).join('\n');
  const outro = job.readings.map(said).join('\n');
  const own = intro || outro ? [{ documents, data: { intro, steps: [], outro } }] : [];
  return { displayName: `${manual.displayName} (${engine})`, procedures: [...own, ...manual.procedures] };
}

// Torques and clearances

/** Takes no room, and sorts the note behind all names. */
const NOTE_SIGN = '\u200B';

export const specificationPanels = (car: CarConfiguration): SpecificationCategory[] =>
  [...new Set(readingsFor(car).map(({ panel }) => panel))].sort().map((name) => ({ id: name, name }));

/** Without an engine a model has the lines of each one that it was sold with. */
export function specificationLines(call: Call, panel: string): SpecificationLine[] {
  const car = carIn(call);
  if (!car) return [];
  const { engine } = call.body<{ engine: string }>();
  const others = engine ? [] : carsLike(car).filter(({ engineCode }) => engineCode !== car.engineCode);
  const cars = [...new Map([car, ...others].map((each) => [each.engineCode, each])).values()];
  const lines = cars.flatMap((each) =>
    readingsFor(each)
      .filter((reading) => reading.panel === panel)
      .map(({ name, value, min, max, unit, text }): SpecificationLine => {
        // A torque in foot-pounds, too.
        const unitOfMeasure = value === undefined ? unit : text.slice(`${value} `.length);
        const engine = engineOf(each);
        return {
          nameParts: name,
          value,
          minValue: min,
          maxValue: max,
          unitOfMeasure,
          subModel: each.modelTrim,
          engine,
        };
      }),
  );
  const whole = { subModel: car.modelTrim, engine: engineOf(car) };
  if (lines.some(({ nameParts }) => nameParts[0] === 'Wheel nuts')) {
    lines.push({ nameParts: ['Wheel nuts', 'Tightening order'], documentId: 'step-crosswise', ...whole });
  }
  return [...lines, { nameParts: [NOTE_SIGN + exampleNote(call.worker.language)], ...whole }];
}

// Pictures

const MARGIN = 32;

const drawn = new Map<string, Promise<Buffer | undefined>>();

/** Drawing takes its time, and there are only so many pictures. */
function once(name: string, draw: () => Promise<Buffer | undefined>): Promise<Buffer | undefined> {
  const known = drawn.get(name);
  if (known) return known;
  const picture = draw();
  drawn.set(name, picture);
  const forget = () => drawn.delete(name);
  picture.then((found) => found ?? forget(), forget);
  return picture;
}

const plainPicture = (id: string) => once(id, () => pictureFile(id));

/** A picture with texts above it and the note below, as the provider's own sheets have them, to be read on a phone. */
async function sheet(picture: Buffer, texts: string[], language: string): Promise<Buffer> {
  const { width, height } = await sharp(picture).metadata();
  const lines = [...texts, exampleNote(language)];
  const longest = Math.max(...lines.map(({ length }) => length));
  const size = Math.min(width / 36, (width - 2 * MARGIN) / longest / 0.55);
  const line = Math.round(size * 1.4);
  const top = texts.length * line + (texts.length && MARGIN);
  const written = lines.map((text, place) => {
    const y = place < texts.length ? (place + 1) * line : top + height + size;
    const weight = texts.length && !place ? 600 : 400;
    return `<text x="${MARGIN}" y="${y}" font-weight="${weight}">${escapeHtml(text)}</text>`;
  });
  const page = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${top + height + line}"
    font-family="Inter,Arial,sans-serif" font-size="${size}" fill="#17212b">${written.join('')}</svg>`;
  return sharp(Buffer.from(page))
    .flatten({ background: '#fff' })
    .composite([{ input: picture, left: 0, top }])
    .png({ palette: true })
    .toBuffer();
}

/** Figures belong to a manual, which has the note itself. */
export function pictureWithNote(id: string, language: string): Promise<Buffer | undefined> {
  if (/^(step|part)-/.test(id)) return plainPicture(id);
  return once(`${id} ${exampleNote(language)}`, async () => {
    const picture = await plainPicture(id);
    return picture && sheet(picture, [], language);
  });
}

/** For each cause of a code where the part sits, and how tight. */
export async function codeRepairs(
  code: string,
  car: CarConfiguration,
  language: string,
): Promise<CodeRepairInformation> {
  const jobs = (codeFor(code, car)?.causes ?? []).flatMap(({ job }) => jobFor(job.id, car) ?? []);
  const sheets = jobs.map(async (job) => {
    const [point] = placeOf(job, car)?.points ?? [];
    const picture = point && (await plainPicture(point.id));
    if (!picture) return [];
    const texts = [job.path[2], ...partPlaces(job), ...job.readings.map(said)];
    return [{ body: (await sheet(picture, texts, language)).toString('base64') }];
  });
  return { documents: (await Promise.all(sheets)).flat() };
}
