/*
 * Checks that a mistake, once mended, leaves the same records as if it had never been made. For
 * each pair of deeds, one visit does it rightly and another wrongly and then mends it, and what is
 * left of the two is compared. Every visit has its own car, order and part number, but they share
 * one shop and one clock, so they have to run one after the other. The last test checks until when
 * finishing can be undone, and which date the invoice then bears.
 */
import { afterAll, expect, it, vi } from 'vitest';
import type { Owner } from '#model/owner';
import type { PartOrder } from '#model/part-order';
import type { Repair, RepairItem } from '#model/repair';
import type { Vehicle } from '#model/vehicle';
import { workerTable } from '../frame/access.ts';
import type { HasId, Table } from '../frame/store.ts';
import { deletedTable } from '../tables/bin.ts';
import { concernTable } from '../tables/concern.ts';
import { inventoryTable } from '../tables/inventory.ts';
import { partOrderTable } from '../tables/part-order.ts';
import { shopRateTable } from '../tables/price-calc.ts';
import { repairItemTable, repairTable } from '../tables/repair.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { hoursTable } from '../tables/worked-hours.ts';
import { stepTable } from '../tables/workflow.ts';
import { openTestShop } from '../testing.ts';

/**
 * One shop serves all the tests, so what a deed changes in the shop itself, such as its rate,
 * stays for those that follow.
 */
const shop = await openTestShop();
// Only Date is replaced. Real timers go on, so requests that wait for one still come to an end.
vi.useFakeTimers({ toFake: ['Date'] });
afterAll(() => shop.close());

const HOUR = 3_600_000;
/**
 * Months count from 0, so this is 1 March 2027, 17:00 UTC.
 */
const START = Date.UTC(2027, 2, 1, 17);
/** Numbers that are given once, and what only tells how a value came. */
const ownOnly = ['unfinished', 'lineNo', 'ownerId', 'invoice', 'poNumber', 'followed', 'lastUsed', 'addedBy'];

/**
 * Makes each visit's part number its own, by which left() finds the part orders and the stock of
 * this visit alone.
 */
let parts = 0;

/** One car with one order and one kind of part, on which the same is done rightly, or wrongly and then mended. */
class Visit {
  readonly partNumber = `PN-${++parts}`;
  vehicleId!: number;
  order!: Repair;

  /**
   * Has to run before anything else, since it fills vehicleId and order. It also sets the clock
   * back to START, so that both visits of a pair begin at the same time.
   */
  async begin(): Promise<void> {
    this.after(0);
    const { id: ownerId } = await send<Owner>('POST', '/owner', { nameLast: 'Quinn', email: 'quinn@example.com' });
    const car = { ownerId, modelYear: 2015, modelMake: 'Honda', modelName: 'Civic', odometer: 40_000 };
    this.vehicleId = (await send<Vehicle>('POST', '/vehicle', car)).id;
    this.order = await send('POST', '/repair', { vehicleId: this.vehicleId, description: 'Service' });
  }

  /**
   * Counts from START, not from the present time: after(20) followed by after(48) ends at 48
   * hours, not at 68.
   */
  after(hours: number): void {
    vi.setSystemTime(START + hours * HOUR);
  }

  add(line: Partial<RepairItem>): Promise<RepairItem> {
    // A line can bring its own status, but repairId comes last, so it always goes on this visit's
    // order.
    return send('POST', '/repairItem/', { status: 'AP', lineNo: null, ...line, repairId: this.order.id });
  }

  buy(order: Partial<PartOrder>): Promise<PartOrder> {
    return send('POST', '/parts/order', {
      partNumber: this.partNumber,
      manufacturer: 'Bosch',
      priceUnit: 12,
      ...order,
    });
  }

  move(changes: Partial<Repair>, query = ''): Promise<Repair> {
    return send('PUT', `/repair${query}`, { ...changes, id: this.order.id });
  }

  async handOverTo(nameFirst: string): Promise<void> {
    // `order` is still as begin() received it, so hoursOf names the worker whom the order had at
    // first.
    await this.move({ workerId: workerCalled(nameFirst) }, `?hoursOf=${this.order.workerId}`);
    await this.move({ status: 'F' });
  }

  /**
   * Passes through F and ends in C, so a deed that sets F afterwards finishes the order a second
   * time.
   */
  async finishAgain(): Promise<void> {
    await this.move({ status: 'F' });
    await this.move({ status: 'C' });
  }

