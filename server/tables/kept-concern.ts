import { type HasId, table } from '../frame/store.ts';
import type { StoredConcern } from './concern.ts';
import type { KeptPhoto } from './media.ts';
import { repairTable } from './repair.ts';

/** What a finished repair shows of a concern, whatever becomes of that later. */
export interface KeptConcern extends HasId {
  repairId: number;
  concern: StoredConcern;
  photos: KeptPhoto[];
}
export const keptConcernTable = table<KeptConcern>('kept_concern', ['repairId'], { parent: ['repairId', repairTable] });
