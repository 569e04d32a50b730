/*
 * Serves the requests a customer makes from a link instead of a signed-in session: opening short
 * links, showing a shop's name and logo, reading and changing a birthday, taking a review. Where a
 * customer is concerned, the handler has `loyalty.customerOf` turn the query into a customer and
 * goes on only if there is one. One review is kept per customer and shop, and its words may travel
 * on to an order as a message.
 */
import type { ShopReview } from '#model/loyalty';
import { isQuote } from '#model/repair-status';
import { noPage } from '../documents/customer-page.ts';
import { Failure, invalid, notFound } from '../frame/failure.ts';
import type { Call, Resource } from '../frame/resource.ts';
import { hearFrom } from '../rules/customer-messages.ts';
import { Loyalty } from '../rules/loyalty.ts';
import { repairsFor } from '../rules/owners.ts';
import { wordingIn } from '../rules/shop-texts.ts';
import { reviewFields, reviewTable } from '../tables/loyalty.ts';
import { ownerTable } from '../tables/owner.ts';
import { shopTable } from '../tables/shop.ts';

const alreadyReviewed = () =>
  new Failure(409, 'LOYALTY.ERROR', 'ALREADY_REVIEWED', 'Your review is in already. Thank you!');

/** In bytes. */
const LONGEST_REVIEW = 20_000;

/** What a customer does by a link, without a sign-in. */
const resource: Resource = ({ get, post, page, store, secrets, notifier }) => {
  const loyalty = new Loyalty({ store, secrets });
  const owners = store.open(ownerTable);
  const reviews = store.open(reviewTable);

  page('/p/:ownerId/:workerId/:proof', (request, reply) => {
    const address = loyalty.openShortLink(request.params as Record<string, string>);
    if (!address) throw noPage(request);
    return reply.redirect(address);
  });

  get('/shop/public/:shopId/info', 'ANYBODY', (call) => {
    const shop = store.open(shopTable).get(call.id('shopId'));
    if (!shop) throw notFound();
    return { name: shop.companyName, logoHeader: shop.logoHeader };
  });

  /** Nothing without the key: names and birthdays are nobody else's business. */
  get('/owner/getPublicInfo', 'ANYBODY', ({ query }) => {
    const customer = loyalty.customerOf(query);
    if (!customer) return undefined;
    const { nameFirst, nameLast, birthday } = customer;
    const { language } = wordingIn(store, customer.shopId, customer.language);
    return { nameFirst, nameLast, birthday, language };
  });

  post('/owner/setOwnerBirthday', 'ANYBODY', ({ query }) => {
    const customer = loyalty.customerOf(query);
    if (!customer) throw notFound();
    const day = query.birthdayDate ?? '';
    // The pattern fixes the shape, the parse rules out what is still no date: 2024-13-01 passes
    // the first and fails the second. A missing date becomes an empty string and fails the
    // pattern.
    if (!/^\d{4}-\d{2}-\d{2}$/.test(day) || Number.isNaN(Date.parse(day))) throw invalid('A date was expected.');
    owners.merge({ id: customer.id, birthday: day });
    return true;
  });

  const review = (call: Call) => {
    const { workerId, ownerId } = call.body<Partial<ShopReview>>();
    // The body's ownerId comes after the spread and so replaces one in the query: the key has to
    // fit the very owner the review is for.
    const customer = loyalty.customerOf({ ...call.query, ownerId: String(ownerId) });
    if (!customer) throw notFound();
    const { id, shopId } = customer;
    // Another window may have been first.
    if (!loyalty.mayReview(customer)) throw alreadyReviewed();
    const { rating, ...texts } = call.record(reviewFields);
    // The ids of customer and shop come from the customer found above. A rating of 130 is stored
    // as 100, one of -5 as 0, and a workerId that is no number as 0.
    const written = {
      ...texts,
      rating: Math.min(100, Math.max(0, rating)),
      source: 'KVX',
      workerId: Number(workerId) || 0,
      ownerId: id,
      shopId,
      time: Date.now(),
    } as const;
    // Whoever writes again has thought better of it.
    const former = reviews.first({ shopId, ownerId: id });
    if (former) reviews.merge({ ...written, id: former.id });
    else reviews.insert(written);
    // Whoever complains waits for an answer, and nobody looks through reviews for one.
    const wordsOf = ({ reviewSubject, review }: typeof texts) => [reviewSubject, review].filter(Boolean).join('\n');
    const words = wordsOf(written);
    const order = repairsFor(store, id).find(({ status }) => !isQuote({ status }));
    // A first review is passed on if it has words, a later one only if they differ from those
    // before, so a changed rating alone sends nothing. With no order but quotes, the review is
    // just kept.
    if (order && words && (!former || words !== wordsOf(former))) hearFrom({ store, notifier }, order, words);
    return true;
  };
  post('/rating/create', 'ANYBODY', review, { bodyLimit: LONGEST_REVIEW });
};
export default resource;
