/*
 * Fills the store with a shop's repairs, past and present, together with the rows that hang on
 * them. Visits are first drawn per vehicle in memory, then sorted by start and written one after
 * another through a single Workshop. For each visit the repair row goes in first, because
 * concerns, lines, steps and chat messages need its id; its totals follow once the lines are
 * stored, and the chat quotes them last. The shop, its workers, owners and vehicles have to be in
 * the store before this runs, as they are read here and not created.
 */
import { subDays } from 'date-fns/subDays';
import type { ChatMessage } from '#model/chat';
import { inspectionCheckFields, inspectionOtherFields, type VehicleInspection } from '#model/inspection';
import { type Owner, PLACEHOLDER_OWNER_ID, realPhone } from '#model/owner';
import {
  type PaymentMethod,
  type Repair,
  type RepairItem,
  type RepairItemStatus,
  type RepairStatus,
} from '#model/repair';
import { isFinished, isQuote } from '#model/repair-status';
import { TEMPLATE_VEHICLE_ID, type Vehicle } from '#model/vehicle';
import { workflowSteps } from '#model/workflow';
import { type CarConfiguration, carOf, findCars } from '../cars/cars.ts';
import { canBeDone, jobFor } from '../catalogue/jobs.ts';
import { workerTable } from '../frame/access.ts';
import { readRecord } from '../frame/fields.ts';
import { translator } from '../frame/labels.ts';
import type { OfShop } from '../frame/resource.ts';
import type { Collection, Store } from '../frame/store.ts';
import { followInspection } from '../rules/concerns.ts';
import { dayOf, later } from '../rules/report-periods.ts';
import { startOfDay } from '../rules/time-zones.ts';
import { computeTotals } from '../rules/totals.ts';
import { placeOf } from '../rules/workflow.ts';
import { chatTable } from '../tables/chat.ts';
import { concernFields, concernTable } from '../tables/concern.ts';
import { inspectionTable } from '../tables/inspection.ts';
import { connectionTable, ownerTable } from '../tables/owner.ts';
import {
  itemFields,
  outsideHistoryTable,
  partialPaymentTable,
  repairFields,
  repairItemTable,
  repairTable,
  type StoredRepair,
} from '../tables/repair.ts';
import { shopTable } from '../tables/shop.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { stepTable } from '../tables/workflow.ts';
import { Dice } from './dice.ts';
import { type Job, jobs } from './people.ts';
import { timezone } from './shop.ts';

const MINUTE = 60_000;

/** How many cars in a hundred are here or are asked for. */
const present: [status: RepairStatus, percent: number][] = [
  ['I', 9],
  ['D', 7],
  ['C', 8],
  ['O', 8],
  ['T', 6],
  ['P', 11],
  ['Q', 6],
];

/**
 * A visit as drawn, before anything is stored. The same dice goes on from visitsOf through
 * addVisit, settle and addTalk, so the order of the draws belongs to the outcome.
 */
interface Visit {
  dice: Dice;
  vehicle: Vehicle;
  status: RepairStatus;
  /**
   * Milliseconds since the epoch, at least ten minutes before the moment it was drawn.
   */
  started: number;
}

/** Somewhere in the opening hours of that day, or of the last one before it that was open. */
function momentOf(dice: Dice, daysAgo: number): number {
  const [hour, minute] = [dice.between(8, 16), dice.between(0, 11) * 5];
  // The loop has no end condition; it steps back a day at a time until the return below accepts
  // one. Hour and minute are drawn once, before it, so stepping back changes the day and not the
  // dice.
  for (let day = later(dayOf(Date.now(), timezone), { days: -daysAgo }); ; day = later(day, { days: -1 })) {
    const weekday = new Date(day).getUTCDay();
    // Saturdays squeeze the drawn hour into 9 to 12: 14 becomes 9 + 14 % 4 = 11. Minutes are
    // counted from the start of the day in the shop's time zone, while the weekday is read from
    // the day value in UTC.
    const moment = startOfDay(timezone, day) + ((weekday === 6 ? 9 + (hour % 4) : hour) * 60 + minute) * MINUTE;
    // Sundays are passed over, and so is a slot today that is still to come or less than ten
    // minutes old. addTalk relies on that gap to date its messages after the arrival.
    if (weekday > 0 && moment < Date.now() - 10 * MINUTE) return moment;
  }
}

/**
 * Gives up to four finished visits and at most one that is still open. Cars of the placeholder
 * owner have no history and are always a quote, status Q.
 */
