import { type HasId, table } from '../frame/store.ts';
import { repairTable } from './repair.ts';

/** What a finished repair has to do with the shelf. */
export interface ShelfNote extends HasId {
  repairId: number;
  /** Of each line that took its part there: how many it wanted, and the lines that were added for the rest of them. */
  taken: { lineId: number; qty: number | null; added: number[] }[];
  /** The lines that left with the car before it was taken up again: their parts don't leave twice. */
  left?: number[];
}
export const shelfNoteTable = table<ShelfNote>('shelf_note', ['repairId'], { parent: ['repairId', repairTable] });
