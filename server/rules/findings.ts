import type { StoredCode } from '#model/diagnostic';
import type { VehicleInspection } from '#model/inspection';
import { isOther } from '#model/inspection-list';
import type { HasId, Store } from '../frame/store.ts';
import { fold } from '../frame/texts.ts';
import type { StoredConcern } from '../tables/concern.ts';
import { readingTable } from '../tables/diagnostic.ts';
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
    .find((other) => finding in urgentOf(other) && (visitOf(store, other)?.status ?? 'F') !== 'F')?.id;

/**
 * A later visit's inspection has looked at the same and found it fine: it was mended elsewhere. What an order takes care
 * of is still to be done there.
 */
export function isFineSince(store: Store, concern: StoredConcern): boolean {
  const { id, vehicleId, inspectionId, finding } = concern;
  if (!inspectionId || !finding) return false;
  const marks = store
    .open(inspectionTable)
    .find({ vehicleId })
    .filter((inspection) => inspection.id > inspectionId)
    .map((inspection) => markOf(inspection, finding));
  const isInWork = () =>
    store
      .open(repairItemTable)
      .find({ concernId: id })
      .some(({ repairId }) => store.open(repairTable).get(repairId)?.status !== 'F');
  return marks.findLast((mark) => mark) === 'G' && !otherInspection(store, concern) && !isInWork();
}

/** A reading that has found the same. */
export const otherReading = (store: Store, { vehicleId, finding }: StoredConcern): number | undefined =>
  store
    .open(readingTable)
    .find({ vehicleId })
    .find(({ current }) => current.filter(isInCar).some(({ code }) => code === finding))?.id;

/** Nobody has looked after it since it was found. */
export const isAsFound = (store: Store, { id, finding, isEdited }: HasId & Partial<StoredConcern>): boolean =>
  !!finding &&
  !isEdited &&
  !store.open(repairItemTable).first({ concernId: id }) &&
  !store.open(mediaTable).first({ recordTable: 'request', recordId: id });
