import { kindOf } from '#model/line-kinds';
import type { Repair, RepairItem, RepairStatus } from '#model/repair';
import { isFinished, kindOfStatus } from '#model/repair-status';
import { optionalSteps, type WorkflowStep, type WorkflowStepState, workflowSteps } from '#model/workflow';
import { workerTable } from '../frame/access.ts';
import { invalid } from '../frame/failure.ts';
import type { OfShop } from '../frame/resource.ts';
import type { Store } from '../frame/store.ts';
import { linesOf, repairTable } from '../tables/repair.ts';
import { type KeptStep, type StepConfig, stepConfigTable, stepTable } from '../tables/workflow.ts';
import { OpenHours } from './open-hours.ts';

const plan: Record<WorkflowStep, [timeType: string, expected: number, warning: number, alert: number]> = {
  WAIT_START: ['HOUR', 2, 4, 8],
  CHECK: ['MIN', 45, 60, 90],
  WAIT_APPROVAL: ['HOUR', 4, 8, 24],
  PART_DELIVERY: ['HOUR', 4, 8, 24],
  WAIT_TECHNICIAN: ['HOUR', 2, 4, 8],
  LABOR: ['HOUR', 4, 6, 8],
  FINISHED: ['HOUR', 4, 8, 24],
};
/** In milliseconds: so soon somebody sees that it was the wrong step. */
const MISTAKE = 60_000;
const ANY_HOURS = new OpenHours([]);

/** How repairs pass through the shop. */
export class Workflow {
  private readonly store;
  private readonly configs;
  private readonly steps;
  private readonly workers;

  constructor(store: Store) {
    this.store = store;
    this.configs = store.open(stepConfigTable);
    this.steps = store.open(stepTable);
    this.workers = store.open(workerTable);
  }

  configsOf(shopId: number): StepConfig[] {
    const known = this.configs.find({ shopId });
    if (known.length) return known;
    return workflowSteps.map((stepName) => {
      const [timeType, timeExpected, timeWarning, timeAlert] = plan[stepName];
      const times = { timeType, timeExpected, timeWarning, timeAlert };
      return this.configs.insert({ shopId, stepName, ...times, defaultWorker: 1, active: 'Y' });
    });
  }

  isActive(shopId: number, step: WorkflowStep): boolean {
    return this.configsOf(shopId).some(({ stepName, active }) => stepName === step && active !== 'N');
  }

  updateConfig({ id, stepName }: StepConfig, changes: Partial<StepConfig>): StepConfig {
    const active = optionalSteps.includes(stepName) ? changes.active : 'Y';
    return this.configs.merge({ ...changes, active, id });
  }

  private keptSteps(repair: Repair): KeptStep[] {
    const known = this.steps.find({ repairId: repair.id });
    if (known.length) return known;
    const { id: repairId, timeStarted, timeEnded } = repair;
    const now = placeOf(repair.status);
    return workflowSteps.map((step, place) => {
      const isPast = place === 0 && now > 0;
      const timeStart = place === now ? (timeEnded ?? timeStarted) : isPast ? timeStarted : null;
      const timeDone = place === now ? timeEnded : isPast ? (timeEnded ?? timeStarted) : null;
      return this.steps.insert({ repairId, step, timeStart, timeDone, workerId: null, durationExpected: null });
    });
  }

  /** What lies ahead of the new status has yet to be done, or done again. A wrong step that is taken back leaves nothing. */
  move(repair: Repair, status: RepairStatus, now: number): void {
    if (placeOf(status) === placeOf(repair.status)) return;
    const steps = this.keptSteps(repair);
    if (this.takeBack(repair, status, now)) return;
    this.follow(steps, status, now);
    const before = steps.map(({ timeStart, timeDone }) => ({ timeStart, timeDone }));
    const entered = steps[placeOf(status)];
    if (!entered || isFinished({ status }) || isFinished(repair)) return;
    this.steps.merge({
      id: entered.id,
      before: { at: now, status: repair.status, steps: before, left: this.stateOf(repair.id) },
    });
  }

