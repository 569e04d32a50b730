import type { StoredCode } from '#model/diagnostic';
import type { VehicleInspection } from '#model/inspection';
import { isOther } from '#model/inspection-list';
import { isFinished } from '#model/repair-status';
import type { HasId, Store } from '../frame/store.ts';
import { fold } from '../frame/texts.ts';
import type { StoredConcern } from '../tables/concern.ts';
import { readingTable, type StoredReading } from '../tables/diagnostic.ts';
import { inspectionTable } from '../tables/inspection.ts';
import { mediaTable } from '../tables/media.ts';
import { repairItemTable, repairTable } from '../tables/repair.ts';
import { type CheckFound, findingsOf, visitOf } from './inspections.ts';

/** What a check has found: where it has none of its own, the words tell. */
const findingIn = ({ field, text }: CheckFound) => (isOther(field) ? `${field} ${fold(text)}`.trim() : field);

/** What an inspection has marked as urgent, in its language. */
export const urgentOf = (inspection: VehicleInspection, text = (key: string) => key): Record<string, string> =>
  Object.fromEntries(
    findingsOf(inspection, text)
      .filter(({ mark }) => mark === 'R')
      .map((check) => [findingIn(check), check.name]),
  );

const markOf = (inspection: VehicleInspection, finding: string) =>
  findingsOf(inspection, (key) => key).find((check) => findingIn(check) === finding)?.mark;

export const isInCar = ({ cleanedFlag }: StoredCode) => cleanedFlag !== 'C';

/** An inspection that has found the same, of a visit that isn't over. */
export const otherInspection = (store: Store, { vehicleId, finding = '' }: StoredConcern): number | undefined =>
  store
    .open(inspectionTable)
    .find({ vehicleId })
    .find((other) => {
      const visit = visitOf(store, other);
      return finding in urgentOf(other) && !!visit && !isFinished(visit);
    })?.id;

/** An order takes care of it, and hasn't done so yet. */
const isInWork = (store: Store, { id }: StoredConcern): boolean =>
  store
    .open(repairItemTable)
    .find({ concernId: id })
    .some(({ repairId, status }) => status !== 'RJ' && !isFinished(store.open(repairTable).get(repairId)));

/**
 * It was corrected, or a later visit has found that it was mended elsewhere. What an order takes care of is still to be
 * done there, and where somebody has written, a person decides.
 */
export function isFineSince(store: Store, concern: StoredConcern): boolean {
  const isFine = concern.sourceType === 'O' ? isCodeGone : isMarkedFine;
  return isFine(store, concern) && isUntouched(store, concern) && !isInWork(store, concern);
}

function isMarkedFine(store: Store, concern: StoredConcern): boolean {
  const { vehicleId, inspectionId, foundBy, finding } = concern;
  const since = inspectionId ?? foundBy;
  if (!since || !finding) return false;
  const marks = store
    .open(inspectionTable)
    .find({ vehicleId })
    .filter(({ id }) => id >= since)
    .map((inspection) => markOf(inspection, finding));
  return marks.findLast((mark) => mark) === 'G' && !otherInspection(store, concern);
}

/**
 * The last visit's first reading tells: what is read again after the codes were cleared says only that the car hasn't
 * found it again yet.
 */
function isCodeGone(store: Store, concern: StoredConcern): boolean {
  const { vehicleId, diagnosticId, foundBy, finding, repairId } = concern;
  const since = diagnosticId ?? foundBy;
  if (!since || !finding) return false;
  const visits = new Map<number | undefined, StoredReading>();
  for (const reading of store.open(readingTable).find({ vehicleId, type: 'DTC' })) {
    const visitId = visitOf(store, reading)?.id;
    if (reading.id > since && visitId !== repairId && !visits.has(visitId)) visits.set(visitId, reading);
  }
  const last = [...visits.values()].at(-1);
  return !!last && !last.current.some(({ code }) => code === finding);
}

/** A reading that has found the same. */
export const otherReading = (store: Store, { vehicleId, finding }: StoredConcern): number | undefined =>
  store
    .open(readingTable)
    .find({ vehicleId })
    .find(({ current }) => current.filter(isInCar).some(({ code }) => code === finding))?.id;

/** Nobody has written or photographed anything there since it was found. */
const isUntouched = (store: Store, { id, finding, isEdited }: HasId & Partial<StoredConcern>): boolean =>
  !!finding && !isEdited && !store.open(mediaTable).first({ recordTable: 'request', recordId: id });

/** Nor made a line of it. */
export const isAsFound = (store: Store, concern: HasId & Partial<StoredConcern>): boolean =>
  isUntouched(store, concern) && !store.open(repairItemTable).first({ concernId: concern.id });
