import type { StoredCode } from '#model/diagnostic';
import type { Store } from '../frame/store.ts';
import type { StoredReading } from '../tables/diagnostic.ts';
import { repairItemTable } from '../tables/repair.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { described } from './obd-codes.ts';
import { readinessOf } from './obd-readiness.ts';
import { named, type Reader } from './obd-values.ts';

/** What was kept, with the texts of today in the language of whoever reads them. */
export function readingFor(store: Store, { paramCount: _count, ...reading }: StoredReading, reader: Reader) {
  const vehicle = store.open(vehicleTable).get(reading.vehicleId)!;
  const withTexts = (codes: StoredCode[]) => codes.map((code) => described(code, vehicle));
  return {
    ...reading,
    repairId: store.open(repairItemTable).get(reading.repairItemId)!.repairId,
    diagnosticPids: named(reading.diagnosticPids, reader),
    current: withTexts(reading.current),
    pending: withTexts(reading.pending),
    permanent: withTexts(reading.permanent),
    smog: reading.type === 'SMOG_CHECK' ? readinessOf(reading.diagnosticPids[0]?.description, reader.text) : null,
  };
}