function visitsOf(vehicle: Vehicle): Visit[] {
  const name = vehicle.vin || String(vehicle.odometer);
  const dice = new Dice('visits', name);
  const isKnown = vehicle.ownerId !== PLACEHOLDER_OWNER_ID;
  const history = Array.from({ length: isKnown ? dice.between(0, 4) : 0 }, (_, place): Visit => {
    const own = new Dice('visit', name, place);
    // The latest past visit starts 22 days back, well beyond the 2800 minutes that addVisit allows
    // for a repair, so its end lies in the past too.
    return { dice: own, vehicle, status: 'F', started: momentOf(own, own.between(22, 720)) };
  });
  const chance = dice.between(1, 100);
  let sum = 0;
  // Adds up the percentages until they reach the drawn number. With 20 the sums run 9, 16, 24, so
  // the status is C. The table adds up to 55; a higher draw finds nothing and the car is not here
  // now.
  const status = isKnown ? present.find(([, percent]) => chance <= (sum += percent))?.[0] : 'Q';
  if (!status) return history;
  const own = new Dice('visit', name, 'now');
  // One in seven has been here for more than a week.
  const daysAgo = !isQuote({ status }) && own.chance(14) ? own.between(8, 20) : own.between(0, status === 'I' ? 1 : 5);
  return [...history, { dice: own, vehicle, status, started: momentOf(own, daysAgo) }];
}

/**
 * Parts run ahead of the labor: at O they are PR while the labor is AP, at T they are CM, and only
 * at P does the labor move to PR. I, D, C and Q fall through to SG.
 */
function lineStatus(status: RepairStatus, isPart: boolean): RepairItemStatus {
  if (isFinished({ status })) return 'CM';
  if (status === 'O') return isPart ? 'PR' : 'AP';
  if (status === 'T') return isPart ? 'CM' : 'AP';
  if (status === 'P') return isPart ? 'CM' : 'PR';
  return 'SG';
}

/** Templates are written for it, and it stands for cars that nobody knows. */
export const [usualCar] = findCars({ year: '2015', make: 'Toyota', model: 'Camry' });

/** What can be wrong with the car. */
export const jobsOn = (car: CarConfiguration): Job[] =>
  jobs.filter(({ work }) => work.every((part) => typeof part !== 'string' || canBeDone(part, car)));

/** Its labor and parts, as the catalogue gives them for the car. */
export function linesFor({ work }: Job, car: CarConfiguration, laborRate: number): Partial<RepairItem>[] {
  const labor = (workDescription: string, workHours: number) =>
    ({ type: 'L', workDescription, workHours, workPrice: laborRate, qty: 1, qtyUom: 'EA' }) as const;
  // Part numbers already on the list, within this one call. Two separate jobs of a visit are two
  // calls, so a part they share is listed for both.
  const taken = new Set<string>();
  return work.flatMap((done): Partial<RepairItem>[] => {
    if (typeof done !== 'string') return [labor(...done)];
    // The assertion holds for jobs that jobsOn let through. Whoever passes a job directly, as the
    // templates and the outside history do, must know that the catalogue can do it on that car, or
    // this throws.
    const { name, hours, parts } = jobFor(done, car)!;
    // Two jobs at once take their coolant once.
    const needed = parts.filter(({ part }) => !taken.has(part.number));
    // Marked only after the filter has run, so a number that occurs twice within one piece of work
    // keeps both lines.
    for (const { part } of needed) taken.add(part.number);
    return [
      labor(name, hours),
      ...needed.map(({ part, qty }) => ({
        type: 'P' as const,
        workDescription: part.name,
        manufacturer: part.manufacturer,
        partNumber: part.number,
        workPrice: part.list,
        qty,
        qtyUom: part.unit,
      })),
    ];
  });
}

/**
 * Writes everything for one shop and keeps what the visits share: the invoice counter, the check
 * list and the cars already looked up. Creating one already writes to the store, since the
 * constructor inserts the check list.
 */
class Workshop {
  private readonly store: Store;
  private readonly shopId: number;
  private readonly technicians: number[];
  private readonly owners: Collection<OfShop<Owner>>;
  private readonly checkList: VehicleInspection;
  /**
   * By vehicle id, the usualCar fallback included, so that all jobs and lines of a vehicle are
   * worked out for the same car.
   */
  private readonly cars = new Map<number, CarConfiguration>();
  /**
   * Raised before use, so the first visit gets 1001. Templates and outside history take no number.
   */
  private invoice = 1000;

