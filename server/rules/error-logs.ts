/*
 * Keeps, for each shop and type of run, only the errors of the latest run.
 */
import type { ErrorLogRun, WsErrorlogEntry } from '#model/error-log';
import type { Store } from '../frame/store.ts';
import { errorLogTable } from '../tables/error-log.ts';

export type RunError = Pick<WsErrorlogEntry, 'errorCode' | 'relatedTable' | 'relatedColumn' | 'relatedRecord'>;

/** Takes the place of what the run before has noted. */
export function noteErrors(store: Store, shopId: number, execType: ErrorLogRun, errors: RunError[]): void {
  const log = store.open(errorLogTable);
  // Other shops and types stay untouched; with no `errors`, this leaves an empty log.
  log.removeAll({ shopId, execType });
  // Taken once, so all entries of a run share it.
  const execTime = Date.now();
  for (const error of errors) log.insert({ ...error, shopId, execType, execTime, status: 'OPEN' });
}
