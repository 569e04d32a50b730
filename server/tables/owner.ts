import type { Owner, OwnerConnection } from '#model/owner';
import { AppSection } from '#model/worker';
import { type Condition, folded, startsWith } from '../frame/conditions.ts';
import { type Fields, long, number, optionalText, referenceTo, text, trimmedText, value } from '../frame/fields.ts';
import type { OfShop } from '../frame/resource.ts';
import { type HasId, table } from '../frame/store.ts';
import { fold } from '../frame/texts.ts';
import { priceCalcTable, shopRateTable } from './price-calc.ts';

/** For queries: what stands for no phone is none. */
export const PHONE = "iif(phone LIKE 'T%', '', phone)";
/** By which a customer is looked for: a company that names nobody has only its own. */
export const NAME = "fold(coalesce(nullif(data ->> '$.nameLast', ''), data ->> '$.companyName'))";
export const FIRST_NAME = folded('nameFirst');
const LAST_WORD = "lastWord(data ->> '$.nameLast')";
export const COMPANY = folded('companyName');
/** Of a company the one by law, of others whom to ask for. */
export const OTHER_NAME = folded('otherName');
/** A date, or milliseconds. */
export const BIRTHDAY = "data ->> '$.birthday'";
/** Customers by the beginning of either surname. */
export function hasLastName(shopId: number, typed: unknown): Condition {
  const name = fold(typed).trim();
  const [[isFirst, ...first], [isLast, ...last]] = [NAME, LAST_WORD].map((field) => startsWith(field, name));
  const among = [isFirst, isLast].map((sql) => `SELECT id FROM owner WHERE shopId = ? AND ${sql}`);
  return name ? [`id IN (${among.join(' UNION ALL ')})`, shopId, ...first, shopId, ...last] : ['', ''];
}

export type StoredOwner = OfShop<Owner> & {
  /** Came by an import: whoever typed a customer knew which one it was. */
  isImported?: boolean;
};
export const ownerTable = table<StoredOwner>('owner', ['shopId', 'phone', 'otherPhone', 'email'], {
  texts: [['nameFirst'], ['email']],
  insides: [[NAME, FIRST_NAME, 'id'].join(), LAST_WORD, COMPANY, OTHER_NAME, PHONE, BIRTHDAY],
  bin: {
    kind: 'owner',
    fields: ['nameLast', 'nameFirst', 'companyName', 'phone', 'email', 'addressStreet', 'addressCity'],
    section: AppSection.CUSTOMERS_AND_VEHICLES,
  },
});
export const connectionTable = table<OwnerConnection & HasId>('owner_connection', [
  'ownerId',
  'pricecalcId',
  'shopRateId',
]);

interface PublicKey extends HasId {
  /** Encrypted, since it opens the customer's messages. */
  token: string;
}
/** Filed under the customer's id. */
export const publicKeyTable = table<PublicKey>('owner_public_key');

/** The customer app's code is not among them: the client makes one that is easily guessed. */
export const ownerFields: Fields<Omit<Owner, 'id' | 'phone' | 'phoneHolder' | 'code' | 'vehicles'>> = {
  nameFirst: trimmedText,
  nameLast: trimmedText,
  email: trimmedText,
  emailUse: optionalText,
  phoneOs: optionalText,
  appId: optionalText,
  birthday: value,
  companyName: trimmedText,
  language: text,
  otherName: optionalText,
  otherPhone: optionalText,
  addressStreet: text,
  addressCity: text,
  addressState: text,
  addressZip: text,
  addressCountry: optionalText,
  shopLink: long(optionalText),
};
export const connectionFields: Fields<Omit<OwnerConnection, 'id' | 'ownerId' | 'shopId'>> = {
  dateInit: optionalText,
  feedback: long(optionalText),
  numberVisits: number,
  pricecalcId: referenceTo(priceCalcTable),
  rate: optionalText,
  shopRateId: referenceTo(shopRateTable),
  status: optionalText,
};
