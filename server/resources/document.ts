import { join } from 'node:path';
import type { Asked, Document } from '../documents/frame/document.ts';
import { linkTo, LINKS, openLink } from '../documents/frame/links.ts';
import { sendSheet } from '../documents/frame/sheet.ts';
import { notFound } from '../frame/failure.ts';
import { sendGone } from '../frame/html.ts';
import { defaultsOf } from '../frame/modules.ts';
import type { Resource } from '../frame/resource.ts';

const documents = await defaultsOf<Document>(join(import.meta.dirname, '../documents'));
/** In days: the page can be read again until the evening. */
const WORKING_DAY = 0.5;

const resource: Resource = ({ get, page, store, secrets, files }) => {
  const records = { store, secrets, files };

  for (const { path, caller, make } of documents) {
    get(path, caller, ({ query: { pubtoken: _token, download, ...query }, shopId, worker, reply }) => {
      const asked: Asked = { path, query, shopId, workerId: worker.id };
      const sheet = make(asked, records);
      if (!sheet) throw notFound();
      if (download === 'true') return sendSheet(reply, sheet, true);
      // Browsers print a page's address on it, where a sign-in must not stand.
      return reply.header('cache-control', 'no-store').redirect(linkTo(asked, secrets, WORKING_DAY));
    });
  }

  page(`${LINKS}:link`, (request, reply) => {
    const asked = openLink((request.params as { link: string }).link, secrets);
    const sheet = documents.find(({ path }) => path === asked?.path)?.make(asked!, records);
    return sheet ? sendSheet(reply, sheet, false) : sendGone(request, reply);
  });
};
export default resource;
