import { type DiagnosticType, NO_NOTE } from '#model/diagnostic';
import { isFinished } from '#model/repair-status';
import { readRecord } from '../../frame/fields.ts';
import { translator } from '../../frame/labels.ts';
import type { Store } from '../../frame/store.ts';
import { followReading } from '../../rules/concerns.ts';
import { valuesOf } from '../../rules/obd-values.ts';
import { computeTotals } from '../../rules/totals.ts';
import { readingTable, type StoredReading } from '../../tables/diagnostic.ts';
import { itemFields, repairItemTable, repairTable, type StoredRepair } from '../../tables/repair.ts';
import { Dice } from '../dice.ts';
import type { Seed } from '../seed.ts';

const MINUTE = 60_000;
const faults = [['P0301', 'P0420', 'P0171'], ['P0442'], ['P0128', 'P0455'], ['P0420'], ['P0300', 'P0171']];
const notes = ['Rough idle when cold, light came on last week', 'Light comes and goes', 'Engine warm, at idle'];

/** An engine at idle. */
const answers =
  '04 3C,05 82,06 84,07 8A,0B 22,0C 0B 20,0D 00,0E 93,0F 40,10 01 05,11 24,1F 01 A2,21 01 55,2F 9C,31 30 A0,33 65,42 37 78,46 36,5C 86'.split(
    ',',
  );
/** Too much fuel has to be added. */
const lean = '07 93';

function keep(
  store: Store,
  repair: StoredRepair,
  type: DiagnosticType,
  workDescription: string,
  found: Partial<StoredReading>,
): void {
  const items = store.open(repairItemTable);
  const before = items.find({ repairId: repair.id });
  const isOver = isFinished(repair);
  const line = {
    type: 'OD',
    workDescription,
    workHours: 0.3,
    workPrice: isOver ? 0 : 45,
    status: isOver ? 'CM' : 'SG',
  };
  const { id: repairItemId } = items.insert({
    ...readRecord(itemFields, line),
    repairId: repair.id,
    lineNo: before.length + 1,
  });
  const reading = store.open(readingTable).insert({
    type,
    status: 'G',
    vehicleId: repair.vehicleId,
    repairItemId,
    timeStart: repair.timeStarted! + 25 * MINUTE,
    description: NO_NOTE,
    odometer: repair.odometer,
    diagnosticPids: [],
    current: [],
    pending: [],
    permanent: [],
    paramCount: 0,
    ...found,
  });
  if (isOver) return;
  followReading(store, reading);
  const taxes = { taxPrcLabor: repair.taxPrcLabor, taxPrcParts: repair.taxPrcParts, taxBeforeDiscount: false };
  store.open(repairTable).merge({ id: repair.id, ...computeTotals(items.find({ repairId: repair.id }), taxes) });
}

/** Every third car whose trouble isn't found yet was read; some had codes before. */
const seedDiagnostics: Seed = (store, shopId) => {
  const reader = { text: translator(), isAmerican: true };
  const repairs = store.open(repairTable);
  const isSearched =
    "shopId = ? AND status IN ('I', 'D') AND vehicleId IN (SELECT id FROM vehicle WHERE data ->> '$.engineCylinders' > 0)";
  for (const repair of repairs.query(isSearched, [shopId])) {
    const dice = new Dice('diagnostics', repair.invoice!);
    if (!dice.chance(34)) continue;
    const fault = dice.pick(faults);
    const current = fault.map((code) => ({ code }));
    const isLean = fault.includes('P0171');
    const list = answers.map((answer) => `41 ${isLean && answer.startsWith('07') ? lean : answer}`);
    const diagnosticPids = valuesOf(list, 'present', reader);
    keep(store, repair, 'SNAPSHOT', 'Snapshot', { diagnosticPids, status: isLean ? 'R' : 'G' });
    keep(store, repair, 'DTC', 'Trouble Codes', { current, description: dice.pick(notes), status: 'R' });
    for (const former of repairs.find({ vehicleId: repair.vehicleId, status: 'F' })) {
      const cleared = dice.pick(faults).map((code) => ({ code, cleanedFlag: 'C' as const }));
      keep(store, former, 'DTC', 'Trouble Codes', { current: cleared });
    }
  }
};
export default seedDiagnostics;
