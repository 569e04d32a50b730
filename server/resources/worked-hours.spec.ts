/*
 * Tests whose hours the report counts, how many and in which month, when lines and orders change
 * hands, are finished, taken up again or deleted. Each row of the big table drives a Job through
 * requests and names what January and February must then report. The jobs share one server, one
 * car, the technicians and the faked clock, so they have to run one after another. Each job has a
 * year of its own, which keeps its hours out of the other reports.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import type { Concern } from '#model/concern';
import type { Removable } from '#model/owner';
import type { DeletedRecord } from '#model/recovery';
import type { ReportTableResult, WorkedHoursRow } from '#model/report';
import type { Repair, RepairItem } from '#model/repair';
import type { Worker } from '#model/worker';
import type { WorkflowStep, WorkflowStepConfig, WorkflowStepState } from '#model/workflow';
import { startTestServer } from '../testing.ts';

// The hook runs after the top-level awaits below, so the server starts and the technicians are
// hired by the real clock. The faked one counts from the first test on.
beforeAll(() => vi.useFakeTimers({ toFake: ['Date'] }));
const server = await startTestServer();
afterAll(() => server.stop());
const eve = await server.signInElsewhere();
const hire = async (nameFirst: string) => {
  const worker = { nameFirst, email: `${nameFirst}@elsewhere.example`, role: 'TECHNICIAN' };
  return (await eve.send<Worker>('POST', '/auth/worker/signup', worker)).body.id;
};
const [grace, sam, ana, dan] = [await hire('Grace'), await hire('Sam'), await hire('Ana'), await hire('Dan')];
const { vehicleId } = await eve.addCar();

/** One car in January and February of a year that no other has. */
class Job {
  private static lastYear = 2030;
  /**
   * Counted up before use, so the first job gets 2031 and no two share a year.
   */
  private readonly year = ++Job.lastYear;
  private repairId = 0;
  /**
   * The ids of the lines in the order they were added; place is an index into this list.
   */
  private readonly lines: number[] = [];
  private place = 0;

  /**
   * Months count from 1 here and from 0 in Date.UTC, hence the subtraction.
   */
  on(month: number, day: number): void {
    vi.setSystemTime(Date.UTC(this.year, month - 1, day, 20));
  }

  /**
   * Starts on January 20. Unless a scenario says otherwise, a line is estimated at 1 hour and
   * priced at 100, the rate that paidIn leaves unnamed.
   */
  async begin(workerId: number, ...lines: Partial<RepairItem>[]): Promise<void> {
    this.on(1, 20);
    this.repairId = (await eve.send<Repair>('POST', '/repair', { vehicleId, workerId })).body.id;
    for (const line of lines) {
      const work = { repairId: this.repairId, type: 'L', workHours: 1, workPrice: 100, ...line };
      this.lines.push((await eve.send<RepairItem>('POST', '/repairItem', work)).body.id);
    }
  }

  async addMaintenance(): Promise<void> {
    const concern = { vehicleId, issueDescription: 'Rotate tires', sourceType: 'R' };
    const concerns = [(await eve.send<Concern>('POST', '/schedule', concern)).body];
    const { workerId } = (await eve.get<Repair>(`/repair/${this.repairId}`)).body;
    const group = { repairId: this.repairId, type: 'GH', workDescription: 'Due', workerId, workPrice: 100, concerns };
    // Of the items that come back, the second is kept as the job's line, so that write can type
    // hours on it.
    this.lines.push((await eve.send<RepairItem[]>('POST', '/repairItem/items/concern', group)).body[1].id);
  }

  /** Until another one is named. */
  line(place: number): this {
    this.place = place;
    return this;
  }

