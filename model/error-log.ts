/** Long runs of the server that keep a log of what failed. */
export type ErrorLogRun = 'IMPORT_OWNER' | 'IMPORT_VEHICLE' | 'IMPORT_REPAIR_ITEM' | 'IMPORT_INVENTORY' | 'QBO';

/** All imports share their definitions. */
export type ErrorDefinitionGroup = 'IMPORT' | 'QBO';

export interface WsErrorDefinition {
  code: string;
  name: string;
  /** What went wrong and how to correct it. */
  description: string;
}

/** Not handled, support was asked, corrected by the shop, corrected by support. */
export const errorLogStatuses = ['OPEN', 'R4HELP', 'FIXED_BY_MYSELF', 'FIXED_BY_SUPPORT'] as const;
export type WsErrorlogStatus = (typeof errorLogStatuses)[number];

export interface WsErrorlogEntry {
  id: number;
  execTime: number;
  errorCode: string;
  /** Kind and id of the record concerned. */
  relatedTable: string;
  relatedColumn: string | number;
  /** Its data as the run saw it. */
  relatedRecord: string;
  status: WsErrorlogStatus;
}
