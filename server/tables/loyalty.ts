import {
  type LoyaltyConfig,
  type LoyaltyPoints,
  type LoyaltyRule,
  loyaltyReasons,
  type ShopReview,
} from '#model/loyalty';
import { amount, type Field, type Fields, long, number, oneOf, optionalText, text } from '../frame/fields.ts';
import type { Stored } from '../frame/hidden.ts';
import { type HasId, table } from '../frame/store.ts';

export const loyaltyConfigTable = table<LoyaltyConfig>('loyalty_config', ['shopId']);
export const loyaltyConfigFields: Fields<Omit<LoyaltyConfig, 'id' | 'shopId'>> = {
  costPoints: number,
  maxDiscount: number,
  redeemerActive: oneOf(['A'], null),
  textIntroduction: long(optionalText),
  textStatus: long(optionalText),
};

export const loyaltyRuleTable = table<LoyaltyRule & HasId>('loyalty_rule', ['shopId']);
export const loyaltyRuleFields: Fields<Pick<LoyaltyRule, 'qtyPoints' | 'active' | 'fieldArray'>> = {
  qtyPoints: number,
  active: oneOf(['A'], null),
  fieldArray: long(optionalText),
};

export type StoredPoints = Stored<
  LoyaltyPoints,
  {
    /** Points for a birthday are given once a year, whatever becomes of their date. */
    year?: number;
    /** The order that they were spent on. */
    repairId?: number;
  }
>;
export const loyaltyPointsTable = table<StoredPoints>('loyalty_points', ['shopId', 'customerId', 'repairId'], {
  hidden: { year: true, repairId: true },
});
/** In hundredths at most, as totals are shown. */
const points: Field<number> = { ...amount, read: (value, name) => Number(amount.read(value, name).toFixed(2)) };
export const loyaltyPointsFields: Fields<Pick<LoyaltyPoints, 'points' | 'recordTime' | 'reason'>> = {
  points,
  recordTime: amount,
  reason: oneOf([...loyaltyReasons, 'REDEEM'], null),
};

export const reviewTable = table<ShopReview & HasId & { time: number }>('shop_review', ['shopId', 'ownerId']);
export const reviewFields: Fields<Pick<ShopReview, 'rating' | 'personName' | 'reviewSubject' | 'review'>> = {
  rating: amount,
  personName: text,
  reviewSubject: text,
  review: long(text),
};
