/*
 * Turns a stored scan into what its reader is shown, working out texts at each call instead of
 * keeping them. summaryFor names the values and evaluates a smog check, and readingFor calls it
 * and adds what the catalogue knows of the trouble codes for that car. So the same stored reading
 * can come out differently for another language or a changed catalogue.
 */
import type { StoredCode } from '#model/diagnostic';
import { carOf } from '../cars/cars.ts';
import type { Store } from '../frame/store.ts';
import type { StoredReading } from '../tables/diagnostic.ts';
import { repairItemTable } from '../tables/repair.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { described } from './obd-codes.ts';
import { readinessOf } from './obd-readiness.ts';
import { named, type Reader } from './obd-values.ts';

/** What was kept, in the language of whoever reads it now. */
export function summaryFor(store: Store, { paramCount: _count, ...reading }: StoredReading, reader: Reader) {
  // For a smog check, the description of the first value holds the car's raw answer, which
  // readinessOf parses again here.
  return {
    ...reading,
    repairId: store.open(repairItemTable).get(reading.repairItemId)!.repairId,
    diagnosticPids: named(reading.diagnosticPids, reader),
    smog: reading.type === 'SMOG_CHECK' ? readinessOf(reading.diagnosticPids[0]?.description, reader.text) : null,
  };
}

/** With all that is known of its trouble codes today. */
export function readingFor(store: Store, reading: StoredReading, reader: Reader) {
  const car = carOf(store.open(vehicleTable).get(reading.vehicleId)!);
  const withTexts = (codes: StoredCode[]) => codes.map((code) => described(code, car, reader.language));
  return {
    ...summaryFor(store, reading, reader),
    current: withTexts(reading.current),
    pending: withTexts(reading.pending),
    permanent: withTexts(reading.permanent),
  };
}
