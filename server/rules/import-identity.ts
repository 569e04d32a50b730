import { fold } from '#model/names';
import { type Owner, realPhone } from '#model/owner';
import type { Vehicle } from '#model/vehicle';
import { plateKey } from '../frame/texts.ts';

// Whose a row is. What is stored at the wrong place stays there for good, so a weak sign decides nothing.

/** What people write where they know nothing. */
const NOTHING =
  /^(#?n\/a|n\.a\.?|n\/d|s\/n|none|null|nil|temp(orary)?|unknown|tb[ad]|pending|(no|sin|sem) ?(tag|plates?|placas?|vin|phone|telefon[eo]|e-?mail|correo|name|nombre|nome)|ningun[oa]|no tiene|desconocid[oa]|nenhuma?|nao tem|desconhecid[oa]|[^\p{L}\p{N}]*)$/u;
/** What they write where a program wants a number all the same: 999-999-9999. */
const PRETENDED = /^(na|x+|0+|1?(\d)\2{6,}|1?1234567(890?)?)$/;
/** Some programs have a number where others name the customer. */
const CUSTOMER_NUMBER = /^(\d+|\p{L}{1,4}-?\d{3,})$/u;
/** A phone number has more digits, or something between them. */
const LONGEST_CUSTOMER_NUMBER = 9;
const NUMBERS = new Set(['phone', 'otherphone', 'customerphone', 'vin', 'licenseplate']);
/** In others it may stand for itself. */
const TELLING = new Set([
  ...NUMBERS,
  ...['year', 'odometer', 'started', 'finished', 'quantity', 'hours', 'price', 'amount', 'tax', 'secondtax', 'total'],
  ...['invoicetotal', 'cost', 'listprice', 'alertat'],
  ...['firstname', 'lastname', 'company', 'legalname', 'email', 'customername', 'customernumber', 'invoice'],
  'partnumber',
]);

/** What a cell says: what stands for nothing is nothing, such as "n/a" and the "$ -" of spreadsheets. */
export function meaningOf(column: string, cell: string): string {
  // As databases write a missing value.
  if (cell === 'NULL' || cell === '\\N' || cell.startsWith('0000-00-00')) return '';
  if (!TELLING.has(column) || cell.length > 30) return cell;
  const text = fold(cell);
  const isNumber = CUSTOMER_NUMBER.test(text);
  if (column === 'customernumber') return isNumber && cell.length <= LONGEST_CUSTOMER_NUMBER ? cell : '';
  if (column === 'customername' && isNumber) return '';
  const isNothing = NOTHING.test(text) || (NUMBERS.has(column) && PRETENDED.test(text.replace(/[^\p{L}\p{N}]/gu, '')));
  return isNothing ? '' : cell;
}

/** The first sign that both sides have decides; those before it say nothing. */
function firstSign(signs: readonly (readonly [one: unknown, other: unknown])[]): boolean | undefined {
  const [one, other] = signs.find(([one, other]) => one && other) ?? [];
  return one === undefined ? undefined : one === other;
}

type Car = Partial<Pick<Vehicle, 'vin' | 'licensePlate' | 'licenseState' | 'modelMake' | 'modelName' | 'modelYear'>>;

/** A plate moves to the next car, and a VIN does not. */
export function isSameCar(known: Car, line: Car): boolean {
  const isVin = firstSign([[known.vin?.toUpperCase(), line.vin?.toUpperCase()]]);
  if (isVin !== undefined) return isVin;
  if (!line.licensePlate || plateKey(known.licensePlate) !== plateKey(line.licensePlate)) return false;
  if (firstSign([[fold(known.licenseState), fold(line.licenseState)]]) === false) return false;
  // One of them may be written another way: VW, Volkswagen.
  const others = (['modelMake', 'modelName', 'modelYear'] as const).filter((field) => {
    const [one, other] = [fold(known[field]), fold(line[field])];
    return one && other && !one.startsWith(other) && !other.startsWith(one);
  });
  return others.length < 2;
}

export type Person = Partial<
  Pick<Owner, 'nameFirst' | 'nameLast' | 'companyName' | 'otherName'> &
    Pick<Owner, 'phone' | 'otherPhone' | 'email' | 'addressStreet'>
>;

/** Wherever the first name ends: another column may have had the whole. */
const namesOf = ({ nameFirst, nameLast, companyName }: Person) =>
  [[nameFirst, nameLast].filter(Boolean).join(' '), companyName].map(fold).join('\n');
const phonesOf = ({ phone, otherPhone }: Person) => [realPhone(phone), otherPhone].filter(Boolean);
const hasOnlyNames = (person: Person) => !phonesOf(person).length && !person.email && !person.addressStreet;

export interface KnownPerson extends Person {
  isImported?: boolean;
  /** Another line of the same file is about this one. */
  isMet?: boolean;
}

/** Nothing where one of them has none. */
const isSame = (one: string | undefined, other: string | undefined) => firstSign([[fold(one), fold(other)]]);
/** "12 Oak St." is "12 Oak Street". */
function isSameStreet(one = '', other = ''): boolean | undefined {
  const [short, long] = [one, other]
    .map((street) =>
      fold(street)
        .replace(/[^\p{L}\p{N}]+/gu, ' ')
        .trim(),
    )
    .sort();
  return short && long ? long.startsWith(short) : undefined;
}
/** An e-mail address outweighs a street. */
export const livesAlike = (known: Person, line: Person): boolean | undefined =>
  isSame(known.email, line.email) ?? isSameStreet(known.addressStreet, line.addressStreet);

/** Two people may have one name, and a family one number. */
export function isSameCustomer(known: KnownPerson, line: Person): boolean {
  if (namesOf(known) !== namesOf(line)) return false;
  const [own, phones] = [phonesOf(known), phonesOf(line)];
  const isReachedAlike = own.length && phones.length ? own.some((phone) => phones.includes(phone)) : undefined;
  // Where one file has two of them, whatever is different tells them apart.
  const signs = [isReachedAlike, livesAlike(known, line), isSameStreet(known.addressStreet, line.addressStreet)];
  if (known.isMet && !isSame(known.email, line.email) && signs.includes(false)) return false;
  if (isReachedAlike) return true;
  return isCompletedBy(known, line) || (hasOnlyNames(line) && livesAlike(known, line) === undefined);
}

/** Whether what a line says besides can only be about this one, whose name is the same. */
export const isCompletedBy = (known: KnownPerson, line: Person): boolean =>
  livesAlike(known, line) ?? (hasOnlyNames(known) && !!known.isImported);

/** One letter stands for a whole name. */
const isWord = (one: string, other: string) =>
  one === other || (Math.min(one.length, other.length) === 1 && one[0] === other[0]);

/** No name has more: each is compared with each. */
const MOST_WORDS = 20;
const wordsOf = (text: string): string[] => (fold(text).match(/[\p{L}\p{N}]+/gu) ?? []).slice(0, MOST_WORDS);
const waysToCall = ({ nameFirst = '', nameLast = '', companyName = '', otherName }: Person) =>
  // Of a company it is the one by law, of others somebody else's.
  [
    `${nameFirst} ${nameLast}`,
    companyName,
    `${companyName} ${nameFirst} ${nameLast}`,
    (companyName && otherName) || '',
  ].map(wordsOf);

/** "John Smith" and "SMITH, John A." are one, "John Smith" and "Mary Smith" are not. */
export function isCalled(person: Person, name: string): boolean {
  return waysToCall(person).some((own) => {
    const [fewer, more] = [own, wordsOf(name)].sort((one, other) => one.length - other.length);
    return fewer.length > 0 && fewer.every((word) => more.some((other) => isWord(word, other)));
  });
}

/** Neither more nor less: "María Paz" is not "Ana María Paz". */
export function isCalledExactly(person: Person, name: string): boolean {
  const form = (words: string[]) => [...words].sort().join(' ');
  return waysToCall(person).some((own) => form(own) === form(wordsOf(name)));
}

type InvoiceLine = Readonly<Record<string, string>>;

/** A number may have been given again, to another car or in another year. A line without a car goes with those above. */
export function isSameInvoice(known: InvoiceLine, line: InvoiceLine): boolean {
  const isOther = (one: string, other: string) => !!one && !!other && one !== other;
  const car = firstSign([
    [known.vin.toUpperCase(), line.vin.toUpperCase()],
    [plateKey(known.licenseplate), plateKey(line.licenseplate)],
  ]);
  return (
    (car ?? !(line.vin || line.licenseplate)) &&
    !isOther(known.series, line.series) &&
    !isOther(known.started, line.started) &&
    !isOther(known.finished, line.finished)
  );
}
