import { expect, it } from 'vitest';
import { findCars } from '../cars/cars.ts';
import { levelOf } from './applications.ts';
import { nameOfJob, quantityFor } from './jobs.ts';
import { costOf } from './parts.ts';
import {
  bulletins,
  carRules,
  categories,
  codes,
  type Condition,
  fits,
  fluids,
  gradeNames,
  grades,
  jobs,
  kinds,
  makers,
  matches,
  namesAbroad,
  specs,
  valueFor,
} from './records.ts';

/** Trims don't matter here. */
const cars = [
  ...new Map(
    findCars({}).map((car) => {
      const { modelYear, modelMake, modelName, engineCode, driveType, transmissionType, submodel } = car;
      return [[modelYear, modelMake, modelName, engineCode, driveType, transmissionType, submodel].join(), car];
    }),
  ).values(),
];
const ids = (rows: readonly { id: string }[]) => new Set(rows.map(({ id }) => id));
const known = {
  category: ids(categories),
  rule: ids(carRules),
  grade: ids(grades),
  kind: ids(kinds),
  spec: ids(specs),
  job: ids(jobs),
};
const tables = { categories, carRules, grades, kinds, specs, jobs, fluids, bulletins, makers };
const all = { ...tables, codes };

const carsBy = new Map<string | undefined, Set<(typeof cars)[number]>>();
function carsOf(rule?: string) {
  if (!carsBy.has(rule)) carsBy.set(rule, new Set(cars.filter((car) => fits(rule, car))));
  return carsBy.get(rule)!;
}
const kindOf = new Map(kinds.map((kind) => [kind.id, kind]));
const jobOf = new Map(jobs.map((job) => [job.id, job]));
const nameOf = (car: (typeof cars)[number]) =>
  `${car.modelYear} ${car.modelMake} ${car.modelName} ${car.engineCode} ${car.driveType}`;

const missing = (kind: keyof typeof known, used: (string | undefined)[], where: string) =>
  used.filter((id) => id !== undefined && !known[kind].has(id)).map((id) => `${where}: no ${kind} ${id}`);
const repeated = (texts: string[]) => texts.filter((text, place) => texts.indexOf(text) !== place);
const outside = (value: number, from: number, to: number) => !(value >= from && value <= to);

/** The cars for which not exactly one of the kinds fits. */
const notOne = (someKinds: string[], rule?: string) =>
  [...carsOf(rule)]
    .filter((car) => someKinds.filter((kind) => carsOf(kindOf.get(kind)!.fits).has(car)).length !== 1)
    .slice(0, 3)
    .map((car) => `${someKinds.join(', ')}: ${nameOf(car)}`);

function conditionsIn(value: unknown): Condition[] {
  if (Array.isArray(value)) return value.flatMap(conditionsIn);
  if (!value || typeof value !== 'object') return [];
  return Object.entries(value).flatMap(([key, inner]) =>
    key === 'when'
      ? [inner as Condition]
      : key === 'any' || key === 'cars'
        ? (inner as Condition[])
        : conditionsIn(inner),
  );
}

// prettier-ignore
const realMakers = [
  'ACDelco', 'Aisin', 'Akebono', 'Anco', 'Beck', 'Bilstein', 'Bosal', 'Bosch', 'Brembo', 'Bridgestone', 'Cardone', 'Castrol',
  'Centric', 'Champion', 'Continental', 'Cooper Tire', 'CRC', 'Dayco', 'Delphi', 'Denso', 'DieHard', 'Dorman', 'Duralast',
  'Eaton', 'Edelbrock', 'Exedy', 'Fel-Pro', 'Firestone', 'Fram', 'Garrett', 'Gates', 'Goodyear', 'Hankook', 'Hayden',
  'Hella', 'Hitachi', 'Interstate', 'Koyo', 'KYB', 'Lucas', 'Luk', 'MagnaFlow', 'Mahle', 'Mann', 'Michelin', 'Mevotech',
  'Mobil', 'Monroe', 'Moog', 'Mopar', 'Motorcraft', 'Motul', 'NGK', 'NTN', 'Optima', 'Osram', 'Peak', 'Pennzoil', 'Philips',
  'Pirelli', 'Prestone', 'Purolator', 'Rain-X', 'Raybestos', 'Sachs', 'Schrader', 'SKF', 'Spicer', 'Standard Motor', 'Stant',
  'Sylvania', 'Timken', 'Trico', 'TRW', 'TYC', 'Valeo', 'Valvoline', 'Wagner', 'Walker', 'WIX', 'Yokohama', 'Zerex',
];
const fieldLengths: Record<string, number> = { name: 70, meaning: 190, caution: 130, place: 70, words: 70, text: 60 };