  constructor(store: Store, shopId: number) {
    this.store = store;
    this.shopId = shopId;
    // Read once, so workers have to be stored before the Workshop is made.
    this.technicians = store
      .open(workerTable)
      .find({ shopId, role: 'TECHNICIAN' })
      .map(({ id }) => id);
    this.owners = store.open(ownerTable);
    this.checkList = this.addInspection('Multi-point inspection', 0, 0, () => 'Y');
  }

  private addInspection(
    title: string,
    vehicleId: number,
    repairItemId: number,
    check: () => VehicleInspection['inLights'],
    dateCheck: number | null = null,
  ): VehicleInspection {
    // check is called anew for every field, so each one gets its own draw and not one result for
    // the whole sheet.
    const checks = Object.fromEntries(inspectionCheckFields.map((field) => [field, check()]));
    const others = Object.fromEntries(inspectionOtherFields.map((field) => [field, vehicleId ? 'G-' : 'Y']));
    const record = { title, price: 110, hours: 0.5, dateCheck, vehicleId, repairItemId, shopId: this.shopId };
    return this.store
      .open(inspectionTable)
      .insert({ ...checks, ...others, ...record } as Omit<VehicleInspection, 'id'>);
  }

  private carOf(vehicle: Vehicle): CarConfiguration {
    // The inner call is the imported function, not this method. Where it finds no car, usualCar
    // steps in and is remembered as well.
    const car = this.cars.get(vehicle.id) ?? carOf(vehicle) ?? usualCar;
    this.cars.set(vehicle.id, car);
    return car;
  }

  private pickJobs({ dice, vehicle }: Visit): Job[] {
    const fitting = jobsOn(this.carOf(vehicle));
    const count = dice.chance(25) ? 2 : 1;
    // Both draws may hit the same job; the Set then leaves one, so slightly fewer than a quarter
    // of the visits have two.
    return [...new Set(Array.from({ length: count }, () => dice.pick(fitting)))];
  }

  private laborRate(ownerId: number | null): number {
    // Without an owner the search runs for owner 0. Templates come this way with null.
    const connection = this.store.open(connectionTable).first({ ownerId: ownerId ?? 0 });
    return connection?.shopRateId ? 85 : this.store.open(shopTable).get(this.shopId)!.rateStandard!;
  }

  /**
   * Returns the repair as settle merged it, so the caller sees the final total and not the one
   * from the insert.
   */
  addVisit(visit: Visit): StoredRepair {
    const { store } = this;
    const { dice, vehicle, status, started } = visit;
    const work = this.pickJobs(visit);
    const workerId = dice.pick(this.technicians);
    const timeEnded = isFinished({ status }) ? started + dice.between(90, 2800) * MINUTE : null;
    // Totals over no items fill the columns for now; the real ones need the stored lines, and
    // those need this id.
    const repair = store.open(repairTable).insert({
      ...readRecord(repairFields, {
        status,
        workerId,
        invoice: ++this.invoice,
        description: work.map((job) => job.request).join(';'),
        notes: 'OTPF'.includes(status) ? work.map((job) => job.notes).join('\n') : null,
        odometer: this.odometerAt(vehicle, started),
        taxPrcParts: 8.25,
      }),
      ...computeTotals([], { taxPrcLabor: 0, taxPrcParts: 0, taxBeforeDiscount: false }),
      shopId: this.shopId,
      vehicleId: vehicle.id,
      timeStarted: started,
      timeEnded,
    });

    // Not just a calculation: linesOf also stores a concern for each job.
    const lines = work.flatMap((job) => this.linesOf(job, repair, vehicle));
    if ('DCO'.includes(status)) lines.unshift(this.inspectionLine(dice, status));
    if (isFinished({ status }) && dice.chance(20)) {
      // Drawn from what fits the car but is not already being done, so a job is never both done
      // and refused in one visit. Its lines keep their prices and only have their status replaced
      // by RJ.
      const refused = dice.pick(jobsOn(this.carOf(vehicle)).filter((job) => !work.includes(job)));
      lines.push(...this.linesOf(refused, repair, vehicle).map((line) => ({ ...line, status: 'RJ' as const })));
    }
    if (!isQuote({ status }) && dice.chance(8)) {
      lines.push({ type: 'DISCOUNT_L', workDescription: 'Discount', workPrice: 20, status: lineStatus(status, false) });
    }
    const items = this.addLines(repair.id, lines);
    for (const { id, type } of items) {
      // At D the inspection line is still PR, so there are no findings yet. At C and O the sheet
      // is filled in, and it needs the id the line got when it was stored.
      if (type !== 'LD' || status === 'D') continue;
      const inspection = this.inspect(dice, vehicle.id, id, started + 40 * MINUTE);
      followInspection(this.store, inspection, translator());
    }
    if (!isFinished({ status })) this.addSteps(repair);
    return this.settle(dice, repair, items);
  }

