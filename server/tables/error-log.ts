import type { ErrorLogRun, WsErrorlogEntry } from '#model/error-log';
import type { ImportMode, ImportProgress } from '#model/report';
import type { OfShop } from '../frame/resource.ts';
import { type HasId, table } from '../frame/store.ts';

/** What went wrong in the last run of each kind. */
export const errorLogTable = table<OfShop<WsErrorlogEntry & { execType: ErrorLogRun }>>('error_log', ['shopId']);

/** The last import of each kind. */
export const importTable = table<OfShop<ImportProgress & HasId & { mode: ImportMode }>>('import', ['shopId']);