  private takeBack({ id: repairId, status: from }: Repair, status: RepairStatus, now: number): boolean {
    const steps = this.steps.find({ repairId });
    const entered = steps[placeOf(from)];
    const before = entered?.before;
    if (!before) return false;
    this.steps.merge({ id: entered.id, before: null });
    const isMistake = before.status === status && now - before.at <= MISTAKE && before.left === this.stateOf(repairId);
    if (isMistake) for (const [place, { id }] of steps.entries()) this.steps.merge({ id, ...before.steps[place] });
    return isMistake;
  }

  private stateOf(repairId: number): string {
    const steps = this.steps.find({ repairId }).map((step) => [step.timeStart, step.timeDone, step.workerId]);
    const lines = linesOf(this.store, repairId).map((line) => [line.status, line.timeDone, line.workerId]);
    return JSON.stringify([steps, lines]);
  }

  private follow(steps: KeptStep[], status: RepairStatus, now: number): void {
    const next = placeOf(status);
    for (const [place, { id, timeStart, timeDone }] of steps.entries()) {
      if (place > next) this.steps.merge({ id, timeStart: null, timeDone: null });
      else if (place === next) this.steps.merge({ id, timeStart: now, timeDone: isFinished({ status }) ? now : null });
      // A colleague's may have come ahead of one that waited for a line.
      else if (timeStart && !timeDone) this.steps.merge({ id, timeDone: Math.max(now, timeStart) });
    }
  }

  /** What lies ahead is planned from where the car stands now. */
  stepsOf(repair: OfShop<Repair>, items: RepairItem[]): WorkflowStepState[] {
    const configs = this.configsOf(repair.shopId);
    const now = Date.now();
    const hours = OpenHours.of(this.store, repair.shopId);
    const steps = this.keptSteps(repair);
    const place = steps.findLastIndex(({ timeStart }) => timeStart);
    let planned: number | null = null;
    let workerId: number | null = null;
    return steps.map(({ repairId: _repair, before: _before, ...kept }, index) => {
      const config = configs.find(({ stepName }) => stepName === kept.step)!;
      // One that was switched off shows as long as the car stands in it.
      const inactive = config.active === 'N' && index !== placeOf(repair.status);
      const isAhead = place >= 0 && index > place && !inactive;
      const timeStart = kept.timeStart ?? (isAhead ? planned : null);
      const { expected, warning, alert } = limitsOf(config, hours);
      const counted = countedIn(hours, kept.timeStart, kept.timeDone);
      const after = (duration: number) => (timeStart && duration ? counted.after(timeStart, duration) : null);
      const durationExpected = kept.durationExpected ?? expected;
      const timeExpected = after(durationExpected);
      if (index === place) planned = kept.timeDone ?? hours.after(Math.max(now, timeExpected ?? 0), 0);
      else if (isAhead) planned = timeExpected ?? timeStart;
      workerId = kept.workerId ?? workerBySetting(config, repair.workerId, workerId);
      // Somebody else has to take over from who has left.
      if (!kept.timeDone && !this.workers.get(workerId ?? 0)) workerId = null;
      const isLate = !!kept.timeDone && !!timeExpected && kept.timeDone > timeExpected;
      return {
        ...kept,
        status: kept.timeDone ? (isLate ? 'DONE_OVERDUE' : 'DONE_IN_TIME') : kept.timeStart ? 'PROCESS' : 'NOT_YET',
        workerId,
        timeStart,
        timeExpected,
        timeWarning: after(warning),
        timeAlert: after(alert),
        durationSpend: kept.timeStart && Math.round(counted.between(kept.timeStart, kept.timeDone ?? now)),
        durationExpected,
        items: items.filter((item) => kindOf(item).step === kept.step),
        inactive,
      };
    });
  }

  /**
   * Whom the board, or the shop's settings, have given that step; nobody where it is the repair's own worker. Who is
   * only shown on it, since all its lines are theirs, has done nothing else there.
   */
  workerOf({ id: repairId, shopId }: OfShop<Repair>, step: WorkflowStep | null): number | null {
    const configs = this.configsOf(shopId);
    const kept = this.steps.find({ repairId });
    let workerId: number | null = null;
    for (const name of workflowSteps) {
      const state = kept.find((state) => state.step === name);
      const config = configs.find(({ stepName }) => stepName === name)!;
      workerId = (state && chosenFor(state)) ?? workerBySetting(config, null, workerId);
      // Somebody else has to take over from who has left.
      if (!state?.timeDone && !this.workers.get(workerId ?? 0)) workerId = null;
      if (name === step) return workerId;
    }
    return null;
  }