  /** `timeDone`: the hours that stood there on the screen. */
  async write(changes: Partial<RepairItem>, query = '', timeDone?: string): Promise<number> {
    const id = this.lines[this.place];
    // JSON leaves out undefined, so without timeDone the header names the line but no hours seen
    // on it.
    const seen = { seen: JSON.stringify({ [id]: { timeDone } }) };
    // Returns the status so that a scenario can expect a refusal. Those that ignore it find out by
    // the hours paid.
    return (await eve.send('PUT', `/repairItem?${query}`, { id, ...changes }, seen)).status;
  }

  /**
   * With hoursOf, the change also says whose hours are to go along to the new technician. Without
   * it the query is sent empty.
   */
  async order(changes: Partial<Repair>, hoursOf?: number, headers = {}): Promise<void> {
    await eve.send('PUT', `/repair?hoursOf=${hoursOf ?? ''}`, { id: this.repairId, ...changes }, headers);
  }

  async step(workerId: number, query = '', name: WorkflowStep = 'LABOR'): Promise<void> {
    const steps = (await eve.get<WorkflowStepState[]>(`/repair/${this.repairId}/workflow`)).body;
    // Throws if the order has no step of that name, so a wrong scenario fails here and not at the
    // sums.
    const { id } = steps.find(({ step }) => step === name)!;
    await eve.send('PUT', `/workflow?${query}`, { id, workerId });
  }

  /** As the timeline does when all named lines of a step are one worker's. */
  async giveOnTimeline(workerId: number): Promise<void> {
    await this.write({ workerId });
    await this.step(workerId, 'isOfLines=true');
  }

  async hours(): Promise<(number | null)[]> {
    return (await eve.get<RepairItem[]>(`/repair/itemsStatus/${this.repairId}`)).body.map(({ timeDone }) => timeDone);
  }

  remove = (query = '') => eve.send('DELETE', `/repairItem/${this.lines[this.place]}?${query}`);
  async restore(): Promise<void> {
    // Takes the first deleted line the server lists, so a scenario should restore right after its
    // own deletion.
    const [{ id }] = (await eve.send<DeletedRecord[]>('POST', '/recovery/filter', { tableName: 'repairItem' })).body;
    await eve.get(`/recovery/${id}/recover`);
  }
  finish = (headers = {}) => this.order({ status: 'F' }, undefined, headers);
  takeUp = (query = '') => eve.send('PUT', `/repair?${query}`, { id: this.repairId, status: 'P' });

  async paidIn(month: number): Promise<string> {
    // Day 0 of the following month is the last day of this one, so January runs from the 2nd to
    // the 31st. The scenarios work from January 20 to 30 and on February 3, well inside these
    // limits.
    const [start, end] = [Date.UTC(this.year, month - 1, 2), Date.UTC(this.year, month, 0)];
    const query = `startTimeEpoch=${start}&endTimeEpoch=${end}`;
    const { data } = (await eve.get<ReportTableResult<WorkedHoursRow, null>>(`/report/workedHours?${query}`)).body;
    // Gives texts such as "Sam -2,1 at 120": 2 hours less at 100 and 1 more at 120. A month
    // without rows gives an empty text.
    const text = ([rate, hours]: [string, number]) => (rate === '100' ? hours : `${hours} at ${rate}`);
    return data
      .map(({ workerNameFirst, laborHours }) => `${workerNameFirst} ${Object.entries(laborHours).map(text).join()}`)
      .join(', ');
  }
}

