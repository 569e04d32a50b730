import type { LoyaltyConfig, LoyaltyPoints, LoyaltyTotal } from '#model/loyalty';
import type { Owner } from '#model/owner';
import { letterAddress } from '../documents/frame/links.ts';
import { Failure, notFound } from '../frame/failure.ts';
import { readRecord } from '../frame/fields.ts';
import type { Call, OfShop, Resource } from '../frame/resource.ts';
import { DELETE_CUSTOMERS, READ_CUSTOMERS, UPDATE_CUSTOMERS, UPDATE_SETTINGS } from '../frame/rights.ts';
import { pageOf } from '../frame/pages.ts';
import { Loyalty } from '../rules/loyalty.ts';
import {
  loyaltyConfigFields,
  loyaltyConfigTable,
  loyaltyPointsFields,
  loyaltyPointsTable,
  loyaltyRuleFields,
  reviewTable,
  type StoredPoints,
} from '../tables/loyalty.ts';
import { ownerTable } from '../tables/owner.ts';

/** Somebody else may have raised them after they were read. */
const decreased = () => new Failure(409, 'LBL.MARKETING', 'REDEMPTION_DECREASE', "These points can't be lowered.");
const spent = () => new Failure(409, 'LOYALTY.ERROR', 'SPENT', 'The customer has already used these points.');
const notGiven = () => new Failure(409, 'LOYALTY.ERROR', 'NOT_GIVEN', 'There are no points to get for this.');

