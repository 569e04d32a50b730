/*
 * Fills the placeholders of a message, such as '[total amount]', with the data of a repair, its
 * customer, vehicle, technician and shop. One ordered table pairs each label with a function that
 * works out its value; a placeholder's code is its index there. `messagePlaceholders` turns the
 * table into the translated, bracketed names, and `fillPlaceholders` looks for those names in the
 * text and asks the same table for the values. An empty value leaves its placeholder standing, so
 * the small formatters answer undefined for what is missing.
 */
import type { MessagePlaceholder, OwnerPublicToken } from '#model/chat';
import { numberLocales } from '#model/country';
import { hasCents } from '#model/currencies';
import { dayText } from '#model/days';
import { type Owner, realPhone } from '#model/owner';
import type { Repair } from '#model/repair';
import type { Shop } from '#model/shop';
import type { Vehicle } from '#model/vehicle';
import type { Worker } from '#model/worker';
import { formatDistance } from '../distance';
import { phoneText } from '../phone/phone-format';
import { isEmpty } from '../value-utils';

/** What a message about a repair may speak of. Placeholders of a missing record stay in the text. */
export interface ReplacementData {
  owner?: Owner | null;
  vehicle?: Vehicle | null;
  repair?: Repair | null;
  /** The technician. */
  worker?: Worker | null;
  shop?: Shop | null;
  ownerPubtoken?: OwnerPublicToken | null;
  /** The public page of the repair. */
  repairLink?: string | null;
  /** By their codes, in the customer's language. */
  statuses?: Readonly<Record<string, string>>;
}

export interface MessageLanguage {
  translate: (key: string) => string;
  distanceUnit: string | null;
}

/**
 * May answer with any type: `fillPlaceholders` tests it for emptiness first and only then makes it
 * a string.
 */
type Replacement = (data: ReplacementData, language: MessageLanguage) => unknown;

/** The parts in one text, or nothing when one is missing. */
function all(...parts: unknown[]): string | undefined {
  // The separators are passed as parts too: 'Diaz', ' ', 'Ana' give 'Diaz Ana', but with the first
  // name missing there is no text at all, and not a lone 'Diaz '.
  return parts.some(isEmpty) ? undefined : parts.join('');
}

type Place = ReplacementData['shop'];

/** Customers read numbers as their country writes them: 45,210 would be 45 to many. */
function figure(amount: number, shop: Place, decimals = 0): string {
  // 'latn' keeps the digits 0 to 9 in countries whose locale would use others. Equal minimum and
  // maximum fix the decimals: 120.5 with two becomes 120.50.
  const options = { numberingSystem: 'latn', minimumFractionDigits: decimals, maximumFractionDigits: decimals };
  return new Intl.NumberFormat(numberLocales(shop?.addressCountry), options).format(amount);
}

function distance(miles: number | null | undefined, unit: string | null, shop: Place) {
  // The commas must go before Number, which would make NaN of '198,683'; `figure` then groups the
  // digits anew for the country, as 198.683 in Brazil. A distance of 0 counts as missing.
  return miles ? figure(Number(formatDistance(miles, unit).replaceAll(',', '')), shop) : undefined;
}

/** As on papers, but without the currency: it stands in the text around it. */
const money = (amount: number | string | null | undefined, shop: Place) =>
  isEmpty(amount) ? undefined : figure(Number(amount), shop, hasCents(shop ?? {}) ? 2 : 0);

/**
 * Numbers that realPhone doesn't accept, such as 'T-15551234567', leave the placeholder in the
 * text.
 */
const phone = (number: string | null | undefined, shop: Place) =>
  phoneText(realPhone(number), shop?.addressCountry ?? null);

/**
 * The country sets the order of day and month. The odometer's date is passed in with 'T00:00'
 * added, because JavaScript takes a bare date as UTC midnight, which is still the day before in
 * American time zones.
 */
const day = (time: number | string | null | undefined, shop: Place) =>
  time ? dayText(time, shop?.addressCountry) : undefined;

