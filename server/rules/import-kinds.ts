/*
 * Describes each kind of file that can be imported: its columns, what tells its lines apart,
 * sample rows, and the function that takes its lines in. `importKinds` picks the description by
 * import mode. Repair items are the only kind that groups lines and learns from them first:
 * `readInvoice` turns each group into an invoice, `shop.learn` gets those that could be read, and
 * `take` gets lines through the same shop. Headings are plain strings, so one used in `tells` or
 * `needed` has to be spelled as in `columns` or `others`.
 */
import type { ImportMode } from '#model/report';
import { takeCar } from './import-cars.ts';
import { dateOrderOf } from './import-cells.ts';
import type { Values } from './import-columns.ts';
import { isSameInvoice } from './import-identity.ts';
import { readInvoice } from './import-invoices.ts';
import { takeOwner } from './import-owners.ts';
import { takeInvoice } from './import-repairs.ts';
import type { ImportingShop } from './import-shop.ts';
import { takePart } from './import-stock.ts';

interface ImportKind {
  /** The end of a label key under LBL.IMPORT. */
  title: string;
  file: string;
  /**
   * The rows of `example` hold their cells in this order, so a column put in between needs a cell
   * in each of those rows too.
   */
  columns: string[];
  /** Those that other programs have instead. */
  others?: string[];
  /** Labels of what an import is about, with the columns that tell it. */
  tells: Readonly<Record<string, string[]>>;
  /** In the shop's country. */
  example: (country: string) => string[][];
  /** Lines with the same text here may belong together, and do where `isTogether` says so: they all come, or none. */
  group?: string;
  isTogether?: (first: Values, line: Values) => boolean;
  /** Without any of these nothing would be right, and would stand in the way of a corrected file. */
  needed?: string[];
  /** From some of the file's lines, how it means all of them. */
  learn?: (shop: ImportingShop, groups: Values[][]) => void;
  /**
   * Gets an array even for the kinds that set no `group`.
   */
  take: (shop: ImportingShop, lines: Values[]) => void;
}

/** By which other files name a customer. */
const NAMES = ['First name', 'Last name', 'Second last name', 'Company', 'Legal name', 'Customer number'];

const owner: ImportKind = {
  title: 'OWNERS',
  file: 'owners',
  columns: ['First name', 'Last name', 'Company', 'Phone', 'Email', 'Street', 'City', 'State', 'ZIP'],
  others: [
    ...['Customer name', 'Second last name', 'Legal name', 'Customer number'],
    ...['House number', 'Street 2', 'District'],
  ],
  tells: {
    'LBL.RECOVERY.NAME_SHORT': ['First name', 'Last name', 'Customer name', 'Company', 'Legal name'],
    'LBL.RECOVERY.PHONE': ['Phone'],
    'LBL.RECOVERY.EMAIL': ['Email'],
    'LBL.RECOVERY.ADDRESS_STREET': ['Street'],
    'LBL.RECOVERY.ADDRESS_CITY': ['City'],
    'LBL.OWNER_VEHICLE.ZIP': ['ZIP'],
  },
  example: () => [
    ['Maria', 'Alvarez', '', '(916) 555-0142', 'maria@example.com', '12 Oak Street', 'Sacramento', 'CA', '95814'],
    ['Jürgen', 'Groß', 'Groß Bakery, Inc.', '(916) 555-0143', '', '', '', '', ''],
  ],
  take: takeOwner,
};

/**
 * A customer may be told by phone or by any form of name, so `NAMES` goes into both `others` and
 * `tells`.
 */
const vehicle: ImportKind = {
  title: 'VEHICLES',
  file: 'vehicles',
  columns: [
    ...['Customer phone', 'Customer name', 'VIN', 'License plate', 'Plate state'],
    ...['Year', 'Make', 'Model', 'Trim', 'Odometer'],
  ],
  others: NAMES,
  tells: {
    'LBL.REPORT.CUSTOMER': ['Customer phone', 'Customer name', ...NAMES],
    'LBL.RECOVERY.VIN': ['VIN'],
    'LBL.RECOVERY.LICENSE_PLATE': ['License plate'],
    'LBL.RECOVERY.MODEL_YEAR': ['Year'],
    'LBL.RECOVERY.MODEL_MAKE': ['Make'],
    'LBL.RECOVERY.MODEL_NAME': ['Model'],
    'LBL.RECOVERY.ODOMETER': ['Odometer'],
  },
  // Only the US gets miles; 84,200 mi and 135,500 km are about the same distance. Cells left blank
  // in the second row keep the others under their headings.
  example: (country) => [
    [
      ...['(916) 555-0142', 'Maria Alvarez', '2HGFC2F59GH500123', '7ABC123', 'CA'],
      ...['2016', 'Honda', 'Civic', 'LX', country === 'US' ? '84,200 mi' : '135,500 km'],
    ],
    ['(916) 555-0143', '', '', '8XYZ987', 'CA', '2019', 'Ford', 'Transit', '', ''],
  ],
  take: takeCar,
};

