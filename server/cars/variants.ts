/*
 * Turns the catalogue's texts into cars in two stages. readCatalogue splits them into variants,
 * each one trim with one engine over the years of a generation, and carsOf then unfolds a variant
 * into the single cars of one model year, a car for each mix of body, transmission and drive.
 * Parsing happens only in the first stage; the second combines what was read with the tables for
 * bodies and countries. The texts are not validated on the way, so a code, body or separator that
 * doesn't match shows up only as undefined values or an error later.
 */
import { bodies, catalogue, countries, lastYear } from './catalogue.ts';

interface Engine {
  /**
   * Must be unique within its make: the trims refer to it, and the lookup takes the first match.
   */
  readonly engineCode: string;
  readonly engineConfiguration: string;
  readonly engineCylinders: string;
  readonly engineSize: string;
  /**
   * Gasoline unless the engine's text ends in another word, such as Diesel, Hybrid or Electric.
   */
  readonly engineType: string;
  readonly horsePower: string;
}

/** One way in which a car was sold. An electric car has neither cylinders nor engine size. */
export interface CarConfiguration extends Engine {
  /**
   * The model year followed by ten digits of hash, so it is the same after each start without
   * being stored.
   */
  readonly id: number;
  readonly modelYear: number;
  readonly modelMake: string;
  readonly modelName: string;
  readonly modelTrim: string;
  /**
   * Taken from the body's entry in bodies, as the number of doors is; the trim has its own field.
   */
  readonly submodel: string;
  readonly driveType: string;
  readonly transmissionType: string;
  readonly transmissionSpeeds: string;
  readonly numberDoors: string;
  /**
   * Looked up by the first character of the VIN, so cars of one make can differ: WBAVL and 5UXWX
   * are both BMWs.
   */
  readonly madeIn: string;
  /** The first eight characters of its VINs. */
  readonly vinStart: string;
  /** The first year of its generation. */
  readonly builtSince: number;
}

/** A trim with one engine, over the years of a generation. */
export interface Variant {
  make: string;
  model: string;
  trim: string;
  /**
   * Consecutive and ascending, the first being the start of the generation. The variants of a
   * generation share this one array, so it must not be changed in place.
   */
  years: number[];
  /** What the texts of a filter are compared with. */
  keys: { year: string[]; make: string[]; model: string[]; trim: string[] };
  /**
   * The same object in all variants of the make that use this engine.
   */
  engine: Engine;
  /**
   * One character for the engine's position in its make's list, which becomes the eighth of the
   * VIN.
   */
  engineSign: string;
  /** The beginning of the VIN that tells the model. */
  vin: string;
  /**
   * Bodies, transmissions and drives are alternatives that combine freely. Where a trim has only
   * some of the mixes, the catalogue needs a separate group for it.
   */
  bodies: string[];
  transmissions: string[];
  drives: string[];
}

/**
 * The characters a VIN may contain: I, O and Q are left out because they look like 1 and 0. There
 * are 33, and their order matters, since an engine's sign is picked by position.
 */
const vinCharacters = 'ABCDEFGHJKLMNPRSTUVWXYZ0123456789';

/**
 * Parses the whole catalogue anew at each call and returns fresh variants, in the order of the
 * catalogue. The engines of a make are read first because its generations refer to them.
 */
export function readCatalogue(): Variant[] {
  return Object.entries(catalogue).flatMap(([make, { engines, models }]) => {
    const makeEngines = engines.split(',').map(readEngine);
    // The lookahead splits before a line that starts with a year and a hyphen but leaves the year
    // in the piece. Other line breaks are just wrapping and stay inside their generation.
    return Object.entries(models).flatMap(([model, generations]) =>
      generations
        .trim()
        .split(/\n\s*(?=\d{4}-)/)
        .flatMap((generation) => readGeneration(make, model, generation, makeEngines)),
    );
  });
}

/**
 * Reads one entry such as "BKH V6 3.2 255": configuration V, 6 cylinders, size 3.2, 255
 * horsepower, Gasoline. The trim removes the line break left where the list wraps; inside the
 * entry, single spaces are required.
 */
function readEngine(text: string): Engine {
  const [engineCode, layout, size, horsePower, engineType = 'Gasoline'] = text.trim().split(' ');
  // The electric "APP E - 201 Electric" has a layout of one letter, so its cylinders become an
  // empty string, and the hyphen keeps the later words in their positions while the size becomes
  // empty too.
  return {
    engineCode,
    engineConfiguration: layout[0],
    engineCylinders: layout.slice(1),
    engineSize: size === '-' ? '' : size,
    engineType,
    horsePower,
  };
}

