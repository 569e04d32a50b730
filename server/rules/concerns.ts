import type { Concern } from '#model/concern';
import { inspectionOtherFields, type VehicleInspection } from '#model/inspection';
import { isGroupEnd, isGroupStart, isOrdinary } from '#model/line-kinds';
import type { RepairItem } from '#model/repair';
import { isFinished, isOpenOrder } from '#model/repair-status';
import { carOf } from '../cars/cars.ts';
import { readRecord } from '../frame/fields.ts';
import type { Translate } from '../frame/labels.ts';
import type { Store } from '../frame/store.ts';
import { fold } from '../frame/texts.ts';
import { concernFields, concernTable, type StoredConcern } from '../tables/concern.ts';
import type { StoredReading } from '../tables/diagnostic.ts';
import { itemFields, linesOf, repairItemTable, repairTable, type StoredRepair } from '../tables/repair.ts';
import { vehicleTable } from '../tables/vehicle.ts';
import { isAsFound, isFineSince, isInCar, otherInspection, urgentOf } from './findings.ts';
import { hourFor } from './labor-rates.ts';
import { described } from './obd-codes.ts';
import { removeConcern } from './removal.ts';

/** The lines that are there for it, also within its group. */
function answersTo(store: Store, { id }: Concern, repairId: number): RepairItem[] {
  let isGrouped = false;
  return linesOf(store, repairId).filter((line) => {
    if (isGroupStart(line) || isGroupEnd(line)) isGrouped = isGroupStart(line) && line.concernId === id;
    return isGrouped || line.concernId === id;
  });
}

/** When its work was done. An invoice that is corrected later is no later visit. */
const doneAt = ({ visitEnded, timeEnded }: StoredRepair) => visitEnded ?? timeEnded ?? 0;

/** The latest finished repair that has worked on it, if all of that was done: what was refused is still to be mended. */
export function settledBy(store: Store, concern: Concern): number | undefined {
  const linked = store.open(repairItemTable).find({ concernId: concern.id });
  const [last] = [...new Set(linked.map(({ repairId }) => repairId))]
    .flatMap((id) => store.open(repairTable).get(id) ?? [])
    .filter(({ status }) => isFinished({ status }))
    .map((repair) => ({ repair, work: answersTo(store, concern, repair.id).filter(isOrdinary) }))
    .filter(({ work }) => work.length)
    .toSorted((one, other) => doneAt(other.repair) - doneAt(one.repair) || other.repair.id - one.repair.id);
  return last?.work.every(({ status }) => status !== 'RJ') ? last.repair.id : undefined;
}

/** What is still wrong with a car. */
export const openOf = (store: Store, vehicleId: number): StoredConcern[] =>
  store
    .open(concernTable)
    .find({ vehicleId })
    .filter((concern) => !settledBy(store, concern) && !isFineSince(store, concern));

/** Refused work is offered again, unless an inspection has found since that there is nothing to be done. */
export function isNeeded(store: Store, { concernId }: RepairItem): boolean {
  const concern = concernId && store.open(concernTable).get(concernId);
  return !concern || !isFineSince(store, concern);
}

/** In former times only the check was noted, also where its words tell. */
const isAbout = ({ finding: known, issueDescription }: StoredConcern, finding: string) =>
  known === finding || `${known} ${fold(issueDescription)}` === finding;

/** Texts by what was found. */
type Findings = Record<string, string>;

type Finder = Pick<Concern, 'vehicleId' | 'sourceType' | 'inspectionId' | 'diagnosticId'> & { repairItemId: number };

/**
 * What was found on a car waits at the counter: each finding once while it is open. One that is taken back goes, unless
 * somebody has made a line of it, or written or photographed something there.
 */
