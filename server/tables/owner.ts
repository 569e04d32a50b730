import type { Owner, OwnerConnection } from '#model/owner';
import { AppSection } from '#model/worker';
import { type Condition, contains, folded, startsWith } from '../frame/conditions.ts';
import { type Fields, long, number, optionalText, referenceTo, text, trimmedText, value } from '../frame/fields.ts';
import type { Stored } from '../frame/hidden.ts';
import type { OfShop } from '../frame/resource.ts';
import { type HasId, table } from '../frame/store.ts';
import { fold } from '../frame/texts.ts';
import { priceCalcTable, shopRateTable } from './price-calc.ts';

/** For queries: what stands for no phone is none. */
export const PHONE = "iif(phone LIKE 'T%', '', phone)";
/** A driver's or a spouse's, perhaps with a word beside it. */
export const OTHER_PHONE = "plateKey(data ->> '$.otherPhone')";
/** By which a customer is looked for: a company that names nobody has only its own. */
export const NAME = "fold(coalesce(nullif(data ->> '$.nameLast', ''), data ->> '$.companyName'))";
export const FIRST_NAME = folded('nameFirst');
const LAST_WORD = "lastWord(data ->> '$.nameLast')";
export const COMPANY = folded('companyName');
/** Of a company the one by law, of others whom to ask for. */
export const OTHER_NAME = folded('otherName');
/** Not the legal form of companies. */
const OTHER_LAST_WORD = "iif(data ->> '$.companyName' > '', '', lastWord(data ->> '$.otherName'))";
/** A date, or milliseconds. */
export const BIRTHDAY = "data ->> '$.birthday'";

/** Customers of whom one of the conditions holds, each found by an index of its own. */
const byAny = (shopId: number, conditions: Condition[]): Condition => [
  `id IN (${conditions.map(([sql]) => `SELECT id FROM owner WHERE shopId = ? AND ${sql}`).join(' UNION ALL ')})`,
  ...conditions.flatMap(([, ...values]) => [shopId, ...values]),
];

/** The names on a customer's record, and by the beginning of what each is found. */
export const ownerNames: [name: string, found: string[]][] = [
  ["coalesce(nullif(data ->> '$.nameLast', ''), data ->> '$.companyName')", [NAME, LAST_WORD]],
  ["data ->> '$.companyName'", [COMPANY]],
  ["data ->> '$.otherName'", [OTHER_NAME, OTHER_LAST_WORD]],
];
export function hasName(shopId: number, typed: unknown, fields = ownerNames.flatMap(([, found]) => found)): Condition {
  const name = fold(typed).trim();
  return name
    ? byAny(
        shopId,
        fields.map((field) => startsWith(field, name)),
      )
    : ['', ''];
}

/** Customers by any digits of either phone. */
export const hasPhone = (shopId: number, digits: string): Condition =>
  digits
    ? byAny(
        shopId,
        [PHONE, OTHER_PHONE].map((field) => contains(field, digits)),
      )
    : ['', ''];

export type StoredOwner = Stored<
  OfShop<Owner>,
  {
    /** Came by an import: whoever typed a customer knew which one it was. */
    isImported?: boolean;
  }
>;
export const ownerTable = table<StoredOwner>('owner', ['shopId', 'phone', 'otherPhone', 'email'], {
  texts: [['nameFirst'], ['email']],
  insides: [
    ...[[NAME, FIRST_NAME, 'id'].join(), LAST_WORD, COMPANY, OTHER_NAME, OTHER_LAST_WORD],
    ...[PHONE, OTHER_PHONE, BIRTHDAY],
  ],
  hidden: { isImported: true },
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
