import { isFinished } from '#model/repair-status';
import { Failure } from '../frame/failure.ts';
import type { Api } from '../frame/resource.ts';
import type { Following, Store } from '../frame/store.ts';
import { bookedInvoiceTable } from '../tables/accounting.ts';
import { linesOf, repairItemTable, repairTable, type StoredRepair, type Unfinished } from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { hoursTable } from '../tables/worked-hours.ts';
import { stepTable } from '../tables/workflow.ts';
import { followDamages, freeDamages, hasLeft, inspectionsOf, keepDamages } from './inspections.ts';
import { giveBackPoints, spendPoints } from './loyalty-discount.ts';
import { followConcerns, keepConcerns } from './order-concerns.ts';
import { Shelf } from './shelf.ts';
import { Stock } from './stock.ts';
import { Supply } from './supply.ts';
import { keepTerms } from './terms.ts';
import { readingOf } from './vehicles.ts';
import { WorkedHours } from './worked-hours.ts';

/** So long, in milliseconds, somebody may say that a repair wasn't finished. */
const TIME_TO_UNDO = 86_400_000;

const staysFinished = () =>
  new Failure(409, 'REPAIR.ERROR', 'STAYS_FINISHED', 'This repair order can only be taken up again.');

/** To be called when a customer gets the invoice, or reads it. */
export function handOver(store: Store, { id, status, handedOver, unfinished }: StoredRepair): void {
  // A page that somebody keeps open asks again and again.
  const isKnown = !!handedOver && handedOver >= (unfinished?.at ?? 0);
  if (isFinished({ status }) && !isKnown) store.open(repairTable).merge({ id, handedOver: Date.now() });
}

/** What happens by itself when a repair is finished, when that was a mistake, and when a finished one is taken up again. */
export class Finishing {
  private readonly store: Store;
  private readonly hours: WorkedHours;
  private readonly stock: Stock;
  private readonly supply: Supply;
  private readonly shelf: Shelf;
  private readonly repairs;
  private readonly lines;

  constructor({ store, secrets }: Pick<Api, 'store' | 'secrets'>) {
    this.store = store;
    this.hours = new WorkedHours(store);
    this.stock = new Stock(store);
    this.supply = new Supply({ store, secrets });
    this.shelf = new Shelf(store);
    this.repairs = store.open(repairTable);
    this.lines = store.open(repairItemTable);
  }

  /** To be called before anything of it is finished. */
  note({ id, status, odometer, amountPaid, firstEnded = null, pointsBefore = null }: StoredRepair): void {
    const lines = linesOf(this.store, id).map((line) => {
      const { id, status, orderId, timeDone } = line;
      return { id, status, orderId, timeDone, isMissing: this.stock.isMissing(line) };
    });
    const steps = this.store.open(stepTable).find({ repairId: id });
    const inspections = inspectionsOf(this.store, id).filter(({ damages }) => !damages);
    const hours = this.store.open(hoursTable).find({ repairId: id, countedOn: null });
    const unfinished: Unfinished = {
      at: Date.now(),
      repair: { status, odometer, amountPaid, firstEnded, pointsBefore },
      lines,
      hours: hours.map(({ id, rate }) => ({ id, rate })),
      steps: steps.map(({ id, timeStart, timeDone }) => ({ id, timeStart, timeDone })),
      inspections: inspections.map(({ id }) => id),
    };
    this.repairs.merge({ id, unfinished });
  }

  /** `taxBeforeDiscount`: the rule by which it is taxed from now on. */
  finish(repair: StoredRepair, { now, taxBeforeDiscount }: { now: number; taxBeforeDiscount: boolean }): void {
    const { id, firstEnded, handedOver } = repair;
    const odometer = repair.odometer || readingOf(this.store.open(vehicleTable).get(repair.vehicleId));
    const invoiced = handedOver === null ? null : firstEnded;
    // No repair ends before it began, also where the clock was set back meanwhile.
    const timeEnded = invoiced ?? Math.max(now, this.repairs.get(id)!.timeStarted ?? 0);
    this.repairs.follow({ id, timeEnded, taxBeforeDiscount, odometer });
    for (const line of linesOf(this.store, id)) {
      if (line.status !== 'RJ') this.hours.follow(this.lines.follow({ id: line.id, status: 'CM' }), line);
    }
    this.hours.count(linesOf(this.store, id));
    this.shelf.take(repair);
    keepConcerns(this.store, repair);
    keepDamages(this.store, repair, Date.now());
    keepTerms(this.store, repair);
    spendPoints(this.store, repair);
  }

