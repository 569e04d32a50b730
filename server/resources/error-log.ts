/*
 * Shows a shop the errors that its imports and its accounting left in the log, lets a worker set
 * the status of an entry, and mails an entry to support. Log entries hold only codes; names and
 * descriptions come from the labels, in the worker's language for the list and in English for the
 * mail.
 */
import { errorLogStatuses, type WsErrorDefinition, type WsErrorlogEntry } from '#model/error-log';
import { AppSection } from '#model/worker';
import { labels, translator } from '../frame/labels.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { oneOf, readFields } from '../frame/fields.ts';
import type { Right } from '../frame/rights.ts';
import { errorLogTable } from '../tables/error-log.ts';

/** Imports and the accounting stand among the reports. */
const SEE_LOGS: Right = { action: 'myGet', sections: [AppSection.REPORTS, AppSection.EXPORT_AND_IMPORT] };
const SUPPORT = 'support@korvex.example';
const fields = { status: oneOf(errorLogStatuses, 'OPEN') };

/** What the server's long runs could not do, and how far somebody has dealt with it. */
const resource: Resource = ({ get, getAndChange, put, store, outbox }) => {
  const log = store.open(errorLogTable);
  // The known codes are read from the English labels: a key WS_ERROR.IMP-01.NAME gives IMP-01, and
  // other keys give nothing. A new code therefore needs its NAME there before it is listed or
  // described.
  const codes = Object.keys(labels.EN).flatMap((key) => /^WS_ERROR\.(.+)\.NAME$/.exec(key)?.[1] ?? []);

  get('/wsErrorlog/lastExecution', SEE_LOGS, ({ shopId, query }): WsErrorlogEntry[] =>
    log.find({ shopId, execType: query.execType as 'QBO' }),
  );

  put('/wsErrorlog', SEE_LOGS, (call) => {
    const { id } = call.own(errorLogTable, call.body<WsErrorlogEntry>().id);
    // The id stands last, so the merge goes to the entry whose ownership was just checked.
    return log.merge({ ...readFields(fields, call.body()), id });
  });

  getAndChange('/wsErrorlog/:id/requestForHelp', SEE_LOGS, (call) => {
    const entry = call.own(errorLogTable, call.id());
    const { name, description } = defined(entry.errorCode, 'EN');
    const { worker } = call;
    const about = [entry.execType, entry.errorCode, name, entry.relatedTable, entry.relatedColumn].filter(Boolean);
    const from = `${worker.nameFirst} ${worker.nameLast}, shop ${worker.shopId}, ${worker.email || worker.phone}`;
    outbox.send({ mediaType: 'EMAIL', to: SUPPORT, subject: about.join(' '), text: `${description}\n\n${from}` });
    return true;
  });

  function defined(code: string, language: string): WsErrorDefinition {
    if (!codes.includes(code)) return { code, name: '', description: '' };
    const text = translator(language);
    return { code, name: text(`WS_ERROR.${code}.NAME`), description: text(`WS_ERROR.${code}.DESCRIPTION`) };
  }

  // Any execType but QBO gets the codes that start with IMP-, also when none is given.
  get('/wsError/filter', 'ANY_WORKER', ({ query, worker }: Call) =>
    codes
      .filter(
        (code) => code.startsWith(query.execType === 'QBO' ? 'QB-' : 'IMP-') && (!query.code || code === query.code),
      )
      .map((code) => defined(code, worker.language)),
  );
};
export default resource;
