import { computeTotals } from './totals.ts';
import { plainNumber } from '#model/amounts';
import { customerName } from '#model/names';
import { type Owner, PLACEHOLDER_OWNER_ID, realPhone } from '#model/owner';
import type { ImportMode } from '#model/report';
import type { RepairItem } from '#model/repair';
import countries from '../frame/countries.json' with { type: 'json' };
import { readRecord } from '../frame/fields.ts';
import { milesOf } from '../frame/formats.ts';
import type { Store } from '../frame/store.ts';
import { digitsOf, fold, plateKey } from '../frame/texts.ts';
import { inventoryFields, inventoryTable } from '../tables/inventory.ts';
import { ownerFields, ownerTable } from '../tables/owner.ts';
import { partOrderFields, partOrderTable } from '../tables/part-order.ts';
import { itemFields, repairFields, repairItemTable, repairTable } from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';
import { PLATE, vehicleFields, vehicleTable } from '../tables/vehicle.ts';
import type { CsvLine } from './csv-lines.ts';
import { addOwner } from './owners.ts';
import { categoryCalled } from './part-categories.ts';
import { configTable } from './shop-configs.ts';
import { Stock } from './stock.ts';
import { startOfDay } from './time-zones.ts';
import { joinVehicles } from './vehicles.ts';

/** Why a line was left out; each has its texts under WS_ERROR.IMPORT. */
export type ImportFault =
  | 'IMP-01' // can't be read
  | 'IMP-02' // already there
  | 'IMP-03' // without a name
  | 'IMP-04' // no phone number
  | 'IMP-05' // no e-mail address
  | 'IMP-06' // no such customer
  | 'IMP-07' // no such vehicle
  | 'IMP-08' // nothing tells which vehicle it is
  | 'IMP-09' // no number
  | 'IMP-10' // no date
  | 'IMP-11' // without an invoice number
  | 'IMP-12' // another line of its invoice is wrong
  | 'IMP-13' // without a part number
  | 'IMP-18'; // its phone number is another customer's

export class LineFault extends Error {
  readonly code: ImportFault;
  /** Of the line, among those that belong together. */
  place = 0;

  /** Whom or what it is about, beside the line. */
  readonly about: string;

  constructor(code: ImportFault, about = '') {
    super(code);
    this.code = code;
    this.about = about;
  }
}

type Values = NonNullable<CsvLine['values']>;

interface ImportKind {
  /** The end of a label key under LBL.IMPORT. */
  title: string;
  file: string;
  columns: string[];
  /** In the shop's country. */
  example: (country: string) => string[][];
  /** Lines with the same text belong together: they all come, or none of them. */
  group?: string;
  take: (shop: ImportingShop, lines: Values[]) => void;
}

/** What the lines of a file are compared with, and where they go. */
export class ImportingShop {
  readonly store: Store;
  readonly id: number;
  /** That customers are written to in. */
  readonly language: string;
  private readonly country;
  private readonly isMetric: boolean;
  private readonly isDayFirst: boolean;
  private readonly timeZone: string | undefined;
  readonly stock: Stock;
  readonly newOwners: Owner[] = [];
  private known: Map<string, number> | undefined;

  /** Without an order the country's dates are expected. */
  constructor(store: Store, id: number, order?: DateOrder) {
    this.store = store;
    this.id = id;
    const { addressCountry, metric, timezone } = store.open(shopTable).get(id)!;
    this.country =
      countries.find(({ code }) => code === addressCountry) ?? countries.find(({ code }) => code === 'US')!;
    this.isMetric = metric !== 'USA';
    this.isDayFirst = (order ?? dateOrderOf(addressCountry)) === 'DAY_FIRST';
    const setting = { shopId: id, appArea: 'CUSTOMIZATION', paramName: 'PREFERRED_LANGUAGE' };
    this.language = store.open(configTable).first(setting)?.paramValue || 'EN';
    this.timeZone = timezone ?? undefined;
    this.stock = new Stock(store);
  }

  /** All customers by their names; of those with the same ones, one without a phone number. */
  get namesakes(): Map<string, number> {
    if (this.known) return this.known;
    const owners = this.store.open(ownerTable).find({ shopId: this.id });
    const sorted = [...owners.filter(hasPhone), ...owners.filter((owner) => !hasPhone(owner))];
    return (this.known = new Map(sorted.map((owner) => [namesOf(owner), owner.id])));
  }

