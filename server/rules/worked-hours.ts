import { nameAmong } from '#model/names';
import { isLabor, kindOf } from '#model/line-kinds';
import type { LineHours, RepairItem, WorkerHours } from '#model/repair';
import { isFinished } from '#model/repair-status';
import { brief } from '#model/seen';
import type { WorkflowStep } from '#model/workflow';
import { workerTable } from '../frame/access.ts';
import { Failure } from '../frame/failure.ts';
import { translator } from '../frame/labels.ts';
import { FIRST_ID, type Store } from '../frame/store.ts';
import { workerNamed } from '../tables/former.ts';
import { linesOf, repairItemTable, repairTable, type StoredItem, type StoredRepair } from '../tables/repair.ts';
import { type HoursEntry, hoursTable } from '../tables/worked-hours.ts';
import { roundQuantity } from './stock-parts.ts';
import { Workflow } from './workflow.ts';

/** As lines were kept before their hours had entries. */
type FormerItem = StoredItem & {
  doneBy?: number | null;
  doneBefore?: Pick<HoursEntry, 'workerId' | 'hours'>[];
  finishedOn?: number | null;
};

/** So many lines are read at once. */
const AT_ONCE = 1000;

const sumOf = (entries: Pick<HoursEntry, 'hours'>[]) =>
  roundQuantity(entries.reduce((sum, { hours }) => sum + hours, 0));
const isOpen = ({ countedOn }: Pick<HoursEntry, 'countedOn'>) => countedOn === null;

/** What is taken off a bill is off nobody's pay. */
const estimateOf = ({ workHours }: StoredItem) => Math.max(0, workHours ?? 0);
/** Typed, or without that those of the estimate, once the work is completed. */
const hoursOf = (line: StoredItem) => line.timeDone ?? (line.status === 'CM' ? estimateOf(line) : null);

function grouped<K>(entries: HoursEntry[], keyOf: (entry: HoursEntry) => K): [K, HoursEntry[]][] {
  const groups = new Map<K, HoursEntry[]>();
  for (const entry of entries) groups.set(keyOf(entry), [...(groups.get(keyOf(entry)) ?? []), entry]);
  return [...groups];
}

/** The newest first. */
const byRate = (entries: HoursEntry[]) =>
  grouped(entries.toReversed(), ({ rate }) => rate).map(([rate, own]) => [rate, sumOf(own)] as const);

const sharesOf = (entries: HoursEntry[]): WorkerHours[] =>
  grouped(entries, ({ workerId }) => workerId)
    .map(([workerId, own]) => ({ workerId, hours: sumOf(own), unpaid: sumOf(own.filter(isOpen)) }))
    .filter(({ hours, unpaid }) => hours || unpaid);

const belowNothing = () => new Failure(400, 'LBL.LINES', 'NO_HOURS', 'Nobody works less than no hours.', 'WARNING');

/** Neither templates, nor what leaves the stock, nor a note of what was done elsewhere is anybody's work. */
const isWork = ({ vehicleId, maintenanceCorrection }: StoredRepair) => vehicleId >= FIRST_ID && !maintenanceCorrection;

/** Whose hours were worked on the lines of repairs. People are paid by them: what counts once is only added to. */
export class WorkedHours {
  private readonly store: Store;
  private readonly entries;
  private readonly lines;
  private readonly repairs;
  private readonly workflow: Workflow;

  constructor(store: Store) {
    this.store = store;
    this.entries = store.open(hoursTable);
    this.lines = store.open(repairItemTable);
    this.repairs = store.open(repairTable);
    this.workflow = new Workflow(store);
  }

  /** Who is responsible for a line, and where that name stands. */
  private nameOn(
    line: StoredItem,
    repair = this.repairs.get(line.repairId)!,
    workerOf = (step: WorkflowStep | null) => this.workflow.workerOf(repair, step),
  ): Pick<LineHours, 'workerId' | 'place'> {
    if (line.workerId && !line.isRepairWorkers) return { workerId: line.workerId, place: 'line' };
    const ofStep = line.workerId ? null : workerOf(kindOf(line).step);
    return ofStep ? { workerId: ofStep, place: 'step' } : { workerId: repair.workerId, place: 'order' };
  }

  // Changes

  /**
   * To be called after every change of a line, which it gives as it is then. `typedFor`: whom the field of the hours named
   * when they were typed, whoever has the line by now. `ofOthers`: how many stood there for others then.
   */
  follow(written: StoredItem, former?: StoredItem, typedFor?: number, ofOthers?: number): StoredItem {
    const repair = this.repairs.get(written.repairId)!;
    if (!isLabor(written) || !isWork(repair)) return written;
    const isTyped = (written.timeDone ?? null) !== (former?.timeDone ?? null);
    const line = this.complete(written, former, isTyped);
    const workerId = (isTyped && typedFor) || this.nameOn(line, repair).workerId;
    if (ofOthers === 0 && isTyped && this.isEstimateOfOthers(former, workerId))
      return this.noteLate(line, workerId, repair);
    // Work that is refused was done all the same.
    if (isTyped || line.status !== 'RJ') this.note(line, workerId, isTyped);
    if (isFinished(repair)) this.count([line]);
    return line;
  }

