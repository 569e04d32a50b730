import type { VehicleInspection } from '#model/inspection';
import {
  fieldOf,
  type Finding,
  findingOf,
  INSPECTION_GROUPS,
  type InspectionField,
  type InspectionGroupCode,
  isOther,
} from '#model/inspection-list';
import type { Translate } from '../frame/labels.ts';
import type { Store } from '../frame/store.ts';
import { damageTable, inspectionTable, type KeptDamage, type StoredInspection } from '../tables/inspection.ts';
import { filesOf, type StoredMedia } from '../tables/media.ts';
import { repairItemTable, repairTable, type StoredRepair } from '../tables/repair.ts';
import { dropCopies, noted, shown } from './kept-photos.ts';
import { dayOf } from './report-periods.ts';
import { timeZoneAt, todayAt } from './shop-day.ts';

interface Check {
  group: InspectionGroupCode;
  field: InspectionField;
  caption: string;
  /** The wheel, or where another thing was looked at. */
  place?: string;
  wheel?: string;
}

const checks: Check[] = INSPECTION_GROUPS.flatMap(({ value: group, name, types }) => {
  let wheel: string | undefined;
  return types.flatMap((item) => {
    const field = fieldOf(item);
    if (!field) wheel = item.caption;
    return field ? { group, field, caption: item.caption, place: isOther(field) ? name : wheel, wheel } : [];
  });
});

export interface CheckFound extends Check, Finding {
  /** As a customer reads it. */
  name: string;
}

/** What the template asked for, in the order of the check list. */
export function findingsOf(inspection: VehicleInspection, text: Translate): CheckFound[] {
  return checks
    .map((check) => {
      const finding = findingOf(check.field, inspection);
      const words = finding.text.trim();
      const name = [text(check.caption), check.place && text(check.place).toLowerCase()].filter(Boolean).join(', ');
      return { ...check, ...finding, text: words, name: words || name };
    })
    .filter(({ mark, field, text }) => mark !== 'N' && (mark || text || !isOther(field)));
}

/** The visit that it was made for. */
export function visitOf(store: Store, { repairItemId }: Pick<VehicleInspection, 'repairItemId'>) {
  return store.open(repairTable).get(store.open(repairItemTable).get(repairItemId)?.repairId ?? 0);
}

export const inspectionsOf = (store: Store, repairId: number): StoredInspection[] =>
  store
    .open(repairItemTable)
    .find({ repairId, type: 'LD' })
    .flatMap(({ id: repairItemId }) => store.open(inspectionTable).find({ repairItemId }));

/** As its customer is told, in the order in which it was marked. */
export function damagesOf(store: Store, { vehicleId, damages }: StoredInspection): KeptDamage[] {
  const marked = damages ?? store.open(damageTable).find({ vehicleId });
  return marked.toSorted((one, other) => one.timeCreated - other.timeCreated);
}

/** From a dead spot a photo may arrive after the end of its repair. */
export function photosOf(store: Store, { id, photos, keptAt = 0 }: KeptDamage): StoredMedia[] {
  const files = filesOf(store, { recordTable: 'bodydamage', recordId: id, mediaType: 'image' });
  if (!photos) return files;
  const isLate = (file: StoredMedia) =>
    Date.parse(file.fileCreated ?? '') < keptAt && !photos.some((photo) => photo.id === file.id);
  return [...shown(store, photos), ...files.filter(isLate)];
}

/** To be called when a repair is finished: whatever is marked, photographed or mended since is of another visit. */
export function keepDamages(store: Store, { id: repairId }: StoredRepair, keptAt?: number): void {
  for (const inspection of inspectionsOf(store, repairId)) {
    const damages = damagesOf(store, inspection).map((damage) =>
      damage.photos ? damage : { ...damage, photos: noted(photosOf(store, damage)), keptAt },
    );
    store.open(inspectionTable).merge({ id: inspection.id, damages });
  }
}

/** It shows the car as it is. */
export function freeDamages(store: Store, id: number): void {
  const { damages } = store.open(inspectionTable).get(id) ?? {};
  if (!damages) return;
  dropCopies(
    store,
    damages.flatMap(({ photos = [] }) => photos),
  );
  store.open(inspectionTable).merge({ id, damages: null });
}

/** The car of a repair that is taken up again is still there on the same day only. */
export const hasLeft = (store: Store, { shopId, timeEnded, visitEnded }: StoredRepair): boolean =>
  dayOf((visitEnded ?? timeEnded)!, timeZoneAt(store, shopId)) !== todayAt(store, shopId);

export function followDamages(store: Store, { id: repairId }: StoredRepair): void {
  for (const { id } of inspectionsOf(store, repairId)) freeDamages(store, id);
}