  private odometerAt({ odometer, averageMileage }: Vehicle, time: number): number {
    // A car that came today stands here since.
    const days = Math.floor((Date.now() - time) / (24 * 60 * MINUTE));
    // Counts back from today's reading: 60,000 miles at 12,000 a year, seen 73 days ago, gives
    // 60,000 - 0.2 * 12,000 = 57,600. A missing value counts as 0, and the result never drops
    // below 100.
    return Math.max(100, Math.round((odometer ?? 0) - (days / 365) * (averageMileage ?? 0)));
  }

  /** The complaint stands with the car; the labor answers it. */
  private linesOf(job: Job, { id, status, workerId, timeStarted }: Repair, vehicle: Vehicle): Partial<RepairItem>[] {
    const complaint = { issueDescription: job.concern, sourceType: 'I', groupCode: 'O', importance: 0 };
    const concern = this.store.open(concernTable).insert({
      ...readRecord(concernFields, { ...complaint, dueDate: timeStarted }),
      vehicleId: vehicle.id,
      repairId: id,
    });
    const rate = this.laborRate(vehicle.ownerId);
    // linesFor puts labor first for each piece of work, so place 0 is a labor line, and it alone
    // carries the concern. Worker and hours done go on labor only.
    return linesFor(job, this.carOf(vehicle), rate).map((line, place) => ({
      ...line,
      ...(line.type === 'L' ? { workerId, timeDone: isFinished({ status }) ? line.workHours : null } : {}),
      status: lineStatus(status, line.type === 'P'),
      concernId: place === 0 ? concern.id : null,
    }));
  }

  private inspectionLine(dice: Dice, status: RepairStatus): Partial<RepairItem> {
    const { title, price, hours, id } = this.checkList;
    const line = { type: 'LD' as const, workDescription: title!, workPrice: price, workHours: hours, inspectionId: id };
    return { ...line, status: status === 'D' ? 'PR' : 'CM', workerId: dice.pick(this.technicians) };
  }

  private inspect(dice: Dice, vehicleId: number, repairItemId: number, time: number): VehicleInspection {
    // The second draw only happens when the first fails: 85% G, 10.5% Y and 4.5% R for each field.
    const found = () => (dice.chance(85) ? 'G' : dice.chance(70) ? 'Y' : 'R');
    return this.addInspection(this.checkList.title!, vehicleId, repairItemId, found, time);
  }

  private addLines(repairId: number, lines: Partial<RepairItem>[]): RepairItem[] {
    // Numbers follow the order of the array, starting at 1, so lines must be complete and sorted
    // before they come here.
    return lines.map((line, place) =>
      this.store.open(repairItemTable).insert({ ...readRecord(itemFields, line), repairId, lineNo: place + 1 }),
    );
  }

  /** Spread over the time since the car came in. */
  private addSteps({ id, status, timeStarted }: Repair): void {
    const now = placeOf(status);
    const start = timeStarted ?? 0;
    // Splits the time until now into equal parts, one for each step reached. With now = 2 and a
    // car that came six hours ago, step 0 runs from 0 to 2 hours, step 1 from 2 to 4, and step 2
    // has been open since hour 4. Later steps have no times.
    const moment = (place: number) => start + Math.round(((Date.now() - start) * place) / (now + 1));
    for (const [place, step] of workflowSteps.entries()) {
      this.store.open(stepTable).insert({
        repairId: id,
        step,
        workerId: null,
        timeStart: place <= now ? moment(place) : null,
        timeDone: place < now ? moment(place + 1) : null,
        durationExpected: null,
      });
    }
  }

