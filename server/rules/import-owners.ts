import { fold } from '#model/names';
import { type Owner, realPhone } from '#model/owner';
import { readRecord } from '../frame/fields.ts';
import { ownerFields, ownerTable, type StoredOwner } from '../tables/owner.ts';
import { endLinks } from './customer-keys.ts';
import { LineFault } from './import-cells.ts';
import type { Values } from './import-columns.ts';
import { isCompletedBy, type Person } from './import-identity.ts';
import { joined, namesIn } from './import-names.ts';
import { follow } from './import-notes.ts';
import type { ImportingShop } from './import-shop.ts';
import { addOwner, withoutPhone } from './owners.ts';

const reachedBy = ['email', 'addressStreet', 'addressCity', 'addressState', 'addressZip'] as const;
const address = reachedBy.slice(1);
const names = ['nameFirst', 'nameLast', 'companyName', 'otherName'] as const;
type Line = Pick<Owner, (typeof reachedBy)[number] | 'nameFirst' | 'nameLast' | 'companyName'> & Person;

/** By the columns that they come from. */
const columns: Partial<Record<keyof Owner, string>> = {
  ...{ email: 'email', addressStreet: 'street', addressCity: 'city', addressState: 'state', addressZip: 'zip' },
  ...{ phone: 'phone', otherPhone: 'otherphone' },
};
const columnsOf = (fields: (keyof Owner)[]) => fields.flatMap((field) => columns[field] ?? []);

const numbersOf = ({ phone, otherPhone }: Pick<Person, 'phone' | 'otherPhone'>) =>
  [realPhone(phone), otherPhone].filter(Boolean) as string[];

/** One of a family has the number for himself, the others can be called there. */
function placePhones(shop: ImportingShop, line: Person, ownId?: number): Pick<StoredOwner, 'phone' | 'otherPhone'> {
  const numbers = numbersOf(line);
  const phone = numbers.find((number) => [undefined, ownId].includes(shop.reachedAt(number)?.id)) ?? '';
  return { phone, otherPhone: numbers.find((number) => number !== phone) ?? null };
}

/** A customer who is there already gets what he lacks, if it is surely him, and keeps what he has. */
function meet(shop: ImportingShop, known: StoredOwner, line: Line, isSurely: boolean): void {
  const isOther = (field: (typeof reachedBy)[number]) => !!line[field] && fold(known[field]) !== fold(line[field]);
  const lacking: Partial<Owner> = {};
  const own = [realPhone(known.phone), known.otherPhone];
  const fresh = numbersOf(line).filter((phone) => !own.includes(phone));
  if (isSurely || isCompletedBy(known, line)) {
    if (!own[0] && fresh[0] && !shop.reachedAt(fresh[0])) lacking.phone = fresh.shift();
    if (!own[1] && fresh[0]) lacking.otherPhone = fresh.shift();
    if (isSurely || !own[0]) {
      if (!known.email && line.email) lacking.email = line.email;
      const isFree = address.every((field) => !known[field] || !isOther(field));
      for (const field of isFree ? address : []) if (isOther(field)) lacking[field] = line[field];
    }
  }
  const different = columnsOf([
    ...(['phone', 'otherPhone'] as const).filter((field) => fresh.includes(line[field] ?? '')),
    ...reachedBy.filter((field) => isOther(field) && !lacking[field]),
  ]);
  change(shop, known, lacking, different);
  const note = shop.written.on(known.id);
  if (note?.wrote) shop.written.renew(note, lacking, false);
}

function change(shop: ImportingShop, known: StoredOwner, changes: Partial<Owner>, different: string[]): void {
  const fault = different.length ? new LineFault('IMP-20', '', different) : new LineFault('IMP-02');
  if (!Object.keys(changes).length) throw fault;
  const { id } = known;
  const phone = changes.phone === '' ? withoutPhone({ id }) : {};
  const owner = shop.store.open(ownerTable).merge({ ...changes, ...phone, id });
  endLinks(shop.store, known, owner);
  // Without an address nobody could be invited.
  if (known.isImported && !known.email && owner.email) shop.newOwners.push(owner);
  shop.isCompleted = true;
  if (different.length) shop.notes.push(fault);
}

export function takeOwner(shop: ImportingShop, [line]: Values[]): void {
  const { city, state, zip, customernumber: customerNumber } = line;
  const { cells, written, met, store } = shop;
  const street = [joined(line.street, line.housenumber, line.street2), line.district]
    .filter(Boolean)
    .join(', ')
    .replaceAll('\n', ', ');
  const called = namesIn(line, cells.country);
  if (!Object.values(called).some(Boolean)) throw new LineFault('IMP-03');
  const phones = new Set(
    ['phone', 'otherphone'].flatMap((column) => shop.orElse([], () => cells.phones(column, line[column]))),
  );
  const [email = '', otherEmail] = shop.orElse([], () => cells.emails(line.email));
  const [phone = '', otherPhone = null, third] = phones;
  // A customer has one address and two numbers.
  const left = [...(otherEmail ? ['email'] : []), ...(third ? ['phone'] : [])];
  if (left.length) shop.notes.push(new LineFault('IMP-19', '', left));
  const record = readRecord(ownerFields, {
    ...{ ...called, language: shop.language, email },
    ...{ addressStreet: street, addressCity: city, addressState: state, addressZip: zip },
  });
  const person = { ...record, phone, otherPhone };

  const owners = store.open(ownerTable);
  const known = owners.get(written.ofLine(met)?.recordId ?? 0) ?? shop.customerLike(person);
  if (!known) {
    const added = { ...person, ...placePhones(shop, person), isImported: true };
    const owner = addOwner(store, shop.id, added);
    shop.newOwners.push(owner);
    met.add(owner.id);
    const { nameFirst, nameLast, companyName, otherName } = owner;
    const wrote = { nameFirst, nameLast, companyName, otherName, ...reachedIn(owner), ...numbersIn(owner) };
    return written.add(owner.id, wrote, customerNumber ? { customerNumber } : {});
  }

  const isAgain = met.has(known.id);
  met.add(known.id);
  const note = written.on(known.id);
  if (!note && customerNumber) written.add(known.id, undefined, { customerNumber });
  if (isAgain || !note?.wrote) {
    const isReached = numbersOf(person).some((number) => numbersOf(known).includes(number));
    return meet(shop, known, person, !isAgain && !!known.isImported && isReached);
  }
  const isSameLine = note.line === written.line;
  const { phone: own, otherPhone: other } = numbersIn(known);
  const isTyped = own !== (note.wrote.phone ?? '') || (other ?? '') !== (note.wrote.otherPhone ?? '');
  // Who has them all keeps them in their places, unless the headings alone had placed them.
  const isKnown = (!isSameLine || isTyped) && numbersOf(person).every((number) => numbersOf(known).includes(number));
  const wanted = {
    ...Object.fromEntries(names.map((field) => [field, record[field]])),
    ...reachedIn(record),
    ...(isKnown ? {} : placePhones(shop, person, known.id)),
  };
  const { changes, kept, isWhole } = follow({ ...known, phone: realPhone(known.phone) }, note, wanted, isSameLine);
  written.renew(note, changes, isWhole, customerNumber ? { customerNumber } : {});
  change(shop, known, changes, columnsOf(kept));
}

const reachedIn = (owner: Pick<Owner, (typeof reachedBy)[number]>) =>
  Object.fromEntries(reachedBy.map((field) => [field, owner[field]]));
const numbersIn = ({ phone, otherPhone }: Owner) => ({ phone: realPhone(phone), otherPhone });
