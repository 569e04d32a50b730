import { isFinished } from '#model/repair-status';
import { HIDDEN } from '../frame/hidden.ts';
import type { HasId, Store, Table } from '../frame/store.ts';
import { concernTable, type StoredConcern } from '../tables/concern.ts';
import { inspectionTable } from '../tables/inspection.ts';
import { type KeptConcern, keptConcernTable } from '../tables/kept-concern.ts';
import { filesOf, type StoredMedia } from '../tables/media.ts';
import {
  IS_FINISHED,
  linesOf,
  repairItemTable,
  repairTable,
  type StoredItem,
  type StoredRepair,
} from '../tables/repair.ts';
import { inspectionsOf, keepDamages } from './inspections.ts';
import { dropCopies, noted, show, shown, withCopy } from './kept-photos.ts';

interface ShownConcern extends StoredConcern {
  photos: StoredMedia[];
}

const keptBy = (store: Store, { id: repairId, status }: StoredRepair): KeptConcern[] =>
  isFinished({ status }) ? store.open(keptConcernTable).find({ repairId }) : [];

/** The photos that were taken from this order, and earlier ones once it takes care of the concern. */
function photosOf(store: Store, concern: StoredConcern, repair: StoredRepair, lines: StoredItem[]) {
  const { id: repairId, visitEnded } = repair;
  const isTaken = lines.some(({ concernId }) => concernId === concern.id);
  // An invoice that is corrected gets none of a later visit.
  const isLater = (id: number | null) =>
    !!visitEnded && (store.open(repairTable).get(id ?? 0)?.timeStarted ?? 0) > visitEnded;
  return filesOf(store, { recordTable: 'request', recordId: concern.id }).filter((photo) => {
    const takenFor = photo.repairId ?? concern.repairId;
    return takenFor === repairId || (isTaken && !isLater(takenFor));
  });
}

/**
 * What was raised on an order, photographed from it or taken care of there. A finished one shows what it showed then, and
 * what was noted on it since.
 */
export function concernsOn(store: Store, repair: StoredRepair): ShownConcern[] {
  const [lines, kept] = [linesOf(store, repair.id), keptBy(store, repair)];
  const { hidden } = concernTable;
  const former = kept.map(({ concern, photos }) => {
    // From a dead spot a photo may arrive after the end.
    const late = photosOf(store, concern, repair, []).filter(({ id }) => !photos.some((photo) => photo.id === id));
    return { ...concern, [HIDDEN]: hidden, vehicleId: repair.vehicleId, photos: [...shown(store, photos), ...late] };
  });
  const others = store
    .open(concernTable)
    .find({ vehicleId: repair.vehicleId })
    .filter(({ id }) => !kept.some(({ concern }) => concern.id === id))
    .map((concern) => ({ ...concern, photos: photosOf(store, concern, repair, lines) }))
    .filter(
      ({ id, repairId, photos }) =>
        repairId === repair.id || photos.length || lines.some(({ concernId }) => concernId === id),
    );
  return [...former, ...others];
}

/** What its customer sees. */
export const picturesOn = (store: Store, repair: StoredRepair): StoredMedia[] =>
  concernsOn(store, repair)
    .flatMap(({ photos }) => photos)
    .filter(({ mediaType }) => mediaType === 'image');

/** Whether a finished order shows such a concern or photo as it was then. */
export const isKept = (store: Store, repair: StoredRepair, isIt: (kept: KeptConcern) => boolean): boolean =>
  keptBy(store, repair).some(isIt);

/** To be called when a repair is finished: whatever is changed or deleted since is of another visit. */
export function keepConcerns(store: Store, repair: StoredRepair): void {
  for (const { photos, ...concern } of concernsOn(store, repair)) {
    // Somebody may just have begun to write it.
    if (!concern.issueDescription.trim() && !photos.length) continue;
    store.open(keptConcernTable).insert({ repairId: repair.id, concern, photos: noted(photos) });
  }
}

/** Of a repair that is taken up again, or wasn't finished. */
export function followConcerns(store: Store, { id: repairId }: StoredRepair): void {
  const [kept, concerns, items] = [store.open(keptConcernTable), store.open(concernTable), store.open(repairItemTable)];
  for (const { id, photos } of kept.find({ repairId })) {
    dropCopies(store, photos);
    kept.remove(id);
  }
  for (const { id, concernId } of linesOf(store, repairId)) {
    if (concernId && !concerns.get(concernId)) items.merge({ id, concernId: null });
  }
}

/** To be called before a photo goes or is drawn on: the repairs that keep it get copies, but for those that go along. */
export function copyForRepairs(store: Store, item: StoredMedia, gone: readonly number[] = []): void {
  const { recordTable, recordId, keyId } = item;
  const concern = recordTable === 'request' ? store.open(concernTable).get(recordId) : undefined;
  const vehicleId = recordTable === 'bodydamage' ? keyId : concern?.vehicleId;
  for (const { id: repairId } of vehicleId ? store.open(repairTable).find({ vehicleId }) : []) {
    if (gone.includes(repairId)) continue;
    const [concerns, inspections] = [store.open(keptConcernTable), store.open(inspectionTable)];
    for (const { id, photos } of concerns.find({ repairId })) {
      if (show(photos, item)) concerns.merge({ id, photos: withCopy(store, photos, item, repairId) });
    }
    for (const { id, damages } of inspectionsOf(store, repairId)) {
      if (!damages?.some(({ photos = [] }) => show(photos, item))) continue;
      const kept = damages.map(({ photos, ...damage }) => ({
        ...damage,
        photos: photos && withCopy(store, photos, item, repairId),
      }));
      inspections.merge({ id, damages: kept });
    }
  }
}

/** What was finished in former times keeps what it shows by now. */
export function keepAll(store: Store): void {
  const repairs = store.open(repairTable);
  for (const table of [concernTable, inspectionTable]) store.open(table as Table<HasId>);
  const about = (table: string) => `${IS_FINISHED} AND vehicleId IN (SELECT vehicleId FROM "${table}")`;
  for (const repair of repairs.query(about(concernTable.name))) keepConcerns(store, repair);
  for (const repair of repairs.query(about(inspectionTable.name))) keepDamages(store, repair);
}
