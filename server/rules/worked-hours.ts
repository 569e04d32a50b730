import { isLabor, kindOf } from '#model/line-kinds';
import type { Store } from '../frame/store.ts';
import { repairTable, type StoredItem, type WorkedBefore } from '../tables/repair.ts';
import { exact } from './stock.ts';
import { Workflow } from './workflow.ts';

/** The hours are those of the whole line: what is added to them is the next one's. Fewer ones are typed anew. */
function workedBefore({ timeDone, doneBy }: Partial<StoredItem>, former: Partial<StoredItem> = {}): WorkedBefore[] {
  const { doneBefore = [], doneBy: last, timeDone: known } = former;
  if (timeDone == null || known == null) return [];
  if (timeDone === known) return doneBefore;
  const sumOf = (done: WorkedBefore[]) => exact(done.reduce((sum, { hours }) => sum + hours, 0));
  const own = { workerId: last!, hours: exact(known - sumOf(doneBefore)) };
  const others = last && last !== doneBy && own.hours > 0 ? [...doneBefore, own] : doneBefore;
  return sumOf(others) <= timeDone ? others : [];
}

/**
 * Noted when they are typed or, without them, when the work is completed. Whoever takes it over later has only what
 * is added from then on; but a technician can be named afterwards, or corrected once the work is done.
 */
export function whoseHours(
  store: Store,
  line: Omit<StoredItem, 'id' | 'lineNo'>,
  former?: StoredItem,
): Pick<StoredItem, 'doneBy' | 'doneBefore' | 'finishedOn'> {
  const { repairId, timeDone, status, workerId } = line;
  if (!isLabor(line)) return {};
  if (timeDone == null && status !== 'CM') return { doneBy: null, doneBefore: [], finishedOn: null };
  const isTyped = timeDone != null && timeDone !== former?.timeDone;
  const isNamed = workerId !== former?.workerId && (!former?.workerId || former.status === 'CM');
  const repair = store.open(repairTable).get(repairId)!;
  const doneBy =
    former?.doneBy && !isTyped && !isNamed
      ? former.doneBy
      : (workerId ?? new Workflow(store).workerOf(repair, kindOf(line).step) ?? repair.workerId);
  return { doneBy, doneBefore: workedBefore({ timeDone, doneBy }, former) };
}
