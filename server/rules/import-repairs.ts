import type { RepairStatus } from '#model/repair';
import { isFinished } from '#model/repair-status';
import { readRecord } from '../frame/fields.ts';
import { type ImportNote, importNoteTables, type InvoiceFile, type InvoiceNote } from '../tables/import-note.ts';
import {
  linesOf,
  repairFields,
  repairItemTable,
  repairTable,
  type StoredItem,
  type StoredRepair,
} from '../tables/repair.ts';
import { hoursTable } from '../tables/worked-hours.ts';
import { LineFault } from './import-cells.ts';
import type { Values } from './import-columns.ts';
import {
  isInProgress,
  isSameFile,
  isUnbilled,
  joinedWith,
  type OldInvoice,
  type OldItem,
  readInvoice,
  statedBy,
  withItems,
  withStatus,
} from './import-invoices.ts';
import { briefly, follow } from './import-notes.ts';
import type { ImportingShop } from './import-shop.ts';
import { withParts } from './removal.ts';
import { WorkedHours } from './worked-hours.ts';

/** What a file says of a line. */
const itemFields = [
  ...(['type', 'status', 'workDescription', 'partNumber', 'workPrice', 'workTax'] as const),
  ...(['workHours', 'timeDone', 'qty', 'qtyUom'] as const),
];
const ofFile = (item: OldItem) => Object.fromEntries(itemFields.map((field) => [field, item[field] ?? null]));
const standsFor = (items: OldItem[]) => briefly(items.map(ofFile));

/** They are nobody's, so that no pay hangs on them, and follow what a corrected file says of the work. */
function noteHours({ store }: ImportingShop, items: StoredItem[], gone: StoredItem[] = []): void {
  const hours = store.open(hoursTable);
  for (const { id: itemId } of [...items, ...gone]) {
    const entries = hours.find({ itemId });
    if (entries.every(({ workerId }) => !workerId)) for (const { id } of entries) hours.remove(id);
  }
  new WorkedHours(store).takeIn(items);
}

/** In the places of those that they correct. */
function keepLines(
  { store }: ImportingShop,
  repairId: number,
  items: OldItem[],
  known: StoredItem[] = [],
): StoredItem[] {
  const lines = store.open(repairItemTable);
  for (const { id } of known.slice(items.length)) lines.remove(id);
  return items.map((item, place) =>
    known[place]
      ? lines.merge({ id: known[place].id, lineNo: place + 1, ...ofFile(item) })
      : lines.insert({ ...item, repairId, lineNo: place + 1 }),
  );
}

/** Nothing tells what an import has written there, or it is the shop's own: only lines that it lacks are added. */
function complete(shop: ImportingShop, known: StoredRepair, line: OldInvoice): void {
  const { totalAmount, amountPaid } = known;
  const own = linesOf(shop.store, known.id);
  const isOurs = !known.isImported || !isFinished(known) || !!known.firstEnded;
  const isWhole = statedBy(line, shop.habits) === totalAmount;
  const invoice = isOurs || isWhole ? undefined : joinedWith(own, line);
  if (!invoice) throw new LineFault('IMP-02');
  const { items, totals, taxBeforeDiscount } = shop.settled(invoice);
  noteHours(shop, keepLines(shop, known.id, items, own));
  const paid = Number(amountPaid) + totals.totalAmount - totalAmount;
  shop.store
    .open(repairTable)
    .merge({ ...totals, taxBeforeDiscount, id: known.id, amountPaid: Math.round(paid * 100) / 100 });
  shop.isCompleted = true;
}

/** What the file says of the whole invoice. */
type Head = Pick<StoredRepair, 'invoice' | 'vehicleId' | 'ownerId' | 'timeStarted' | 'timeEnded' | 'status'>;

const descriptionOf = (items: OldItem[]) => (items.find(({ type }) => type === 'L') ?? items[0]).workDescription;

/** What else depends on whether it is finished: an invoice of the former program is in its accounting, and paid. */
function byStatus({ taxes }: ImportingShop, status: RepairStatus) {
  return isFinished({ status })
    ? { isImported: true, taxPrcLabor: 0, taxPrcParts: 0 }
    : { isImported: null, taxPrcLabor: taxes.taxLabor ?? 0, taxPrcParts: taxes.taxParts ?? 0 };
}

