import type { FastifyRequest } from 'fastify';
import { noPage } from '../documents/customer-page.ts';
import { notFound } from '../frame/failure.ts';
import { escapeHtml, sendDocument } from '../frame/html.ts';
import type { Resource } from '../frame/resource.ts';
import { CustomerKeys } from '../rules/customer-keys.ts';
import { Loyalty } from '../rules/loyalty.ts';
import { emailLooks, lookOf } from '../rules/marketing.ts';
import { wordingIn } from '../rules/shop-texts.ts';
import { sentLetterTable } from '../tables/marketing.ts';
import { ownerTable } from '../tables/owner.ts';
import { shopTable } from '../tables/shop.ts';

const LETTERS = '/letter/';

/** What customers open of the e-mails that they got, and where they go from there. */
const resource: Resource = ({ page, store, secrets }) => {
  const letters = store.open(sentLetterTable);
  const loyalty = new Loyalty({ store, secrets });
  const keys = new CustomerKeys({ store, secrets });

  const openedBy = (request: FastifyRequest) => {
    const letter = letters.first({ key: (request.params as { key: string }).key });
    const customer = letter && store.open(ownerTable).get(letter.ownerId);
    if (!customer || letter.time < keys.since(customer.id)) throw noPage(request);
    const opened = letter.opened ?? Date.now();
    return { customer, letter: letters.merge({ id: letter.id, opened }) };
  };

  page(`${LETTERS}:key`, (request, reply) => {
    const { customer, letter } = openedBy(request);
    const { companyName } = store.open(shopTable).get(letter.shopId)!;
    const { colour } = lookOf(letter.templateId) ?? emailLooks[0];
    const { language, text } = wordingIn(store, letter.shopId, customer.language);
    const link = letter.page && text(`LBL.CAMPAIGN_LINK.${letter.page === 'review-page' ? 'REVIEW' : 'POINTS'}`);
    return sendDocument(
      reply,
      `<!doctype html>
<html lang="${language}">
<meta name="viewport" content="width=device-width">
<title>${escapeHtml(letter.subject)}</title>
<style>
  body { margin: 0; background: #f4f6f9; color: #17212b; font: 1rem/1.5 system-ui, sans-serif }
  main { max-width: 36rem; margin: 1rem auto; border-top: .5rem solid ${colour}; background: #fff; padding: 1.5rem }
  header { color: ${colour}; font-weight: 600 }
  h1 { margin: .5rem 0 1rem; font-size: 1.5rem; line-height: 1.25 }
  p { margin: 0 0 1.5rem; white-space: pre-wrap; overflow-wrap: anywhere }
  a { display: inline-block; padding: .75rem 1.25rem; border-radius: .5rem; background: ${colour}; color: #fff; font-weight: 600; text-decoration: none }
</style>
<main>
<header>${escapeHtml(companyName)}</header>
<h1>${escapeHtml(letter.subject)}</h1>
<p>${escapeHtml(letter.text)}</p>
${link ? `<a href="${LETTERS}${letter.key}/visit">${escapeHtml(link)}</a>` : ''}
</main>
</html>`,
    );
  });

  page(`${LETTERS}:key/visit`, (request, reply) => {
    const { customer, letter } = openedBy(request);
    if (!letter.page) throw notFound();
    letters.merge({ id: letter.id, clicked: letter.clicked ?? Date.now() });
    return reply.redirect(loyalty.linkFor(customer, 0, letter.page));
  });
};
export default resource;
