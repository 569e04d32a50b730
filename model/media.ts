/** The kinds of record that files are attached to: a concern, a message, a vehicle, a mark on a vehicle's body. */
export const mediaRecordTables = ['request', 'chat', 'vehicle', 'bodydamage'] as const;
export type MediaRecordTable = (typeof mediaRecordTables)[number];

export const mediaTypes = ['image', 'video', 'audio', 'pdf'] as const;
export type MediaType = (typeof mediaTypes)[number];

/** A picture, video, sound recording or PDF of a record. */
export interface MediaAttachment {
  id: number;
  recordTable: MediaRecordTable;
  recordId: number;
  /** The repair order from which a concern was photographed. */
  repairId?: number | null;
  /** The finished repair that shows it, as it was then: that is taken up again before it changes there. */
  finishedId?: number;
  mediaType: MediaType;
  /** Ending of the stored file's name. */
  fileFormat: string;
  /** Below the server's base, not its REST root. */
  fileLocation: string;
  /** A small picture of it, below the server's base too. */
  thumbnail?: string | null;
  /** The picture as it was taken, once somebody has drawn on it. */
  takenLocation?: string | null;
  fileCreated: string | null;
  fileSize?: number | null;
  status: string;
  /** Place among the files of its record, from 1. */
  sequenceNum?: number | null;
  descTitle?: string | null;
  descNote?: string | null;
}
