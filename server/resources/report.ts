/*
 * Serves the shop's reports over HTTP: a chart, the financial table in pages, the plain tables and
 * the worked hours. The handlers turn the request into a Span through readSpan, where the report
 * has a period, and pass it to a Reports made for the shop of that call. The chart and the
 * financial table take their period from the body, the others from the query. readSpan is shared
 * with the reports that go out by e-mail.
 */
import {
  graphTypes,
  paidFilters,
  type PlainReport,
  plainTables,
  type ReportPeriod,
  type ReportRequest,
} from '#model/report';
import { invalid } from '../frame/failure.ts';
import { firstOf, readPage } from '../frame/pages.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { READ_REPORTS } from '../frame/rights.ts';
import { type Span, spanOf } from '../rules/report-periods.ts';
import { type DateBasis, type FinancialFilter, Reports } from '../rules/reports.ts';
import type { Store } from '../frame/store.ts';
import { shopTable } from '../tables/shop.ts';

/** Three hundred years: each month of a period takes its time. */
const FARTHEST = 1e13;
/** The whole of it is had as a file. */
const LONGEST_PREVIEW = 1000;

/** The period of the body or the query, by the shop's clock. */
export function readSpan({ shopId }: Pick<Call, 'shopId'>, store: Store, period: object): Span {
  const { startTimeEpoch, endTimeEpoch } = period as Record<keyof ReportPeriod, unknown>;
  const [start, end] = [startTimeEpoch, endTimeEpoch].map((time) => new Date(Number(time)).getTime());
  // A time left out becomes NaN, and NaN is smaller than nothing, so this one comparison refuses
  // missing, unreadable and far too distant times alike.
  if (![start, end].every((time) => Math.abs(time) < FARTHEST)) throw invalid('A report needs a period.');
  return spanOf({ startTimeEpoch: start, endTimeEpoch: end }, store.open(shopTable).get(shopId)!);
}

export function readFilter({ customer, paid, byEndedDate }: Record<string, string>): FinancialFilter {
  // An unknown word for paid gives undefined instead of an error. The dates count by the start
  // unless byEndedDate is exactly 'true'; the worked hours below have it the other way round and
  // count by the end unless told otherwise.
  return { customer, paid: paidFilters.find((filter) => filter === paid), by: basisOf(byEndedDate !== 'true') };
}

export const basisOf = (isByStart: boolean): DateBasis => (isByStart ? 'timeStarted' : 'timeEnded');

const resource: Resource = ({ get, post, store }) => {
  const reports = ({ shopId }: Call) => new Reports(store, shopId);

  post('/report/data', READ_REPORTS, (call) => {
    const request = call.body<ReportRequest>();
    const type = graphTypes.find((name) => name === request.type);
    if (!type) throw invalid('There is no such chart.');
    return reports(call).graph(readSpan(call, store, request), type);
  });

  /** Its sums are those of all pages, and come with the first. */
  post('/report/financialTable', READ_REPORTS, async (call) => {
    const [span, filter] = [readSpan(call, store, call.body()), readFilter(call.query)];
    const { after } = call.query;
    const data = await reports(call).invoicePage(span, filter, readPage(call, {}), after);
    return { data, summary: after ? null : await reports(call).financialSums(span, filter) };
  });

  for (const type of Object.keys(plainTables) as PlainReport[]) {
    const { data, isOfPeriod, preview } = plainTables[type];
    get(`/report/${data}`, READ_REPORTS, async (call) => {
      const span = isOfPeriod ? readSpan(call, store, call.query) : undefined;
      const { pages, summary } = await reports(call).plain(type, span);
      // A maxRows of 200 gives 200 rows, 5000 gives 1000, and 0 gives 1000, too. Tables without a
      // preview are read to their end.
      const most = preview ? Math.min(call.count('maxRows') || LONGEST_PREVIEW, LONGEST_PREVIEW) : Infinity;
      return { data: await firstOf(pages, most), summary };
    });
  }

  get('/report/workedHours', READ_REPORTS, (call) =>
    reports(call).workedHours(readSpan(call, store, call.query), basisOf(call.query.byStartedTime === 'true')),
  );
};
export default resource;