const checks: [name: string, find: () => string[]][] = [
  [
    'Ids are short, plain and used once',
    () =>
      Object.entries(tables).flatMap(([table, rows]) => [
        ...repeated(rows.map(({ id }) => id)).map((id) => `${table}: ${id} twice`),
        ...rows
          .filter(({ id }) => !/^[a-z0-9]+(-[a-z0-9]+)*$/.test(id) || id.length > 45)
          .map(({ id }) => `${table}: ${id}`),
      ]),
  ],
  [
    'References exist',
    () => [
      ...categories.flatMap(({ id, parent }) => missing('category', [parent], id)),
      ...carRules.flatMap(({ id, except }) => missing('rule', except ?? [], id)),
      ...conditionsIn(all).flatMap((condition) => missing('rule', [condition.fits], JSON.stringify(condition))),
      ...kinds.flatMap(({ id, category, fits, grades }) => [
        ...missing('category', [category], id),
        ...missing('rule', [fits], id),
        ...missing('grade', [grades], id),
      ]),
      ...jobs.flatMap(({ id, fits, longer, parts, also, steps }) => [
        ...missing('rule', [fits, ...Object.keys(longer ?? {})], id),
        ...missing('kind', Object.keys(parts), id),
        ...missing('job', also ?? [], id),
        ...missing(
          'spec',
          [...steps.join().matchAll(/\{([^}]*)\}/g)].map(([, spec]) => spec),
          id,
        ),
      ]),
      ...codes.flatMap(({ code, fits, causes }) => [
        ...missing('rule', [fits], code),
        ...missing(
          'job',
          causes.map(({ job }) => job),
          code,
        ),
      ]),
      ...fluids.flatMap(({ id, fits, kinds }) => [...missing('rule', [fits], id), ...missing('kind', kinds, id)]),
      ...bulletins.flatMap(({ id, jobs }) => missing('job', jobs, id)),
      ...makers.flatMap(({ id, categories }) => missing('category', categories, id)),
    ],
  ],
  [
    'Every kind is used by a job',
    () => kinds.filter(({ id }) => !jobs.some(({ parts }) => id in parts)).map(({ id }) => id),
  ],
  [
    'Every spec is used by a job',
    () => specs.filter(({ id }) => !jobs.some(({ steps }) => steps.join().includes(`{${id}}`))).map(({ id }) => id),
  ],
  [
    'Every sub-category has kinds, and every kind stands in one',
    () => [
      ...categories
        .filter(({ id, parent }) => parent && !kinds.some(({ category }) => category === id))
        .map(({ id }) => id),
      ...kinds.filter(({ category }) => !categories.find(({ id }) => id === category)?.parent).map(({ id }) => id),
    ],
  ],
  [
    'Every condition and rule meets some cars',
    () => [
      ...conditionsIn(all)
        .filter((condition) => !cars.some((car) => matches(condition, car)))
        .map((condition) => JSON.stringify(condition)),
      ...carRules.filter(({ id }) => !carsOf(id).size || carsOf(id).size === cars.length).map(({ id }) => id),
    ],
  ],
  [
    'Every model and engine named in a condition exists',
    () =>
      conditionsIn(all).flatMap((condition) =>
        (['modelName', 'engineCode'] as const).flatMap((field) =>
          (condition[field] ?? [])
            .filter((value) => !cars.some((car) => car[field] === value && matches(condition, car)))
            .map((value) => `${value}: ${JSON.stringify(condition)}`),
        ),
      ),
  ],
  [
    'Every rule is used',
    () => {
      const text = JSON.stringify([
        kinds,
        jobs,
        codes,
        fluids,
        specs,
        bulletins,
        carRules.map(({ any, except }) => ({ any, except })),
      ]);
      return carRules.filter(({ id }) => id !== 'luxury' && !text.includes(`"${id}"`)).map(({ id }) => id);
    },
  ],
  [
    'Job paths have five levels and occur once',
    () => [
      ...repeated(jobs.map(({ path }) => path.join(' > '))),
      ...repeated(jobs.map(nameOfJob)),
      ...jobs.filter(({ path }) => path.length !== 5 || !path.slice(0, 4).every(Boolean)).map(({ id }) => id),
    ],
  ],
  [
    'Labor categories and trouble codes have names in every language',
    () => {
      const known = new Set([...categories, ...namesAbroad].map(({ name }) => name));
      return [...jobs.flatMap(({ path }) => path.slice(0, 2)), ...codes.map(({ name }) => name)].filter(
        (name) => !known.has(name),
      );
    },
  ],
  [
    'Hours are plausible on every car',
    () =>
      jobs.flatMap(({ id, hours, longer = {}, fits: rule }) =>
        [...carsOf(rule)]
          .map(
            (car) =>
              hours +
              Object.entries(longer).reduce((sum, [other, more]) => sum + (carsOf(other).has(car) ? more : 0), 0),
          )
          .filter((sum) => outside(sum, 0.1, 22) || sum > hours * 3 + 0.5)
          .slice(0, 1)
          .map((sum) => `${id}: ${sum}`),
      ),
  ],
  [
    'Parts of a job cost something and not too much on every car',
    () =>
      jobs.flatMap(({ id, fits: rule, parts }) => {
        const needed = Object.entries(parts).map(([kind, quantity]) => [kindOf.get(kind)!, quantity] as const);
        const some = [...carsOf(rule)].filter((_, place) => place % 40 === 0);
        const odd = some.find((car) =>
          needed.some(([kind, quantity]) => {
            const cost = carsOf(kind.fits).has(car)
              ? quantityFor(quantity, kind, car) * costOf(kind, levelOf(car), 'standard')
              : 1;
            return outside(cost, 0.5, 5000);
          }),
        );
        return odd ? [`${id}: ${nameOf(odd)}`] : [];
      }),
  ],
  [
    'Prices are plausible',
    () => [
      ...kinds
        .filter(
          ({ price, size, luxury }) => outside(price, 0.5, 3000) || outside(size, 1, 1.6) || outside(luxury, 1, 2.5),
        )
        .map(({ id }) => id),
      ...kinds.filter(({ core = 0, price }) => core > price).map(({ id }) => `${id}: core above price`),
      ...grades
        .filter(
          ({ economy, standard, premium }) =>
            outside(economy?.factor ?? 0.5, 0.3, 0.99) ||
            standard?.factor !== 1 ||
            outside(premium?.factor ?? 1.5, 1.01, 2),
        )
        .map(({ id }) => id),
    ],
  ],
  [
    'Each part of a job fits some of its cars, and each of its cars takes some part',
    () =>
      jobs.flatMap(({ id, fits: rule, parts }) => {
        const needed = Object.keys(parts).map((kind) => [kind, carsOf(kindOf.get(kind)!.fits)] as const);
        const bare = needed.length
          ? [...carsOf(rule)].find((car) => !needed.some(([, fitting]) => fitting.has(car)))
          : undefined;
        return [
          ...needed
            .filter(([, fitting]) => ![...carsOf(rule)].some((car) => fitting.has(car)))
            .map(([kind]) => `${id}: ${kind}`),
          ...(bare ? [`${id}: nothing for ${nameOf(bare)}`] : []),
        ];
      }),
  ],
  [
    "A job's main part fits all its cars",
    () =>
      jobs.flatMap(({ id, fits: rule, parts }) => {
        const main = kindOf.get(id);
        const without = main && id in parts ? [...carsOf(rule)].find((car) => !carsOf(main.fits).has(car)) : undefined;
        return without ? [`${id}: ${nameOf(without)}`] : [];
      }),
  ],
  [
    'Where a car has one of several, it has exactly one',
    () => [
      ...notOne(
        kinds.filter(({ category }) => category === 'engine-oil').map(({ id }) => id),
        'combustion',
      ),
      ...notOne(['brake-pads-rear', 'brake-shoes']),
      ...notOne(['steering-rack', 'steering-rack-electric']),
      ...notOne(['timing-belt-kit', 'timing-chain-kit'], 'timing-drive'),
      ...notOne(['ignition-coil', 'coil-pack'], 'gasoline'),
      ...notOne(['refrigerant-134a', 'refrigerant-1234yf']),
      ...notOne(['ac-compressor', 'ac-compressor-electric']),
      ...notOne(['atf', 'cvt-fluid', 'manual-oil'], 'combustion'),
    ],
  ],
  [
    'Every car with a code has a likely cause',
    () =>
      codes.flatMap(({ code, fits: rule, causes }) => {
        const fitting = causes.map(({ job }) => carsOf(jobOf.get(job)?.fits));
        const without = [...carsOf(rule)].find((car) => !fitting.some((some) => some.has(car)));
        return [
          ...(without ? [`${code}: ${nameOf(without)}`] : []),
          ...causes
            .filter((_, place) => ![...carsOf(rule)].some((car) => fitting[place].has(car)))
            .map(({ job }) => `${code}: ${job} never fits`),
        ];
      }),
  ],
  [
    'Codes are well formed and known once',
    () => [
      ...codes.filter(({ code }) => !/^[PCBU][0-3][0-9A-F]{3}$/.test(code)).map(({ code }) => code),
      ...repeated(codes.map(({ code }) => code)),
      ...repeated(
        codes.filter(({ fits }) => !carRules.find(({ id }) => id === fits)?.any?.[0].modelMake).map(({ name }) => name),
      ),
      ...codes
        .filter(({ causes, tests, symptoms }) => !causes.length || tests.length < 1 || !symptoms.length)
        .map(({ code }) => code),
    ],
  ],
  [
    "A bulletin's jobs fit its cars",
    () =>
      bulletins.flatMap(({ id, cars: conditions, jobs }) => {
        const meant = cars.filter((car) => conditions.some((condition) => matches(condition, car)));
        return jobs
          .filter((job) => !meant.some((car) => carsOf(jobOf.get(job)?.fits).has(car)))
          .map((job) => `${id}: ${job}`);
      }),
  ],
  [
    'Every grade of every kind has a maker, every maker a kind',
    () => {
      const makes = ({ categories: own }: (typeof makers)[number], category: string) =>
        own.includes(category) || own.includes(categories.find(({ id }) => id === category)!.parent!);
      return [
        ...kinds.flatMap(({ id, category, grades: choice }) =>
          gradeNames
            .filter((grade) => grades.find(({ id }) => id === choice)![grade])
            .filter((grade) => !makers.some((maker) => maker.grades.includes(grade) && makes(maker, category)))
            .map((grade) => `${id}: ${grade}`),
        ),
        ...makers.filter((maker) => !kinds.some(({ category }) => makes(maker, category))).map(({ id }) => id),
      ];
    },
  ],
  [
    'Fluids are plausible and sold in their own unit',
    () =>
      fluids.flatMap(({ id, unit, kinds: sold, fits: rule, capacity, capacities }) => [
        ...sold
          .filter((kind) => kindOf.get(kind)!.perCar === 'capacity' && ![unit, 'GA'].includes(kindOf.get(kind)!.unit))
          .map((kind) => `${id}: ${kind}`),
        ...[...carsOf(rule)]
          .filter((car) => outside(valueFor(car, capacity, capacities), 0.5, 40))
          .slice(0, 1)
          .map((car) => `${id}: ${nameOf(car)}`),
      ]),
  ],
  [
    'Jobs have 4 to 9 steps, and texts are short',
    () => [
      ...jobs.filter(({ steps }) => outside(steps.length, 4, 9)).map(({ id, steps }) => `${id}: ${steps.length} steps`),
      ...jobs.flatMap(({ id, steps }) => steps.filter((step) => step.length > 150).map((step) => `${id}: ${step}`)),
      ...Object.values(all).flatMap((rows) =>
        rows.flatMap((row) =>
          Object.entries(row)
            .filter(([field, text]) => typeof text === 'string' && text.length > (fieldLengths[field] ?? 170))
            .map(([, text]) => text),
        ),
      ),
    ],
  ],
  [
    'No real maker of parts is named',
    () => {
      const text = JSON.stringify(all);
      return realMakers.filter((name) => new RegExp(`\\b${name}\\b`).test(text));
    },
  ],
];

it.each(checks)('%s', (_name, find) => {
  expect(find()).toEqual([]);
});
