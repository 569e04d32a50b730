import type { Store } from '../frame/store.ts';
import { linesOf, repairItemTable, type StoredItem, type StoredRepair } from '../tables/repair.ts';
import { type ShelfNote, shelfNoteTable } from '../tables/shelf.ts';
import { moreOf } from './order-copies.ts';
import { ShelfLines } from './shelf-lines.ts';
import { Stock } from './stock.ts';
import { roundQuantity } from './stock-parts.ts';

/** What lies on the shelf leaves it with the car, whether somebody has picked it up line by line or not. */
export class Shelf {
  private readonly store: Store;
  private readonly stock: Stock;
  private readonly shelfLines: ShelfLines;
  private readonly lines;
  private readonly notes;

  constructor(store: Store) {
    this.store = store;
    this.stock = new Stock(store);
    this.shelfLines = new ShelfLines(store);
    this.lines = store.open(repairItemTable);
    this.notes = store.open(shelfNoteTable);
  }

  private note(repairId: number, changes: Partial<ShelfNote>): void {
    const known = this.notes.first({ repairId });
    if (known) this.notes.merge({ ...changes, id: known.id });
    else this.notes.insert({ repairId, taken: [], ...changes });
  }

  /** To be called when a repair is finished. */
  take({ id }: StoredRepair): void {
    const taken = linesOf(this.store, id).flatMap((line) => this.takeFor(line) ?? []);
    if (taken.length || this.notes.first({ repairId: id })) this.note(id, { taken });
  }

  /** For a line of a finished repair whose order turns out not to have brought its part. */
  takeAlso(line: StoredItem): void {
    const taken = this.takeFor(line);
    const known = this.notes.first({ repairId: line.repairId })?.taken ?? [];
    if (taken) this.note(line.repairId, { taken: [...known, taken] });
  }

  /** What the shelf lacks stays without a source, on a line of its own. */
  private takeFor(line: StoredItem): ShelfNote['taken'][number] | undefined {
    const item = this.shelfLines.itemFor(line);
    const [oldest] = item ? this.stock.ordersOf(item) : [];
    if (!oldest) return undefined;
    const { id, qty } = line;
    const wanted = qty ?? 1;
    const [first, ...others] = this.stock.sources(oldest, wanted);
    if (!first) return undefined;
    const lacking = others.reduce((left, source) => left - source.qty, wanted - first.qty);
    const rest = roundQuantity(lacking) > 0 ? [{ orderId: null, qty: roundQuantity(lacking) }] : [];
    this.lines.follow({ id, ...first });
    const { status } = line;
    const restOf = { lineId: id, isFromShelf: true };
    const added = [...others, ...rest].map(
      (source) => this.lines.insert({ ...moreOf(line), ...source, status, restOf }).id,
    );
    this.stock.recount([first, ...others].map(({ orderId }) => orderId));
    return { lineId: id, qty, added };
  }

  /** To be called when a finished repair is taken up again: what left with its car doesn't leave twice. */
  keep({ id }: StoredRepair): void {
    const left = linesOf(this.store, id).filter(({ type, status }) => type === 'P' && status !== 'RJ');
    this.note(id, { left: left.map((line) => line.id) });
  }

  /** To be called when it turns out that a repair wasn't finished. */
  giveBack({ id }: StoredRepair): void {
    const note = this.notes.first({ repairId: id });
    for (const { lineId, qty, added } of note?.taken ?? []) {
      const lines = [lineId, ...added].flatMap((known) => this.lines.get(known) ?? []);
      for (const lineId of added) this.lines.remove(lineId);
      if (this.lines.get(lineId)) this.lines.follow({ id: lineId, orderId: null, qty });
      this.stock.recount(lines.map(({ orderId }) => orderId));
    }
    if (note) this.notes.merge({ id: note.id, taken: [] });
  }
}