  /** Nobody has typed any yet: they stand there since the line was completed. */
  private isEstimateOfOthers(line: StoredItem | undefined, workerId: number | null): boolean {
    if (line?.status !== 'CM' || line.timeDone != null) return false;
    return sumOf(this.entries.find({ itemId: line.id }).filter((entry) => entry.workerId !== workerId)) > 0;
  }

  /** They were typed before the line was completed, and count as if they had come in time. */
  private noteLate(typed: StoredItem, workerId: number | null, repair: StoredRepair): StoredItem {
    this.takeOff(typed);
    this.note(typed, workerId, true);
    return this.completeAgain(typed, repair);
  }

  /** After hours that were typed before. */
  completeAgain(typed: StoredItem, repair = this.repairs.get(typed.repairId)!): StoredItem {
    const line = this.complete(typed, { ...typed, status: 'PR' }, false);
    this.note(line, this.nameOn(line, repair).workerId, false);
    if (isFinished(repair)) this.count([line]);
    return line;
  }

  /**
   * The line as it was before somebody completed it and got the rest of its hours, if that is what whoever types hours has
   * `seen` there. It is to be completed again after them.
   */
  beforeRest(line: StoredItem, seen?: string): StoredItem {
    const { id, timeDone, timeTyped } = line;
    if (timeDone == null || timeTyped == null || seen !== brief(timeTyped)) return line;
    this.write(line, this.nameOn(line).workerId, roundQuantity(timeTyped - timeDone));
    return this.lines.follow({ id, timeDone: timeTyped, timeTyped: null });
  }

  /**
   * Who completes what others have begun has done the rest of it, as it was estimated, until that is taken back. The
   * repair's own name may be that of whoever took the car in.
   */
  private complete(line: StoredItem, former: StoredItem | undefined, isTyped: boolean): StoredItem {
    const { id, timeDone, timeTyped = null, status } = line;
    if (isTyped && timeTyped !== null) return this.lines.merge({ id, timeTyped: null });
    if (isTyped || timeDone == null || status === 'RJ' || status === former?.status) return line;
    const entries = this.entries.find({ itemId: id });
    if (status === 'CM') {
      const { workerId, place } = this.nameOn(line);
      const isWorker = place === 'line' || this.store.open(workerTable).get(workerId ?? 0)?.role === 'TECHNICIAN';
      const hasOwn = sumOf(entries.filter((entry) => entry.workerId === workerId)) !== 0;
      const isLeft = estimateOf(line) > timeDone && sumOf(entries) > 0;
      if (!isWorker || hasOwn || !isLeft) return line;
      // Apart from what was corrected before, so that just this can be taken back.
      this.write(line, workerId, roundQuantity(estimateOf(line) - timeDone));
      return this.lines.follow({ id, timeDone: estimateOf(line), timeTyped: timeDone });
    }
    return timeTyped === null ? line : this.takeRest(line);
  }

  /** A line wasn't completed after all. `since`: when that began to count, where its repair was finished by mistake. */
  takeRest(line: StoredItem, since = Infinity): StoredItem {
    const { id, timeDone, timeTyped } = line;
    if (timeDone == null || timeTyped == null) return line;
    let left = roundQuantity(timeDone - timeTyped);
    for (const entry of this.entries.find({ itemId: id }).toReversed()) {
      const { hours, countedOn } = entry;
      if ((countedOn ?? since) < since || hours <= 0 || !left) continue;
      const part = Math.min(hours, left);
      if (part === hours) this.entries.remove(entry.id);
      else this.entries.merge({ id: entry.id, hours: roundQuantity(hours - part) });
      left = roundQuantity(left - part);
    }
    return this.lines.follow({ id, timeDone: roundQuantity(timeTyped + left), timeTyped: null });
  }

  /**
   * What somebody has worked on a line is the next one's: without a name, that of whoever has the order. To be called
   * before that name is written.
   */
  handOver(line: StoredItem, from: number | null, name: number | null | undefined): void {
    const to = name === null ? this.nameOn({ ...line, workerId: null }).workerId : name;
    if (from === to || !to) return;
    for (const [rate, hours] of byRate(this.entries.find({ itemId: line.id, workerId: from }))) {
      this.write(line, from, -hours, rate);
      this.write(line, to, hours, rate);
    }
  }

