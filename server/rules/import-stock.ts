/*
 * Turns a line of a stock file into an inventory item, and its quantity into a part order that
 * brings it in. A part not yet in stock is inserted at once. A known one is corrected, provided
 * that an import left a note of what it wrote there and no earlier line of this one has met it.
 * That note holds the written values and the order's id, so the next import can tell its own data
 * from people's.
 */
import { readRecord } from '../frame/fields.ts';
import { translator } from '../frame/labels.ts';
import { inventoryFields, inventoryTable, type StoredInventoryItem } from '../tables/inventory.ts';
import type { ImportNote } from '../tables/import-note.ts';
import { partOrderFields, partOrderTable } from '../tables/part-order.ts';
import { LineFault, unitOf } from './import-cells.ts';
import type { Values } from './import-columns.ts';
import { follow } from './import-notes.ts';
import type { ImportingShop } from './import-shop.ts';
import { categoryCalled } from './part-categories.ts';

/** By the columns that they come from. */
const columns = {
  ...{ partNumber: 'partnumber', manufacturer: 'manufacturer', description: 'description', category: 'category' },
  ...{ qtyUnit: 'unit', qtyNotification: 'alertat', priceCost: 'cost', priceList: 'price' },
} as const;
/**
 * A column added above is thereby also remembered in the note and compared on the next import.
 */
const fields = Object.keys(columns) as (keyof typeof columns)[];
type Line = Pick<StoredInventoryItem, (typeof fields)[number]>;

/** People's counts are no import's. */
const UNKNOWN = -1;

/** What there was on moving day came with one order. */
function bringIn({ store, stock, id: shopId, language }: ImportingShop, part: Line, qty: number): number {
  const { partNumber, manufacturer, description, priceCost, priceList, qtyUnit } = part;
  // An empty unit becomes EA on the order, while the item keeps its own.
  const income = { qty, qtyUom: qtyUnit || 'EA', priceUnit: priceCost, type: 'I', status: 'noord_income' };
  const order = store.open(partOrderTable).insert({
    ...readRecord(partOrderFields, {
      ...{ partNumber, manufacturer, description, priceCost, priceList, ...income },
      ...{ poNumber: translator(language)('LBL.AUTOPART.INIT_INVENTORY'), transactionDate: Date.now() },
    }),
    shopId,
  });
  stock.recountOrder(order);
  return order.id;
}

export function takePart(shop: ImportingShop, [line]: Values[]): void {
  const { manufacturer, description } = line;
  const { store, stock, written, met } = shop;
  // An empty part number falls through to the code as well.
  const partNumber = line.partnumber || line.code;
  if (!partNumber) throw new LineFault('IMP-13');
  const number = (column: string) => shop.orElse(null, () => shop.cells.number(column, line[column]));
  // A price of 0 stands; the list price steps in only where there is none.
  const [counted, priceCost, priceList] = [number('quantity'), number('cost'), number('price') ?? number('listprice')];
  const record = readRecord(inventoryFields, {
    ...{ partNumber, manufacturer, description, priceCost, priceList },
    ...{ category: categoryCalled(line.category), qtyUnit: unitOf(line.unit), qtyNotification: number('alertat') },
  });
  // What left without being counted would take away what comes next.
  if (counted && counted < 0) shop.notes.push(new LineFault('IMP-27', '', ['quantity']));
  // With -3 or an empty cell the part is still taken, with 0 and so without an order.
  const qty = Math.max(0, counted ?? 0);

  const items = store.open(inventoryTable);
  const known = items.get(written.ofLine(met)?.recordId ?? 0) ?? stock.itemOf({ ...record, shopId: shop.id });
  if (!known) {
    // Starts at 0 because the quantity comes with the order.
    const item = items.insert({ ...record, shopId: shop.id, qtyCurrent: 0 });
    met.add(item.id);
    const orderId = qty ? bringIn(shop, record, qty) : null;
    const wrote = Object.fromEntries(fields.map((field) => [field, item[field]]));
    return written.add(item.id, { ...wrote, qty, orderId });
  }
  // Must be asked before the part is added to those met, or no known part could ever be corrected.
  // A second line for the same part gets no note and ends in IMP-02.
  const note = met.has(known.id) ? undefined : written.on(known.id);
  met.add(known.id);
  if (!note) throw new LineFault('IMP-02');
  correct(shop, { known, note }, record, qty);
}

function correct(
  shop: ImportingShop,
  { known, note }: { known: StoredInventoryItem; note: ImportNote },
  line: Line,
  qty: number,
): void {
  const { store, stock } = shop;
  const { orderId, ...wrote } = note.wrote ?? {};
  const orders = store.open(partOrderTable);
  const order = orders.get(Number(orderId ?? 0));
  const isSameLine = note.line === shop.written.line;
  // Whatever came, left or was counted since is people's.
  const others = stock.ordersOf(known).filter(({ id }) => id !== order?.id);
  // An order for 10 with 8 unused has been touched, and so has one that the note names but that is
  // gone.
  const isCounted = others.length > 0 || (order ? stock.unusedOf(order) !== order.qty : !!orderId);
  // Quantities from a file are never below 0, so -1 equals neither the one written nor the one
  // wanted.
  const there = { ...known, qty: isCounted ? UNKNOWN : (order?.qty ?? 0) };
  const wanted = { ...Object.fromEntries(fields.map((field) => [field, line[field]])), qty };
  const { changes, kept, isWhole } = follow<Record<string, unknown>>(there, { ...note, wrote }, wanted, isSameLine);
  const different = kept.map((field) => (field === 'qty' ? 'quantity' : columns[field as keyof typeof columns]));
  const fault = different.length ? new LineFault('IMP-20', '', different) : new LineFault('IMP-02');
  // Thrown before anything is stored. If some fields do change, the kept ones are only noted at
  // the end.
  if (!Object.keys(changes).length) throw fault;

  const { qty: count, ...own } = changes as Partial<Line> & { qty?: number };
  const item = store.open(inventoryTable).merge({ ...own, id: known.id });
  stock.rename(known, item);
  let broughtBy = order?.id ?? null;
  // For an order of 10, a count of 0 removes it, 4 rewrites it, and no count leaves 10.
  if (order && !(count ?? order.qty)) {
    orders.remove(order.id);
    stock.recountItem(item);
    broughtBy = null;
  } else if (order) {
    const { description, priceCost, priceList, qtyUnit } = item;
    // Without a changed price the order keeps the prices it has.
    const isPriced = 'priceCost' in own || 'priceList' in own;
    const prices = isPriced ? { priceCost, priceList, priceUnit: priceCost } : {};
    const { id } = order;
    stock.recountOrder(orders.merge({ ...prices, id, description, qtyUom: qtyUnit || 'EA', qty: count ?? order.qty }));
  } else if (count) broughtBy = bringIn(shop, item, count);
  // Comes last, since only now is it settled which order, if any, holds the quantity.
  shop.written.renew(note, { ...changes, orderId: broughtBy }, isWhole);
  shop.isCompleted = true;
  if (different.length) shop.notes.push(fault);
}
