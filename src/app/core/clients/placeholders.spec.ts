/*
 * Checks that each message placeholder is filled with the right text, in miles and kilometres, and
 * stays in the text when its value is missing. The table `cases` drives most of it: a row names a
 * label, the expected text, the change that empties the value and, where it differs, the text in
 * kilometres. `fill` runs the real replacement over the sample `data` with such changes applied.
 * The order of the rows matters too, because a placeholder's code is its place in the list.
 */
import { fillPlaceholders, messagePlaceholders, type ReplacementData } from './placeholders';

const labels: Record<string, string> = { 'REPAIR.STATUS.F': 'Finished' };
/**
 * Drops the prefix if there is one, so 'LBL.COMMC_PAGE.TOTAL_AMOUNT' and the bare 'TOTAL_AMOUNT'
 * of a case both give 'TOTAL AMOUNT'.
 */
const translate = (key: string) => labels[key] ?? key.replace('LBL.COMMC_PAGE.', '').replaceAll('_', ' ');

/**
 * Some values are here for their edge cases: '$&' is a pattern in JavaScript replacements, the
 * first phone is empty and must leave no leading space, and the repair starts at 23:00 local time,
 * where a day taken in UTC could be the next one.
 */
const data = {
  owner: { nameFirst: 'Ana', nameLast: 'Diaz', phone: '15551234567' },
  vehicle: {
    modelYear: 2015,
    modelMake: 'Honda',
    modelName: 'Civic',
    odometer: 123456,
    averageMileage: 999,
    odometerDate: '2026-12-01',
  },
  repair: {
    id: 12,
    invoice: 1080,
    status: 'F',
    description: 'Costs $& more',
    timeStarted: new Date(2024, 0, 5, 23).getTime(),
    totalAmount: 120.5,
    amountPaid: 0,
    insuranceCompany: 'Acme',
    insuranceClaim: 'A-1',
    discountLabor: 7.25,
    discountParts: 3,
    priceLabor: 80,
    priceParts: 50.75,
  },
  worker: { nameFirst: 'Dan', nameLast: 'Wu', phone: '15550000000', email: 'dan@example.com' },
  shop: {
    companyName: 'Korvex',
    addressCity: 'Reno',
    addressStreet: '1 Main St',
    phones: ['', '15550000001', '15550000002'],
  },
  ownerPubtoken: { token: 't' },
  repairLink: 'https://long',
};
type Part = keyof typeof data;

/**
 * Changes replace whole records and are not merged into them: a changed `shop` has only the fields
 * given with it.
 */
const fill = (text: string | null, changes: object = {}, distanceUnit = 'mi') =>
  fillPlaceholders(text, { ...data, ...changes } as unknown as ReplacementData, { translate, distanceUnit });