  /**
   * Runs a change of the names on a repair, or on one of its steps: those after it may follow. `hoursOf`: what this one has
   * worked there is the next one's.
   */
  renamed<R>(repairId: number, hoursOf: number, change: () => R, step?: WorkflowStep): R {
    if (!hoursOf) return change();
    const isMeant = (line: StoredItem) => isLabor(line) && (!step || kindOf(line).step === step);
    const lines = () => linesOf(this.store, repairId).filter(isMeant);
    const former = new Map(lines().map((line) => [line.id, this.nameOn(line).workerId]));
    const result = change();
    const renamed = lines().filter((line) => this.nameOn(line).workerId !== former.get(line.id));
    for (const line of renamed) this.handOver(line, hoursOf, this.nameOn(line).workerId);
    if (isFinished(this.repairs.get(repairId)!)) this.count(renamed);
    return result;
  }

  /** Names that nobody has chosen follow the repair's. */
  nameLines({ id, workerId }: StoredRepair): void {
    const isFollowing = (line: StoredItem) => line.isRepairWorkers && line.workerId;
    for (const line of linesOf(this.store, id).filter(isFollowing)) this.lines.follow({ id: line.id, workerId });
  }

  /** From now on they stay as they are. To be called when a repair is finished, and before lines go. */
  count(lines: StoredItem[]): void {
    for (const { id: itemId, repairId, workPrice } of lines) {
      const { timeStarted } = this.repairs.get(repairId)!;
      // Not when it was done, if it has waited on a device since: the month of that may be paid. And the clock may have
      // been set back since it began.
      const countedOn = Math.max(Date.now(), timeStarted ?? 0);
      for (const { id, rate } of this.entries.find({ itemId, countedOn: null })) {
        this.entries.merge({ id, rate: rate ?? workPrice ?? 0, countedOn, timeStarted });
      }
    }
  }

  /** The hours of these lines were never worked: also what is paid already is taken off. To be called before they go. */
  strike(lines: StoredItem[]): void {
    for (const line of lines) this.lines.merge({ id: line.id, struck: this.takeOff(line) });
  }

  /** Gives what was noted. */
  private takeOff(line: StoredItem): StoredItem['struck'] {
    const workers = grouped(this.entries.find({ itemId: line.id }), ({ workerId }) => workerId);
    const noted = workers.flatMap(([workerId, own]) => byRate(own).map(([rate, hours]) => ({ workerId, rate, hours })));
    for (const { workerId, rate, hours } of noted) this.write(line, workerId, -hours, rate);
    return noted;
  }

  /** The line came back, and so does what was worked on it. */
  private unstrike(line: StoredItem): void {
    for (const { workerId, rate, hours } of line.struck ?? []) this.write(line, workerId, hours, rate);
    if (line.struck) this.lines.merge({ id: line.id, struck: null });
  }

  /** Together, the entries of a line are its hours. */
  private note(line: StoredItem, workerId: number | null, isTyped: boolean): void {
    const entries = this.entries.find({ itemId: line.id });
    const others = entries.filter((entry) => entry.workerId !== workerId);
    const ofOthers = sumOf(others);
    if (isTyped && (line.timeDone ?? 0) < 0) throw belowNothing();
    if (isTyped && ofOthers > 0 && !((line.timeDone ?? -1) >= ofOthers)) throw this.belongToOthers(others);
    const hours = hoursOf(line);
    if (hours === null) return this.takeBack(line, entries.filter(isOpen));
    const whole = ofOthers > 0 ? Math.max(hours, ofOthers) : hours;
    this.add(line, workerId, roundQuantity(whole - sumOf(entries)));
  }

  /** What is taken away has the rate of what was noted, and so has what comes back of it. */
  private add(line: StoredItem, workerId: number | null, hours: number): void {
    let left = hours;
    const own = this.entries.find({ itemId: line.id, workerId });
    for (const [rate, noted] of byRate(left < 0 ? own : own.filter(isOpen))) {
      if (noted * left >= 0) continue;
      const part = Math.abs(noted) < Math.abs(left) ? -noted : left;
      this.write(line, workerId, part, rate);
      left = roundQuantity(left - part);
    }
    this.write(line, workerId, left);
  }

  /** The work wasn't completed, or its hours were typed by mistake. */
  private takeBack(line: StoredItem, open: HoursEntry[]): void {
    let left = sumOf(open);
    for (const { workerId, hours, rate } of open.toReversed()) {
      if (hours * left <= 0) continue;
      const part = Math.abs(hours) < Math.abs(left) ? hours : left;
      this.write(line, workerId, -part, rate);
      left = roundQuantity(left - part);
    }
  }

