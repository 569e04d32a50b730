/*
 * Counts the letters that each campaign sent, and those opened and clicked, in the latest period
 * and in the one before it. The database does the counting, one query for each schedule, and the
 * growth is worked out from its rows.
 */
import type { AnalyticsPeriod, CampaignAnalytics, CampaignType } from '#model/marketing';
import type { Store } from '../frame/store.ts';
import { scheduleTable, sentLetterTable } from '../tables/marketing.ts';

const DAY = 86_400_000;
const days: Record<AnalyticsPeriod, number> = { DAY: 1, WEEK: 7, MONTH: 30, YEAR: 365, TOTAL: Infinity };

/** In percent; what begins from nothing has grown by all of it. */
export function increase(former: number, latest: number): number {
  // This also avoids dividing by zero.
  if (!former) return latest ? 100 : 0;
  // From 4 to 5 gives 25, from 5 to 4 gives -20.
  return Math.round(((latest - former) / former) * 100);
}

/** Compared with the period before: a row for each campaign of the type that sent anything in either. */
export function analyticsOf(
  store: Store,
  { shopId, campaignType, period }: { shopId: number; campaignType: CampaignType; period: AnalyticsPeriod },
): CampaignAnalytics[] {
  const length = days[period] * DAY;
  // For a week these lie 7 and 14 days back. For TOTAL both become 0, so the former period is
  // empty.
  const [from, before] = [1, 2].map((count) => Math.max(0, Date.now() - count * length));
  // Each field is judged by its own time: a letter sent in the former period but opened in the
  // latest counts as opened in the latest.
  const counts = ['time', 'opened', 'clicked'].map(
    (field) => `
      count(*) FILTER (WHERE data ->> '$.${field}' >= $from) AS ${field},
      count(*) FILTER (WHERE data ->> '$.${field}' >= $before AND data ->> '$.${field}' < $from) AS ${field}Before`,
  );
  const query = `SELECT ${counts.join()} FROM "${sentLetterTable.name}" WHERE shopId = $shopId AND campaignId = $id`;
  return store
    .open(scheduleTable)
    .find({ shopId, campaignType })
    .map(({ campaignId: id }) => store.prepare(query).get({ $shopId: shopId, $id: id, $from: from, $before: before }))
    .map((row) => row as Record<string, number>)
    .filter((row) => Object.values(row).some(Boolean))
    .map((row) => ({
      sentNumber: row.time,
      sentIncrease: increase(row.timeBefore, row.time),
      openedNumber: row.opened,
      openedIncrease: increase(row.openedBefore, row.opened),
      clickedNumber: row.clicked,
      clickedIncrease: increase(row.clickedBefore, row.clicked),
    }));
}
