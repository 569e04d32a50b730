import { noPage } from '../documents/customer-page.ts';
import { invalid } from '../frame/failure.ts';
import type { Resource } from '../frame/resource.ts';
import { isSameSecret } from '../frame/secrets.ts';
import { Repairs } from '../rules/repairs.ts';
import { publicKeyTable } from '../tables/owner.ts';
import { repairTable } from '../tables/repair.ts';

/** How much of a customer's key a text message has room for. It is still too long to be guessed. */
const SHORT_KEY = 12;
const PUBLIC_PAGE = /^(https?:\/\/[^/]+)\/#\/publicPage\/(\d+)\/(\w+)$/;

/** The address of a customer's page in a length that leaves room for words beside it. */
const resource: Resource = ({ get, page, store, secrets }) => {
  const repairs = new Repairs({ store, secrets });

  get('/create.php', 'ANYBODY', ({ query: { url = '' } }) => {
    const [, site, id, token] = PUBLIC_PAGE.exec(url) ?? [];
    if (!token) throw invalid("Only the address of a repair's page can be shortened.");
    return { shorturl: `${site}/s/${id}/${token.slice(0, SHORT_KEY)}` };
  });

  page('/s/:id/:start', (request, reply) => {
    const { id, start } = request.params as { id: string; start: string };
    const repair = store.open(repairTable).get(id);
    const owner = repair && repairs.whole(repair).owner;
    const key = owner && store.open(publicKeyTable).get(owner.id);
    const token = key && secrets.decrypt(key.token);
    if (!token || !isSameSecret(start, token.slice(0, SHORT_KEY))) throw noPage(request);
    return reply.redirect(`/public/${repair.id}/${token}`);
  });
};
export default resource;