  /** With the calling code in front, as numbers are kept. */
  phone(cell = ''): string {
    // Spreadsheets round long numbers: 9.16555E+09.
    if (/\de\+?\d/i.test(cell)) throw new LineFault('IMP-04');
    const typed = firstNumber(cell);
    const digits = digitsOf(typed).replace(/^00/, '');
    if (!digits) return '';
    if (digits.length < 7 || digits.length > 15) throw new LineFault('IMP-04');
    const { phoneCode, phoneLength } = this.country;
    const isWhole = /^\s*(\+|00)/.test(typed) || (digits.startsWith(phoneCode) && digits.length > phoneLength);
    return isWhole ? digits : phoneCode + digits.replace(/^0/, '');
  }

  /** Such as 12/31/2026, 31/12/26 or 2026-12-31. */
  day(typed = ''): number | null {
    if (!typed) return null;
    const [, first, second, year] = DATE.exec(typed) ?? [];
    const [month, date] = this.isDayFirst ? [second, first] : [first, second];
    const day = year ? `${wholeYear(Number(year))}-${month.padStart(2, '0')}-${date.padStart(2, '0')}` : typed;
    if (!/^\d{4}-\d\d-\d\d$/.test(day) || isNaN(Date.parse(day))) throw new LineFault('IMP-10');
    return startOfDay(this.timeZone, day);
  }

  /** In miles. The unit may stand beside the number. */
  distance(typed = ''): number | null {
    const [, figure, unit = this.isMetric ? 'km' : 'mi'] = /^(.*?)\s*(km|mi)?[a-z.]*$/is.exec(typed)!;
    const value = number(figure);
    return value !== null && unit.toLowerCase() === 'km' ? milesOf(value) : value;
  }

  vehicle(vin: string, plate: string) {
    const vehicles = this.store.open(vehicleTable);
    const byVin = vin ? vehicles.first({ shopId: this.id, vin: vin.toUpperCase() }) : undefined;
    const key = plateKey(plate);
    return byVin ?? (key ? vehicles.query(`shopId = ? AND ${PLATE} = ?`, [this.id, key])[0] : undefined);
  }
}

const DATE = /^(\d{1,2})[/.-](\d{1,2})[/.-](\d{4}|\d\d)$/;
export type DateOrder = 'DAY_FIRST' | 'MONTH_FIRST';

export function dateOrderOf(country: string): DateOrder {
  const locale = /^[A-Z]{2}$/.test(country) ? new Intl.Locale(`und-${country}`).maximize() : 'en-US';
  const parts = new Intl.DateTimeFormat(locale).formatToParts().map(({ type }) => type);
  return parts.indexOf('day') < parts.indexOf('month') ? 'DAY_FIRST' : 'MONTH_FIRST';
}

/** The only one that fits the date, since no month is above twelve. */
export function onlyOrder(typed = ''): DateOrder | undefined {
  const [, first, second] = DATE.exec(typed) ?? [];
  const isDay = Number(first) > 12;
  if (isDay === Number(second) > 12) return undefined;
  return isDay ? 'DAY_FIRST' : 'MONTH_FIRST';
}

