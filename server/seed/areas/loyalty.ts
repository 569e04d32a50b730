import type { LoyaltyReason } from '#model/loyalty';
import { readRecord } from '../../frame/fields.ts';
import { usePoints } from '../../rules/loyalty-discount.ts';
import { openOrdersOf } from '../../rules/removal.ts';
import { computeTotals } from '../../rules/totals.ts';
import { loyaltyConfigFields, loyaltyConfigTable, loyaltyPointsTable, loyaltyRuleTable } from '../../tables/loyalty.ts';
import { ownerTable } from '../../tables/owner.ts';
import { repairItemTable, repairTable } from '../../tables/repair.ts';
import { Dice } from '../dice.ts';
import type { Seed } from '../seed.ts';

const DAY = 86_400_000;
const FOR_JOINING = 50;
const POINTS_A_DOLLAR = 10;
const SPENT = 100;
const earned: [LoyaltyReason, points: number, chance: number][] = [
  ['HAPPY_BIRTHDAY', 75, 50],
  ['FACEBOOK_LIKE', 50, 40],
  ['REVIEW', 100, 40],
];
/** One customer in so many has joined. */
const EVERY = 9;

const seedLoyalty: Seed = (store, shopId) => {
  const settings = { costPoints: POINTS_A_DOLLAR, maxDiscount: 50, redeemerActive: 'A' };
  store.open(loyaltyConfigTable).insert({ ...readRecord(loyaltyConfigFields, settings), shopId });

  for (const [reason, qtyPoints] of earned) {
    const fieldArray = reason === 'FACEBOOK_LIKE' ? 'facebook.com/northsideautocare' : null;
    store.open(loyaltyRuleTable).insert({ shopId, reason, qtyPoints, active: 'A', fieldArray });
  }

  const people = store
    .open(ownerTable)
    .find({ shopId })
    .filter(({ email, companyName }) => email && !companyName);
  for (const { id: customerId } of people.filter((_person, place) => place % EVERY === 0)) {
    const dice = new Dice('loyalty', customerId);
    const add = (points: number, reason: LoyaltyReason | 'REDEEM' | null, days: number) =>
      store
        .open(loyaltyPointsTable)
        .insert({ shopId, customerId, points, reason, recordTime: Date.now() - days * DAY });
    add(FOR_JOINING, null, dice.between(200, 400));
    const events = earned.filter(([, , chance]) => dice.chance(chance));
    for (const [reason, points] of events) add(points, reason, dice.between(30, 199));
    const total = events.reduce((sum, [, points]) => sum + points, FOR_JOINING);
    if (total >= SPENT && dice.chance(50)) add(-SPENT, 'REDEEM', dice.between(1, 29));
    for (const order of openOrdersOf(store, customerId)) {
      usePoints(store, order);
      const lines = store.open(repairItemTable).find({ repairId: order.id });
      store.open(repairTable).merge({ id: order.id, ...computeTotals(lines, { ...order, taxBeforeDiscount: false }) });
    }
  }
};
export default seedLoyalty;
