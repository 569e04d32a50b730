import { Files } from '../frame/files.ts';
import type { Store } from '../frame/store.ts';
import { type KeptPhoto, mediaTable, type StoredMedia } from '../tables/media.ts';
import { folderOf, nameIn, removeFiles } from './media.ts';

/** What a finished repair notes of the photos that it shows. */
export const noted = (photos: StoredMedia[]): KeptPhoto[] =>
  photos.map(({ id, descTitle, descNote }) => ({ id, descTitle, descNote }));

export const shown = (store: Store, photos: KeptPhoto[]): StoredMedia[] =>
  photos.flatMap(({ copyId, ...photo }) => {
    const item = store.open(mediaTable).get(copyId ?? photo.id);
    return item ? { ...item, ...photo } : [];
  });

/** For a repair that keeps a photo which goes, or is drawn on. */
function copyFor(store: Store, { id: _id, ...item }: StoredMedia, repairId: number): number {
  const [files, folder] = [new Files(store), folderOf(item.recordTable)];
  const copied = (address: string) =>
    address.replace(nameIn(address), files.copy(item.shopId, folder, nameIn(address)));
  const fileLocation = copied(item.fileLocation);
  const thumbnail = item.thumbnail && copied(item.thumbnail);
  const ofRepair = { recordId: 0, keyId: 0, keptBy: repairId, takenLocation: null };
  return store.open(mediaTable).insert({ ...item, ...ofRepair, fileLocation, thumbnail }).id;
}

const isWithoutCopy = (item: StoredMedia) => (photo: KeptPhoto) => photo.id === item.id && !photo.copyId;

export const show = (photos: KeptPhoto[], item: StoredMedia): boolean => photos.some(isWithoutCopy(item));

export const withCopy = (store: Store, photos: KeptPhoto[], item: StoredMedia, repairId: number): KeptPhoto[] =>
  photos.map((photo) => (isWithoutCopy(item)(photo) ? { ...photo, copyId: copyFor(store, item, repairId) } : photo));

/** The repair follows the photos themselves again. */
export function dropCopies(store: Store, photos: KeptPhoto[]): void {
  const media = store.open(mediaTable);
  for (const item of photos.flatMap(({ copyId }) => (copyId && media.get(copyId)) || [])) {
    removeFiles(store, item);
    media.remove(item.id);
  }
}