  /** The same for lists of repairs, where their steps are called `step`. */
  workerInSql(shopId: number): string {
    const configs = this.configsOf(shopId);
    const bySetting = (place: number): string => {
      const wanted = Number(configs.find(({ stepName }) => stepName === workflowSteps[place])?.defaultWorker) || 0;
      if (wanted === 1) return 'repair.workerId';
      if (wanted !== -1 || !place) return wanted > 0 ? String(Math.trunc(wanted)) : 'NULL';
      const before = `SELECT data ->> '$.workerId' FROM workflow_step
                      WHERE repairId = +repair.id AND data ->> '$.step' = '${workflowSteps[place - 1]}'`;
      return `coalesce((${before}), ${bySetting(place - 1)})`;
    };
    const cases = workflowSteps.map((step, place) => `WHEN '${step}' THEN ${bySetting(place)}`);
    return `coalesce(step.data ->> '$.workerId', CASE step.data ->> '$.step' ${cases.join(' ')} END)`;
  }

  /** The whole step comes back; what was changed on it counts. `isOfLines`: its worker only follows from its lines. */
  updateStep(
    former: WorkflowStepState,
    { durationSpend, ...changes }: Partial<WorkflowStepState>,
    isOfLines = false,
  ): void {
    for (const field of ['workerId', 'durationExpected'] as const) {
      if (changes[field] === former[field]) delete changes[field];
    }
    // What is only planned, or still going on, has no such moment yet.
    if (former.status === 'NOT_YET') delete changes.timeStart;
    if (!former.timeDone) delete changes.timeDone;
    const { timeStart = former.timeStart, timeDone = former.timeDone } = changes;
    if (timeStart && former.timeDone && timeDone === former.timeDone && durationSpend != null) {
      if (durationSpend !== former.durationSpend) changes.timeDone = this.endOf(former, timeStart, durationSpend);
    }
    if (timeStart && changes.timeDone && changes.timeDone < timeStart) {
      throw invalid('A step ends after it has begun.');
    }
    const chosenId = isOfLines ? chosenFor(this.steps.get(former.id)!) : changes.workerId;
    this.steps.merge({ ...changes, chosenId, id: former.id });
  }

  /** So that the step shows the minutes that were typed. */
  private endOf({ id, timeDone }: WorkflowStepState, timeStart: number, minutes: number): number {
    const { repairId } = this.steps.get(id)!;
    const hours = OpenHours.of(this.store, this.store.open(repairTable).get(repairId)!.shopId);
    const end = countedIn(hours, timeStart, timeDone).after(timeStart, minutes);
    // What begins outside may go on into them.
    return countedIn(hours, timeStart, end).between(timeStart, end) === minutes ? end : hours.after(timeStart, minutes);
  }
}

/** A step takes the hours in which the shop is open. What was done wholly outside them counts by the clock. */
const countedIn = (hours: OpenHours, start: number | null, done: number | null): OpenHours =>
  start && done && !hours.between(start, done) ? ANY_HOURS : hours;

const chosenFor = ({ workerId, chosenId }: KeptStep) => (chosenId === undefined ? workerId : chosenId);

/** How many minutes of work a step may take; 0 is no limit. */
export function limitsOf({ timeType, timeExpected, timeWarning, timeAlert }: StepConfig, { longestDay }: OpenHours) {
  const unit = { MIN: 1, HOUR: 60, DAY: longestDay }[timeType] ?? 1;
  const minutes = (time: number | null) => Math.round((time ?? 0) * unit);
  return { expected: minutes(timeExpected), warning: minutes(timeWarning), alert: minutes(timeAlert) };
}

function workerBySetting({ defaultWorker }: StepConfig, ofRepair: number | null, before: number | null): number | null {
  const wanted = Number(defaultWorker);
  return wanted === 1 ? ofRepair : wanted === -1 ? before : wanted || null;
}

/** The place of a status among the steps; a quote stands before them. */
export function placeOf(status: RepairStatus): number {
  return workflowSteps.findIndex((step) => step === kindOfStatus(status).step);
}
