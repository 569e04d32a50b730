import type { WorkflowStep } from './workflow.ts';

interface StatusKind {
  /** A quote, work on a car that is in the shop, an order with its invoice, or a visit that another shop has reported. */
  phase: 'QUOTE' | 'OPEN' | 'FINISHED' | 'ELSEWHERE';
  /** Where the car stands meanwhile. */
  step: WorkflowStep | null;
  /** No work has begun: it can be deleted. */
  isRemovable: boolean;
  /** By a class of the theme. */
  color: 'new' | 'check' | 'approval' | 'parts' | 'waiting' | 'work' | 'finished' | 'elsewhere';
}

/** What each status says of a quote or repair order, in the order in which an order climbs them. */
export const statusKinds = {
  Q: { phase: 'QUOTE', step: null, isRemovable: true, color: 'new' },
  I: { phase: 'OPEN', step: 'WAIT_START', isRemovable: true, color: 'new' },
  D: { phase: 'OPEN', step: 'CHECK', isRemovable: true, color: 'check' },
  C: { phase: 'OPEN', step: 'WAIT_APPROVAL', isRemovable: true, color: 'approval' },
  O: { phase: 'OPEN', step: 'PART_DELIVERY', isRemovable: false, color: 'parts' },
  T: { phase: 'OPEN', step: 'WAIT_TECHNICIAN', isRemovable: false, color: 'waiting' },
  P: { phase: 'OPEN', step: 'LABOR', isRemovable: false, color: 'work' },
  F: { phase: 'FINISHED', step: 'FINISHED', isRemovable: false, color: 'finished' },
  CF: { phase: 'ELSEWHERE', step: null, isRemovable: false, color: 'elsewhere' },
} as const satisfies Record<string, StatusKind>;

export type RepairStatus = keyof typeof statusKinds;
export const repairStatuses = Object.keys(statusKinds) as RepairStatus[];
/** Those of a repair order. */
export type RepairOrderStatus = {
  [S in RepairStatus]: (typeof statusKinds)[S]['phase'] extends 'OPEN' | 'FINISHED' ? S : never;
}[RepairStatus];

type WithStatus = { status?: RepairStatus } | null | undefined;
/** A page that has stood open since before a status was added hears of it, too. */
export const kindOfStatus = (status: RepairStatus): StatusKind =>
  (statusKinds as Partial<Record<string, StatusKind>>)[status] ?? statusKinds.CF;
const phaseOf = (repair: WithStatus) => repair?.status && kindOfStatus(repair.status).phase;

/** The class of its colour. */
export const colorOfStatus = (status: RepairStatus | undefined): string =>
  status ? `at-${kindOfStatus(status).color}` : '';

export const isQuote = (repair: WithStatus): boolean => phaseOf(repair) === 'QUOTE';
/** Its car is in the shop. */
export const isOpenOrder = (repair: WithStatus): boolean => phaseOf(repair) === 'OPEN';
/** Its customer has agreed to the work, which isn't done yet. */
export const isUnderWay = (repair: WithStatus): boolean =>
  isOpenOrder(repair) && !kindOfStatus(repair!.status!).isRemovable;
/** Its customer has the invoice, or may have it. */
export const isFinished = (repair: WithStatus): boolean => phaseOf(repair) === 'FINISHED';

const isOfOrder = (status: RepairStatus): status is RepairOrderStatus =>
  isOpenOrder({ status }) || isFinished({ status });
export const repairOrderStatuses = repairStatuses.filter(isOfOrder);