/** By label, in the order of the codes; an empty answer leaves the placeholder in the text. */
const replacements: [label: string, replacement: Replacement][] = [
  ['CUSTOMER_NAME', ({ owner }) => all(owner?.nameLast, ' ', owner?.nameFirst)],
  ['CUSTOMER_FIRST_NAME', ({ owner }) => owner?.nameFirst],
  ['CUSTOMER_PHONE', ({ owner, shop }) => phone(owner?.phone, shop)],
  ['VEHICLE', ({ vehicle }) => all(vehicle?.modelYear, ', ', vehicle?.modelMake, ' ', vehicle?.modelName)],
  [
    'PUBLIC_LINK',
    ({ repair, ownerPubtoken, repairLink }) =>
      repair?.id && ownerPubtoken?.token ? repair.customerUrl || repairLink : undefined,
  ],
  ['REPAIR_DESC', ({ repair }) => repair?.description],
  ['REPAIR_NUMBER', ({ repair }) => repair?.invoice || repair?.id],
  [
    'REPAIR_STATUS',
    ({ repair, statuses }, { translate }) =>
      repair?.status && (statuses?.[repair.status] ?? translate(`REPAIR.STATUS.${repair.status}`)),
  ],
  ['REPAIR_START_TIME', ({ repair, shop }) => day(repair?.timeStarted, shop)],
  ['TOTAL_AMOUNT', ({ repair, shop }) => money(repair?.totalAmount, shop)],
  ['AMOUNT_PAID', ({ repair, shop }) => money(repair?.amountPaid, shop)],
  ['TECH', ({ worker }) => all(worker?.nameLast, ' ', worker?.nameFirst)],
  ['TECH_PHONE', ({ worker, shop }) => phone(worker?.phone, shop)],
  ['TECH_EMAIL', ({ worker }) => worker?.email],
  ['COMP_NAME', ({ shop }) => shop?.companyName],
  ['COMP_ADDR', ({ shop }) => all(shop?.addressCity, ', ', shop?.addressStreet)],
  [
    'COMP_PHONES',
    ({ shop }) =>
      shop?.phones
        ?.map((number) => phone(number, shop))
        .join(' ')
        .trimStart(),
  ],
  ['MILAGE', ({ vehicle, shop }, { distanceUnit }) => distance(vehicle?.averageMileage, distanceUnit, shop)],
  ['ODOMETER', ({ vehicle, shop }, { distanceUnit }) => distance(vehicle?.odometer, distanceUnit, shop)],
  ['DATE_ODOMETER', ({ vehicle, shop }) => day(vehicle?.odometerDate && `${vehicle.odometerDate}T00:00`, shop)],
  ['INSURANCE_COMPANY', ({ repair }) => repair?.insuranceCompany],
  ['INSURANCE_CLAIM', ({ repair }) => repair?.insuranceClaim],
  ['DISCOUNT_LABOR', ({ repair, shop }) => money(repair?.discountLabor || undefined, shop)],
  ['DISCOUNT_PARTS', ({ repair, shop }) => money(repair?.discountParts || undefined, shop)],
  ['PRICE_LABOR', ({ repair, shop }) => money(repair?.priceLabor || undefined, shop)],
  ['PRICE_PARTS', ({ repair, shop }) => money(repair?.priceParts || undefined, shop)],
];

export function messagePlaceholders(translate: MessageLanguage['translate']): MessagePlaceholder[] {
  // The index becomes the code, so moving or inserting a row in the table changes the codes of
  // those after it.
  return replacements.map(([name], code) => {
    const label = translate(`LBL.COMMC_PAGE.${name}`);
    // Lower case is part of the name to be found: a label 'Total Amount' is matched as '[total
    // amount]' only.
    return { code, label, value: `[${label.toLowerCase()}]` };
  });
}

/** Finds the placeholders of the current language only. */
export function fillPlaceholders(
  text: string | null | undefined,
  data: ReplacementData,
  language: MessageLanguage,
): string {
  return messagePlaceholders(language.translate).reduce((filled, { code, value }) => {
    // Worked out for every placeholder, whether or not the text has it, so each function in the
    // table must cope with missing records.
    const replacement = replacements[code][1](data, language);
    // A total of 0 arrives here as '0.00' and is filled in; the discounts and prices turn 0 into
    // undefined beforehand, so theirs stay.
    return isEmpty(replacement) ? filled : replaceAll(filled, value, String(replacement));
  }, text ?? '');
}

/** A '$' in the value has no meaning of its own. */
export function replaceAll(text: string, search: string, value: string): string {
  // As a plain string, 'Costs $& more' would put the placeholder itself back in place of '$&'; the
  // result of a function is inserted as it is.
  return text.replaceAll(search, () => value);
}