/** Without its extension, and without the numbers after it. */
function firstNumber(cell: string): string {
  const [typed] = cell.split(/\s*(?:ext|x|#)/i);
  // A slash may also part the digits of one number.
  const [first] = typed.split(/[/;,|\n]/);
  return digitsOf(first).length < 7 ? typed : first;
}

const namesOf = ({ nameFirst, nameLast, companyName }: Pick<Owner, 'nameFirst' | 'nameLast' | 'companyName'>) =>
  [nameFirst, nameLast, companyName].map(fold).join('\n');

const hasPhone = ({ phone }: Owner) => !!realPhone(phone);

/** 24 is 2024, 98 is 1998: no car and no invoice is from the years to come. */
function wholeYear(year: number): number {
  if (year > 99) return year;
  return year + (2000 + year > new Date().getFullYear() + 1 ? 1900 : 2000);
}

function number(typed = ''): number | null {
  if (!typed) return null;
  const value = Number(plainNumber(typed.replace(/^[A-Z]{0,3}\p{Sc}|[\p{Sc}%]$/gu, ''), true));
  if (!(Math.abs(value) < 1e9)) throw new LineFault('IMP-09');
  return value;
}

const reachedBy = ['email', 'addressStreet', 'addressCity', 'addressState', 'addressZip'] as const;
/** Without a phone number, and with nothing that the line says otherwise. */
const isLessOf = (known: Owner, line: Partial<Owner>): boolean =>
  !hasPhone(known) && reachedBy.every((field) => !known[field] || fold(known[field]) === fold(line[field]));

const owner: ImportKind = {
  title: 'OWNERS',
  file: 'owners',
  columns: ['First name', 'Last name', 'Company', 'Phone', 'Email', 'Street', 'City', 'State', 'ZIP'],
  example: () => [
    ['Maria', 'Alvarez', '', '(916) 555-0142', 'maria@example.com', '12 Oak Street', 'Sacramento', 'CA', '95814'],
    ['Jürgen', 'Groß', 'Groß Bakery, Inc.', '(916) 555-0143', '', '', '', '', ''],
  ],
  take: (shop, [line]) => {
    const { firstname, lastname, company, email = '', street, city, state, zip } = line;
    if (!firstname && !lastname && !company) throw new LineFault('IMP-03');
    const phone = shop.phone(line.phone);
    if (email && !/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email)) throw new LineFault('IMP-05');
    const record = readRecord(ownerFields, {
      ...{ nameFirst: firstname, nameLast: lastname, companyName: company, email, language: shop.language },
      ...{ addressStreet: street, addressCity: city, addressState: state, addressZip: zip },
    });
    // Without a phone number only names tell customers apart.
    const name = namesOf(record);
    const owners = shop.store.open(ownerTable);
    // The shop works meanwhile, and may have deleted one.
    const namesake = owners.get(shop.namesakes.get(name) ?? 0);
    const known = phone ? owners.first({ shopId: shop.id, phone }) : namesake;
    if (known && namesOf(known) !== name) throw new LineFault('IMP-18', customerName(known));
    if (known) throw new LineFault('IMP-02');
    if (namesake && isLessOf(namesake, record)) {
      // The same file again, now with a heading that tells its phone numbers.
      const address = Object.fromEntries(reachedBy.map((field) => [field, record[field]]));
      owners.merge({ id: namesake.id, ...address, phone });
      return;
    }
    const added = addOwner(shop.store, shop.id, { ...record, phone });
    shop.newOwners.push(added);
    shop.namesakes.set(name, added.id);
  },
};

const vehicle: ImportKind = {
  title: 'VEHICLES',
  file: 'vehicles',
  columns: ['Customer phone', 'VIN', 'License plate', 'Plate state', 'Year', 'Make', 'Model', 'Trim', 'Odometer'],
  example: (country) => [
    [
      '(916) 555-0142',
      '2HGFC2F59GH500123',
      '7ABC123',
      'CA',
      '2016',
      'Honda',
      'Civic',
      'LX',
      country === 'US' ? '84,200 mi' : '135,500 km',
    ],
    ['(916) 555-0143', '', '8XYZ987', 'CA', '2019', 'Ford', 'Transit', '', ''],
  ],
  take: (shop, [line]) => {
    const { vin = '', licenseplate = '', platestate, year, make, model, trim, odometer } = line;
    if (!vin && !licenseplate) throw new LineFault('IMP-08');
    const phone = shop.phone(line.customerphone);
    const customer = phone && shop.store.open(ownerTable).first({ shopId: shop.id, phone });
    if (!customer) throw new LineFault('IMP-06');
    const modelYear = number(year);
    const record = readRecord(vehicleFields, {
      ...{ vin, licensePlate: licenseplate, licenseState: platestate, modelMake: make, modelName: model },
      ...{
        modelTrim: trim,
        modelYear: modelYear === null ? null : wholeYear(modelYear),
        odometer: shop.distance(odometer),
      },
    });
    const vehicles = shop.store.open(vehicleTable);
    const known = shop.vehicle(vin, licenseplate);
    if (known && known.ownerId !== PLACEHOLDER_OWNER_ID) throw new LineFault('IMP-02');
    const car = vehicles.insert({ ...record, odometerDate: null, ownerId: customer.id, shopId: shop.id });
    // Its last owner was deleted, or its quote has no customer yet. A plate may have come from another car.
    if (known && (!car.vin || !known.vin || car.vin === known.vin)) joinVehicles(shop.store, known, car);
  },
};

/** Tells which of the lines is wrong. */
function eachLine<T>(lines: Values[], read: (line: Values) => T): T[] {
  return lines.map((line, place) => {
    try {
      return read(line);
    } catch (error) {
      if (error instanceof LineFault) error.place = place;
      throw error;
    }
  });
}

const lineTypes: Record<string, RepairItem['type']> = { labor: 'L', part: 'P', other: 'OT' };

/** Old invoices: finished, and paid. */
const repairItem: ImportKind = {
  title: 'REPAIR_ITEMS',
  file: 'repairs',
  columns: [
    'Invoice',
    'VIN',
    'License plate',
    'Started',
    'Finished',
    'Type',
    'Description',
    'Quantity',
    'Price',
    'Tax',
  ],
  example: (country) => {
    const days = dateOrderOf(country) === 'DAY_FIRST' ? ['14/03/2024', '15/03/2024'] : ['03/14/2024', '03/15/2024'];
    const invoice = ['501', '2HGFC2F59GH500123', '', ...days];
    return [
      [...invoice, 'Labor', 'Replace front brake pads', '1.2', '95.00', ''],
      [...invoice, 'Part', 'Brake pads, front', '1', '64.90', '8.25'],
    ];
  },
  group: 'invoice',
  take: (shop, lines) => {
    const [{ vin = '', licenseplate = '', started, finished }] = lines;
    const invoice = number(lines[0].invoice);
    if (!invoice) throw new LineFault('IMP-11');
    const repairs = shop.store.open(repairTable);
    if (repairs.first({ shopId: shop.id, invoice })) throw new LineFault('IMP-02');
    const car = shop.vehicle(vin, licenseplate);
    if (!car) throw new LineFault('IMP-07');
    const timeStarted = shop.day(started || finished);
    if (!timeStarted) throw new LineFault('IMP-10');
    const timeEnded = Math.max(timeStarted, shop.day(finished) ?? 0);

    const items = eachLine(lines, (line) => {
      const type = lineTypes[line.type?.toLowerCase()] ?? 'OT';
      const quantity = number(line.quantity) ?? 1;
      const count = type === 'L' ? { workHours: quantity, timeDone: quantity } : { qty: quantity, qtyUom: 'EA' };
      const price = { workPrice: number(line.price) ?? 0, workTax: number(line.tax) ?? 0 };
      return readRecord(itemFields, { type, workDescription: line.description, ...count, ...price, status: 'CM' });
    });
    const taxes = { taxPrcLabor: 0, taxPrcParts: 0 };
    const totals = computeTotals(items, { ...taxes, taxBeforeDiscount: false });
    const description = items.find(({ type }) => type === 'L')?.workDescription ?? items[0].workDescription;
    const { id } = repairs.insert({
      ...readRecord(repairFields, { ...taxes, status: 'F', invoice, description, amountPaid: totals.totalAmount }),
      ...totals,
      ...{ shopId: shop.id, vehicleId: car.id, timeStarted, timeEnded, taxBeforeDiscount: false },
    });
    for (const [place, item] of items.entries()) {
      shop.store.open(repairItemTable).insert({ ...item, repairId: id, lineNo: place + 1 });
    }
  },
};

const inventory: ImportKind = {
  title: 'INV_TITLE',
  file: 'inventory',
  columns: ['Part number', 'Manufacturer', 'Description', 'Category', 'Quantity', 'Unit', 'Cost', 'Price', 'Alert at'],
  example: () => [
    ['57356', 'WIX', 'Oil filter', 'Oil filters', '12', 'EA', '5.20', '9.49', '4'],
    ['120758', 'Mobil 1', 'Full synthetic oil 0W-20', 'Engine oil', '48', 'QT', '5.10', '8.99', '12'],
  ],
  take: (shop, [line]) => {
    const { partnumber: partNumber, manufacturer, description, unit } = line;
    if (!partNumber) throw new LineFault('IMP-13');
    const [qty, priceCost, priceList] = [number(line.quantity), number(line.cost), number(line.price)];
    const part = { partNumber, manufacturer: manufacturer ?? '', description, priceCost, priceList };
    if (shop.stock.itemOf({ ...part, shopId: shop.id })) throw new LineFault('IMP-02');
    const record = readRecord(inventoryFields, {
      ...{ ...part, category: categoryCalled(line.category), qtyUnit: unit, qtyNotification: number(line.alertat) },
    });
    shop.store.open(inventoryTable).insert({ ...record, shopId: shop.id, qtyCurrent: 0 });
    if (!qty) return;
    const income = { ...part, qty, qtyUom: unit || 'EA', priceUnit: priceCost, type: 'I', status: 'noord_income' };
    const order = shop.store.open(partOrderTable).insert({
      ...readRecord(partOrderFields, { ...income, poNumber: 'Initial inventory', transactionDate: Date.now() }),
      shopId: shop.id,
    });
    shop.stock.settle(order);
  },
};

export const importKinds: Record<ImportMode, ImportKind> = {
  OWNER: owner,
  VEHICLE: vehicle,
  REPAIR_ITEM: repairItem,
  INVENTORY: inventory,
};