  /** All that is kept of it, without what two such visits can't share. */
  left(): object {
    const { partNumber, vehicleId, order } = this;
    const repairId = order.id;
    // Orders are sought by the car and not by their own id, so one too many would show as well.
    // Lines and steps are sought by the order, so those that outlive a deleted order show too.
    const records: [Table<HasId>, object][] = [
      [vehicleTable, { id: vehicleId }],
      [concernTable, { vehicleId }],
      [repairTable, { vehicleId }],
      [repairItemTable, { repairId }],
      [stepTable, { repairId }],
      [partOrderTable, { partNumber }],
      [inventoryTable, { partNumber }],
    ];
    const found = records.map(([table, where]) => [table.name, shop.store.open(table).find(where)] as const);
    // Two visits never share these ids, so each is told by its table and its place there: the
    // first row found is the table's name with 0.
    const names = new Map(found.flatMap(([name, rows]) => rows.map(({ id }, place) => [id, `${name} ${place}`])));
    const told = (name: string, value: unknown): unknown => {
      if (typeof value !== 'number') return value === partNumber ? 'its part' : value;
      // Numbers this large are times in milliseconds, as 1e12 lies in the year 2001. START plus 20
      // hours becomes "after 20 h", while an odometer of 40,000 stays a number.
      if (value > 1e12) return `after ${Math.round((value - START) / HOUR)} h`;
      // Ids of what the visits share, such as a worker, are not among the names and stay as they
      // are.
      return /id$/i.test(name) ? (names.get(value) ?? value) : value;
    };
    // Without the nulls, a field that was set and then cleared counts the same as one that was
    // never set.
    const isKept = ([name, value]: [string, unknown]) => !ownOnly.includes(name) && value !== null;
    const plain = (row: object) =>
      Object.fromEntries(
        Object.entries(row)
          .filter(isKept)
          .map(([name, value]) => [name, told(name, value)]),
      );
    const kept = Object.fromEntries(found.map(([name, rows]) => [name, rows.map(plain)]));
    return { ...kept, hours: this.hours() };
  }

  /** As they are paid: each day's sum for each worker. */
  private hours(): Record<string, number> {
    const sums: Record<string, number> = {};
    for (const { workerId, hours, countedOn } of shop.store.open(hoursTable).find({ repairId: this.order.id })) {
      // Not a date but the hours since START, or "open" while the entry has not been counted on a
      // day.
      const day = countedOn === null ? 'open' : Math.round((countedOn - START) / HOUR);
      sums[`${workerId} ${day}`] = (sums[`${workerId} ${day}`] ?? 0) + hours;
    }
    // Entries that cancel each other out, such as 2 and -2 for one worker at one time, count as if
    // there were none.
    return Object.fromEntries(Object.entries(sums).filter(([, sum]) => sum));
  }
}

/**
 * A request that fails stops the test at that step, so the deeds need not look at the answers.
 */
async function send<T>(method: 'POST' | 'PUT' | 'DELETE' | 'GET', path: string, body?: object): Promise<T> {
  const answer = await shop.send<T>(method, path, body);
  expect(answer).toMatchObject({ status: 200 });
  return answer.body;
}

const workerCalled = (nameFirst: string) => shop.store.open(workerTable).first({ nameFirst })!.id;
const wasNotFinished = '?wasFinished=false';

const friends = { customerGroup: 'Friends', rateStandard: 15, rateDiagnostic: 15, rateOvertime: 15 };

type Deed = (visit: Visit) => Promise<unknown>;

/**
 * Leaves traces beyond the order itself: a mileage of 99,000, a concern of the customer and a
 * finished line of work. Where the car was the wrong one, the result is compared with that of an
 * untouched order that is simply deleted, so these have to go too.
 */
async function repairOtherCar(visit: Visit): Promise<void> {
  const { vehicleId, order } = visit;
  await visit.move({ odometer: 99_000 });
  await send('POST', '/schedule', { vehicleId, repairId: order.id, issueDescription: 'It squeaks' });
  await visit.add({ type: 'L', workHours: 2, workPrice: 100 });
  await visit.finishAgain();
}

/**
 * `before` runs for both visits of a pair and sets the scene. After it, `right` and `mended` may
 * take different ways but must end with equal results from left().
 */