  /**
   * Computes the totals from the stored lines with the repair's own tax rates and merges them into
   * its row. Only finished repairs get a payment.
   */
  private settle(dice: Dice, repair: StoredRepair, items: RepairItem[]): StoredRepair {
    const { store } = this;
    const { taxPrcLabor, taxPrcParts } = repair;
    const totals = computeTotals(items, { taxPrcLabor, taxPrcParts, taxBeforeDiscount: false });
    const total = totals.totalAmount;
    const payment: Partial<Repair> = {};
    if (isFinished(repair)) {
      const share = dice.chance(90) ? 1 : dice.pick([0, 0.5]);
      payment.paymentMethod = dice.pick<PaymentMethod>(['CCARD', 'CCARD', 'DCARD', 'CASH', 'CHECK', 'SPLITP']);
      // A full payment keeps its cents so that nothing stays open; a half is rounded to whole
      // dollars, so 245.50 gives 123.
      payment.amountPaid = share === 1 ? total : Math.round(total * share);
      if (payment.paymentMethod === 'SPLITP') this.split(repair, payment.amountPaid);
      return store.open(repairTable).merge({ ...totals, ...payment, taxBeforeDiscount: false, id: repair.id });
    }
    return store.open(repairTable).merge({ ...totals, id: repair.id });
  }

  private split({ id, timeEnded }: Repair, paid: number): void {
    // The first part is in whole dollars and the second takes what is left, so both add up to what
    // was paid: 245.50 becomes 123 and 122.50. Rounding the rest to cents removes floating-point
    // residue. The end time is set because settle calls this for finished repairs only.
    const first = Math.round(paid / 2);
    const part = { repairId: id, payerName: null, payerId: null, notes: null, paymentTime: timeEnded! };
    const rest = Math.round((paid - first) * 100) / 100;
    const payments = this.store.open(partialPaymentTable);
    payments.insert({ ...part, paymentMethod: 'CCARD', payerType: 'OWNER', amount: first, status: 'COMPLETED' });
    payments.insert({ ...part, paymentMethod: 'CHECK', payerType: 'INSURANCE', amount: rest, status: 'COMPLETED' });
  }

  /** Maintenance that falls due, by miles, by months, on a day, or just because. */
  addMaintenance(vehicleId: number): void {
    // Subtracting -30 days gives a date 30 days ahead; setHours moves it to noon in the time zone
    // of the process and returns a timestamp.
    const due: [text: string, interval: object][] = [
      ['Replace engine oil and filter', { intervalMileage: 5000, intervalMonth: 6 }],
      ['Rotate tires', { intervalMileage: 5000 }],
      ['Inspect brake pads', { intervalMileage: 7500 }],
      ['Replace brake fluid', { intervalMonth: 36 }],
      ['Smog check', { dueDate: subDays(new Date(), -30).setHours(12, 0, 0, 0) }],
      ['Replace wiper blades', {}],
    ];
    for (const [issueDescription, interval] of due) {
      const concern = readRecord(concernFields, { issueDescription, sourceType: 'R', groupCode: 'O', ...interval });
      // Tied to the car and to no repair, so these stay apart from the complaints that linesOf
      // stores with a visit.
      this.store.open(concernTable).insert({ ...concern, vehicleId, repairId: null });
    }
  }

  /** What shop and customer have written to each other so far. */
  addTalk({ id, status, description, totalAmount, timeStarted }: Repair, { dice, vehicle }: Visit): void {
    const owner = this.owners.get(vehicle.ownerId!);
    if (!owner || !realPhone(owner.phone)) return;
    // addVisit joins the requests with semicolons; the message names only the first, while the
    // amount covers the whole repair.
    const [request] = description.split(';');
    const estimate = `Hi ${owner.nameFirst}, we have looked at your ${vehicle.modelName}. ${request}: the estimate is $${totalAmount.toFixed(2)}. Shall we go ahead?`;
    const talks: Partial<Record<RepairStatus, [shop: string, customer: string]>> = {
      C: [estimate, 'Is all of that necessary right now, or can some of it wait?'],
      O: [estimate, 'Yes, please go ahead. When will it be ready?'],
      T: [`The parts for your ${vehicle.modelName} are here. We start as soon as a lift is free.`, 'Great, thank you!'],
      P: [`Your ${vehicle.modelName} is on the lift now.`, 'Can I pick it up after 5?'],
    };
    const [shop, customer] = talks[status] ?? [];
    // Statuses without an entry above, such as I, D, Q and F, end here with no messages.
    if (!shop || !customer) return;
    // An hour after arrival, but at least nine minutes ago, since the last time below is sent + 8
    // minutes. For a car that came 30 minutes ago the message dates from 9 minutes ago, the answer
    // from 4 and its reading from 1.
    const sent = Math.min(timeStarted! + 60 * MINUTE, Date.now() - 9 * MINUTE);
    const isRead = dice.chance(50);
    this.say(id, shop, { direction: 'TO_OWNER', status: 'RC', timeSend: sent, timeRead: sent + 2 * MINUTE });
    this.say(id, customer, {
      direction: 'TO_MECH',
      status: isRead ? 'RC' : 'RN',
      timeSend: sent + 5 * MINUTE,
      timeRead: isRead ? sent + 8 * MINUTE : null,
    });
  }

