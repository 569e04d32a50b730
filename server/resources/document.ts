/*
 * Serves each module of the documents folder under its own path, and again as a page behind a
 * link. The first route makes the sheet and either sends it as a download or redirects to a link
 * that carries the same request. The page opens that link, makes the sheet anew and, if the link
 * names a customer and shows an invoice, hands the repair over.
 */
import { join } from 'node:path';
import type { FastifyRequest } from 'fastify';
import type { Asked, Document } from '../documents/frame/document.ts';
import { INVOICE, linkTo, LINKS, openLink } from '../documents/frame/links.ts';
import { sendSheet } from '../documents/frame/sheet.ts';
import { notFound } from '../frame/failure.ts';
import { sendGone } from '../frame/html.ts';
import { defaultsOf } from '../frame/modules.ts';
import type { Resource } from '../frame/resource.ts';
import { handOver } from '../rules/finishing.ts';
import { repairTable } from '../tables/repair.ts';

const documents = await defaultsOf<Document>(join(import.meta.dirname, '../documents'));
/** In days: the page can be read again until the evening. */
const WORKING_DAY = 0.5;

const resource: Resource = ({ get, page, form, store, secrets, files }) => {
  const records = { store, secrets, files };

  for (const { path, caller, make } of documents) {
    get(path, caller, ({ query: { pubtoken: _token, download, ...query }, shopId, worker, reply }) => {
      const asked: Asked = { path, query, shopId, workerId: worker.id };
      // Made even when only a redirect follows, so that a document that does not exist fails here
      // and not behind the link.
      const sheet = make(asked, records);
      if (!sheet) throw notFound();
      if (download === 'true') return sendSheet(reply, sheet, true);
      // Browsers print a page's address on it, where a sign-in must not stand.
      return reply.header('cache-control', 'no-store').redirect(linkTo(asked, secrets, WORKING_DAY));
    });
  }

  const askedBy = (request: FastifyRequest) => openLink((request.params as { link: string }).link, records);

  function noteRead({ path, query, shopId }: Asked): void {
    const repair = path === INVOICE ? store.ofShop(shopId, repairTable, query.repairId) : undefined;
    if (repair) handOver(store, repair);
  }

  page(`${LINKS}:link`, (request, reply) => {
    const asked = askedBy(request);
    // For a link that does not open, asked is undefined and equals no path, so make is not reached
    // without a request.
    const sheet = documents.find(({ path }) => path === asked?.path)?.make(asked!, records);
    if (!asked || !sheet) return sendGone(request, reply);
    // Only links for customers name them.
    if (asked.ownerId) noteRead(asked);
    return sendSheet(reply, sheet, false, asked.path === INVOICE);
  });

  /** It is printed. */
  form(`${LINKS}:link`, (request, reply) => {
    const asked = askedBy(request);
    // Printing counts as handing over even if the link names no customer, unlike opening the page.
    if (asked) noteRead(asked);
    return reply.code(204).send();
  });
};
export default resource;