/**
 * Makes one variant for each pair of engine and trim in each group. "2.0T, 2.0T Premium = BPY/CCTA
 * M6/A6" gives four, each with both transmissions.
 */
function readGeneration(make: string, model: string, generation: string, engines: Engine[]): Variant[] {
  // Splits at the first colon followed by white space. The capture group keeps the rest of the
  // text as the second element, and the s flag lets it run over wrapped lines; without it the
  // later groups would be cut off.
  const [head, groups] = generation.split(/:\s(.*)/s);
  const [span, vin, bodyNames, usualDrives] = head.split(' ');
  // An open span such as "2022-" leaves an empty second half, which Number turns into 0, so
  // lastYear takes its place.
  const [from, to] = span.split('-').map((year) => Number(year) || lastYear);
  // Both ends count: 2006-2013 gives 2013 - 2006 + 1 = 8 years.
  const years = Array.from({ length: to - from + 1 }, (_, place) => from + place);

  return groups.split(/;\s+/).flatMap((group) => {
    const [trims, powertrain] = group.split(/\s=\s+/);
    // A group's own drives replace the usual ones rather than adding to them: the Audi A3 is FWD
    // in 2006, but "3.2 quattro = BKH A6 AWD" is AWD only.
    const [engineCodes, transmissions, drives = usualDrives] = powertrain.split(' ');
    return engineCodes.split('/').flatMap((code) => {
      // The position serves twice, for the engine itself and for its sign. The code must be in the
      // make's list: otherwise the position is -1, the engine is undefined and carsOf throws.
      const place = engines.findIndex((engine) => engine.engineCode === code);
      // The remainder lets the signs start again after 33 engines, so the 34th would share A with
      // the first. BKH is sixth in Audi's list, at position 5, and gets F.
      return trims.split(/,\s+/).map((trim) => ({
        make,
        model,
        trim,
        years,
        keys: {
          year: years.map(String),
          make: [make.toLowerCase()],
          model: [model.toLowerCase()],
          trim: [trim.toLowerCase()],
        },
        engine: engines[place],
        engineSign: vinCharacters[place % vinCharacters.length],
        vin,
        bodies: bodyNames.split('/'),
        transmissions: transmissions.split('/'),
        drives: drives.split('/'),
      }));
    });
  });
}

/**
 * Gives the cars of one model year. The year isn't compared with the variant's years, so callers
 * pass one of those, as carsAt does. The BMW 335i of 2006 with N54B30 has three bodies, two
 * transmissions and one drive, which makes six cars.
 */
export function carsOf(variant: Variant, modelYear: number): CarConfiguration[] {
  const { make, model, trim, engine, vin } = variant;
  return variant.bodies.flatMap((body) => {
    const { submodel, numberDoors, vinSigns } = bodies[body];
    // Padding brings the five characters of the catalogue to six; the body's sign and the engine's
    // sign follow. The body's sign changes with model year 2010, so a generation of 2006-2013 has
    // two beginnings for the same body and engine. Trim, transmission and drive leave no trace
    // here, so cars that differ only in these share a beginning.
    const vinStart = vin.padEnd(6, '0') + vinSigns[modelYear < 2010 ? 0 : 1] + variant.engineSign;
    // The id covers what tells the cars of a year apart, but not the engine's figures: correcting
    // a horsepower keeps the id, while renaming a trim or an engine code changes it. A
    // transmission such as A6 is split into type A and 6 speeds.
    return variant.transmissions.flatMap((transmission) =>
      variant.drives.map((driveType) => ({
        id: makeId(modelYear, [make, model, trim, body, engine.engineCode, transmission, driveType].join()),
        modelYear,
        modelMake: make,
        modelName: model,
        modelTrim: trim,
        submodel,
        ...engine,
        driveType,
        transmissionType: transmission[0],
        transmissionSpeeds: transmission.slice(1),
        numberDoors,
        madeIn: countries[vin[0]],
        vinStart,
        builtSince: variant.years[0],
      })),
    );
  });
}

/** Made from what the car is (FNV-1a), so that it stays when the catalogue grows. */
function makeId(modelYear: number, text: string): number {
  // Math.imul multiplies in 32 bits; an ordinary product would exceed the integers a number holds
  // exactly and lose its low bits, giving other hashes.
  let hash = 0x811c9dc5;
  for (let place = 0; place < text.length; place++) hash = Math.imul(hash ^ text.charCodeAt(place), 0x01000193);
  // The shift makes the hash unsigned, at most 4294967295, which fits below the factor of ten
  // digits. So ids of different years can't collide, a 2006 car lies between 20060000000000 and
  // 20070000000000, and the sum stays an exact integer.
  return modelYear * 10 ** 10 + (hash >>> 0);
}