/** Old invoices: finished, and paid. */
const repairItem: ImportKind = {
  title: 'REPAIR_ITEMS',
  file: 'repairs',
  columns: [
    ...['Invoice', 'VIN', 'License plate', 'Started', 'Finished'],
    ...['Type', 'Description', 'Quantity', 'Price', 'Tax'],
  ],
  tells: {
    'LBL.RECOVERY.INVOICE': ['Invoice'],
    'LBL.REPORT.VEHICLE': ['VIN', 'License plate'],
    'LBL.REPORT.DATE': ['Started', 'Finished'],
    'LBL.REPORT.TYPE': ['Type', 'Hours'],
    'LBL.RECOVERY.WORK_DESCRIPTION': ['Description'],
    'LBL.RECOVERY.QTY': ['Quantity', 'Hours', 'Work units'],
    'LBL.RECOVERY.PRICE': ['Price', 'Amount'],
    'LBL.REPORT.TAXES': ['Tax', 'Second tax'],
  },
  // Labor has its 1.2 hours under Quantity, where `chargeOf` finds them if there is no Hours
  // column. The 8.25 is a rate: on 64.90 it makes 5.35.
  example: (country) => {
    // No month is a 14, so the sample dates can be read in one order only.
    const days = dateOrderOf(country) === 'DAY_FIRST' ? ['14/03/2024', '15/03/2024'] : ['03/14/2024', '03/15/2024'];
    const invoice = ['501', '2HGFC2F59GH500123', '', ...days];
    return [
      [...invoice, 'Labor', 'Replace front brake pads', '1.2', '95.00', ''],
      [...invoice, 'Part', 'Brake pads, front', '1', '64.90', '8.25'],
    ];
  },
  others: [
    ...['Series', 'Status', 'Void', 'Hours', 'Work units', 'Unit', 'Second tax', 'Amount', 'Total', 'Invoice total'],
    ...['Part number', 'Customer name', 'Customer phone', ...NAMES],
  ],
  needed: ['Price', 'Amount'],
  group: 'invoice',
  isTogether: isSameInvoice,
  // Runs on whole groups, since a tax or a total may be about all lines of an invoice.
  learn: (shop, invoices) => {
    const readable = invoices.flatMap((lines) => {
      try {
        return readInvoice(shop.cells, lines);
      } catch {
        // One line that throws costs its whole invoice, but the others can still tell what the
        // file means. The error goes no further from here.
        return [];
      }
    });
    // This may be an empty list, or have invoices without charges: `readInvoice` skips unbilled
    // lines and doesn't throw if none are left.
    shop.learn(readable);
  },
  take: takeInvoice,
};

/**
 * Unlike an invoice, a part can do without a price here; only its quantity is needed.
 */
const inventory: ImportKind = {
  title: 'INV_TITLE',
  file: 'inventory',
  columns: ['Part number', 'Manufacturer', 'Description', 'Category', 'Quantity', 'Unit', 'Cost', 'Price', 'Alert at'],
  others: ['List price', 'Code'],
  needed: ['Quantity'],
  tells: {
    'LBL.RECOVERY.PART_NUMBER': ['Part number', 'Code'],
    'LBL.RECOVERY.MANUFACTURER': ['Manufacturer'],
    'LBL.RECOVERY.DESCRIPTION': ['Description'],
    'LBL.RECOVERY.QTY': ['Quantity'],
    'LBL.RECOVERY.PRICE_COST': ['Cost'],
    'LBL.RECOVERY.PRICE': ['Price', 'List price'],
  },
  example: () => [
    ['57356', 'WIX', 'Oil filter', 'Oil filters', '12', 'EA', '5.20', '9.49', '4'],
    ['120758', 'Mobil 1', 'Full synthetic oil 0W-20', 'Engine oil', '48', 'QT', '5.10', '8.99', '12'],
  ],
  take: takePart,
};

/**
 * The `Record` type makes a new import mode fail to compile until it has an entry here.
 */
export const importKinds: Record<ImportMode, ImportKind> = {
  OWNER: owner,
  VEHICLE: vehicle,
  REPAIR_ITEM: repairItem,
  INVENTORY: inventory,
};
