import { lineAmount } from '#model/amounts';
import type { Store } from '../frame/store.ts';
import { linesOf, repairItemTable, type StoredItem, type StoredRepair } from '../tables/repair.ts';
import { type ShelfNote, shelfNoteTable } from '../tables/shelf.ts';
import { moreOf } from './order-copies.ts';
import { ShelfLines } from './shelf-lines.ts';
import { type Source, Stock } from './stock.ts';
import { roundQuantity } from './stock-parts.ts';

/** What the last part of a parted line costs a piece. Each is rounded by itself, and their customer pays what they know. */
function lastPrice(line: StoredItem, parts: Source[]): number | null {
  const [last, ...others] = parts.toReversed();
  const cents = ({ qty }: Pick<StoredItem, 'qty'>) => Math.round(lineAmount({ ...line, qty }) * 100);
  const due = others.reduce((sum, part) => sum - cents(part), cents(line));
  return due === cents(last) ? line.workPrice : Number((due / 100 / last.qty).toFixed(4));
}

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
    const { id, qty, status } = line;
    const sources = this.stock.sources(oldest, qty ?? 1);
    if (!sources.length) return undefined;
    const lacking = roundQuantity(sources.reduce((left, source) => left - source.qty, qty ?? 1));
    const parts = lacking > 0 ? [...sources, { orderId: null, qty: lacking }] : sources;
    const added = parts.slice(1).map((part) => {
      const workPrice = part === parts.at(-1) ? lastPrice(line, parts) : line.workPrice;
      const restOf = { lineId: id, isFromShelf: true };
      return this.lines.insert({ ...moreOf(line), ...part, status, workPrice, restOf }).id;
    });
    this.lines.follow({ id, ...parts[0] });
    this.stock.recount(sources.map(({ orderId }) => orderId));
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