function followFindings(store: Store, finder: Finder, found: Findings, former: Findings = {}): void {
  const { repairItemId, ...source } = finder;
  const [concerns, items] = [store.open(concernTable), store.open(repairItemTable)];
  const open = openOf(store, source.vehicleId);
  for (const finding of Object.keys({ ...former, ...found })) {
    const [issueDescription, before] = [found[finding], former[finding]];
    const known = open.find((concern) => isAbout(concern, finding));
    if (!issueDescription) {
      if (!known || known.inspectionId !== source.inspectionId) continue;
      // Another inspection's finding is still true.
      const inspectionId = otherInspection(store, known);
      if (inspectionId) concerns.merge({ id: known.id, inspectionId });
      else if (isAsFound(store, known)) removeConcern(store, known.id);
    } else if (known) {
      // What somebody else has written there stays.
      if (known.issueDescription === before) concerns.merge({ id: known.id, issueDescription });
    } else if (!before) {
      const repairId = items.get(repairItemId)?.repairId ?? null;
      const about = { ...source, issueDescription, groupCode: 'O', dueDate: store.now };
      const foundBy = source.inspectionId ?? source.diagnosticId ?? undefined;
      concerns.insert({ ...readRecord(concernFields, about), vehicleId: source.vehicleId, repairId, finding, foundBy });
    }
  }
}

/** Other words for what an inspection has found itself are no other finding. */
function followWords(
  store: Store,
  { id: inspectionId, vehicleId }: VehicleInspection,
  found: Findings,
  former: Findings,
) {
  for (const field of inspectionOtherFields) {
    const [was, finding] = [former, found].map((findings) =>
      Object.keys(findings).find((key) => key.startsWith(field)),
    );
    if (!was || !finding || was === finding) continue;
    const open = openOf(store, vehicleId);
    const own = open.find((concern) => concern.inspectionId === inspectionId && concern.finding === was);
    // What a line was made of is as it was: more has been found beside it.
    const isTaken = !!own && !!store.open(repairItemTable).first({ concernId: own.id });
    if (!own || isTaken || open.some((concern) => concern.finding === finding)) continue;
    store.open(concernTable).merge({ id: own.id, finding });
    former[finding] = former[was];
    delete former[was];
  }
}

/** What an inspection has marked as urgent. `text` is of the shop's language. */
export function followInspection(
  store: Store,
  inspection: VehicleInspection,
  text: Translate,
  former?: VehicleInspection,
): void {
  const { id: inspectionId, vehicleId, repairItemId } = inspection;
  const [found, before] = [urgentOf(inspection, text), former && urgentOf(former, text)];
  if (before) followWords(store, inspection, found, before);
  followFindings(store, { vehicleId, repairItemId, sourceType: 'N', inspectionId }, found, before);
}

/** The trouble codes that a car has confirmed, in the shop's language. */
export function followReading(
  store: Store,
  { id: diagnosticId, vehicleId, repairItemId, current }: StoredReading,
  language?: string,
): void {
  const car = carOf(store.open(vehicleTable).get(vehicleId)!);
  const found = current
    .filter(isInCar)
    .map((code) => [code.code, `${code.code} ${described(code, car, language).definition}`.trim()]);
  followFindings(store, { vehicleId, repairItemId, sourceType: 'O', diagnosticId }, Object.fromEntries(found));
}

/** The car needn't come again for what is due within a month. */
const SOON = 30 * 86_400_000;

/** A line of labor for each concern of former visits that nobody takes care of. Its hours are still to be told. */
export function linesForOpenConcerns(
  store: Store,
  repair: StoredRepair,
): Omit<RepairItem, 'id' | 'repairId' | 'lineNo'>[] {
  const [items, repairs] = [store.open(repairItemTable), store.open(repairTable)];
  const isInWork = (repairId: number) => isOpenOrder(repairs.get(repairId));
  const isTaken = ({ id }: Concern) =>
    items
      .find({ concernId: id })
      .some(({ status, repairId }) => repairId === repair.id || (status !== 'RJ' && isInWork(repairId)));
  const workPrice = hourFor(store, repair, 'L');
  // What fell due by the maker's plan is no visit's; an order or a quote may be gone with its complaints still there.
  const isOfVisit = ({ repairId, sourceType }: Concern) => repairId || sourceType !== 'R';
  const isDue = ({ dueDate }: Concern) => (dueDate ?? 0) < store.now + SOON;
  return openOf(store, repair.vehicleId)
    .filter((concern) => isOfVisit(concern) && isDue(concern) && concern.issueDescription && !isTaken(concern))
    .map(({ id, issueDescription }) =>
      readRecord(itemFields, { type: 'L', workDescription: issueDescription, workPrice, concernId: id }),
    );
}
