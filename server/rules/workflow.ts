import {
  type Repair,
  type RepairItem,
  type RepairItemType,
  repairOrderStatuses,
  type RepairStatus,
} from '#model/repair';
import { type WorkflowStep, type WorkflowStepState, workflowSteps } from '#model/workflow';
import type { OfShop } from '../frame/resource.ts';
import type { Store } from '../frame/store.ts';
import { checkTypes } from '../tables/repair.ts';
import { type KeptStep, type StepConfig, stepConfigTable, stepTable } from '../tables/workflow.ts';

const plan: Record<WorkflowStep, [timeType: string, expected: number, warning: number, alert: number]> = {
  WAIT_START: ['HOUR', 2, 4, 8],
  CHECK: ['MIN', 45, 60, 90],
  WAIT_APPROVAL: ['HOUR', 4, 8, 24],
  PART_DELIVERY: ['HOUR', 4, 8, 24],
  WAIT_TECHNICIAN: ['HOUR', 2, 4, 8],
  LABOR: ['HOUR', 4, 6, 8],
  FINISHED: ['HOUR', 4, 8, 24],
};
const MINUTE = 60_000;
/** In minutes. */
const unitOf: Record<string, number> = { MIN: 1, HOUR: 60, DAY: 24 * 60 };
const optionalSteps: WorkflowStep[] = ['CHECK', 'PART_DELIVERY', 'WAIT_TECHNICIAN'];

const linesOf: Partial<Record<WorkflowStep, readonly RepairItemType[]>> = {
  CHECK: checkTypes,
  PART_DELIVERY: ['P'],
  LABOR: ['L'],
};

/** How repairs pass through the shop. */
export class Workflow {
  private readonly configs;
  private readonly steps;

  constructor(store: Store) {
    this.configs = store.open(stepConfigTable);
    this.steps = store.open(stepTable);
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

  /** What lies ahead of the new status has yet to be done, or done again. */
  move(repair: Repair, status: RepairStatus, now: number): void {
    const next = placeOf(status);
    for (const [place, { id, timeStart, timeDone }] of this.keptSteps(repair).entries()) {
      if (place > next) this.steps.merge({ id, timeStart: null, timeDone: null });
      else if (place === next) this.steps.merge({ id, timeStart: now, timeDone: status === 'F' ? now : null });
      else if (timeStart && !timeDone) this.steps.merge({ id, timeDone: now });
    }
  }

  stepsOf(repair: OfShop<Repair>, items: RepairItem[]): WorkflowStepState[] {
    const configs = this.configsOf(repair.shopId);
    return this.keptSteps(repair).map(({ repairId: _repair, ...kept }) => {
      const config = configs.find(({ stepName }) => stepName === kept.step)!;
      const minutes = (time: number | null) => Math.round((time ?? 0) * unitOf[config.timeType]);
      const after = (duration: number) => (kept.timeStart && duration ? kept.timeStart + duration * MINUTE : null);
      const durationExpected = kept.durationExpected ?? minutes(config.timeExpected);
      const timeExpected = after(durationExpected);
      const isLate = !!kept.timeDone && !!timeExpected && kept.timeDone > timeExpected;
      return {
        ...kept,
        status: kept.timeDone ? (isLate ? 'DONE_OVERDUE' : 'DONE_IN_TIME') : kept.timeStart ? 'PROCESS' : 'NOT_YET',
        workerId: kept.workerId ?? (Number(config.defaultWorker) === 1 ? repair.workerId : null),
        timeExpected,
        timeWarning: after(minutes(config.timeWarning)),
        timeAlert: after(minutes(config.timeAlert)),
        durationSpend: kept.timeStart && Math.round(((kept.timeDone ?? Date.now()) - kept.timeStart) / MINUTE),
        durationExpected,
        items: items.filter(({ type }) => linesOf[kept.step]?.includes(type)),
        inactive: config.active === 'N',
      };
    });
  }

  /** The whole step comes back; what was changed on it counts. */
  updateStep(former: WorkflowStepState, { durationSpend, ...changes }: Partial<WorkflowStepState>): void {
    for (const field of ['workerId', 'durationExpected'] as const) {
      if (changes[field] === former[field]) delete changes[field];
    }
    const isLasting = former.timeStart && former.timeDone && durationSpend != null;
    if (isLasting && durationSpend !== former.durationSpend && changes.timeDone === former.timeDone) {
      changes.timeDone = former.timeStart! + durationSpend * MINUTE;
    }
    this.steps.merge({ ...changes, id: former.id });
  }
}

/** The place of a status among the steps; a quote stands before them. */
export function placeOf(status: RepairStatus): number {
  return (repairOrderStatuses as readonly string[]).indexOf(status);
}
