import { kindOf } from './line-kinds.ts';
import type { RepairItem } from './repair.ts';
import {
  isFinished,
  kindOfStatus,
  repairOrderStatuses,
  type RepairOrderStatus,
  type RepairStatus,
} from './repair-status.ts';

export interface StatusMove {
  from: RepairStatus;
  to: RepairOrderStatus;
  items: readonly Pick<RepairItem, 'type' | 'status' | 'workPrice' | 'workHours'>[];
  totalAmount: number;
}

export type Obstacle = 'NO_LINES' | 'IS_FINISHED' | 'NOT_APPROVED' | 'NO_PRICE' | 'NO_HOURS' | 'BELOW_ZERO';

const ladder: readonly string[] = repairOrderStatuses;
const rank = (status: RepairStatus) => ladder.indexOf(status);

/** The work has come so far or further; a quote and a record from elsewhere stand on no step. */
export const isReached = (status: RepairOrderStatus, current: RepairStatus) => rank(current) >= rank(status);

/** Holds the repair back from going on. */
export const isUnapproved = (line: Pick<RepairItem, 'type' | 'status'>) =>
  line.status === 'SG' && !['discount', 'text'].includes(kindOf(line).role);

/** A part that would be given away, such as one that came with a labor estimate. */
export const isWithoutPrice = ({ type, status, workPrice }: Pick<RepairItem, 'type' | 'status' | 'workPrice'>) =>
  type === 'P' && status !== 'RJ' && !workPrice;

/** Labor that nobody has estimated, such as a complaint of a former visit: it may not have been done at all. */
export const isWithoutHours = ({ type, status, workHours }: Pick<RepairItem, 'type' | 'status' | 'workHours'>) =>
  type === 'L' && status !== 'RJ' && !workHours;

/** What has to be settled first, one after the other. */
export function obstaclesOf({ from, to, items, totalAmount }: StatusMove): Obstacle[] {
  const isWorkAhead = !kindOfStatus(to).isRemovable && rank(to) > rank(from);
  const [wasOver, isOver] = [from, to].map((status) => isFinished({ status }));
  const isEnd = isOver && !wasOver;
  const obstacles: [Obstacle, boolean][] = [
    ['NO_LINES', !items.length],
    ['IS_FINISHED', wasOver && !isOver],
    ['NOT_APPROVED', isWorkAhead && items.some(isUnapproved)],
    ['BELOW_ZERO', isEnd && totalAmount < 0],
    ['NO_PRICE', isEnd && items.some(isWithoutPrice)],
    ['NO_HOURS', isEnd && items.some(isWithoutHours)],
  ];
  return obstacles.flatMap(([obstacle, isThere]) => (isThere ? obstacle : []));
}
