import { graphTypes, paidFilters, type ReportPeriod, type ReportRequest } from '#model/report';
import { invalid } from '../frame/failure.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { READ_REPORTS } from '../frame/rights.ts';
import { type Span, spanOf } from '../rules/report-periods.ts';
import { type DateBasis, type FinancialFilter, Reports } from '../rules/reports.ts';
import type { Store } from '../frame/store.ts';
import { shopTable } from '../tables/shop.ts';

/** Three hundred years: each month of a period takes its time. */
const FARTHEST = 1e13;

/** The period of the body or the query, by the shop's clock. */
export function readSpan({ shopId }: Pick<Call, 'shopId'>, store: Store, period: object): Span {
  const { startTimeEpoch, endTimeEpoch } = period as Record<keyof ReportPeriod, unknown>;
  const [start, end] = [startTimeEpoch, endTimeEpoch].map((time) => new Date(Number(time)).getTime());
  if (![start, end].every((time) => Math.abs(time) < FARTHEST)) throw invalid('A report needs a period.');
  return spanOf({ startTimeEpoch: start, endTimeEpoch: end }, store.open(shopTable).get(shopId)!);
}

export function readFilter({ customer, paid, byEndedDate }: Record<string, string>): FinancialFilter {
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

  post('/report/financialTable', READ_REPORTS, (call) =>
    reports(call).financial(readSpan(call, store, call.body()), readFilter(call.query)),
  );

  get('/report/workedHours', READ_REPORTS, (call) =>
    reports(call).workedHours(readSpan(call, store, call.query), basisOf(call.query.byStartedTime === 'true')),
  );
};
export default resource;