  private write(
    { id: itemId, repairId }: StoredItem,
    workerId: number | null,
    hours: number,
    rate: number | null = null,
  ) {
    const open = this.entries.first({ itemId, workerId, rate, countedOn: null });
    const sum = roundQuantity((open?.hours ?? 0) + hours);
    if (open && sum) this.entries.merge({ id: open.id, hours: sum });
    else if (open) this.entries.remove(open.id);
    else if (sum) {
      const { shopId } = this.repairs.get(repairId)!;
      this.entries.insert({ shopId, repairId, itemId, workerId, hours, rate, countedOn: null, timeStarted: null });
    }
  }

  private belongToOthers(others: HoursEntry[]): Failure {
    const names = new Set(others.map((entry) => this.called(entry)));
    const text = translator(this.store.open(workerTable).get(this.store.caller ?? 0)?.language);
    const values = { hours: sumOf(others), name: [...names].join(', ') };
    return new Failure(409, '', 'HOURS_OF_OTHERS', text('LBL.LINES.HOURS_OF_OTHERS', values), 'WARNING');
  }

  private called({ workerId, shopId }: HoursEntry): string {
    return nameAmong(workerNamed(this.store, workerId), this.store.open(workerTable).find({ shopId }));
  }

  // Their users

  /** What nobody was paid yet on these repairs, such as "Ana 2 h, Dan 3 h". */
  unpaidOn(repairs: StoredRepair[]): string {
    const open = repairs.flatMap(({ id: repairId }) => this.entries.find({ repairId, countedOn: null }));
    return grouped(open, (entry) => this.called(entry))
      .map(([name, own]) => `${name} ${sumOf(own)} h`)
      .join(', ');
  }

  /** Lines as screens get them. */
  withHours<T extends RepairItem>(items: T[]): (T & Pick<RepairItem, 'worked'>)[] {
    if (!items.length) return items;
    const [{ repairId }] = items;
    const repair = this.repairs.get(repairId)!;
    if (!isWork(repair)) return items;
    const ofItem = new Map(grouped(this.entries.find({ repairId }), ({ itemId }) => itemId));
    const ofStep = new Map<WorkflowStep | null, number | null>();
    const workerOf = (step: WorkflowStep | null) => {
      if (!ofStep.has(step)) ofStep.set(step, this.workflow.workerOf(repair, step));
      return ofStep.get(step)!;
    };
    return items.map((item) => {
      if (!isLabor(item)) return item;
      const shares = sharesOf(ofItem.get(item.id) ?? []);
      return { ...item, worked: { ...this.nameOn(item, repair, workerOf), shares } };
    });
  }

  // From elsewhere

  /** Of lines that another program has kept, or this one before hours had entries. Others have theirs. */
  takeIn(lines: FormerItem[]): void {
    for (const line of lines) {
      this.unstrike(line);
      const { id: itemId, repairId, doneBefore = [] } = line;
      const repair = this.repairs.get(repairId);
      if (!repair || !isLabor(line) || !isWork(repair) || this.entries.first({ itemId })) continue;
      if (isFinished(repair) && line.status === 'RJ') continue;
      const countedOn = line.finishedOn ?? (isFinished(repair) ? repair.timeEnded : this.paidOn(line, repair));
      const isCounted = countedOn !== null;
      const about = {
        ...{ shopId: repair.shopId, repairId, itemId, countedOn },
        rate: isCounted ? (line.workPrice ?? 0) : null,
        timeStarted: isCounted ? repair.timeStarted : null,
      };
      const whole = (isCounted ? (line.timeDone ?? estimateOf(line)) : hoursOf(line)) ?? 0;
      const workerId = line.doneBy ?? line.workerId ?? repair.workerId;
      for (const share of [...doneBefore, { workerId, hours: roundQuantity(whole - sumOf(doneBefore)) }]) {
        if (share.hours) this.entries.insert({ ...about, ...share });
      }
    }
  }

  /** Of an order that was taken up again. The oldest files tell only when it was finished first. */
  private paidOn({ status }: FormerItem, { id, firstEnded = null }: StoredRepair): number | null {
    if (!firstEnded || status !== 'CM') return null;
    const lines: FormerItem[] = linesOf(this.store, id);
    return lines.some(({ finishedOn }) => finishedOn) ? null : firstEnded;
  }

  /** Once for each file. */
  takeInAll(): void {
    for (let last = 0, lines: FormerItem[]; ; last = lines.at(-1)!.id) {
      lines = this.lines.query(`id > ? ORDER BY id LIMIT ${AT_ONCE}`, [last]);
      this.takeIn(lines);
      if (lines.length < AT_ONCE) break;
    }
    const former = ['doneBy', 'doneBefore', 'finishedOn']
      .flatMap((field) => [`'$.${field}'`, `'$.followed.${field}'`])
      .join();
    this.store.prepare(`UPDATE repair_item SET data = json_remove(data, ${former})`).run();
    this.store.prepare("UPDATE repair SET data = json_remove(data, '$.lastEnded')").run();
  }
}
