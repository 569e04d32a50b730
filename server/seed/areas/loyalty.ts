import type { LoyaltyReason } from '#model/loyalty';
import { readRecord } from '../../frame/fields.ts';
import { loyaltyConfigFields, loyaltyConfigTable, loyaltyPointsTable, loyaltyRuleTable } from '../../tables/loyalty.ts';
import { ownerTable } from '../../tables/owner.ts';
import { Dice } from '../dice.ts';
import type { Seed } from '../seed.ts';

const DAY = 86_400_000;
const FOR_JOINING = 50;
const earned: [LoyaltyReason, points: number, chance: number][] = [
  ['HAPPY_BIRTHDAY', 75, 50],
  ['FACEBOOK_LIKE', 50, 40],
  ['REVIEW', 100, 40],
];
/** One customer in so many has joined. */
const EVERY = 9;

const seedLoyalty: Seed = (store, shopId) => {
  const config = readRecord(loyaltyConfigFields, { costPoints: 10, maxDiscount: 50, redeemerActive: 'A' });
  store.open(loyaltyConfigTable).insert({ ...config, shopId });

  const fieldArray = 'facebook.com/northsideautocare';
  for (const [reason, qtyPoints] of earned) {
    const page = reason === 'FACEBOOK_LIKE' ? fieldArray : null;
    store.open(loyaltyRuleTable).insert({ shopId, reason, qtyPoints, active: 'A', fieldArray: page });
  }

  const points = store.open(loyaltyPointsTable);
  const people = store
    .open(ownerTable)
    .find({ shopId })
    .filter(({ email, companyName }) => email && !companyName);
  for (const { id: customerId } of people.filter((_person, place) => place % EVERY === 0)) {
    const dice = new Dice('loyalty', customerId);
    const add = (number: number, reason: LoyaltyReason | 'REDEEM' | null, days: number) =>
      points.insert({ shopId, customerId, points: number, reason, recordTime: Date.now() - days * DAY });
    add(FOR_JOINING, null, dice.between(200, 400));
    let total = FOR_JOINING;
    for (const [reason, number, chance] of earned) {
      if (!dice.chance(chance)) continue;
      add(number, reason, dice.between(30, 199));
      total += number;
    }
    if (total >= 150) add(-100, 'REDEEM', dice.between(2, 29));
  }
};
export default seedLoyalty;