  private say(repairId: number | null, message: string, more: Partial<ChatMessage>): void {
    // The order of the spread matters: more may replace the defaults above it, but not shop,
    // repair or message, which come after.
    this.store.open(chatTable).insert({
      mediaType: 'KVX_MSG',
      subject: null,
      image: null,
      direction: 'TO_OWNER',
      status: 'RN',
      timeSend: null,
      timeRead: null,
      timeDone: null,
      ...more,
      shopId: this.shopId,
      repairId,
      message,
    });
  }

  addTemplates(): void {
    for (const request of ['Oil change', 'Brakes squeal', '60,000 mile service', 'New tires']) {
      // The request has to match an entry in jobs word for word; a renamed one would leave this
      // undefined and linesFor would throw.
      const job = jobs.find((job) => job.request === request)!;
      const repair = this.store.open(repairTable).insert({
        ...readRecord(repairFields, { description: request, taxPrcParts: 8.25 }),
        ...computeTotals([], { taxPrcLabor: 0, taxPrcParts: 0, taxBeforeDiscount: false }),
        shopId: this.shopId,
        vehicleId: TEMPLATE_VEHICLE_ID,
        timeStarted: Date.now(),
        timeEnded: null,
      });
      const lines = linesFor(job, usualCar, this.laborRate(null));
      // The lines are stored while the arguments are evaluated, so settle already gets them with
      // their ids.
      this.settle(new Dice('template', request), repair, this.addLines(repair.id, lines));
    }
    // The square brackets are stored as they stand; nothing is filled in here.
    const greeting = "Hi [customer's first name], ";
    this.say(null, `${greeting}your [vehicle] is ready. The total is $[total amount].`, {
      mediaType: 'SMS',
      subject: 'Ready for pick-up',
    });
    this.say(null, `${greeting}please have a look at the estimate for your [vehicle]: [link to the repair]`, {
      mediaType: 'EMAIL',
      subject: 'Your estimate',
    });
    // Gives no mediaType, so it keeps the KVX_MSG default of say.
    this.say(null, `${greeting}the parts for your [vehicle] will take a day longer. We are sorry for the wait.`, {
      subject: 'Parts are late',
    });
  }

  /** What other shops have reported about a car. */
  addOutsideHistory(vehicle: Vehicle): void {
    for (const [request, daysAgo] of [
      ['Oil change', 900],
      ['New tires', 1250],
    ] as const) {
      const job = jobs.find((job) => job.request === request)!;
      const record = readRecord(repairFields, { description: request, odometer: null });
      // The lines lie inside the record and not in the repair item table, so their ids are just
      // their positions. Prices are cleared, which is why the labor rate of 0 has no effect.
      this.store.open(outsideHistoryTable).insert({
        ...record,
        ...computeTotals([], { taxPrcLabor: 0, taxPrcParts: 0, taxBeforeDiscount: false }),
        status: 'CF',
        shopId: 0,
        vehicleId: vehicle.id,
        timeStarted: null,
        timeEnded: momentOf(new Dice('outside', vehicle.vin, daysAgo), daysAgo),
        items: linesFor(job, this.carOf(vehicle), 0).map((line, place) => ({
          ...readRecord(itemFields, { ...line, workPrice: null, status: 'CM' }),
          id: place + 1,
          repairId: 0,
          lineNo: place + 1,
        })),
      });
    }
  }
}

/** Two years of work: done and paid, in the shop right now, or only asked for. */
export function seedRepairs(store: Store, shopId: number): void {
  const workshop = new Workshop(store, shopId);
  const vehicles = store.open(vehicleTable).find({ shopId });
  workshop.addTemplates();
  // Oldest first across all vehicles, so that invoice numbers rise with the dates.
  const visits = vehicles.flatMap(visitsOf).sort((one, other) => one.started - other.started);
  for (const visit of visits) {
    const repair = workshop.addVisit(visit);
    workshop.addTalk(repair, visit);
    // A vehicle has at most one unfinished visit, so it cannot get the maintenance list twice.
    if (!isFinished(visit) && visit.dice.chance(20)) workshop.addMaintenance(visit.vehicle.id);
  }
  for (const vehicle of vehicles.slice(0, 6)) workshop.addOutsideHistory(vehicle);
}