/** The text in miles and, where it differs, in kilometres, and what leaves the placeholder in the text. */
const cases: [label: string, text: string, missing: [Part, object], kilometres?: string][] = [
  ['CUSTOMER_NAME', 'Diaz Ana', ['owner', { nameFirst: '' }]],
  ['CUSTOMER_FIRST_NAME', 'Ana', ['owner', { nameFirst: null }]],
  ['CUSTOMER_PHONE', '(555) 123-4567', ['owner', { phone: 'T-15551234567' }]],
  ['VEHICLE', '2015, Honda Civic', ['vehicle', { modelName: '' }]],
  ['PUBLIC_LINK', 'https://long', ['ownerPubtoken', { token: '' }]],
  ['REPAIR_DESC', 'Costs $& more', ['repair', { description: '' }]],
  ['REPAIR_NUMBER', '1080', ['repair', { invoice: null, id: undefined }]],
  ['REPAIR_STATUS', 'Finished', ['repair', { status: null }]],
  ['REPAIR_START_TIME', '01-05-2024', ['repair', { timeStarted: null }]],
  ['TOTAL_AMOUNT', '120.50', ['repair', { totalAmount: null }]],
  ['AMOUNT_PAID', '0.00', ['repair', { amountPaid: null }]],
  ['TECH', 'Wu Dan', ['worker', { nameLast: '' }]],
  ['TECH_PHONE', '(555) 000-0000', ['worker', { phone: '' }]],
  ['TECH_EMAIL', 'dan@example.com', ['worker', { email: null }]],
  ['COMP_NAME', 'Korvex', ['shop', { companyName: '' }]],
  ['COMP_ADDR', 'Reno, 1 Main St', ['shop', { addressStreet: '' }]],
  ['COMP_PHONES', '(555) 000-0001 (555) 000-0002', ['shop', { phones: [] }]],
  ['MILAGE', '999', ['vehicle', { averageMileage: 0 }], '1,608'],
  ['ODOMETER', '123,456', ['vehicle', { odometer: null }], '198,683'],
  ['DATE_ODOMETER', '12-01-2026', ['vehicle', { odometerDate: null }]],
  ['INSURANCE_COMPANY', 'Acme', ['repair', { insuranceCompany: '' }]],
  ['INSURANCE_CLAIM', 'A-1', ['repair', { insuranceClaim: null }]],
  ['DISCOUNT_LABOR', '7.25', ['repair', { discountLabor: 0 }]],
  ['DISCOUNT_PARTS', '3.00', ['repair', { discountParts: 0 }]],
  ['PRICE_LABOR', '80.00', ['repair', { priceLabor: 0 }]],
  ['PRICE_PARTS', '50.75', ['repair', { priceParts: null }]],
];

describe('placeholders', () => {
  it("writes numbers and days as the shop's country does", () => {
    const shop = { addressCountry: 'BR', metricCurrency: 'BRL' };
    const text = '[odometer] km, [repair start time]: R$ [total amount]';
    // 123456 miles make 198683 km, written with a dot for Brazil; the day comes before the month,
    // and the cents follow a comma.
    expect(fill(text, { shop }, 'km')).toBe('198.683 km, 05-01-2024: R$ 120,50');
  });

  // A row without a fourth entry must read the same in both units.
  it.each(cases)('fills %s', (label, text, [part, change], kilometres = text) => {
    const placeholder = `[${translate(label).toLowerCase()}]`;
    // The upper-case copy in the middle must survive, since the search minds the case, while both
    // lower-case ones are filled.
    const twice = `${placeholder} ${placeholder.toUpperCase()} ${placeholder}`;
    const filledWith = (value: string) => `${value} ${placeholder.toUpperCase()} ${value}`;
    expect(fill(twice)).toBe(filledWith(text));
    expect(fill(twice, {}, 'km')).toBe(filledWith(kilometres));
    // Only the one field is emptied here, the rest of its record stays; the next line takes away
    // the whole record.
    expect(fill(twice, { [part]: { ...(data[part] as object), ...change } })).toBe(twice);
    expect(fill(twice, { [part]: null })).toBe(twice);
  });

  it('knows each of them, by its place', () => {
    // A placeholder added in the middle of the list would shift the codes after it, and this
    // comparison would fail.
    expect(messagePlaceholders(translate).map(({ code, label }) => [code, label])).toEqual(
      cases.map(([label], code) => [code, translate(label)]),
    );
  });

  // The repair's own link wins over the general one, the id stands in for a missing invoice
  // number, given status texts win over the translation, a total of 0 is still written, and a null
  // text becomes ''.
  it.each([
    ['[public link]', { repair: { id: 1, customerUrl: 'https://own' } }, 'https://own'],
    ['[repair number]', { repair: { id: 12, invoice: null } }, '12'],
    ['[repair status]', { statuses: { F: 'Terminado' } }, 'Terminado'],
    ['[total amount]', { repair: { totalAmount: 0 } }, '0.00'],
    [null, {}, ''],
  ])('fills %s by its own rule', (text, changes, filled) => {
    expect(fill(text, changes)).toBe(filled);
  });
});
