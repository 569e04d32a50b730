import { isFinished, isQuote } from '#model/repair-status';
import { FIRST_ID, type Store } from '../frame/store.ts';
import { plateKey } from '../frame/texts.ts';
import { inventoryTable, type StoredInventoryItem } from '../tables/inventory.ts';
import { PART } from '../tables/part-order.ts';
import {
  IS_QUOTE,
  repairItemTable,
  repairTable,
  type StoredItem,
  type StoredRepair,
  UNFINISHED,
} from '../tables/repair.ts';
import { shelfNoteTable } from '../tables/shelf.ts';
import { IS_PART, isPieces, keyOf, roundQuantity } from './stock-parts.ts';

/** The lines whose parts leave the shelf with their car, though nobody has picked them up. */
export class ShelfLines {
  private readonly items;
  private readonly lines;
  private readonly repairs;
  private readonly notes;

  constructor(store: Store) {
    this.items = store.open(inventoryTable);
    this.lines = store.open(repairItemTable);
    this.repairs = store.open(repairTable);
    this.notes = store.open(shelfNoteTable);
  }

  /** The part of the stock that it names, or without a number the one that it was quoted from. */
  itemFor(line: StoredItem, repair = this.repairs.get(line.repairId)): StoredInventoryItem | undefined {
    if (!repair || !this.isFor(repair, line)) return undefined;
    const { partNumber, manufacturer, inventoryId } = line;
    const number = plateKey(partNumber);
    const [item] = number
      ? this.items.query(IS_PART, keyOf({ shopId: repair.shopId, partNumber, manufacturer }))
      : [inventoryId ? this.items.get(inventoryId) : undefined];
    return item && (isPieces(line.qtyUom) || plateKey(line.qtyUom) === plateKey(item.qtyUnit)) ? item : undefined;
  }

  /** What goes back, or was on the car before, takes nothing. */
  private isFor({ id, vehicleId, firstEnded, maintenanceCorrection }: StoredRepair, line: StoredItem): boolean {
    const { type, status, orderId, partSource, qty, workPrice } = line;
    const isPart = type === 'P' && status !== 'RJ' && !orderId && !partSource;
    if (!isPart || !((qty ?? 1) > 0) || (workPrice ?? 0) < 0) return false;
    if (vehicleId < FIRST_ID || maintenanceCorrection) return false;
    // Those of a repair that was finished before anybody noted this have left, too.
    return !firstEnded || !(this.notes.first({ repairId: id })?.left?.includes(line.id) ?? true);
  }

  /** How many of its part are there for it: open orders come before quotes, and who asked first before the others. */
  comingTo(line: StoredItem, repair = this.repairs.get(line.repairId)): number {
    const item = repair && !isFinished(repair) ? this.itemFor(line, repair) : undefined;
    if (!item?.qtyCurrent) return 0;
    const { id, status } = repair!;
    const isFirst = (other: StoredItem) => other.id < line.id || (isQuote({ status }) && other.repairId !== id);
    const others = this.linesWithout(item, id).filter(isFirst);
    const left = others.reduce((sum, { qty }) => sum - (qty ?? 1), item.qtyCurrent);
    return roundQuantity(Math.max(0, Math.min(line.qty ?? 1, left)));
  }

  /** Of one repair: whoever looks at them sees what will be taken off the shelf. */
  withShelf<T extends StoredItem>(items: T[]): T[] {
    const repair = items.length ? this.repairs.get(items[0].repairId) : undefined;
    return items.map((item) => {
      const fromShelf = this.comingTo(item, repair);
      return fromShelf ? { ...item, fromShelf } : item;
    });
  }

  /** Those of open orders, and of that quote, that need it and have it from nowhere yet. */
  linesWithout(item: StoredInventoryItem, quoteId = 0): StoredItem[] {
    const isOpen = `repairId IN (SELECT id FROM repair WHERE ${UNFINISHED} AND NOT +${IS_QUOTE} UNION ALL VALUES (?))`;
    return this.lines
      .query(`${isOpen} AND +orderId IS NULL AND (${PART} = ? OR data ->> '$.inventoryId' = ?)`, [
        ...[item.shopId, quoteId, plateKey(item.partNumber), item.id],
      ])
      .filter((line) => this.itemFor(line)?.id === item.id);
  }
}
