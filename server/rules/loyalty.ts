import { type LoyaltyReason, loyaltyReasons, type LoyaltyRule, validURL } from '#model/loyalty';
import { type Owner, realPhone } from '#model/owner';
import { readRecord } from '../frame/fields.ts';
import type { Outbox } from '../frame/outbox.ts';
import type { Api, OfShop } from '../frame/resource.ts';
import { isSameSecret } from '../frame/secrets.ts';
import {
  loyaltyConfigTable,
  loyaltyPointsTable,
  loyaltyRuleFields,
  loyaltyRuleTable,
  type StoredPoints,
} from '../tables/loyalty.ts';
import { ownerTable } from '../tables/owner.ts';
import { shopTable } from '../tables/shop.ts';
import { CustomerKeys } from './customer-keys.ts';
import { wordingIn } from './shop-texts.ts';

/** What opens a customer's page; `since` is when the links that were sent before ended. */
interface Sealed {
  pointsOf: number;
  since: number;
}

/** What customers earn points for, and how they get to see them. */
export class Loyalty {
  private readonly store: Api['store'];
  private readonly secrets: Api['secrets'];
  private readonly keys: CustomerKeys;

  constructor({ store, secrets }: Pick<Api, 'store' | 'secrets'>) {
    this.store = store;
    this.secrets = secrets;
    this.keys = new CustomerKeys({ store, secrets });
  }

  /** Every shop has them all; a new one has yet to turn them on. */
  rulesOf(shopId: number): LoyaltyRule[] {
    const stored = this.store.open(loyaltyRuleTable).find({ shopId });
    return loyaltyReasons.map(
      (reason) =>
        stored.find((rule) => rule.reason === reason) ?? {
          ...readRecord(loyaltyRuleFields, {}),
          id: null,
          shopId,
          reason,
        },
    );
  }

  saveRule(rule: LoyaltyRule): void {
    // A like of no page can't be given.
    const active = rule.reason === 'FACEBOOK_LIKE' && !validURL(rule.fieldArray) ? null : rule.active;
    const rules = this.store.open(loyaltyRuleTable);
    if (rule.id) rules.merge({ ...rule, id: rule.id, active });
    else rules.insert({ ...rule, active });
  }

  /** Gives what the rule says, once for each reason and every year for a birthday. Nothing when there is none to give. */
  give(
    { id: customerId, shopId }: OfShop<Owner>,
    reason: LoyaltyReason,
    year = this.yearIn(shopId),
  ): StoredPoints | undefined {
    const rule = this.rulesOf(shopId).find((rule) => rule.reason === reason);
    if (rule?.active !== 'A') return undefined;
    const once = reason === 'HAPPY_BIRTHDAY' ? { year } : {};
    const points = this.store.open(loyaltyPointsTable);
    if (points.first({ shopId, customerId, reason, ...once })) return undefined;
    return points.insert({
      shopId,
      customerId,
      reason,
      points: rule.qtyPoints ?? 0,
      recordTime: this.store.now,
      ...once,
    });
  }

  /** Whoever got points for a review has written it. */
  mayReview({ id: customerId, shopId }: OfShop<Owner>): boolean {
    return !this.store.open(loyaltyPointsTable).first({ shopId, customerId, reason: 'REVIEW' });
  }

  private yearIn(shopId: number): number {
    const timeZone = this.store.open(shopTable).get(shopId)?.timezone ?? undefined;
    return Number(new Date().toLocaleDateString('en-CA', { timeZone, year: 'numeric' }));
  }

  /** The customer hears of points that the shop has changed, with the way to look at them. */
  tell(outbox: Outbox, customer: OfShop<Owner>, link: string, isNew: boolean): void {
    const { shopId, email, language } = customer;
    const config = this.store.open(loyaltyConfigTable).first({ shopId });
    const own = isNew ? config?.textIntroduction : config?.textStatus;
    const usual = `LBL.LOYALTY_CONFIGURATION.${isNew ? 'INTRODUCTION' : 'UPDATED'}`;
    const text = `${own || wordingIn(this.store, shopId, language).text(usual)}\n${link}`;
    const phone = realPhone(customer.phone);
    const subject = this.store.open(shopTable).get(shopId)!.companyName;
    if (phone) outbox.send({ mediaType: 'SMS', to: phone, text: `${subject}: ${text}` });
    else if (email) outbox.send({ mediaType: 'EMAIL', to: email, subject, text });
  }

  // The customer's own page

  /** Its path, for letters and messages: whoever has it needs no sign-in. */
  linkFor({ id: ownerId, shopId }: OfShop<Owner>, workerId = 0, page = 'marketing-public'): string {
    const key = this.secrets.seal({ pointsOf: ownerId, since: this.keys.since(ownerId) } satisfies Sealed);
    return `/#/${page}?workerId=${workerId}&shopId=${shopId}&ownerId=${ownerId}&key=${key}`;
  }

  /** The same in a length that leaves room for words beside it. */
  shortLinkFor({ id }: OfShop<Owner>, workerId: number): string {
    return `/p/${id}/${workerId}/${this.proofFor(id)}`;
  }

  private proofFor(id: number): string {
    return this.secrets.sign(['points of', id, this.keys.since(id) || []].flat().join(' '));
  }

  /** Where a short link leads. */
  openShortLink({ ownerId, workerId, proof }: Record<string, string>): string | undefined {
    const customer = this.store.open(ownerTable).get(ownerId);
    const isOwn = customer && isSameSecret(proof, this.proofFor(customer.id));
    return isOwn ? this.linkFor(customer, Number(workerId) || 0) : undefined;
  }

  /** Whose link it is, when the key is that customer's. */
  customerOf({ key, ownerId }: Record<string, string | undefined>): OfShop<Owner> | undefined {
    const sealed = key ? this.secrets.unseal<Partial<Sealed>>(key) : undefined;
    const id = sealed?.pointsOf;
    const isValid = !!id && id === Number(ownerId) && (sealed.since ?? 0) === this.keys.since(id);
    return isValid ? this.store.open(ownerTable).get(id) : undefined;
  }
}