const pairs: Record<string, { before?: Deed; right: Deed; mended: Deed }> = {
  'finished by mistake while it waits for two parts': {
    async before(visit) {
      await visit.add({ type: 'L', workHours: 2, workPrice: 100 });
      // The two parts are in different states, so mending has to bring back each one's own state
      // and not a common one.
      for (const status of ['shipped', 'paid'] as const) {
        const { id: orderId } = await visit.buy({ status, qty: 1 });
        await visit.add({ type: 'P', partNumber: visit.partNumber, orderId, qty: 1, workPrice: 20 });
      }
      await visit.move({ status: 'O' });
    },
    async right(visit) {
      // The mended way says P after 20 hours as well. At another hour, times written with that
      // change could differ without any mistake.
      visit.after(20);
      await visit.move({ status: 'P' });
    },
    async mended(visit) {
      await visit.move({ status: 'F' });
      visit.after(20);
      // Two say so at once.
      for (let said = 0; said < 2; said++) await visit.move({ status: 'P' }, wasNotFinished);
    },
  },
  'the wrong job, found out once it was finished': {
    async right(visit) {
      await visit.finishAgain();
      await visit.add({ type: 'L', workDescription: 'Brakes', workHours: 2, workPrice: 100 });
      await visit.move({ status: 'F' });
    },
    async mended(visit) {
      const { id } = await visit.add({ type: 'L', workDescription: 'Clutch', workHours: 2, workPrice: 100 });
      await visit.finishAgain();
      // isWorked=false says that nobody worked on the line. Hours are summed by order and not by
      // line, so any that the clutch left behind would show beside those of the brakes.
      await send('DELETE', `/repairItem/${id}?isWorked=false`);
      await visit.add({ type: 'L', workDescription: 'Brakes', workHours: 2, workPrice: 100 });
      await visit.move({ status: 'F' });
    },
  },
  'an order for the wrong car': {
    right: (visit) => send('DELETE', `/repair/${visit.order.id}`),
    async mended(visit) {
      await repairOtherCar(visit);
      // Both flags are needed here: the work was not done, and what the order told of the car
      // belongs to another one. The next pair leaves out isWorked and recovers the order instead.
      await send('DELETE', `/repair/${visit.order.id}?isWorked=false&isOtherCar=true`);
    },
  },
  'an order that was deleted, though its car was the right one': {
    right: repairOtherCar,
    async mended(visit) {
      await repairOtherCar(visit);
      await send('DELETE', `/repair/${visit.order.id}?isOtherCar=true`);
      // The newest entry in the bin is this order, as nothing else is deleted in between. The
      // ordering can follow TRUE because query() takes the text of a condition.
      const [{ id }] = shop.store.open(deletedTable).query('TRUE ORDER BY id DESC LIMIT 1');
      await send('GET', `/recovery/${id}/recover`);
    },
  },
  'a technician who was chosen by mistake, once a third one has the order': {
    async right(visit) {
      await visit.add({ type: 'L', workHours: 2, workPrice: 100, status: 'CM' });
      await visit.handOverTo('Ana');
    },
    async mended(visit) {
      const { id } = await visit.add({ type: 'L', workHours: 2, workPrice: 100, status: 'CM' });
      const dan = workerCalled('Dan');
      await send('PUT', '/repairItem', { id, workerId: dan });
      // Takes the line from Dan again and names him as the one whose hours are meant. The sums are
      // kept by worker, so an hour left with Dan would show even after Ana has the order.
      await send('PUT', `/repairItem?hoursOf=${dan}`, { id, workerId: null });
      await visit.handOverTo('Ana');
    },
  },
  'the wrong group of the customer': {
    right: (visit) => visit.add({ type: 'L', workHours: 2, workPrice: 150, status: 'SG' }),
    async mended(visit) {
      const { ownerId } = shop.store.open(vehicleTable).get(visit.vehicleId)!;
      // The shop's own rate is what the line has to return to: added at the group's 15, it must
      // cost 150 once the customer has left the group, just as in the right way.
      await send('PUT', '/shop', { id: shop.worker.shopId, rateStandard: 150 });
      const { id: shopRateId } = shop.store.open(shopRateTable).insert({ ...friends, shopId: shop.worker.shopId });
      await send('PUT', '/connection', { ownerId, shopRateId });
      await visit.add({ type: 'L', workHours: 2, workPrice: 15, status: 'SG' });
      await send('PUT', '/connection', { ownerId, shopRateId: null });
    },
  },
};

it.each(Object.entries(pairs))('leaves nothing of %s', async (_name, { before, right, mended }) => {
  const left = [];
  // The right way comes first, so left[0] is the expected result and left[1] the mended one.
  for (const deed of [right, mended]) {
    const visit = new Visit();
    await visit.begin();
    await before?.(visit);
    await deed(visit);
    left.push(visit.left());
  }
  expect(left[1]).toEqual(left[0]);
});

it('says for a day that a repair was not finished, unless its customer has paid or got the invoice', async () => {
  // The flag tells whether the customer has paid or got the invoice. A day that merely passes ends
  // the undoing too, but leaves the flag false, as the invoice is still unknown to the customer.
  const ends: Record<string, [Deed, isOver: boolean]> = {
    'a day': [async (visit) => visit.after(25), false],
    'a payment': [(visit) => visit.move({ amountPaid: 50 }), true],
    'an e-mail': [(visit) => send('GET', `/owner/invoice?repairId=${visit.order.id}`), true],
    nothing: [async () => undefined, false],
  };
  for (const [name, [deed, isKnown]] of Object.entries(ends)) {
    const visit = new Visit();
    await visit.begin();
    await visit.add({ type: 'L', workHours: 2, workPrice: 100, timeDone: 1, status: 'PR' });
    await visit.move({ status: 'F' });
    await deed(visit);
    // The name stands on both sides so that a failure shows which case it was. Only where nothing
    // happened can finishing still be undone.
    expect([name, await send('GET', `/repair/${visit.order.id}/undoable`)]).toEqual([name, name === 'nothing']);
    // The date of an invoice that nobody has is that of the day on which it is finished at last.
    await visit.move({ status: 'P' });
    // Also 48 hours after START in the case that had already moved on to 25.
    visit.after(48);
    const { timeEnded } = await visit.move({ status: 'F' });
    // A known invoice keeps its first date, START, even though the order is finished again two
    // days later. Otherwise the date moves on to the second finishing.
    expect([name, timeEnded]).toEqual([name, START + (isKnown ? 0 : 48 * HOUR)]);
  }
});
