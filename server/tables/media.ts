import { type MediaAttachment, type MediaRecordTable } from '#model/media';
import { AppSection } from '#model/worker';
import { type Fields, long, number, optionalText, text } from '../frame/fields.ts';
import type { Stored } from '../frame/hidden.ts';
import type { OfShop } from '../frame/resource.ts';
import { type HasId, type Store, table } from '../frame/store.ts';

export type StoredMedia = Stored<
  OfShop<MediaAttachment>,
  {
    /** The repair of a message, the vehicle of a mark on its body; else the record itself. */
    keyId: number;
    /** The finished repair that alone still shows it: it was deleted since, or drawn on. */
    keptBy?: number;
  }
>;
/** As a finished repair shows it. `copyId` is a copy of its own. */
export type KeptPhoto = Pick<StoredMedia, 'id' | 'descTitle' | 'descNote'> & { copyId?: number };

export const mediaTable = table<StoredMedia>('media_attachment', ['keptBy'], {
  lists: [
    ['recordTable', 'recordId'],
    ['recordTable', 'keyId'],
  ],
  hidden: { keyId: true, keptBy: true },
  bin: {
    kind: 'media',
    fields: ['descTitle', 'descNote', 'mediaType', 'fileCreated'],
    section: AppSection.QUOTAS_AND_REPAIRS,
  },
});

/** In the order in which they were taken: from a dead spot they arrive in any. */
export function filesOf(store: Store, where: Partial<StoredMedia>): StoredMedia[] {
  const takenAt = ({ fileCreated }: StoredMedia) => Date.parse(fileCreated ?? '') || 0;
  return store
    .open(mediaTable)
    .find(where)
    .sort((one, other) => takenAt(one) - takenAt(other));
}

/** A picture's address from before it was drawn on. Lists and messages may still lead there. */
export interface FormerAddress extends HasId {
  mediaId: number;
  name: string;
  isSmall: boolean;
}
export const formerAddressTable = table<FormerAddress>('media_former_address', ['name', 'mediaId']);

/** A stored file that no record has yet. */
export interface MediaUpload extends HasId {
  shopId: number;
  recordTable: MediaRecordTable;
  name: string;
  /** Name of the small picture that lists show. */
  small: string | null;
  time: number;
}
export const uploadTable = table<MediaUpload>('media_upload', ['name', 'time']);

export const descriptionFields: Fields<Required<Pick<MediaAttachment, 'descTitle' | 'descNote'>>> = {
  descTitle: optionalText,
  descNote: long(optionalText),
};
export const mediaFields: Fields<
  Required<Pick<MediaAttachment, 'fileCreated' | 'fileSize' | 'status' | 'sequenceNum' | 'descTitle' | 'descNote'>>
> = {
  ...descriptionFields,
  fileCreated: optionalText,
  fileSize: number,
  status: { ...text, empty: 'active' },
  sequenceNum: number,
};