  /** Not once a day has passed, something was paid since, or the customer has the invoice. */
  mayBeUndone(repair: StoredRepair): boolean {
    const { status, unfinished, handedOver } = repair;
    const isRecent = isFinished({ status }) && !!unfinished && this.store.now - unfinished.at < TIME_TO_UNDO;
    return isRecent && (handedOver ?? 0) < unfinished.at && !this.isPaidSince(repair);
  }

  private isPaidSince({ unfinished, amountPaid }: StoredRepair): boolean {
    return !!unfinished && Number(amountPaid) !== Number(unfinished.repair.amountPaid);
  }

  /** It wasn't finished. Gives whether a part has come meanwhile that it waited for. */
  undo(repair: StoredRepair): boolean {
    if (!this.mayBeUndone(repair)) throw staysFinished();
    const { id } = repair;
    const { repair: former, lines, steps, inspections } = repair.unfinished!;
    // A reading that somebody has typed since stays.
    const isTaken = !former.odometer && repair.odometer === (repair as Following).followed?.odometer?.[1];
    this.reopen(repair);
    this.shelf.giveBack(repair);
    const odometer = isTaken ? former.odometer : repair.odometer;
    const { status, firstEnded, pointsBefore } = former;
    this.repairs.follow({ id, status, timeEnded: null, odometer, firstEnded, pointsBefore, unfinished: null });
    if (!firstEnded) this.repairs.merge({ id, termsId: null });
    const kept = this.store.open(stepTable);
    for (const step of steps) kept.merge(step);
    if (!steps.length) kept.removeAll({ repairId: id });
    for (const id of inspections) freeDamages(this.store, id);
    return lines.map((line) => this.undoLine(line, repair.unfinished!)).includes(true);
  }

  /** Gives whether its part has come meanwhile. */
  private undoLine(
    { id, status, orderId, timeDone, isMissing }: Unfinished['lines'][number],
    { at, hours = [], repair: { firstEnded } }: Unfinished,
  ): boolean {
    const known = this.lines.get(id);
    if (!known) return false;
    const isOver = status === 'CM' || status === 'RJ';
    const finished = isOver ? known : this.hours.takeRest(known, at);
    // What somebody has typed was worked, and paid on that day; the others are those of an estimate.
    const isTyped = (timeDone ?? finished.timeDone ?? null) !== null;
    const entries = this.store.open(hoursTable);
    for (const entry of isTyped ? [] : entries.find({ itemId: id })) {
      const open = hours.find((other) => other.id === entry.id);
      if (open) entries.merge({ ...open, countedOn: null, timeStarted: null });
      else if (!isOver && (entry.countedOn ?? at) >= at) entries.remove(entry.id);
    }
    // What was sent back meanwhile is on no car.
    const written = this.lines.follow({ id, status, orderId, ...(!firstEnded && { partCost: null }) });
    // What was bought meanwhile was not for a car that seemed to have left, and fewer may have come.
    const [line] = this.supply.again([written]);
    const isAwaited = isMissing && !!orderId && (status === 'AP' || status === 'PR');
    const hasCome = isAwaited && !this.stock.isMissing(line);
    if (hasCome) this.lines.follow({ id, status: 'CM' });
    return hasCome;
  }

  takeUpAgain(repair: StoredRepair): void {
    const { id, shopId, timeEnded } = repair;
    // A corrected invoice keeps its tax rule and currency, and its date if its customer has it.
    const currency = repair.currency ?? this.store.open(shopTable).get(shopId)!.metricCurrency;
    const isKnown = !repair.unfinished || this.isPaidSince(repair);
    const handedOver = repair.handedOver ?? (isKnown ? Date.now() : null);
    const isGone = hasLeft(this.store, repair);
    const visitEnded = isGone ? (repair.visitEnded ?? timeEnded) : null;
    this.repairs.merge({ id, timeEnded: null, firstEnded: timeEnded, visitEnded, currency, handedOver });
    this.reopen(repair);
    this.shelf.keep(repair);
    if (!isGone) followDamages(this.store, repair);
  }

  private reopen(repair: StoredRepair): void {
    const booked = this.store.open(bookedInvoiceTable);
    for (const invoice of booked.find({ repairId: repair.id })) booked.merge({ id: invoice.id, isOutdated: true });
    giveBackPoints(this.store, repair);
    followConcerns(this.store, repair);
  }
}