it.each<[string, work: (job: Job) => Promise<unknown>, january: string, february?: string]>([
  [
    'one of three lines is given away on the timeline',
    async (job) => {
      // Nobody types hours, so finishing counts the estimate of 1 for each line: one for Dan, two
      // for Sam.
      await job.begin(sam, {}, {}, {});
      await job.giveOnTimeline(dan);
      await job.finish();
    },
    'Dan 1, Sam 2',
  ],
  [
    'and hours are typed on one of the others',
    async (job) => {
      // The order is Grace's, but the step gives the lines to Sam before one goes to Dan. Sam has
      // 7 typed hours and 1 estimated.
      await job.begin(grace, {}, {}, {});
      await job.step(sam);
      await job.giveOnTimeline(dan);
      await job.line(1).write({ timeDone: 7 });
      await job.finish();
    },
    'Dan 1, Sam 8',
  ],
  [
    'a line is taken over and goes on',
    async (job) => {
      // What is typed is the total of the line. Of the 7 hours, 5 were Sam's before Dan took over,
      // which leaves him 2.
      await job.begin(sam, {});
      await job.write({ timeDone: 5 });
      await job.write({ workerId: dan });
      await job.write({ timeDone: 7 });
      await job.finish();
    },
    'Dan 2, Sam 5',
  ],
  [
    "hours are given away on a page that doesn't know of a colleague's",
    async (job) => {
      // The order passes to Grace without Sam's 5 hours, so the total of 8 gives her 3. Naming Sam
      // in hoursOf then moves his 5 to Dan and leaves hers alone.
      await job.begin(sam, {});
      await job.write({ timeDone: 5 });
      await job.order({ workerId: grace });
      await job.write({ timeDone: 8 });
      await job.write({ workerId: dan }, `hoursOf=${sam}`);
      await job.finish();
    },
    'Dan 5, Grace 3',
  ],
  [
    'somebody types what they did on a line that was just given to the next one',
    async (job) => {
      // Sam's 6 hours arrive when the line is already Dan's, and typedFor still credits them to
      // Sam. The next total of 7 names nobody, so the 1 hour on top is Dan's.
      const { workerId } = (await eve.send<Repair>('POST', '/repair', { vehicleId })).body;
      await job.begin(grace, { workerId });
      await job.write({ workerId: dan });
      await job.write({ timeDone: 6 }, `typedFor=${sam}`);
      await job.write({ timeDone: 7 });
      await job.finish();
    },
    'Dan 1, Sam 6',
  ],
  [
    'who helps out types the total on a line that names nobody, and the office lowers the share of the other one',
    async (job) => {
      // Ana's 1.3 is less than Sam's 3 on the line and is refused; as a total of 4.3 it is
      // accepted. The 3.3 typed for Sam then leaves him 2 beside her 1.3.
      await job.begin(sam, { workHours: 3 });
      await job.write({ timeDone: 3 });
      expect(await job.write({ timeDone: 1.3 }, `typedFor=${ana}`)).toBe(409);
      await job.write({ timeDone: 4.3 }, `typedFor=${ana}`);
      await job.write({ timeDone: 3.3 }, `typedFor=${sam}`);
      await job.finish();
    },
    'Ana 1.3, Sam 2',
  ],
  [
    "hours of the order's technician arrive after another one has the order",
    async (job) => {
      // The typed hours replace the estimate, so finishing adds nothing for Dan.
      await job.begin(sam, {});
      await job.order({ workerId: dan });
      await job.write({ timeDone: 2 }, `typedFor=${sam}`);
      await job.finish();
    },
    'Sam 2',
  ],
  [
    'a half-done job is taken over and completed by a click, and another one as the order is finished',
    async (job) => {
      // Completing the first line raises it from 3 to 8 and gives Dan 5, once, however often it is
      // clicked. Finishing raises the second from 1 to 5, 4 more for Dan. The third is still Sam's
      // and stays at his typed 3. So Dan has 5 and 4, Sam 3, 1 and 3.
      await job.begin(sam, { workHours: 8, timeDone: 3 }, { workHours: 5, timeDone: 1 }, { workHours: 8, timeDone: 3 });
      for (const place of [0, 1]) await job.line(place).write({ workerId: dan });
      // Whoever had a wrong click gets nothing by it.
      for (const status of ['CM', 'PR', 'CM'] as const) await job.line(0).write({ status });
      await job.finish();
      expect(await job.hours()).toEqual([8, 5, 3]);
      await job.takeUp('wasFinished=false');
      expect(await job.hours()).toEqual([8, 1, 3]);
      await job.finish();
    },
    'Dan 9, Sam 7',
  ],
  [
    'an order is finished by mistake twice, and somebody has taken back their hours between',
    async (job) => {
      // On January 22 the total of 3 gives Sam 1 beside Ana's 2, and on the 23rd the total of 2
      // takes it back. Taking the order up as not finished must bring back the typed total each
      // time, not the estimate of 5.
      await job.begin(sam, { workHours: 5 });
      await job.write({ timeDone: 2 }, `typedFor=${ana}`);
      for (const timeDone of [3, 2]) {
        job.on(1, 25 - timeDone);
        await job.write({ timeDone });
        await job.finish();
        await job.takeUp('wasFinished=false');
        expect(await job.hours()).toEqual([timeDone]);
      }
    },
    'Ana 2',
  ],
  [
    'whoever took the car in completes what a technician has done',
    async (job) => {
      // An order sent without a technician names one by itself. Of the 4 estimated hours, the one
      // Ana hasn't done is credited to nobody.
      const { workerId } = (await eve.send<Repair>('POST', '/repair', { vehicleId })).body;
      await job.begin(workerId!, { workHours: 4 });
      await job.write({ timeDone: 3 }, `typedFor=${ana}`);
      await job.finish();
    },
    'Ana 3',
  ],
  [
    'a device has a line again only after payday',
    async (job) => {
      // The device finishes on January 30, but the server hears of it on February 3. The hours
      // count in February, since January has been paid by then.
      await job.begin(sam, { timeDone: 8 });
      job.on(1, 30);
      const doneAt = Date.now();
      job.on(2, 3);
      await job.finish({ 'done-at': doneAt, 'device-time': Date.now() });
    },
    '',
    'Sam 8',
  ],
  [
    'hours are typed before whoever took the car in, or a technician, has finished the order, and arrive after that',
    async (job) => {
      // Ana's 1.5 hours arrive for three finished lines, which makes 4.5. Sam's two lines were
      // filled up to the estimate of 4 and give her share back, leaving him 2.5 on each. The rest
      // of the first line goes to nobody.
      const { workerId } = (await eve.send<Repair>('POST', '/repair', { vehicleId })).body;
      const ofSam = { workHours: 4, workerId: sam };
      await job.begin(workerId!, { workHours: 4 }, ofSam, ofSam);
      await job.line(2).write({ timeDone: 1 }, `typedFor=${ana}`);
      await job.finish();
      for (const [place, seen] of ['', '', '1'].entries()) {
        expect(await job.line(place).write({ timeDone: 1.5 }, `typedFor=${ana}&ofOthers=0`, seen)).toBe(200);
      }
    },
    'Ana 4.5, Sam 5',
  ],
  [
    "the order's technician is corrected",
    async (job) => {
      // Naming Grace in hoursOf makes this a correction: her 7 hours become Sam's as if they had
      // been his from the start.
      await job.begin(grace, {});
      await job.write({ timeDone: 7 });
      await job.order({ workerId: sam }, grace);
      await job.finish();
    },
    'Sam 7',
  ],
  [
    'only after payday',
    async (job) => {
      // The same correction on February 3 leaves January as it was paid. February takes 7 from
      // Grace and gives 7 to Sam.
      await job.begin(grace, {});
      await job.write({ timeDone: 7 });
      await job.finish();
      job.on(2, 3);
      await job.order({ workerId: sam }, grace);
    },
    'Grace 7',
    'Grace -7, Sam 7',
  ],
  [
    "fewer hours are typed than others' on the line",
    async (job) => {
      // Ana's 5 hours are on the line when it becomes Dan's. A total of 2, or none at all, would
      // cut into hers, so both are refused and Dan gets nothing.
      await job.begin(grace, { workerId: ana });
      await job.write({ timeDone: 5 });
      await job.write({ workerId: dan });
      expect([await job.write({ timeDone: 2 }), await job.write({ timeDone: null })]).toEqual([409, 409]);
      await job.finish();
    },
    'Ana 5',
  ],
  [
    'a car comes back, and another one goes on',
    async (job) => {
      // Sam's 3 hours stay in January. The total of 5 typed in February gives Ana the 2 that came
      // on top.
      await job.begin(sam, {});
      await job.write({ timeDone: 3 });
      await job.finish();
      job.on(2, 3);
      await job.takeUp();
      await job.write({ workerId: ana });
      await job.write({ timeDone: 5 });
      await job.finish();
    },
    'Sam 3',
    'Ana 2',
  ],
  [
    'a car comes back to the same one',
    async (job) => {
      // The total of 5 contains the 3 hours already paid, so February gets the difference of 2
      // though it is the same technician.
      await job.begin(sam, {});
      await job.write({ timeDone: 3 });
      await job.finish();
      job.on(2, 3);
      await job.takeUp();
      await job.write({ timeDone: 5 });
      await job.finish();
    },
    'Sam 3',
    'Sam 2',
  ],
  [
    'an order stands taken up on payday',
    async (job) => {
      // Taking up the order doesn't take back its hours: January still pays 8 while the order is
      // open, and finishing it in February adds nothing.
      await job.begin(sam, { timeDone: 8 });
      job.on(1, 30);
      await job.finish();
      await job.takeUp();
      expect(await job.paidIn(1)).toBe('Sam 8');
      job.on(2, 3);
      await job.finish();
    },
    'Sam 8',
  ],
  [
    'hours are corrected after payday, at another rate',
    async (job) => {
      // January pays 8 typed hours and 1 estimated. In February the first line falls from 8 to 6,
      // and the 2 come off at the 100 they were paid at. The second rises from 1 to 2, and that
      // hour counts at the new 120.
      await job.begin(sam, { timeDone: 8 }, {});
      await job.finish();
      job.on(2, 3);
      await job.takeUp();
      await job.write({ workPrice: 120 });
      await job.write({ timeDone: 6 });
      await job.line(1).write({ workPrice: 120, timeDone: 2 });
      await job.finish();
    },
    'Sam 9',
    'Sam -2,1 at 120',
  ],
  [
    'the customer refuses what was worked on',
    async (job) => {
      // Hours typed on a line count even if its status becomes RJ afterwards.
      await job.begin(sam, {});
      await job.write({ timeDone: 1.5 });
      await job.write({ status: 'RJ' });
      await job.finish();
    },
    'Sam 1.5',
  ],
  [
    'a line is completed by mistake, another one deleted with its hours, and brought back',
    async (job) => {
      // The first line is completed and set back, so its hour goes again. The other is deleted,
      // but its 2 hours still count for January. The hour of the first line then comes with the
      // finishing in February.
      await job.begin(sam, { status: 'AP' }, { timeDone: 2 });
      await job.write({ status: 'CM' });
      await job.write({ status: 'PR' });
      await job.line(1).remove();
      expect(await job.paidIn(1)).toBe('Sam 2');
      await job.restore();
      job.on(2, 3);
      await job.finish();
    },
    'Sam 2',
    'Sam 1',
  ],
  [
    'a line on which two have worked is deleted as if nobody had, and brought back',
    async (job) => {
      // Ana has 2 hours and Sam the 1 that makes the total of 3. Deleting with isWorked=false
      // takes both back in February, where they had been paid in January. Restoring cancels that,
      // so February ends empty.
      await job.begin(sam, { workHours: 4 });
      await job.write({ timeDone: 2 }, `typedFor=${ana}`);
      await job.write({ timeDone: 3 }, `typedFor=${sam}`);
      await job.finish();
      await job.takeUp();
      job.on(2, 3);
      await job.remove('isWorked=false');
      expect(await job.paidIn(2)).toBe('Ana -2, Sam -1');
      await job.restore();
      await job.finish();
    },
    'Ana 2, Sam 1',
    '',
  ],
  [
    'an estimate without typed hours rises after payday',
    async (job) => {
      // January paid the estimate of 1. When it rises to 3, finishing in February pays the 2 that
      // are missing.
      await job.begin(sam, {});
      await job.finish();
      job.on(2, 3);
      await job.takeUp();
      await job.write({ workHours: 3 });
      await job.finish();
    },
    'Sam 1',
    'Sam 2',
  ],
  [
    'something is taken off the bill, and less than nothing typed',
    async (job) => {
      // The line of -1 hours takes nothing from Sam, so the other line's 1 hour remains. Typing
      // less than nothing is refused with 400.
      await job.begin(sam, { workHours: -1 }, {});
      expect(await job.line(1).write({ timeDone: -3 })).toBe(400);
      await job.finish();
    },
    'Sam 1',
  ],
  [
    'a technician leaves',
    async (job) => {
      // The report still has to show the hours and the name after the worker is deleted.
      const eli = await hire('Eli');
      await job.begin(eli, { timeDone: 4 });
      await job.finish();
      await eve.send('DELETE', `/worker/${eli}`);
    },
    'Eli 4',
  ],
  [
    'the names on maintenance lines follow',
    async (job) => {
      // The order starts without lines, so the maintenance line is the one written to. Grace's 2
      // hours go to Sam with the order, and his total of 3 adds 1.
      await job.begin(grace);
      await job.addMaintenance();
      await job.write({ timeDone: 2 });
      await job.order({ workerId: sam }, grace);
      await job.write({ timeDone: 3 });
      await job.finish();
    },
    'Sam 3',
  ],
])('pays the right hours in the right month when %s', async (_name, work, january, february = '') => {
  // Both months are checked for every scenario. A row that names no February expects it to be
  // empty, so hours that slip into the next month are noticed.
  const job = new Job();
  await work(job);
  expect([await job.paidIn(1), await job.paidIn(2)]).toEqual([january, february]);
});

