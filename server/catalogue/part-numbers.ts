import { placeOf, PLACES } from './applications.ts';
import { categories, type Grade, gradeNames, grades, type Kind, kinds, type Maker, makers } from './records.ts';

/** All that a part's number tells. */
export interface Sort {
  maker: Maker;
  kind: Kind;
  grade: Grade;
  /** That of its application. */
  place: number;
}

const parentOf = new Map(categories.map(({ id, parent }) => [id, parent]));
const isMadeBy = ({ categories: own }: Maker, { category }: Kind) =>
  own.includes(category) || own.includes(parentOf.get(category)!);
/** A kind's place among the maker's stands in the number: new kinds go to the end. */
const kindsOf = new Map(makers.map((maker) => [maker, kinds.filter((kind) => isMadeBy(maker, kind))]));
const gradesOf = new Map(grades.map(({ id, ...choice }) => [id, choice]));

const isMade = (maker: Maker, kind: Kind, grade: Grade) =>
  maker.grades.includes(grade) && !!gradesOf.get(kind.grades)![grade] && isMadeBy(maker, kind);

/** Who makes a kind, from the cheapest grade to the best. */
export const offeredAs = (kind: Kind): Pick<Sort, 'maker' | 'grade'>[] =>
  gradeNames.flatMap((grade) =>
    makers.filter((maker) => isMade(maker, kind, grade)).map((maker) => ({ maker, grade })),
  );

/** A maker goes by its key, its name or its full name. */
export function makersNamed(manufacturer: string): Maker[] {
  const wanted = manufacturer.toLowerCase();
  return wanted ? makers.filter(({ id, fullName }) => id === wanted || fullName.toLowerCase() === wanted) : makers;
}

// A maker counts its parts

/** What it has for one car doesn't end up with nearly one number. */
const shiftOf = (maker: Maker, series: number) => placeOf(`${maker.id} ${series}`);

function countOf({ maker, kind, grade, place }: Sort): number {
  const series = kindsOf.get(maker)!.indexOf(kind) * gradeNames.length + gradeNames.indexOf(grade);
  return series * PLACES + ((place + shiftOf(maker, series)) % PLACES);
}

function sortAt(maker: Maker, count: number): Sort | undefined {
  const series = Math.floor(count / PLACES);
  const kind = kindsOf.get(maker)![Math.floor(series / gradeNames.length)];
  const grade = gradeNames[series % gradeNames.length];
  if (!kind || !isMade(maker, kind, grade)) return undefined;
  return { maker, kind, grade, place: ((count % PLACES) + PLACES - shiftOf(maker, series)) % PLACES };
}

// Its numbers

const signs: Record<string, string> = { '#': '0123456789', '?': 'ABCDEFGHJKLMNPRSTUVWXYZ' };
/** Numbers are told apart without blanks and dashes. */
const plain = (number: string) => number.toUpperCase().replace(/[^A-Z0-9#?]/g, '');

export function numberOf(sort: Sort): string {
  let rest = countOf(sort);
  return sort.maker.partNumber.replace(/[#?]/g, (sign) => {
    const choice = signs[sign];
    const picked = choice[rest % choice.length];
    rest = Math.floor(rest / choice.length);
    return picked;
  });
}

export function readNumber(maker: Maker, text: string): Sort | undefined {
  const number = plain(text);
  const pattern = plain(maker.partNumber);
  if (number.length !== pattern.length) return undefined;
  let count = 0;
  let unit = 1;
  for (const [place, sign] of [...pattern].entries()) {
    const choice = signs[sign] ?? sign;
    const picked = choice.indexOf(number[place]);
    if (picked < 0) return undefined;
    count += picked * unit;
    unit *= choice.length;
  }
  return sortAt(maker, count);
}

/** More of a maker's numbers aren't tried: then the beginning says too little about it. */
const MOST = 3000;

/** What a number that begins so can be. */
export function* sortsFrom(maker: Maker, typed: string): Generator<Sort, undefined> {
  const pattern = plain(maker.partNumber);
  const beginning = plain(typed);
  if (![...beginning].every((sign, place) => (signs[pattern[place]] ?? pattern[place])?.includes(sign))) return;
  let tried = 0;
  for (const number of endings(beginning, pattern)) {
    const sort = readNumber(maker, number);
    if (sort) yield sort;
    if (tried++ > MOST) return;
  }
}

/** The last sign runs fastest. */
function* endings(number: string, pattern: string): Generator<string, undefined> {
  const sign = pattern[number.length];
  if (!sign) yield number;
  else for (const next of signs[sign] ?? sign) yield* endings(number + next, pattern);
}

// The bars on its boxes

export function barcodeOf(sort: Sort): string {
  const digits = `8${String(makers.indexOf(sort.maker)).padStart(2, '0')}${String(countOf(sort)).padStart(8, '0')}`;
  const sum = [...digits].reduce((total, digit, place) => total + Number(digit) * (place % 2 ? 1 : 3), 0);
  return `${digits}${(10 - (sum % 10)) % 10}`;
}

/** What stands between the first and the last digit. */
function sortWithin(digits: string): Sort | undefined {
  const [, place, count] = /^(\d\d)(\d{8})$/.exec(digits) ?? [];
  // Most boxes of the world are of other makers.
  const maker = makers.at(Number(place));
  return place && maker ? sortAt(maker, Number(count)) : undefined;
}

/** Some scanners and phones put zeros in front. */
export function readBarcode(scanned: string): Sort | undefined {
  const code = scanned.trim().replace(/^0+/, '');
  const sort = sortWithin(code.slice(1, -1));
  return sort && barcodeOf(sort) === code ? sort : undefined;
}

/** A device's camera hands on a code without its ends. */
export function readCamera(piece: string): Sort | undefined {
  const sort = sortWithin(piece.slice(-10));
  return sort && barcodeOf(sort).includes(piece) ? sort : undefined;
}
