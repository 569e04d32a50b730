import { Failure, tooLong } from '../frame/failure.ts';
import type { Store } from '../frame/store.ts';
import { repairItemTable, repairTable } from '../tables/repair.ts';

// Each change of an order reads all its lines, and its end each of them several times. No real one comes near.

const MOST_LINES = 500;
/** In characters, as they are kept. */
const MOST_TEXT = 2_000_000;

const tooManyLines = (most: number) =>
  new Failure(400, 'REPAIR.ERROR', 'TOO_LONG', `A repair has room for ${most} lines.`);

/** To be called after a change of an order's lines: it is refused where others would have to wait for the next one. */
export function checkLength(store: Store, repairId: number, most = MOST_LINES): void {
  const lines = `SELECT count(*) AS count, sum(length(data)) AS text FROM "${repairItemTable.name}" WHERE repairId = ?`;
  const { count, text } = store.prepare(lines).get(repairId)!;
  if (Number(text) > MOST_TEXT) throw tooLong();
  // All services that a car had elsewhere stand in one, which nobody finishes.
  const isOrder = !store.open(repairTable).get(repairId)?.maintenanceCorrection;
  if (isOrder && Number(count) > most) throw tooManyLines(most);
}
