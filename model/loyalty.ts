import type { Owner } from './owner.ts';

/** How a shop's customers collect and spend points. */
export interface LoyaltyConfig {
  id: number;
  shopId: number;
  /** Points a unit of currency. */
  costPoints: number | null;
  /** The most that points can buy. */
  maxDiscount: number | null;
  /** 'A' while points can be spent. */
  redeemerActive: 'A' | null;
  /** Without them the default texts are shown. */
  textIntroduction: string | null;
  textStatus: string | null;
}

/** What earns points, in the order in which it is shown. */
export const loyaltyReasons = ['HAPPY_BIRTHDAY', 'FACEBOOK_LIKE', 'REVIEW'] as const;
export type LoyaltyReason = (typeof loyaltyReasons)[number];

export interface LoyaltyRule {
  id: number | null;
  shopId: number;
  reason: LoyaltyReason;
  /** Points each time. */
  qtyPoints: number | null;
  active: 'A' | null;
  /** The address of the shop's Facebook page, for likes of it. */
  fieldArray: string | null;
}

/** Points that a customer got or spent once, or all of a customer's together. */
export interface LoyaltyPoints {
  id: number;
  shopId: number;
  customerId: number;
  points: number;
  /** In milliseconds. */
  recordTime: number;
  /** Without one they are for joining the program. */
  reason: LoyaltyReason | 'REDEEM' | null;
}

/** All points of a customer together. */
export interface LoyaltyTotal extends LoyaltyPoints {
  /** Not every server says who it is. */
  customer?: Pick<Owner, 'nameFirst' | 'nameLast' | 'email' | 'phone'>;
}

/** What a customer writes about the shop. */
export interface ShopReview {
  workerId: number;
  shopId: number;
  ownerId: number;
  source: 'KVX';
  /** 20 a star. */
  rating: number;
  personName: string;
  reviewSubject: string;
  review: string;
}

const LABEL = '[a-z\\d]+(-+[a-z\\d]+)*';
const HOST = `((${LABEL}\\.)+[a-z]{2,}|(\\d{1,3}\\.){3}\\d{1,3})`;
const REST = '(:\\d+)?(/[-a-z\\d%_.~+]*)*(\\?[;&a-z\\d%_.~+=-]*)?(#[-a-z\\d_]*)?';
const WEB_ADDRESS = new RegExp(`^(https?://)?${HOST}${REST}$`, 'i');

/** A web address as people write it, with or without its scheme. */
export const validURL = (text: string | null | undefined): boolean => WEB_ADDRESS.test(text ?? '');