/** The program as the shop runs it, and what a customer sees of it by a link: its rules are no secret, points are. */
const resource: Resource = ({ get, post, put, delete: remove, store, secrets, outbox }) => {
  const configs = store.open(loyaltyConfigTable);
  const points = store.open(loyaltyPointsTable);
  const loyalty = new Loyalty({ store, secrets });

  const shown = ({ id, shopId, customerId, points, recordTime, reason }: StoredPoints): LoyaltyPoints => ({
    id,
    shopId,
    customerId,
    points,
    recordTime,
    reason,
  });

  // Rules and settings

  get('/loyalty/rules', 'ANYBODY', (call) =>
    loyalty.rulesOf(Number(call.query.shopId) || 0).map(({ id, shopId, reason, qtyPoints, active, fieldArray }) => ({
      id,
      shopId,
      reason,
      qtyPoints,
      active,
      fieldArray,
    })),
  );

  put('/loyalty/rules', UPDATE_SETTINGS, (call) => {
    const { reason } = call.body<{ reason?: unknown }>();
    const former = loyalty.rulesOf(call.shopId).find((rule) => rule.reason === reason);
    if (!former) throw notFound();
    loyalty.saveRule({ ...former, ...call.changes(loyaltyRuleFields, former) });
    return true;
  });

  post('/loyalty/rules/switchRules', UPDATE_SETTINGS, (call) => {
    const active = call.query.status === 'true' ? 'A' : null;
    for (const rule of loyalty.rulesOf(call.shopId)) loyalty.saveRule({ ...rule, active });
    return true;
  });

  /** A list of one. */
  get('/loyalty/config', 'ANYBODY', (call): LoyaltyConfig[] => {
    const shopId = Number(call.query.shopId) || (call.isSignedIn ? call.shopId : 0);
    const stored = configs.first({ shopId });
    const fields = Object.keys(loyaltyConfigFields) as (keyof typeof loyaltyConfigFields)[];
    const values = Object.fromEntries(fields.map((field) => [field, stored?.[field]]));
    return [{ ...readRecord(loyaltyConfigFields, values), id: stored?.id ?? 0, shopId }];
  });

  put('/loyalty/config', UPDATE_SETTINGS, (call) => {
    const { shopId } = call;
    const former = configs.first({ shopId });
    if (former) configs.merge({ ...call.changes(loyaltyConfigFields, former), id: former.id });
    else configs.insert({ ...call.record(loyaltyConfigFields), shopId });
    return true;
  });

  // Points

  /** Of one customer, or of all: those who are the shop's no more have none. */
  function totals(shopId: number, customerId?: number): LoyaltyTotal[] {
    const rows = store
      .prepare(
        `SELECT max(points.id) AS id, points.customerId AS customerId,
                round(total(points.data ->> '$.points'), 2) AS points, max(points.data ->> '$.recordTime') AS recordTime,
                owner.data AS customer
         FROM loyalty_points AS points JOIN owner ON owner.id = points.customerId AND owner.shopId = points.shopId
         WHERE points.shopId = ? AND (? IS NULL OR points.customerId = ?) GROUP BY points.customerId
         ORDER BY fold(owner.data ->> '$.nameLast'), fold(owner.data ->> '$.nameFirst'), owner.id`,
      )
      .all(shopId, customerId ?? null, customerId ?? null);
    return rows.map((row) => {
      const { nameFirst, nameLast, email, phone } = JSON.parse(String(row.customer)) as Owner;
      const customer = { nameFirst, nameLast, email, phone };
      return { ...(row as unknown as LoyaltyPoints), shopId, reason: null, customer };
    });
  }

  get('/loyalty/points', READ_CUSTOMERS, (call) =>
    call.query.pointsSum === 'true'
      ? totals(call.shopId)
      : pageOf(call, points, { where: [['shopId = ?', call.shopId]], order: ['id'], toRow: shown }),
  );

  /** Customers come with the key of their link, workers with their rights. */
  function customerOf(call: Call): { id: number; shopId: number } {
    const customer = loyalty.customerOf({ ...call.query, ownerId: call.query.customerId });
    if (customer) return customer;
    if (!call.isSignedIn) throw notFound();
    call.demandRight(READ_CUSTOMERS);
    return call.own(ownerTable, call.query.customerId);
  }

  const newestFirst = (one: LoyaltyPoints, other: LoyaltyPoints) =>
    other.recordTime - one.recordTime || other.id - one.id;

  get('/loyalty/points/byCustomer', 'ANYBODY', (call) => {
    const { id: customerId, shopId } = customerOf(call);
    if (call.query.pointsSum === 'true') return totals(shopId, customerId);
    return points.find({ shopId, customerId }).map(shown).sort(newestFirst);
  });

  get('/loyalty/points/byCustomerAndReason', 'ANYBODY', (call) => {
    const { id: customerId, shopId } = customerOf(call);
    return points.find({ shopId, customerId, reason: call.query.reason as StoredPoints['reason'] }).map(shown);
  });

  post('/loyalty/points', 'ANYBODY', (call) => {
    const body = call.body<Partial<LoyaltyPoints>>();
    const customer = loyalty.customerOf({ ...call.query, ownerId: String(body.customerId) });
    if (customer) return shown(giveTo(customer, body.reason));
    if (!call.isSignedIn) throw notFound();
    call.demandRight(UPDATE_CUSTOMERS);
    const { id: customerId, shopId } = call.own(ownerTable, body.customerId);
    const created = points.insert({ ...call.record(loyaltyPointsFields), customerId, shopId });
    if (created.points < 0) checkLeft(created);
    tell(call, created, points.find({ shopId, customerId }).length === 1);
    return shown(created);
  });

  /** However many points they ask for, they get what the rule says, and for a review only once it is written. */
  function giveTo(customer: OfShop<Owner>, reason: unknown): StoredPoints {
    const isEarned =
      reason === 'FACEBOOK_LIKE' || (reason === 'REVIEW' && store.open(reviewTable).first({ ownerId: customer.id }));
    const given = isEarned ? loyalty.give(customer, reason as 'REVIEW') : undefined;
    if (!given) throw notGiven();
    return given;
  }

  /** After some were taken: nobody owes any. */
  function checkLeft({ shopId, customerId }: StoredPoints): void {
    if (totals(shopId, customerId)[0]?.points < 0) throw spent();
  }

  function tell(call: Call, { customerId, shopId }: StoredPoints, isNew = false): void {
    const customer = store.ofShop(shopId, ownerTable, customerId);
    if (!customer) return;
    const link = letterAddress(call.reply.request, loyalty.shortLinkFor(customer, call.worker.id));
    loyalty.tell(outbox, customer, link, isNew);
  }

  put('/loyalty/points', UPDATE_CUSTOMERS, (call) => {
    const former = call.own(loyaltyPointsTable, call.body<Partial<LoyaltyPoints>>().id);
    const { points: number = former.points, recordTime } = call.changes(loyaltyPointsFields, former);
    if (number < former.points && former.reason !== 'REDEEM') throw decreased();
    const changed = points.merge({ id: former.id, points: number, recordTime });
    if (number < former.points) checkLeft(former);
    if (changed.points !== former.points) tell(call, former);
    return shown(changed);
  });

  remove('/loyalty/points/:id', DELETE_CUSTOMERS, (call) => {
    const former = call.own(loyaltyPointsTable, call.id());
    points.remove(former.id);
    if (former.points > 0) checkLeft(former);
    if (former.points) tell(call, former);
    return true;
  });
};
export default resource;
