import { noPage } from '../documents/customer-page.ts';
import { letterAddress } from '../documents/frame/links.ts';
import { invalid } from '../frame/failure.ts';
import type { Resource } from '../frame/resource.ts';
import { isSameSecret } from '../frame/secrets.ts';
import { CustomerKeys, shortened, shortPath } from '../rules/customer-keys.ts';
import { Repairs } from '../rules/repairs.ts';
import { repairTable } from '../tables/repair.ts';

const PUBLIC_PAGE = /^https?:\/\/[^/]+\/#\/publicPage\/(\d+)\/(\w+)$/;

/** The address of a customer's page in a length that leaves room for words beside it. */
const resource: Resource = ({ get, page, store, secrets }) => {
  const repairs = new Repairs({ store, secrets });
  const keys = new CustomerKeys({ store, secrets });

  get('/create.php', 'ANYBODY', ({ query: { url = '' }, reply: { request } }) => {
    const [, id, token] = PUBLIC_PAGE.exec(url) ?? [];
    if (!token) throw invalid("Only the address of a repair's page can be shortened.");
    return { shorturl: letterAddress(request, shortPath(id, token)) };
  });

  page('/s/:id/:start', (request, reply) => {
    const { id, start } = request.params as { id: string; start: string };
    const repair = store.open(repairTable).get(id);
    const owner = repair && repairs.whole(repair).owner;
    const token = owner && keys.of(owner.id);
    if (!token || !isSameSecret(start, shortened(token))) throw noPage(request);
    return reply.redirect(`/public/${repair.id}/${token}`);
  });
};
export default resource;