/** Somebody has taken it up again, or works on it. */
const isChanged = (
  { store }: ImportingShop,
  { id, firstEnded, status }: StoredRepair,
  { wrote, invoice }: ImportNote,
) => !!firstEnded || status !== wrote?.status || standsFor(linesOf(store, id)) !== invoice?.items;

/** Under another heading their numbers were different ones: now these lines are of one invoice. */
function takeBackOthers(shop: ImportingShop): void {
  const { store, met, written } = shop;
  const repairs = store.open(repairTable);
  const own: string[] = [repairTable, repairItemTable, importNoteTables.REPAIR_ITEM].map(({ name }) => name);
  for (const note of written.ofOthers()) {
    const repair = repairs.get(note.recordId);
    if (!repair || met.has(repair.id) || isChanged(shop, repair, note)) continue;
    const gone = withParts(store, repairTable, repair);
    if (gone.some(([{ name }]) => !own.includes(name))) continue;
    noteHours(shop, [], linesOf(store, repair.id));
    for (const [table, { id }] of gone.toReversed()) store.open(table).remove(id);
  }
}

/** Lines that a corrected file has otherwise follow it, and others join them: some programs keep parts apart from labor. */
function correct(
  shop: ImportingShop,
  { known, note }: { known: StoredRepair; note: ImportNote & { invoice: InvoiceNote } },
  head: Head,
  { line, signs }: { line: OldInvoice; signs: InvoiceNote['signs'] },
): void {
  const { store, written } = shop;
  const { id } = known;
  const { files } = note.invoice;
  const own = linesOf(store, id);
  const of = ({ itemIds }: InvoiceFile) => own.filter((item) => itemIds.includes(item.id));
  const read = briefly([line, shop.habits]);
  const file =
    files.find((one) => one.line === written.line || one.read === read) ??
    files.find((one) => isSameFile(of(one), line));
  const isWhole = !file && statedBy(line, shop.habits) === known.totalAmount;
  const isSame = isWhole || file?.read === read;
  // Its customer may have it by now, as somebody has corrected it.
  if (isChanged(shop, known, note))
    throw isSame ? new LineFault('IMP-02') : new LineFault('IMP-20', line.charges[0]?.item.workDescription);

  const isFirst = file === files[0];
  const { changes } = follow(known, note, isFirst ? head : {}, file?.line === written.line);
  if (isSame && !Object.keys(changes).length) throw new LineFault('IMP-02');
  const becomes = { ...known, ...changes };
  const patch: Partial<StoredRepair> = { ...changes, ...(changes.status && byStatus(shop, becomes.status)) };
  const invoice = { ...note.invoice, signs: isFirst ? signs : note.invoice.signs };
  if (!isSame) {
    const others = own.filter((item) => !file?.itemIds.includes(item.id));
    const { items, totals, taxBeforeDiscount } = shop.settled(withItems(others, line));
    const kept = keepLines(shop, id, items, [...others, ...(file ? of(file) : [])]);
    const itemIds = kept.slice(others.length).map((item) => item.id);
    if (others.length) {
      // They stay where they stood between those of other files.
      const place = file ? own.findIndex((item) => file.itemIds.includes(item.id)) : others.length;
      const order = others.map((item) => item.id).toSpliced(place, 0, ...itemIds);
      for (const [above, itemId] of order.entries())
        store.open(repairItemTable).merge({ id: itemId, lineNo: above + 1 });
    }
    const fresh = { line: written.line, read, itemIds };
    invoice.items = standsFor(linesOf(store, id));
    invoice.files = file ? files.map((one) => (one === file ? fresh : one)) : [...files, fresh];
    Object.assign(patch, totals, { taxBeforeDiscount });
    const description = descriptionOf(items);
    if (known.description === (note.wrote?.description ?? '')) patch.description = description;
  }
  const { totalAmount } = { ...known, ...patch };
  // Whatever somebody has noted of its payment stays.
  if (Number(known.amountPaid) === Number(note.wrote?.amountPaid ?? 0))
    patch.amountPaid = isFinished(becomes) ? totalAmount : 0;
  store.open(repairTable).merge({ ...patch, id });
  noteHours(shop, linesOf(store, id), own);
  const { description = note.wrote?.description, amountPaid = note.wrote?.amountPaid } = patch;
  written.renew(note, { ...changes, description, amountPaid }, isFirst, { invoice });
  takeBackOthers(shop);
  shop.isCompleted = true;
}

