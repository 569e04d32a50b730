import { invalid, tooLong } from '../frame/failure.ts';
import type { Store } from '../frame/store.ts';
import { repairItemTable, repairTable } from '../tables/repair.ts';

// Each change of an order reads all its lines, and its end each of them several times. No real one comes near.

const MOST_LINES = 500;
/** In characters, as they are kept. */
const MOST_TEXT = 2_000_000;

/** To be called after a change of an order's lines: it is refused where others would have to wait for the next one. */
export function checkLength(store: Store, repairId: number, most = MOST_LINES): void {
  const lines = `SELECT count(*) AS count, sum(length(data)) AS text FROM "${repairItemTable.name}" WHERE repairId = ?`;
  const { count, text } = store.prepare(lines).get(repairId)!;
  if (Number(text) > MOST_TEXT) throw tooLong();
  // All services that a car had elsewhere stand in one, which nobody finishes.
  const isOrder = !store.open(repairTable).get(repairId)?.maintenanceCorrection;
  if (isOrder && Number(count) > most) throw invalid(`An order has no more than ${most} lines.`);
}
