import type { MediaRecordTable, MediaType } from '#model/media';
import { Files, type Format, pictureFormats as pictures } from '../frame/files.ts';
import type { Store } from '../frame/store.ts';
import { formerAddressTable, type StoredMedia } from '../tables/media.ts';

/** Where the files of a kind of record are kept, whatever address they are shown at. */
export const folderOf = (table: MediaRecordTable) => `/media/${table}/`;

type MediaFormat = Format & { mediaTypes: MediaType[] };
export const pictureFormats: MediaFormat[] = pictures
  .filter(({ ending }) => ending !== 'webp')
  .map((format) => ({ ...format, mediaTypes: ['image'] }));

const film: Pick<MediaFormat, 'mediaTypes'> = { mediaTypes: ['video', 'audio'] };
export const mediaFormats: MediaFormat[] = [
  ...pictureFormats,
  { ending: 'pdf', type: 'application/pdf', start: /^%PDF-/, mediaTypes: ['pdf'] },
  { ending: '3gp', type: 'video/3gpp', start: /^.{4}ftyp3g/s, ...film },
  { ending: 'mov', type: 'video/quicktime', start: /^.{4}(ftypqt|moov|mdat|wide|free|skip)/s, ...film },
  { ending: 'mp4', type: 'video/mp4', start: /^.{4}ftyp/s, ...film },
  { ending: 'wav', type: 'audio/wav', start: /^RIFF.{4}WAVE/s, mediaTypes: ['audio'] },
  { ending: 'mp3', type: 'audio/mpeg', start: /^(ID3|\xff[\xe2\xe3\xf2\xf3\xfa\xfb])/, mediaTypes: ['audio'] },
];

export const nameIn = (address: string) => address.slice(address.lastIndexOf('/') + 1);

type Stored = Pick<StoredMedia, 'shopId' | 'recordTable' | 'fileLocation' | 'thumbnail' | 'takenLocation'>;

/** A small picture stands beside the file, under a name of its own. */
const namesOf = ({ fileLocation, thumbnail, takenLocation }: Stored) =>
  [fileLocation, thumbnail, takenLocation].flatMap((address) => (address ? nameIn(address) : []));

export function removeFiles(store: Store, item: Stored): void {
  const files = new Files(store);
  for (const name of namesOf(item)) files.remove(item.shopId, folderOf(item.recordTable), name);
}

/** Before it is drawn on for the first time. Its former address leads to the drawn one: it gets another. */
export function keepTaken(store: Store, item: Stored): string {
  if (item.takenLocation) return item.takenLocation;
  const name = nameIn(item.fileLocation);
  const folder = folderOf(item.recordTable);
  new Files(store).move(item.shopId, folder + name, `${folder}taken-${name}`);
  return item.fileLocation.replace(name, `taken-${name}`);
}

/** The folder of what can still be brought back: no address leads there. */
const DELETED = '/deleted';

export function hideFiles(store: Store, item: Stored): void {
  const [files, folder] = [new Files(store), folderOf(item.recordTable)];
  for (const name of namesOf(item)) files.move(item.shopId, folder + name, DELETED + folder + name);
}

export function showFiles(store: Store, item: Stored): void {
  const [files, folder] = [new Files(store), folderOf(item.recordTable)];
  for (const name of namesOf(item)) files.move(item.shopId, DELETED + folder + name, folder + name);
}

export function removeHiddenFiles(store: Store, item: Stored & Pick<StoredMedia, 'id'>): void {
  const [files, formerAddresses] = [new Files(store), store.open(formerAddressTable)];
  for (const { id } of formerAddresses.find({ mediaId: item.id })) formerAddresses.remove(id);
  for (const name of namesOf(item)) files.remove(item.shopId, DELETED + folderOf(item.recordTable), name);
}