it('leaves the hours of a step that only follows the one before it', async () => {
  const { shopId } = (await eve.get<Worker>(`/worker/${grace}`)).body;
  const steps = (await eve.get<WorkflowStepConfig[]>(`/shop/${shopId}/workflow/config`)).body;
  for (const { id } of steps.slice(2, 6)) await eve.send('PUT', '/workflow/config', { id, defaultWorker: -1 });
  const job = new Job();
  await job.begin(grace, { type: 'LD' }, {});
  await job.step(sam, '', 'CHECK');
  await job.write({ timeDone: 1 });
  await job.line(1).write({ timeDone: 5 });
  // The first line has 1 hour and the second 5, both Sam's. Handing on CHECK with his hours moves
  // the 1 to Dan, while the 5 belong to the step that follows and stay.
  await job.step(dan, `hoursOf=${sam}`, 'CHECK');
  await job.finish();
  expect(await job.paidIn(1)).toBe('Dan 1, Sam 5');
});

it('names the hours on a quote before its car is deleted, and counts them then', async () => {
  // Serves here for its year, the clock and the report; the order is made by hand because it has
  // to be a quote.
  const job = new Job();
  job.on(1, 20);
  const car = await eve.addCar();
  const { id: repairId } = (await eve.send<Repair>('POST', '/repair/quota', { vehicleId: car.vehicleId })).body;
  const line = { repairId, type: 'L', workPrice: 100, timeDone: 1.5 };
  // Three lines of 1.5 hours make 3 for Ana and 1.5 for Dan, added up by technician.
  for (const workerId of [ana, dan, ana]) await eve.send('POST', '/repairItem', { ...line, workerId });
  expect((await eve.get<Removable>(`/owner/${car.ownerId}/removable`)).body.owner.unpaid).toBe('Ana 3 h, Dan 1.5 h');
  await eve.send('DELETE', `/vehicle/${car.vehicleId}`);
  // The quote was not finished. Deleting its car is what makes the hours count, in the month the
  // clock shows.
  expect(await job.paidIn(1)).toBe('Ana 3, Dan 1.5');
});
