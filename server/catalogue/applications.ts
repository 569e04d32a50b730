import { allVariants, type CarConfiguration, carsOf, type Variant } from '../cars/cars.ts';
import { fits, fluids, type Kind, valueFor } from './records.ts';
import { furtherTires, type Size, sizeOf, sizes } from './sizes.ts';

/** The cars that one part is made for: a generation of a model, or all of a make with one engine. */
interface Group {
  place: number;
  variants: Variant[];
}

/** What sets the price of a part beside its grade. */
export interface Level {
  /** That of a `Size`. */
  share: number;
  isLuxury: boolean;
}

/** How many groups part numbers can tell apart. */
export const PLACES = 10_000;

let groups: { byName: Map<string, Group>; byPlace: Group[] } | undefined;

/** A group's place comes from its name, the next one where another stands: it stays when cars are added. */
function allGroups() {
  if (groups) return groups;
  groups = { byName: new Map(), byPlace: [] };
  const { byName, byPlace } = groups;
  for (const variant of allVariants()) {
    const { make, model, years, engine } = variant;
    for (const name of [`${make} ${model} ${years[0]}`, `${make} ${engine.engineCode}`]) {
      const known = byName.get(name);
      if (known) {
        known.variants.push(variant);
        continue;
      }
      let place = placeOf(name);
      while (byPlace[place]) place = (place + 1) % PLACES;
      byName.set(name, (byPlace[place] = { place, variants: [variant] }));
    }
  }
  return groups;
}

/** Spreads names evenly (FNV-1a). */
export function placeOf(name: string): number {
  let hash = 0x811c9dc5;
  for (let place = 0; place < name.length; place++) hash = Math.imul(hash ^ name.charCodeAt(place), 0x01000193);
  return (hash >>> 0) % PLACES;
}

/** By what any car can tell which one of a common part it takes. */
const sized: Record<string, keyof Size> = {
  tire: 'tire',
  'wiper-blade': 'wipers',
  battery: 'coldCranking',
};
const fluidsOf = new Map<string, (typeof fluids)[number][]>();
for (const fluid of fluids) {
  for (const kind of fluid.kinds) fluidsOf.set(kind, [...(fluidsOf.get(kind) ?? []), fluid]);
}

/** What a common part can be; its place here tells it apart. */
const choices = new Map<string, string[]>();
function choicesOf({ id, name }: Kind): string[] {
  let known = choices.get(id);
  if (!known) {
    const field = sized[id];
    const texts = field
      ? [
          ...Object.values(sizes).map((size) => String(size[field])),
          ...(id === 'tire' ? Object.keys(furtherTires) : []),
        ]
      : (fluidsOf.get(id) ?? []).flatMap(({ kinds, specification, specifications = [] }) =>
          [specification, ...specifications.map(({ value }) => value)]
            // Of several kinds each is called after its own: "Engine oil 0W-20".
            .filter((text) => kinds.length === 1 || name.includes(` ${text.split(',')[0]}`)),
        );
    choices.set(id, (known = texts.length ? [...new Set(texts)] : ['']));
  }
  return known;
}

function choiceFor({ id }: Kind, car: CarConfiguration): string {
  const field = sized[id];
  if (field) return String(sizeOf(car)[field]);
  const fluid = fluidsOf.get(id)?.find((fluid) => fits(fluid.fits, car));
  return fluid ? valueFor(car, fluid.specification, fluid.specifications) : '';
}

export const levelOf = (car: CarConfiguration): Level => ({ share: sizeOf(car).share, isLuxury: fits('luxury', car) });

const groupFor = ({ madeFor }: Kind, { modelMake, modelName, builtSince, engineCode }: CarConfiguration) =>
  allGroups().byName.get(
    madeFor === 'engine' ? `${modelMake} ${engineCode}` : `${modelMake} ${modelName} ${builtSince}`,
  )!;

/** All cars with one place take the same part of a kind. */
export const placeFor = (kind: Kind, car: CarConfiguration): number =>
  kind.madeFor === 'any' ? choicesOf(kind).indexOf(choiceFor(kind, car)) : groupFor(kind, car).place;

/** Undefined where there is none such. */
export function placeOfChoice(kind: Kind, choice: string): number | undefined {
  const place = choicesOf(kind).indexOf(choice);
  return place < 0 ? undefined : place;
}

/** What tells this part from others of its kind: a size, or the specification of a fluid. */
export const choiceAt = (kind: Kind, place: number): string =>
  kind.specification ?? (kind.madeFor === 'any' ? choicesOf(kind)[place] : '');

/** None where there is no such part. */
export function levelAt(kind: Kind, place: number): Level | undefined {
  if (kind.madeFor === 'any') {
    if (place >= choicesOf(kind).length) return undefined;
    const { share } = Object.values(sizes)[place] ?? { share: furtherTires[choiceAt(kind, place)] };
    return { share: sized[kind.id] ? share : 0, isLuxury: false };
  }
  const car = carsAt(kind, place).next().value;
  return car && levelOf(car);
}

/** The cars that take a part made for a model or an engine, as long as they are asked for. */
export function* carsAt(kind: Kind, place: number): Generator<CarConfiguration, undefined> {
  const group = allGroups().byPlace[place];
  for (const variant of group?.variants ?? []) {
    for (const year of variant.years) {
      for (const car of carsOf(variant, year)) {
        // An engine may stand at the place that a part for a model names.
        if (groupFor(kind, car) !== group) return;
        if (fits(kind.fits, car)) yield car;
      }
    }
  }
}