/** The one that these lines have made, or one with its number for the same car that isn't from another year. */
function knownLike(
  shop: ImportingShop,
  { invoice, vehicleId, timeStarted, timeEnded }: Head,
  signs: InvoiceNote['signs'],
) {
  const { store, written, met } = shop;
  const repairs = store.open(repairTable);
  const own = repairs.get(written.ofLine(met)?.recordId ?? 0);
  if (own) return own;
  return repairs.find({ shopId: shop.id, invoice, vehicleId }).find((repair) => {
    const known = written.on(repair.id)?.invoice?.signs;
    // Before there were notes, work in progress came in as finished on the day on which it had begun.
    if (!known) return repair.timeEnded === timeEnded || (!timeEnded && repair.timeEnded === timeStarted);
    return Object.entries(signs).every(([name, sign]) => !sign || !known[name] || sign === known[name]);
  });
}

export function takeInvoice(shop: ImportingShop, together: Values[]): void {
  const { cells, store, written, met } = shop;
  const lines = withStatus(together);
  const unbilled = lines.flatMap((line, place) => (isUnbilled(cells, line) ? [place] : []));
  if (unbilled.length === lines.length) throw new LineFault('IMP-29');
  shop.notes = unbilled.map((place) => Object.assign(new LineFault('IMP-29'), { place }));
  const [{ vin, licenseplate, started, finished, series }] = lines;
  const invoice = cells.invoice(lines[0].invoice);
  if (!invoice) throw new LineFault('IMP-11');
  const cars = shop.carsLike({ vin, licensePlate: licenseplate });
  if (cars.length > 1) throw new LineFault('IMP-22', licenseplate);
  const [car] = cars;
  if (!car) throw new LineFault('IMP-07');
  const [begun, ended] = [cells.day('started', started), cells.day('finished', finished)];
  const timeStarted = begun ?? ended;
  if (!timeStarted) throw new LineFault('IMP-10');
  const isOpen = isInProgress(lines);
  const line = readInvoice(cells, lines);
  const head: Head = {
    ...{ invoice, vehicleId: car.id, ownerId: null, timeStarted, status: isOpen ? 'P' : 'F' },
    timeEnded: isOpen ? null : Math.max(timeStarted, ended ?? 0),
  };
  const signs = { started: begun, finished: isOpen ? null : ended, series: series || null };
  const known = knownLike(shop, head, signs);
  const note = known && written.on(known.id);
  if (known && !note?.invoice) return complete(shop, known, line);
  head.ownerId = isOpen ? null : shop.formerOwnerId(car, lines[0]);
  if (known) {
    met.add(known.id);
    return correct(shop, { known, note: note as ImportNote & { invoice: InvoiceNote } }, head, { line, signs });
  }

  const { items, totals, taxBeforeDiscount } = shop.settled(line);
  const [description, amountPaid] = [descriptionOf(items), isOpen ? 0 : totals.totalAmount];
  const { id } = store.open(repairTable).insert({
    ...readRecord(repairFields, { description, amountPaid }),
    ...{ ...head, ...byStatus(shop, head.status), ...totals, shopId: shop.id, taxBeforeDiscount },
  });
  met.add(id);
  const kept = keepLines(shop, id, items);
  new WorkedHours(store).takeIn(kept);
  const itemIds = kept.map((item) => item.id);
  const file = { line: written.line, read: briefly([line, shop.habits]), itemIds };
  written.add(id, { ...head, description, amountPaid }, { invoice: { signs, items: standsFor(items), files: [file] } });
  takeBackOthers(shop);
}
