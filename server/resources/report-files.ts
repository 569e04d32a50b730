/*
 * Serves the shop's reports as CSV or PDF files and a customer's statement as a PDF. A handler
 * reads the period from the query where the report has one, lets Reports gather the figures for
 * the calling shop, has them shaped into a table and leaves the choice of format to send. The
 * statement goes its own way and uses the customer's language instead of the worker's.
 */
import { personName } from '#model/names';
import { type PlainReport, plainTables } from '#model/report';
import { openHouse } from '../documents/frame/document.ts';
import { sendPdf } from '../documents/frame/pdf-file.ts';
import { sendReportCsv, sendReportPdf } from '../documents/report-table.ts';
import { statementOf } from '../documents/statement.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { READ_REPORTS } from '../frame/rights.ts';
import { type FileTable, financialTable, hoursTable, plainTable } from '../rules/report-files.ts';
import { daysOf, type Span } from '../rules/report-periods.ts';
import { Reports } from '../rules/reports.ts';
import { ownerTable } from '../tables/owner.ts';
import { basisOf, readFilter, readSpan } from './report.ts';

/** Reports as files, and the statement of a customer. */
const resource: Resource = ({ get, store, secrets, files }) => {
  const reports = ({ shopId }: Pick<Call, 'shopId'>) => new Reports(store, shopId);
  // The language in the query wins, then the worker's own; with neither, an empty one is passed
  // on.
  const houseOf = ({ shopId, query, worker }: Call) =>
    openHouse({ store, secrets, files }, shopId, query.language || worker.language || '');

  function send<Row>(call: Call, table: FileTable<Row>, span?: Span) {
    // A report without a period passes on an empty list here. Any type other than exactly PDF, or
    // none at all, gives CSV.
    const about = span ? [daysOf(span)] : [];
    return (call.query.type === 'PDF' ? sendReportPdf : sendReportCsv)(call, table, about, houseOf(call));
  }

  get('/report/export/financialTable', READ_REPORTS, async (call) => {
    const [span, filter] = [readSpan(call, store, call.query), readFilter(call.query)];
    // The pages aren't awaited and go to the table as they are, while the sums have to be there
    // before it is built.
    const pages = reports(call).invoices(span, filter);
    const sums = await reports(call).financialSums(span, filter);
    return send(call, financialTable(pages, sums, filter, houseOf(call).text, span.timeZone), span);
  });

  // An entry added to plainTables gets its export route here by itself, under its own file name.
  for (const type of Object.keys(plainTables) as PlainReport[]) {
    const { file, isOfPeriod } = plainTables[type];
    get(`/report/export/${file}`, READ_REPORTS, async (call) => {
      const span = isOfPeriod ? readSpan(call, store, call.query) : undefined;
      return send(call, plainTable(type, await reports(call).plain(type, span), houseOf(call)), span);
    });
  }

  get('/report/export/workedHours', READ_REPORTS, (call) => {
    const [span, by] = [readSpan(call, store, call.query), basisOf(call.query.byStartedTime === 'true')];
    const { data } = reports(call).workedHours(span, by);
    return send(call, hoursTable(data, by, houseOf(call).text), span);
  });

  get('/report/statement', READ_REPORTS, async (call) => {
    const owner = call.own(ownerTable, call.query.ownerId);
    const span = readSpan(call, store, call.query);
    const house = openHouse({ store, secrets, files }, call.shopId, owner.language || '');
    const invoices = reports(call).statement(span, owner.id);
    // A dueDate that is missing, 0 or not a number counts as none.
    const due = Number(call.query.dueDate) || undefined;
    const sheet = statementOf({ owner, span, invoices, due }, house);
    const whose = owner.companyName || personName(owner);
    return sendPdf(call.reply, sheet, { isFile: call.query.download === 'true', whose });
  });
};
export default resource;
