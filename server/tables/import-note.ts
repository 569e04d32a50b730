import { type HasId, type Table, table } from '../frame/store.ts';
import { inventoryTable } from './inventory.ts';
import { ownerTable } from './owner.ts';
import { repairTable } from './repair.ts';
import { vehicleTable } from './vehicle.ts';

/** What an import has written on a record: where that still stands, nobody has changed it since. */
export interface ImportNote extends HasId {
  recordId: number;
  /** Stands for the line of the file: corrected headings don't change it. */
  line: string;
  /** Without what was empty. Nothing on a record that people have made. */
  wrote?: Readonly<Record<string, unknown>>;
  /** Those among them that came with other lines, so that this one doesn't take them back. */
  added?: readonly string[];
  /** By which other files of the former program name a customer. */
  customerNumber?: string;
  invoice?: InvoiceNote;
}

export interface InvoiceNote {
  /** What the file says that tells it from others with its number. */
  signs: Readonly<Record<string, string | number | null>>;
  /** Stands for its lines as they were written. */
  items: string;
  /** Some programs keep parts apart from labor, each in a file of its own. */
  files: InvoiceFile[];
}

export interface InvoiceFile {
  line: string;
  /** Stands for what was read there. */
  read: string;
  itemIds: number[];
}

const notesOn = (of: Table<HasId>, ...keys: 'customerNumber'[]) =>
  table<ImportNote>(`${of.name}_import`, ['recordId', 'line', ...keys], { parent: ['recordId', of] });
export const importNoteTables = {
  OWNER: notesOn(ownerTable, 'customerNumber'),
  VEHICLE: notesOn(vehicleTable),
  REPAIR_ITEM: notesOn(repairTable),
  INVENTORY: notesOn(inventoryTable),
};
